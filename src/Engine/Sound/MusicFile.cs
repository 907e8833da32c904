using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Concentus;
using Concentus.Enums;
using Microsoft.Xna.Framework.Audio;

namespace Engine.Sound;

/// <summary>Music in Opus packets of 20 ms, each behind its length. The last one leads on to the first, so that it repeats without a seam.</summary>
public static class MusicFile
{
    public const int Rate = 48000, Channels = 2, Frame = Rate / 50;

    internal const int FrameBytes = Frame * Channels * sizeof(short);

    /// <summary>Frames of the end that are heard before the beginning, as they will be when the music repeats.</summary>
    internal const int Lead = 10;

    const int BitsPerSecond = 96000;

    /// <summary>Frames that are handed over together. At least one such buffer waits, so two seconds without a picture go unheard.</summary>
    const int AtOnce = 100;

    /// <param name="samples">Left and right in turn, whole frames.</param>
    public static byte[] Pack(ReadOnlySpan<short> samples)
    {
        var encoder = OpusCodecFactory.CreateEncoder(Rate, Channels, OpusApplication.OPUS_APPLICATION_AUDIO);
        encoder.Bitrate = BitsPerSecond;
        var frames = samples.Length / Channels / Frame;
        using var packets = new MemoryStream();
        Span<byte> packet = stackalloc byte[1500];

        for (var i = -Math.Min(frames, Lead); i < frames; i++)
        {
            var length = encoder.Encode(samples.Slice((i + frames) % frames * Frame * Channels, Frame * Channels), Frame, packet[2..], packet.Length - 2);
            BinaryPrimitives.WriteUInt16LittleEndian(packet, (ushort)length);
            if (i >= 0)
                packets.Write(packet[..(length + 2)]);
        }

        return packets.ToArray();
    }

    /// <summary>Where each packet begins.</summary>
    internal static int[] Index(ReadOnlySpan<byte> packets)
    {
        List<int> places = [];
        for (var at = 0; at < packets.Length; at += 2 + BinaryPrimitives.ReadUInt16LittleEndian(packets[at..]))
            places.Add(at + 2 <= packets.Length ? at : throw new InvalidDataException("half a packet"));
        return [.. places];
    }

    /// <summary>Plays over and over what has been unpacked. Where that is not far enough yet, silence bridges the moment.</summary>
    internal static SoundEffectInstance Play(UnpackedMusic music, float from)
    {
        var buffer = new byte[FrameBytes * AtOnce];
        var next = (int)(from * music.Count);
        var hasBegun = false;
        var instance = new DynamicSoundEffectInstance(Rate, AudioChannels.Stereo);
        instance.BufferNeeded += (_, _) =>
        {
            var count = Math.Min(AtOnce, music.Ready - next);

            // A short buffer at the start would leave no reserve.
            if (!hasBegun && count < Math.Min(AtOnce, music.Count - next))
                count = 0;
            if (count > 0)
                music.Copy(next, buffer.AsSpan(0, count * FrameBytes));
            else
                buffer.AsSpan(0, FrameBytes).Clear();
            if (count > 0 && !hasBegun)
                Rise(MemoryMarshal.Cast<byte, short>(buffer.AsSpan(0, FrameBytes)));
            hasBegun |= count > 0;
            instance.SubmitBuffer(buffer, 0, Math.Max(count, 1) * FrameBytes);
            next = (next + Math.Max(count, 0)) % music.Count;
        };
        return instance;

        // The end still rings in the beginning, and would set in with a click.
        static void Rise(Span<short> samples)
        {
            for (var i = 0; i < samples.Length; i++)
                samples[i] = (short)(samples[i] * i / samples.Length);
        }
    }
}
