using System.Text.RegularExpressions;

namespace Tools.Sounds;

/// <summary>Semitones above C, the lowest first; the bass may be another tone, as in "G/B".</summary>
public sealed partial record Chord(int Bass, int[] Tones)
{
    static readonly Dictionary<string, int[]> Kinds = new()
    {
        [""] = [0, 4, 7], ["m"] = [0, 3, 7], ["7"] = [0, 4, 7, 10], ["m7"] = [0, 3, 7, 10], ["maj7"] = [0, 4, 7, 11],
        ["sus4"] = [0, 5, 7], ["sus2"] = [0, 2, 7], ["add9"] = [0, 4, 7, 14], ["6"] = [0, 4, 7, 9], ["m6"] = [0, 3, 7, 9],
        ["dim"] = [0, 3, 6], ["dim7"] = [0, 3, 6, 9], ["m7b5"] = [0, 3, 6, 10], ["aug"] = [0, 4, 8], ["5"] = [0, 7],
    };

    public static Chord? Parse(string text) =>
        Form().Match(text) is { Success: true } match && Kinds.TryGetValue(match.Groups["kind"].Value, out var kind)
            ? Make(Pitch(match.Groups["root"].Value), kind, match.Groups["bass"].Value)
            : null;

    /// <summary>Counts through the chord and on into higher octaves; below 0 into lower ones.</summary>
    public int Tone(int index)
    {
        var (octave, tone) = (Math.DivRem(index, Tones.Length, out var rest), rest);
        return tone < 0 ? Tones[tone + Tones.Length] + (octave - 1) * 12 : Tones[tone] + octave * 12;
    }

    /// <summary>Counts from the tone closest to a pitch, so that each voice moves little from chord to chord.</summary>
    public double Near(string tone, int pitch, Func<string, double> number) => tone switch
    {
        "b" => pitch + ((Bass - pitch) % 12 + 18) % 12 - 6,
        "B" => pitch + ((Bass - pitch) % 12 + 18) % 12 + 6,
        _ => 12 + Tone((int)number(tone) + Enumerable.Range(0, 45).MinBy(i => Math.Abs(12 + Tone(i) - pitch))),
    };

    /// <summary>Semitones of a tone name such as "F#" above C.</summary>
    public static int Pitch(string name) => "C D EF G A B".IndexOf(char.ToUpperInvariant(name[0])) + name.Count(c => c == '#') - name.Skip(1).Count(c => c == 'b');

    static Chord Make(int root, int[] kind, string bass) => new(bass == "" ? root : Pitch(bass), [.. kind.Select(tone => root + tone)]);

    [GeneratedRegex("^(?<root>[A-G][#b]?)(?<kind>[a-z0-9]*)(/(?<bass>[A-G][#b]?))?$")]
    private static partial Regex Form();
}
