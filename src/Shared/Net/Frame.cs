using System.Buffers.Binary;

namespace Shared.Net;

/// <summary>
/// A frame is 0xBE 0xEF, the number of bytes that follow as an unsigned 32-bit number, the message type and the payload.
/// </summary>
public static class Frame
{
    internal const byte FirstMarker = 0xBE;
    internal const byte SecondMarker = 0xEF;

    public static byte[] Create(ByteStream content)
    {
        var frame = new byte[6 + content.Position];
        frame[0] = FirstMarker;
        frame[1] = SecondMarker;
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(2), content.Position);
        content.Data.AsSpan(0, content.Position).CopyTo(frame.AsSpan(6));
        return frame;
    }
}

/// <summary>Cuts the frames out of one connection's bytes, however these are split up.</summary>
public sealed class FrameParser(int maximumLength)
{
    // Memory for a long payload is taken as it arrives, not when it is announced.
    const int FirstPayloadBuffer = 64 << 10;

    readonly byte[] _header = new byte[7];
    int _headerLength;
    byte[] _payload = [];
    int _payloadLength;
    int _received;

    /// <summary>Takes bytes off the chunk until a frame is complete; false when the chunk is used up first.</summary>
    /// <exception cref="InvalidDataException">The announced length is impossible; the stream cannot be read on.</exception>
    public bool Read(ref ReadOnlySpan<byte> chunk, out eMessageType type, out byte[] payload)
    {
        type = default;
        payload = [];
        if (!ReadHeader(ref chunk))
            return false;

        while (_received < _payloadLength)
        {
            if (chunk.IsEmpty)
                return false;
            if (_received == _payload.Length)
                Array.Resize(ref _payload, (int)Math.Min(_payloadLength, 2L * _received));
            var count = Math.Min(chunk.Length, _payload.Length - _received);
            chunk[..count].CopyTo(_payload.AsSpan(_received));
            chunk = chunk[count..];
            _received += count;
        }

        type = (eMessageType)_header[6];
        payload = _payload;
        _headerLength = 0;
        _payload = [];
        return true;
    }

    bool ReadHeader(ref ReadOnlySpan<byte> chunk)
    {
        while (_headerLength < _header.Length)
        {
            if (chunk.IsEmpty)
                return false;

            _header[_headerLength++] = chunk[0];
            chunk = chunk[1..];
            switch (_headerLength)
            {
                case 1 when _header[0] != Frame.FirstMarker:
                case 2 when _header[1] != Frame.SecondMarker:
                    _headerLength = 0;
                    break;
                case 6:
                    var length = BinaryPrimitives.ReadUInt32LittleEndian(_header.AsSpan(2));
                    if (length == 0 || length > maximumLength)
                        throw new InvalidDataException($"A frame of {length} bytes.");
                    _payloadLength = (int)length - 1;
                    _payload = new byte[Math.Min(_payloadLength, FirstPayloadBuffer)];
                    _received = 0;
                    break;
            }
        }

        return true;
    }
}
