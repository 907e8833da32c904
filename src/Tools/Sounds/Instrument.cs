namespace Tools.Sounds;

/// <summary>A row of instruments.json. Times in seconds, "rates" are the share lost in a second as in exp(-rate * time).</summary>
public sealed record Instrument
{
    /// <summary>Of the sound bank; what follows is for those that are made up.</summary>
    public string? Preset { get; init; }

    /// <summary>The one drum of a kit that this is.</summary>
    public int Key { get; init; }

    /// <summary>Brings instruments of the bank to the same loudness.</summary>
    public double Gain { get; init; } = 1;

    /// <summary>Strength of each overtone, the ground tone first.</summary>
    public double[] Tones { get; init; } = [1];

    /// <summary>How fast the overtones fade before the ground tone does: plucked and struck things turn soft.</summary>
    public double Dull { get; init; }

    public double Attack { get; init; } = 0.005;

    /// <summary>How fast a held note fades; 0 for blown and bowed instruments.</summary>
    public double Fade { get; init; }

    public double Release { get; init; } = 0.1;

    /// <summary>In semitones, five and a half times a second, once a note has lasted a little.</summary>
    public double Vibrato { get; init; }

    /// <summary>Cents between two voices that play together.</summary>
    public double Chorus { get; init; }

    /// <summary>Share of noise, which sounds around the note's pitch.</summary>
    public double Noise { get; init; }

    /// <summary>Width of the noise: 0.05 whistles, 1 hisses.</summary>
    public double Width { get; init; } = 0.5;

    /// <summary>Semitones above the note from which it drops at its start, as a drum's skin does.</summary>
    public double Drop { get; init; }

    public double DropRate { get; init; } = 30;

    /// <summary>A second tone of this ratio bends the first, for bells and metal.</summary>
    public double BellRatio { get; init; }

    public double BellDepth { get; init; }
    public double BellFade { get; init; } = 3;

    /// <summary>For those who speak: how short the throat is, 1 for a grown man and more for smaller people. None for things.</summary>
    public double Throat { get; init; }
}
