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
    readonly List<(double Start, double Length, Chord Chord)> chords = [];
    readonly List<(int Line, string[] Words)> voices = [];
    readonly Dictionary<string, double[]> settings = [];
    readonly List<Note> notes = [];
    int line;

    ScoreReader(string file, IReadOnlyDictionary<string, Instrument> instruments) => (this.file, this.instruments) = (file, instruments);

    /// <summary>Seconds of a beat.</summary>
    double Beat => 60 / Setting("tempo", 60)[0];

    double Bar => Setting("bar", 4)[0];

    public static Score Read(ContentFolder content, string path, IReadOnlyDictionary<string, Instrument> instruments) =>
        new ScoreReader(content.Named(path), instruments).Read(File.ReadLines(path));

    Score Read(IEnumerable<string> lines)
    {
        foreach (var text in lines)
        {
            line++;
            var words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || text.StartsWith('#'))
                continue;
            if (char.IsWhiteSpace(text[0]) && voices.Count > 0)
                voices[^1] = (voices[^1].Line, [.. voices[^1].Words, .. words]);
            else if (words[0] == "chords")
                AddChords(words[1..]);
            else if (words[0] is "tempo" or "bar" or "loop" or "loudness" or "echo" or "room" or "length")
                settings[words[0]] = [.. words.Skip(1).Select(Number)];
            else
                voices.Add((line, words));
        }

        foreach (var (start, words) in voices)
        {
            line = start;
            AddVoice(words);
        }

        if (notes.Count == 0)
            throw Fault("nothing sounds here");
        var echo = Setting("echo", 0.5, 0, 0);
        return new Score
        {
            Length = settings.TryGetValue("length", out var length) ? length[0] * Beat
                : chords.Count > 0 ? chords[^1].Start + chords[^1].Length
                : notes.Max(note => note.Start + note.Length),
            Loop = settings.ContainsKey("loop"),
            Loudness = Setting("loudness", -18)[0],
            Echo = new Echo(echo[0] * Beat, echo[1], echo[2]),
            Room = Setting("room", 0.12)[0],
            Notes = notes,
        };
    }

    double[] Setting(string name, params double[] usual) => settings.GetValueOrDefault(name, usual);

    void AddChords(string[] words)
    {
        var start = chords.Count > 0 ? chords[^1].Start + chords[^1].Length : 0;
        foreach (var word in words.Where(word => word != "|"))
        {
            var (name, length) = Split(word, Bar);
            chords.Add((start, length * Beat, Chord.Parse(name) ?? throw Fault($"{name} is no chord")));
            start += length * Beat;
        }
    }

    /// <summary>An instrument, how it plays, then "tune" with notes or "pattern" with tones of the chords.</summary>
    void AddVoice(string[] words)
    {
        if (!instruments.TryGetValue(words[0], out var instrument))
            throw Fault($"there is no instrument {words[0]}");

        var values = new Dictionary<string, double> { ["volume"] = 0.5, ["pan"] = 0, ["from"] = 0, ["to"] = double.MaxValue, ["octave"] = 4, ["step"] = 0.5 };
        var i = 1;
        for (; i + 1 < words.Length && words[i] is not ("tune" or "pattern"); i += 2)
            values[values.ContainsKey(words[i]) ? words[i] : throw Fault($"{words[i]} is no setting of a voice")] = Number(words[i + 1]);
        if (i >= words.Length - 1)
            throw Fault("a voice needs a tune or a pattern");

        if (words[i] == "tune")
            AddTune(instrument, values, words[(i + 1)..]);
        else
            AddPattern(instrument, values, words[(i + 1)..]);
    }

    void AddTune(Instrument instrument, Dictionary<string, double> values, string[] words)
    {
        var time = values["from"] * Beat;
        var length = 1d;
        foreach (var word in words)
        {
            if (word == "|")
            {
                var bars = (time / Beat - values["from"]) / Bar;
                if (Math.Abs(bars - Math.Round(bars)) > Rounding)
                    throw Fault($"bar {Math.Ceiling(bars)} of the tune lacks {(Math.Ceiling(bars) - bars) * Bar:0.##} beats");
                continue;
            }

            (var tones, length) = Split(word, length);
            if (tones != "-")
                foreach (var tone in tones.TrimEnd('!').Split('+'))
                {
                    var ends = tone.Split('>').Select(PitchOf).ToArray();
                    notes.Add(new Note(instrument, time, length * Beat, ends[0], ends[^1], Volume(values, tones), values["pan"]));
                }

            time += length * Beat;
        }
    }

    void AddPattern(Instrument instrument, Dictionary<string, double> values, string[] words)
    {
        var step = values["step"] * Beat;
        var (from, to) = (values["from"] * Beat, values["to"] * Beat);
        foreach (var (start, duration, chord) in chords)
        {
            var first = (int)Math.Round((start - from) / step);
            var count = (int)Math.Ceiling(duration / step - Rounding);
            for (var i = 0; i < count; i++)
            {
                var time = start + i * step;
                if (time < from - Rounding || time >= to - Rounding || WordAt(i) is "." or "_")
                    continue;

                // An underscore holds the tone before it.
                var held = 1 + Enumerable.Range(i + 1, count - i - 1).TakeWhile(next => WordAt(next) == "_").Count();
                foreach (var tone in WordAt(i).TrimEnd('!').Split('+'))
                {
                    var pitch = 12 + values["octave"] * 12 + (tone == "b" ? chord.Bass : chord.Tone((int)Number(tone)));
                    notes.Add(new Note(instrument, time, held * step, pitch, pitch, Volume(values, WordAt(i)), values["pan"]));
                }
            }

            string WordAt(int i) => words[(first + i) % words.Length];
        }
    }

    static double Volume(Dictionary<string, double> values, string word) => values["volume"] * (word.EndsWith('!') ? 1.35 : 1);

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
