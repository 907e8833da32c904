using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>
/// All that sets one kind of battle apart from the others, made by the functions of the folder Modes from what was recorded
/// before the switch of scenes. Nothing else asks which kind of battle it is.
/// </summary>
public sealed record BattlePlan
{
    /// <summary>Sets the fights up one after the other; each runs on a worker and may take its time.</summary>
    public required IReadOnlyList<Func<Fight>> Bouts { get; init; }

    /// <summary>Stage, event, farm, cell or floor: what the result is reported for.</summary>
    public required int StageId { get; init; }

    /// <summary>Rows of SceneList, one for each wave; the last serves the rest. Empty: any place.</summary>
    public IReadOnlyList<int> Places { get; init; } = [];

    public HudLook Hud { get; init; } = new();

    /// <summary>Stars of a won fight, from 1 to 3.</summary>
    public Func<Outcome, int> Grade { get; init; } = static _ => 3;

    /// <summary>Tells the server. Repeated until the scene hears <see cref="SceneAI_BattleAuto.ShowResultPanel"/>; null where nobody waits for it.</summary>
    public Action<Outcome>? Report { get; init; }

    public BattleStories? Stories { get; init; }

    /// <summary>Shown after a win.</summary>
    public IReadOnlyList<ItemInfo> Rewards { get; init; } = [];

    /// <summary>Gold that falls from the enemies of all waves together.</summary>
    public int Gold { get; init; }

    /// <summary>The window that ends the battle.</summary>
    public Func<Outcome, UITYPE> Closing { get; init; } = static outcome => outcome.IsWon ? UITYPE.UI_BattleWin : UITYPE.UI_BattleFail;

    /// <summary>Opens, once the city is there, the screen from which the player came.</summary>
    public Action? Return { get; init; }
}

/// <summary>How a battle ended.</summary>
/// <param name="Stars">0 when it was lost.</param>
/// <param name="Fallen">Heroes of side A who fell; summoned ones do not count.</param>
public sealed record Outcome(BATTLE_SIDE Winner, int Stars, int Fallen, float Seconds, int Wave, GCPVPBattleResult Result)
{
    public bool IsWon => Winner == BATTLE_SIDE.A;
}

/// <summary>Stories before each wave and after the battle, by their ids; 0 for none.</summary>
public sealed record BattleStories(IReadOnlyList<int> Before, IReadOnlyList<int> AfterWin, IReadOnlyList<int> AnimatedAfterWin, int AfterLoss);

/// <summary>What the display offers in one kind of battle.</summary>
public sealed record HudLook
{
    /// <summary>Key under which the chosen speed is kept; null where there is nothing to choose.</summary>
    public string? SpeedKey { get; init; }

    /// <summary>The same for the automatic mode; without a key the player gives no orders.</summary>
    public string? AutoKey { get; init; }

    public bool CanPause { get; init; } = true;
    public bool CanSkip { get; init; }

    /// <summary>Both players with portraits, and the marks of their won rounds.</summary>
    public MatchHeader? Header { get; init; }

    /// <summary>What was dropped is counted.</summary>
    public bool ShowsDrops { get; init; }

    /// <summary>Seconds and stars that a win within them brings, longest first; empty where time does not count.</summary>
    public IReadOnlyList<(float Seconds, int Stars)> StarTimes { get; init; } = [];

    /// <summary>The side that the player commands; it stands where his heads are shown.</summary>
    public BATTLE_SIDE OwnSide { get; init; } = BATTLE_SIDE.A;

    /// <summary>Both teams take orders, and skills and damage are explained.</summary>
    public bool IsTraining { get; init; }
}

public sealed record MatchHeader(MatchPlayer A, MatchPlayer B, int Rounds = 1);

public sealed record MatchPlayer(string Name, int Level, string Portrait, string Frame, string Server = "");
