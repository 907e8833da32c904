using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>How far a voyage has come, read from what the server keeps with the avatar.</summary>
public sealed class Voyage(AAvatarCommon avatar)
{
    public const int LastIsland = InitValueDefs.YuanZhengInfoCount - 1;

    /// <summary>Goes on along the road on which the ship lies.</summary>
    public const int Onwards = -1;

    readonly HashSet<int> cleared = [.. avatar.lYuanzhengClearedEnemies];
    readonly OrderedDictionary<int, List<int>> paths = avatar.dYuanzhengPaths;

    public bool HasBegun { get; } = avatar.YuanZhengDifficulty > 0;

    /// <summary>An island or a resting place.</summary>
    public int Point { get; } = avatar.YuanzhengCurPoint;

    /// <summary>What is left of the last throw.</summary>
    public int Steps { get; } = avatar.YuanzhengLastStep;

    public int ThrowsLeft { get; } = Math.Max(avatar.vipData.yuanzhengMoveCount - avatar.YuanzhengDiceCount, 0);

    public bool IsComplete => cleared.Contains(LastIsland);

    /// <summary>Nobody stands in the way where the ship is.</summary>
    public bool IsFree => cleared.Contains(Point);

    public bool CanThrow => HasBegun && !IsComplete && IsFree && Steps < 1;

    public bool IsCleared(int point) => cleared.Contains(point);

    /// <summary>The roads that are known: those that begin or end where the player has won. The lower island comes first.</summary>
    public IEnumerable<(int From, int To)> Roads =>
        from path in paths
        from neighbour in path.Value
        let road = (From: Math.Min(path.Key, neighbour), To: Math.Max(path.Key, neighbour))
        where road.From < road.To && (IsCleared(road.From) || IsCleared(road.To))
        group road by road into roads
        orderby roads.Key
        select roads.Key;

    /// <summary>Where the steps that are left may lead, each with the island to make for.</summary>
    public IReadOnlyDictionary<int, int> Choices =>
        Steps < 1 || IsComplete || !IsFree ? new Dictionary<int, int>()
        : ExpeditionRoads.IsIsland(Point) ? paths.GetValueOrDefault(Point, []).ToDictionary(next => ExpeditionRoads.Walk(Point, Point, next, Steps).Point)
        : new Dictionary<int, int> { [ExpeditionRoads.Walk(Point, avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot, Steps).Point] = Onwards };
}
