using Shared.Util;

namespace Server.Mines;

/// <summary>A kind of mine.</summary>
public sealed class AMinerData : RandomObject
{
    public int id { get; init; }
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
public sealed class AMinerDataLoader
{
    readonly Dictionary<int, AMinerData> kinds = [];

    public static AMinerDataLoader Instance { get; } = new();

    public void OnAddData(AMinerData data) => kinds.Add(data.id, data);

    public AMinerData? OnGetData(int id) => kinds.GetValueOrDefault(id);

    public void OnClear() => kinds.Clear();
}
