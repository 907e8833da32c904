namespace Tools.Sounds;

/// <summary>A sound as its text file describes it. Times in seconds.</summary>
public sealed record Score
{
    public required double Length { get; init; }

    /// <summary>What rings on at the end is heard at the beginning, so that the sound can repeat without a seam.</summary>
    public bool Loop { get; init; }

    /// <summary>Of the loudest moment, in decibels below the highest level.</summary>
    public required double Loudness { get; init; }

    public required Echo Echo { get; init; }

    /// <summary>Share of the room's answer, and how long it lasts.</summary>
    public required (double Share, double Time) Room { get; init; }

    public required IReadOnlyList<Note> Notes { get; init; }

    /// <summary>How many times it is played, so that nobody hears the same blow twice in a row.</summary>
    public int Takes { get; init; } = 1;

    /// <summary>Which of them this is, from 0.</summary>
    public int Take { get; private init; }

    public IEnumerable<Score> AllTakes => Enumerable.Range(1, Takes - 1).Select(Again).Prepend(this);

    /// <summary>Once more, struck a little differently.</summary>
    Score Again(int take)
    {
        var chance = new Random(take);
        var players = Notes.Select(static note => note.Instrument).Distinct()
            .ToDictionary(static player => player, _ => (Shift: Vary(1.5), Level: Math.Pow(2, Vary(0.5)), Time: Math.Pow(2, Vary(0.3))));
        return this with
        {
            Take = take,
            Notes = [.. Notes.Select(note => players[note.Instrument] is var (shift, level, time)
                ? note with { Pitch = note.Pitch + shift, EndPitch = note.EndPitch + shift, Volume = note.Volume * level, Length = note.Length * time } : note)],
        };

        double Vary(double most) => (chance.NextDouble() * 2 - 1) * most;
    }
}

/// <summary>Repeats from side to side.</summary>
public readonly record struct Echo(double Delay, double Feedback, double Share);

/// <summary>Pitches are semitones as in MIDI, 69 being 440 Hz. Force from 0 to 1, pan from -1 to 1.</summary>
public sealed record Note(Instrument Instrument, double Start, double Length, double Pitch, double EndPitch, double Volume, double Force, double Pan)
{
    /// <summary>What is spoken on this pitch.</summary>
    public string? Syllable { get; init; }
}
