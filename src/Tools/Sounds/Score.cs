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
}

/// <summary>Repeats from side to side.</summary>
public readonly record struct Echo(double Delay, double Feedback, double Share);

/// <summary>Pitches are semitones as in MIDI, 69 being 440 Hz. Force from 0 to 1, pan from -1 to 1.</summary>
public sealed record Note(Instrument Instrument, double Start, double Length, double Pitch, double EndPitch, double Volume, double Force, double Pan)
{
    /// <summary>What is spoken on this pitch.</summary>
    public string? Syllable { get; init; }
}
