using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Concentus;

namespace Engine.Sound;

/// <summary>
/// A piece of music as samples, unpacked by a worker within half a second. It lies outside the collected heap, because music
/// plays all the time and would fill it while nothing else on the screen allocates.
/// </summary>
sealed class UnpackedMusic
{
    readonly MappedMemory samples;
    volatile int ready;

    /// <param name="places">Where each of the packets begins.</param>
    public UnpackedMusic(byte[] packets, int[] places)
    {
        (Count, samples) = (places.Length, new(places.Length * MusicFile.FrameBytes));
        Task.Run(() => Unpack(packets, places));
    }

    /// <summary>Frames.</summary>
    public int Count { get; }

    /// <summary>Frames that can be played already.</summary>
    public int Ready => ready;

    public void Copy(int frame, Span<byte> to) => samples.Bytes.Slice(frame * MusicFile.FrameBytes, to.Length).CopyTo(to);

    void Unpack(byte[] packets, int[] places)
    {
        var decoder = OpusCodecFactory.CreateDecoder(MusicFile.Rate, MusicFile.Channels);

        // Each packet leads on from the one before, the first from the last: without that a click would mark every repeat.
        for (var i = -Math.Min(places.Length, MusicFile.Lead); i < places.Length; i++)
        {
            var number = (i + places.Length) % places.Length;
            var packet = packets.AsSpan(places[number]);
            var frame = MemoryMarshal.Cast<byte, short>(samples.Bytes.Slice(number * MusicFile.FrameBytes, MusicFile.FrameBytes));
            decoder.Decode(packet.Slice(2, BinaryPrimitives.ReadUInt16LittleEndian(packet)), frame, MusicFile.Frame);
            ready = Math.Max(i + 1, 0);
        }
    }
}
