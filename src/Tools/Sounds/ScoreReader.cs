using System.Globalization;
using System.Text.RegularExpressions;
using Tools.Build;

namespace Tools.Sounds;

/// <summary>Reads the text form of scores, which content/sounds/README.md explains.</summary>
public sealed partial class ScoreReader
{
    const double Rounding = 0.001;

    readonly string file;
    readonly IReadOnlyDictionary<string, Instrument> instruments;
    readonly Dictionary<string, double[]> settings = [];
    readonly Dictionary<string, string[]> phrases = [];
    readonly Dictionary<string, Part> parts = [];
    readonly List<(double Start, double Length, Chord Chord)> chords = [];
    readonly List<Note> notes = [];
    string[] order = [];
    int line;

    /// <summary>Where the current part begins and ends.</summary>
    double partStart, partEnd;

    ScoreReader(string file, IReadOnlyDictionary<string, Instrument> instruments) => (this.file, this.instruments) = (file, instruments);

    /// <summary>Chords and voices that play together, as lines of the file.</summary>
    sealed record Part(List<(int Line, string[] Words)> Chords, List<(int Line, string[] Words)> Voices);

    /// <summary>Seconds of a beat.</summary>
    double Beat => 60 / Setting("tempo", 60)[0];

    double Bar => Setting("bar", 4)[0];

    /// <param name="words">What stands in the score for each name in braces.</param>
    public static Score Read(ContentFolder content, string path, IReadOnlyDictionary<string, Instrument> instruments, IReadOnlyDictionary<string, string>? words = null)
    {
        var lines = File.ReadLines(path);
        if (words is not null)
            lines = lines.Select(line => words.Aggregate(line, static (text, word) => text.Replace($"{{{word.Key}}}", word.Value)));
        return new ScoreReader(content.Named(path), instruments).Read(lines);
    }

    Score Read(IEnumerable<string> lines)
    {
        foreach (var (start, words) in Statements(lines))
            Sort(start, words);
        foreach (var name in order.Length > 0 ? order : [.. parts.Keys])
            Play(parts.GetValueOrDefault(name) ?? throw Fault($"there is no part {name}"));

        if (notes.Count == 0)
            throw Fault("nothing sounds here");
        var echo = Setting("echo", 0.5, 0, 0);
        return new Score
        {
            Length = partEnd,
            Loop = settings.ContainsKey("loop"),
            Loudness = Setting("loudness", -18)[0],
            Echo = new Echo(echo[0] * Beat, echo[1], echo[2]),
            Room = Setting("room", 0.12) is [var share, .. var time] ? (share, time is [var seconds] ? seconds : 1.2) : throw Fault("how large is the room?"),
            Notes = notes,
            Takes = (int)Setting("takes", 1)[0],
        };
    }

    static List<(int Line, string[] Words)> Statements(IEnumerable<string> lines)
    {
        List<(int Line, string[] Words)> statements = [];
        foreach (var (i, text) in lines.Index())
        {
            var words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || text.StartsWith('#'))
                continue;
            if (char.IsWhiteSpace(text[0]) && statements.Count > 0)
                statements[^1] = (statements[^1].Line, [.. statements[^1].Words, .. words]);
            else
                statements.Add((i + 1, words));
        }

