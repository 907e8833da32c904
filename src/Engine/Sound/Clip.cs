using System.Buffers.Binary;
using Microsoft.Xna.Framework.Audio;

namespace Engine.Sound;

/// <summary>A sound to play. Knows its length also where there is nothing to hear it with.</summary>
public sealed class Clip
{
    // Asked once for the whole machine.
    static bool deviceIsMissing;

    /// <summary>The number by which WAV files call Opus.</summary>
    public const short Packed = 0x704F;

    readonly List<byte[]> takes = [];
    readonly int rate;
    readonly int channels;
    readonly byte[] packets = [];
    readonly int[] places = [];
    readonly SoundEffect?[] effects = [];
    UnpackedMusic? music;
    int last;

    Clip(string name, List<byte[]> takes, int rate, int channels)
    {
        (Name, this.takes, this.rate, this.channels, effects) = (name, takes, rate, channels, new SoundEffect?[takes.Count]);
        Length = (float)takes.Max(static take => take.Length) / sizeof(short) / channels / rate;
    }

    Clip(string name, byte[] packets)
    {
        (Name, this.packets, places) = (name, packets, MusicFile.Index(packets));
        Length = (float)places.Length * MusicFile.Frame / MusicFile.Rate;
    }

    static Clip() => Alsa.Hush();

    /// <summary>The file's name without folder and ending.</summary>
    public string Name { get; }

    /// <summary>Seconds, of the longest take.</summary>
    public float Length { get; }

    /// <summary>
    /// Reads a WAV file of 16 bits a sample, or one with packed music. Effects stay plain: unpacking takes up to 0.1 s, and
    /// their first play would have to wait for it. With several parts of samples each start plays the next one: the same blow
    /// sounds different every time.
    /// </summary>
    public static Clip Read(string name, ReadOnlySpan<byte> file)
    {
        if (file.Length < 12 || !file[..4].SequenceEqual("RIFF"u8) || !file[8..12].SequenceEqual("WAVE"u8))
            throw new InvalidDataException("not a WAV file");
        int rate = 0, channels = 0;
        List<byte[]> takes = [];
        var packed = false;
        for (var rest = file[12..]; rest.Length >= 8;)
        {
            var size = BinaryPrimitives.ReadInt32LittleEndian(rest[4..]);
            if (size < 0 || size > rest.Length - 8)
                throw new InvalidDataException($"a part of {size} bytes where {rest.Length - 8} are left");
            var part = rest.Slice(8, size);
            if (rest[..4].SequenceEqual("fmt "u8))
            {
                packed = part.Length >= 16 && BinaryPrimitives.ReadInt16LittleEndian(part) == Packed;
                if (part.Length < 16 || !(packed || (BinaryPrimitives.ReadInt16LittleEndian(part) == 1 && BinaryPrimitives.ReadInt16LittleEndian(part[14..]) == 16)))
                    throw new InvalidDataException("only plain samples of 16 bits can be played");
                (channels, rate) = (BinaryPrimitives.ReadInt16LittleEndian(part[2..]), BinaryPrimitives.ReadInt32LittleEndian(part[4..]));
                if (channels is not (1 or 2) || rate is < 8000 or > 48000)
                    throw new InvalidDataException($"{channels} channels at {rate} samples a second");
            }
            else if (rest[..4].SequenceEqual("data"u8) && rate > 0)
            {
                if (packed)
                    return new(name, part.ToArray());
                takes.Add(part[..^(part.Length % (sizeof(short) * channels))].ToArray());
            }

            rest = rest[Math.Min(8 + size + size % 2, rest.Length)..];
        }

        return takes.Count > 0 ? new(name, takes, rate, channels) : throw new InvalidDataException("no samples in it");
    }

    /// <summary>Null where there is no sound device.</summary>
    internal SoundEffectInstance? Start(bool loops, float from)
    {
        if (deviceIsMissing || Length == 0)
            return null;
        try
        {
            if (places.Length > 0)
                return MusicFile.Play(music ??= new(packets, places), from);
            last = (last + 1) % takes.Count;
            var effect = effects[last] ??= new(takes[last], rate, (AudioChannels)channels);
            var instance = effect.CreateInstance();
            instance.IsLooped = loops;
            return instance;
        }
        catch (NoAudioHardwareException)
        {
            deviceIsMissing = true;
            return null;
        }
        catch (InstancePlayLimitException)
        {
            return null;
        }
    }
}
