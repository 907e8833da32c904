using Server.Data;

namespace Server.Mines;

/// <summary>A kind of mine.</summary>
public sealed class AMinerData : DataBase
{
    public string minerName { get; init; } = "";
    public string minerDes { get; init; } = "";
    public string minerBg { get; init; } = "";

    /// <summary>The resource that it yields: gold or experience.</summary>
    public int minerType { get; init; }

    /// <summary>How long heroes work there.</summary>
    public int lastHour { get; init; }
    public int lastSeconds { get; init; }

    /// <summary>How long nobody can rob them; the seconds decide.</summary>
    public int protectMinutes { get; init; }
    public int protectSeconds { get; init; }
}

/// <summary>The kinds of mines, by their ids. Whoever runs mines adds them.</summary>
public sealed class AMinerDataLoader : SingletonDataLoader<AMinerDataLoader, AMinerData>;