        return statements;
    }

    void Sort(int start, string[] words)
    {
        line = start;
        switch (words[0])
        {
            case "tempo" or "bar" or "loop" or "takes" or "loudness" or "echo" or "room":
                settings[words[0]] = [.. words.Skip(1).Select(Number)];
                break;
            case "order":
                order = words[1..];
                break;
            case "phrase" when words.Length > 2:
                phrases["@" + words[1]] = words[2..];
                break;
            case "part" when words.Length > 1:
                var bases = words[2..].Select(name => parts.GetValueOrDefault(name) ?? throw Fault($"there is no part {name} above")).ToArray();
                parts[words[1]] = new Part([.. bases.SelectMany(part => part.Chords)], [.. bases.SelectMany(part => part.Voices)]);
                break;
            default:
                if (parts.Count == 0)
                    parts[""] = new Part([], []);
                (words[0] == "chords" ? parts.Last().Value.Chords : parts.Last().Value.Voices).Add((start, words));
                break;
        }
    }

    void Play(Part part)
    {
        chords.Clear();
        partStart = partEnd;
        foreach (var (start, words) in part.Chords)
        {
            line = start;
            AddChords(words[1..]);
        }

        var before = notes.Count;
        foreach (var (start, words) in part.Voices)
        {
            line = start;
            AddVoice(words);
        }

        if (chords.Count == 0 && notes.Count > before)
            partEnd = notes.Skip(before).Max(note => note.Start + note.Length);
    }

    double[] Setting(string name, params double[] usual) => settings.GetValueOrDefault(name, usual);

    void AddChords(string[] words)
    {
        foreach (var word in words.Where(word => word != "|"))
        {
            var (name, length) = Split(word, Bar);
            chords.Add((partEnd, length * Beat, Chord.Parse(name) ?? throw Fault($"{name} is no chord")));
            partEnd += length * Beat;
        }
    }

    /// <summary>An instrument, how it plays, then "tune" with notes or "pattern" with tones of the chords.</summary>
    void AddVoice(string[] words)
    {
        if (!instruments.TryGetValue(words[0], out var instrument))
            throw Fault($"there is no instrument {words[0]}");

        var values = new Dictionary<string, double>
        {
            ["volume"] = 0.5, ["pan"] = 0, ["from"] = 0, ["to"] = double.MaxValue, ["octave"] = 4, ["near"] = -1, ["step"] = 0.5,
            ["force"] = 0.7, ["swell"] = -1, ["short"] = 1, ["shift"] = 0,
        };
        var i = 1;
        for (; i + 1 < words.Length && words[i] is not ("tune" or "pattern"); i += 2)
            values[values.ContainsKey(words[i]) ? words[i] : throw Fault($"{words[i]} is no setting of a voice")] =
                words[i] == "near" ? PitchOf(words[i + 1]) : Number(words[i + 1]);
        if (i >= words.Length - 1)
            throw Fault("a voice needs a tune or a pattern");

        var voice = new Voice(instrument, values, partStart + values["from"] * Beat, Math.Min(partEnd, partStart + values["to"] * Beat));
        if (words[i] == "tune")
        {
            string[] tune = [.. words[(i + 1)..].SelectMany(word => word[0] != '@' ? [word] : phrases.GetValueOrDefault(word) ?? throw Fault($"there is no phrase {word[1..]}"))];
            AddTune(chords.Count > 0 ? voice : voice with { To = voice.From + BeatsOf(tune) * Beat }, tune);
        }
        else
        {
            AddPattern(voice, words[(i + 1)..]);
        }
    }

    double BeatsOf(string[] tune)
    {
        var (sum, length) = (0d, 1d);
        foreach (var word in tune.Where(word => word != "|"))
            sum += length = Split(word, length).Length;
        return sum;
    }

    void AddTune(Voice voice, IEnumerable<string> words)
    {
        var time = voice.From;
        var length = 1d;
        var tones = Array.Empty<string>();
        foreach (var word in words)
        {
            if (word == "|")
            {
                var bars = (time - partStart) / Beat / Bar;
                if (Math.Abs(bars - Math.Round(bars)) > Rounding)
                    throw Fault($"bar {Math.Ceiling(bars)} of the tune lacks {(Math.Ceiling(bars) - bars) * Bar:0.##} beats");
                continue;
            }

            (var text, length) = Split(word, length);
            var syllable = voice.Instrument.Throat > 0 && text is not ("-" or "_") ? SyllableOf(ref text) : null;
            if (text == "_")
                for (var i = notes.Count - tones.Length; i < notes.Count; i++)
                    notes[i] = notes[i] with { Length = notes[i].Length + length * Beat };
            else
            {
                tones = text == "-" ? [] : text.TrimEnd('!', '\'').Split('+');
                foreach (var tone in tones)
                {
                    var ends = tone.Split('>').Select(PitchOf).ToArray();
                    notes.Add(voice.Play(text, time, length * Beat, ends[0] + voice["shift"], ends[^1] + voice["shift"]) with { Syllable = syllable });
                }
            }

            time += length * Beat;
        }
    }

    string SyllableOf(ref string text)
    {
        if (text.Split('=') is not [var syllable, var tone] || !Speech.IsSyllable(syllable))
            throw Fault($"{text}: those who speak need a syllable, as in ha=a3");
        text = tone;
        return syllable;
    }

    void AddPattern(Voice voice, string[] words)
    {
        var step = voice["step"] * Beat;
        foreach (var (start, duration, chord) in chords)
        {
            var first = (int)Math.Round((start - voice.From) / step);
            var count = (int)Math.Ceiling(duration / step - Rounding);
            for (var i = 0; i < count; i++)
            {
                var time = start + i * step;
                var word = WordAt(i);
                if (time < voice.From - Rounding || time >= voice.To - Rounding || word == "." || (word == "_" && i > 0))
                    continue;

                // An underscore holds the tone before it, until the chord changes.
                for (var k = i; word == "_" && k > i - words.Length; k--)
                    word = WordAt(k - 1);
                var held = 1 + Enumerable.Range(i + 1, count - i - 1).TakeWhile(next => WordAt(next) == "_").Count();
                foreach (var tone in word.TrimEnd('!', '\'').Split('+'))
                {
                    var pitch = voice["near"] >= 0 ? chord.Near(tone, (int)voice["near"], Number) : 12 + voice["octave"] * 12 + (tone == "b" ? chord.Bass : chord.Tone((int)Number(tone)));
                    notes.Add(voice.Play(word, time, Math.Min(held * step, start + duration - time), pitch, pitch));
                }
            }

            string WordAt(int i) => words[((first + i) % words.Length + words.Length) % words.Length];
        }
    }

    /// <summary>How a line's instrument plays; times in seconds.</summary>
    sealed record Voice(Instrument Instrument, Dictionary<string, double> Values, double From, double To)
    {
        public double this[string setting] => Values[setting];

        public Note Play(string word, double start, double length, double pitch, double endPitch)
        {
            var force = this["swell"] < 0 ? this["force"] : double.Lerp(this["force"], this["swell"], Math.Clamp((start - From) / (To - From), 0, 1));
            return new Note(Instrument, start, length * this["short"] * (word.Contains('\'') ? 0.45 : 1), pitch, endPitch, this["volume"] * Instrument.Gain,
                Math.Min(1, force * (word.Contains('!') ? 1.35 : 1)), this["pan"]);
        }
    }

    double PitchOf(string name) => Tone().Match(name) is { Success: true } match
        ? 12 + int.Parse(match.Groups[2].ValueSpan, CultureInfo.InvariantCulture) * 12 + Chord.Pitch(match.Groups[1].Value)
        : throw Fault($"{name} is no note");

    (string Name, double Length) Split(string word, double usual) =>
        word.Split(':') is [var name, var length] ? (name, Number(length)) : (word, usual);

    double Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw Fault($"{text} is no number");

    ContentException Fault(string message) => new(file, line, message);

    [GeneratedRegex("^([a-g][#b]?)([0-9])$")]
    private static partial Regex Tone();
}
