/*
 * Turns a packet into its wire bytes in one growing buffer that is reused after Clear.
 * Write(packet) puts down the index and passes this writer to the packet's WriteFields, whose
 * values come back through the tagged overloads; a nested record goes through Write(packet) again.
 * Space is taken through Claim, which may replace the array, so a span from Claim or Written must
 * not be kept across further writes. Nothing here locks, so a writer serves one thread at a time.
 */
using System.Buffers.Binary;
using System.Text;

namespace Shared.Net.Packets;

/// <summary>
/// Encodes packets into a buffer that it keeps. A body is the packet index and then tag and value of every field that
/// differs from its default; all numbers are little-endian.
/// </summary>
public sealed class PacketWriter(int capacity = 1024)
{
    byte[] _data = new byte[capacity];
    int _length;

    public Span<byte> Written => _data.AsSpan(0, _length);

    public void Clear() => _length = 0;

    /// <summary>Appends bytes for the caller to fill.</summary>
    public Span<byte> Claim(int count)
    {
        var start = _length;
        // Doubles the array, or takes the exact need when that is more: 4 bytes on a full 1024
        // give 2048, while 5000 give 6024.
        if (count > _data.Length - start)
            Array.Resize(ref _data, Math.Max(checked(start + count), (int)Math.Min(_data.Length * 2L, Array.MaxLength)));
        // Claimed bytes may still hold data from before Clear, so the caller has to overwrite them
        // all or shorten _length again.
        _length = start + count;
        return _data.AsSpan(start, count);
    }

    /// <summary>Appends the whole body.</summary>
    public void Write(PacketBase packet)
    {
        // Must come before the index is written. Nested records pass here too, so each without an
        // index takes its own.
        packet.TakeIndex();
        BinaryPrimitives.WriteUInt32LittleEndian(Claim(4), packet.packetIndex);
        packet.WriteFields(this);
    }

    // Tag and value leave in one store.
    public void Write(int tag, int value) =>
        BinaryPrimitives.WriteInt64LittleEndian(Claim(8), (long)value << 32 | (uint)tag);

    public void Write(int tag, float value) => Write(tag, BitConverter.SingleToInt32Bits(value));

    public void Write(int tag, long value)
    {
        var bytes = Claim(12);
        BinaryPrimitives.WriteInt32LittleEndian(bytes, tag);
        BinaryPrimitives.WriteInt64LittleEndian(bytes[4..], value);
    }

    public void Write(int tag, double value) => Write(tag, BitConverter.DoubleToInt64Bits(value));

    public void Write(int tag, bool value)
    {
        var bytes = Claim(5);
        BinaryPrimitives.WriteInt32LittleEndian(bytes, tag);
        bytes[4] = value ? (byte)1 : (byte)0;
    }

    public void Write(int tag, string? text)
    {
        if (string.IsNullOrEmpty(text))
            return;
        BinaryPrimitives.WriteInt32LittleEndian(Claim(4), tag);
        WriteText(text);
    }

    public void Write(int tag, PacketBase? record)
    {
        if (record is null)
            return;
        BinaryPrimitives.WriteInt32LittleEndian(Claim(4), tag);
        WriteRecord(record);
    }

    public void Write(int tag, List<int>? items)
    {
        if (!WriteCount(tag, items))
            return;
        // Claimed in one piece, so the span stays valid throughout the loop.
        var bytes = Claim(4 * items!.Count);
        foreach (var item in items)
        {
            BinaryPrimitives.WriteInt32LittleEndian(bytes, item);
            bytes = bytes[4..];
        }
    }

    public void Write(int tag, List<float>? items)
    {
        if (!WriteCount(tag, items))
            return;
        foreach (var item in items!)
            BinaryPrimitives.WriteSingleLittleEndian(Claim(4), item);
    }

    public void Write(int tag, List<long>? items)
    {
        if (!WriteCount(tag, items))
            return;
        foreach (var item in items!)
            BinaryPrimitives.WriteInt64LittleEndian(Claim(8), item);
    }

    public void Write(int tag, List<double>? items)
    {
        if (!WriteCount(tag, items))
            return;
        foreach (var item in items!)
            BinaryPrimitives.WriteDoubleLittleEndian(Claim(8), item);
    }

    public void Write(int tag, List<bool>? items)
    {
        if (!WriteCount(tag, items))
            return;
        foreach (var item in items!)
            Claim(1)[0] = item ? (byte)1 : (byte)0;
    }

    public void Write(int tag, List<string>? items)
    {
        if (!WriteCount(tag, items))
            return;
        // The count is already written, so skipping an absent item would make the reader take
        // later bytes for it.
        foreach (var item in items!)
            WriteText(item ?? throw AbsentItem(tag));
    }

    public void Write<T>(int tag, List<T>? items) where T : PacketBase
    {
        if (!WriteCount(tag, items))
            return;
        foreach (var item in items!)
            WriteRecord(item ?? throw AbsentItem(tag));
    }

    bool WriteCount<T>(int tag, List<T>? items)
    {
        // An absent and an empty list both leave no bytes, not even the tag.
        if (items is not { Count: > 0 })
            return false;
        Write(tag, items.Count);
        return true;
    }

    void WriteRecord(PacketBase record)
    {
        // An offset is kept instead of the claimed span, because the fields may make the array
        // grow. The length is filled in last and leaves out its own 4 bytes: a record with only
        // its index gets 4.
        var start = _length;
        Claim(4);
        Write(record);
        BinaryPrimitives.WriteInt32LittleEndian(_data.AsSpan(start), _length - start - 4);
    }

    void WriteText(string text)
    {
        // Up to 42 letters fit one length byte whatever they are, so the text need not be measured first.
        if (text.Length <= 127 / 3)
        {
            var start = _length;
            // A UTF-16 unit takes at most 3 bytes in UTF-8, so 42 of them need at most 126.
            var bytes = Claim(1 + 3 * text.Length);
            var count = Encoding.UTF8.GetBytes(text, bytes[1..]);
            bytes[0] = (byte)count;
            // Gives back what was claimed too much: "abc" claims 10 bytes and keeps 4.
            _length = start + 1 + count;
            return;
        }

        var length = Encoding.UTF8.GetByteCount(text);
        // Seven bits go out at a time, lowest first, with the high bit set while more follow: 300
        // becomes 0xAC 0x02.
        for (var rest = (uint)length; ; rest >>= 7)
        {
            Claim(1)[0] = (byte)(rest < 0x80 ? rest : rest | 0x80);
            if (rest < 0x80)
                break;
        }

        Encoding.UTF8.GetBytes(text, Claim(length));
    }

    static InvalidOperationException AbsentItem(int tag) => new($"The list under tag {tag} holds an absent item.");
}
