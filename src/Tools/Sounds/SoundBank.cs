using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Text;
using NVorbis;

namespace Tools.Sounds;

/// <summary>Recorded instruments of a sound bank in the SoundFont format, whose samples are Ogg Vorbis streams (SF3).</summary>
public sealed class SoundBank
{
    readonly byte[] file;
    readonly Dictionary<string, (int Start, int Length)> parts = [];
    readonly Dictionary<string, int> presets = [];
    readonly ConcurrentDictionary<int, Lazy<Sample>> samples = [];
    readonly ConcurrentDictionary<(string List, int At), List<Zone>> zones = [];

    public SoundBank(string path)
    {
        file = File.ReadAllBytes(path);
        Index(12, file.Length);
        for (var i = 0; i < parts["phdr"].Length / 38 - 1; i++)
            presets.TryAdd(Name("phdr", i * 38), i);
    }

    /// <summary>What sounds together when a key is pressed; nothing when there is no such instrument.</summary>
    /// <param name="key">0 to 127, as is the force.</param>
    public IEnumerable<Region> Press(string preset, int key, int force)
    {
        if (!presets.TryGetValue(preset, out var index))
            yield break;
        foreach (var outer in Zones("phdr", index * 38 + 24, 38, "pbag", "pgen", "pmod", Region.Instrument))
            if (outer.Answers(key, force))
                foreach (var inner in Zones("inst", outer.Values[Region.Instrument] * 22 + 20, 22, "ibag", "igen", "imod", Region.SampleId))
                    if (inner.Answers(key, force))
                        yield return new Region(outer, inner, SampleOf(inner.Values[Region.SampleId]), key, force);
    }

    public bool Has(string preset) => presets.ContainsKey(preset);

    // A zone that leads nowhere holds what is common to those behind it.
    List<Zone> Zones(string list, int at, int row, string bags, string values, string modulators, int target) => zones.GetOrAdd((list, at), _ =>
    {
        Zone common = new();
        List<Zone> found = [];
        for (int i = Word(list, at), end = Word(list, at + row); i < end; i++)
        {
            var zone = new Zone(common);
            for (int k = Word(bags, i * 4), last = Word(bags, i * 4 + 4); k < last; k++)
                zone.Values[Word(values, k * 4)] = Word(values, k * 4 + 2);
            for (int k = Word(bags, i * 4 + 2), last = Word(bags, i * 4 + 6); k < last; k++)
                zone.Modulators[(Word(modulators, k * 10), Word(modulators, k * 10 + 2), Word(modulators, k * 10 + 6))] = (short)Word(modulators, k * 10 + 4);
            if (zone.Values.ContainsKey(target))
                found.Add(zone);
            else
                common = zone;
        }

        return found;
    });

    Sample SampleOf(int index) => samples.GetOrAdd(index, _ => new(() =>
    {
        var at = parts["shdr"].Start + index * 46 + 20;
        var numbers = MemoryMarshal.Cast<byte, int>(file.AsSpan(at, 20));
        using var reader = new VorbisReader(new MemoryStream(file, parts["smpl"].Start + numbers[0], numbers[1] - numbers[0]));
        var data = new float[reader.TotalSamples + 4];
        for (int done = 0, more; done < reader.TotalSamples && (more = reader.ReadSamples(data, done, (int)reader.TotalSamples - done)) > 0;)
            done += more;
        return new Sample(data, numbers[2], numbers[3], numbers[4], file[at + 20], (sbyte)file[at + 21]);
    })).Value;

    void Index(int at, int end)
    {
        while (at + 8 <= end)
        {
            var (name, length) = (Encoding.ASCII.GetString(file, at, 4), BitConverter.ToInt32(file, at + 4));
            if (name == "LIST")
                Index(at + 12, at + 8 + length);
            parts[name] = (at + 8, length);
            at += 8 + length;
        }
    }

    int Word(string part, int at) => BitConverter.ToUInt16(file, parts[part].Start + at);

    string Name(string part, int at) => Encoding.Latin1.GetString(file, parts[part].Start + at, 20).Split('\0')[0];
}

/// <summary>A recording of a key, and how many cents bring it into tune.</summary>
public sealed record Sample(float[] Data, int LoopStart, int LoopEnd, int Rate, int Key, int Cents);

/// <summary>Settings for a range of keys.</summary>
sealed class Zone
{
    public Zone(Zone? common = null) => (Values, Modulators) = (new(common?.Values ?? []), new(common?.Modulators ?? []));

    public Dictionary<int, int> Values { get; }

    /// <summary>How much a source, shaped by a second one, moves a value.</summary>
    public Dictionary<(int Source, int Target, int Second), short> Modulators { get; }

    public bool Answers(int key, int force) => Within(43, key) && Within(44, force);

    bool Within(int range, int value) => !Values.TryGetValue(range, out var ends) || (value >= (ends & 255) && value <= ends >> 8);
}

/// <summary>One sample as a pressed key plays it. Numbers are those of the format.</summary>
public sealed class Region
{
    internal const int Instrument = 41, SampleId = 53;

    static readonly int[] Times = [21, 23, 25, 26, 27, 28, 30, 33, 34, 35, 36, 38];

    readonly double[] values = new double[61];

    internal Region(Zone outer, Zone inner, Sample sample, int key, int force)
    {
        Sample = sample;
        (values[8], values[56], values[58]) = (13500, 100, -1);
        foreach (var time in Times)
            values[time] = -12000;
        foreach (var (name, value) in inner.Values.Where(pair => pair.Key < values.Length))
            values[name] = (short)value;
        foreach (var (name, value) in outer.Values.Where(pair => pair.Key < values.Length && pair.Key is not (43 or 44)))
            values[name] += (short)value;

        // Instruments are written for synthesizers that took this for less than it says.
        values[48] *= 0.4;

        // Unless told otherwise, whoever presses harder is louder.
        var modulators = new Dictionary<(int Source, int Target, int Second), short>(inner.Modulators);
        modulators.TryAdd((0x502, 48, 0), 960);
        foreach (var ((source, target, second), amount) in modulators.Concat(outer.Modulators).Where(pair => pair.Key.Target < values.Length))
            values[target] += amount * Strength(source, key, force) * (second == 0 ? 1 : Strength(second, key, force));
        foreach (var time in Times)
            values[time] = Math.Pow(2, values[time] / 1200);
    }

    public Sample Sample { get; }

    /// <summary>Times in seconds, all else in the format's units.</summary>
    public double this[int value] => values[value];

    static double Strength(int source, int key, int force)
    {
        var value = (source & 255) switch { 2 => force / 127.0, 3 => key / 127.0, _ => 0 };
        if ((source & 256) != 0)
            value = 1 - value;
        value = (source >> 10) switch
        {
            1 => value >= 1 ? 1 : Math.Min(1, -40 / 96.0 * Math.Log10(1 - value)),
            2 => value <= 0 ? 0 : Math.Max(0, 1 + 40 / 96.0 * Math.Log10(value)),
            3 => value >= 0.5 ? 1 : 0,
            _ => value,
        };
        return (source & 512) != 0 ? value * 2 - 1 : value;
    }
}
