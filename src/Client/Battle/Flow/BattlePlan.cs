using Client.Ui.Formation;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Flow;

/// <summary>
/// All that sets one kind of battle apart from the others, made by its <see cref="BattleRequest"/>. Nothing else asks which kind
/// of battle it is.
/// </summary>
public sealed record BattlePlan
{
    /// <summary>Sets the fights up one after the other; each runs on a worker and may take its time.</summary>
    public required IReadOnlyList<Func<Fight>> Bouts { get; init; }

    /// <summary>Stage, event, farm, cell or floor: what the result is reported for.</summary>
    public int StageId { get; init; } = -1;

    /// <summary>What the player calls the fight, told on the way there.</summary>
    public string Title { get; init; } = "";

    /// <summary>Rows of SceneList, one for each wave, or for each of several bouts; the last serves the rest. Whoever names none meets anywhere.</summary>
    public IReadOnlyList<int> Places { get; init; } = [.. GameTables.Current.SceneList.Select(static place => place.ID).OrderBy(static _ => Random.Shared.Next()).Take(1)];

    public HudLook Hud { get; init; } = new();

    /// <summary>It happens on the server and waits for nobody: it cannot be held, and its time has one speed.</summary>
    public bool IsLive { get; init; }

    /// <summary>Stars of a won fight, from 1 to 3; without it they are counted by who fell.</summary>
    public Func<Outcome, int> Grade { get; init; } = StarConditions.ByFallen;

    /// <summary>Lets the player try once more after a defeat; null where that takes more than a click.</summary>
    public Action? Again { get; init; }

    /// <summary>For what the team panel opens when somebody was missed in a lost team; null where nobody is led there.</summary>
    public FormationRequest? Team { get; init; }

    /// <summary>Whether the player hears of a victory, which a lost battle can be as well.</summary>
    public Func<Outcome, bool> IsVictory { get; init; } = static outcome => outcome.IsWon;

    /// <summary>What the server hears, again and again until <see cref="Answer"/> comes; null where it does not wait for the end.</summary>
    public Func<Outcome, PacketBase>? Report { get; init; }

    /// <summary>The event that says that the server has taken note.</summary>
    public string Answer { get; init; } = "";

    /// <summary>What is told once and has no answer.</summary>
    public Action<Outcome>? Mention { get; init; }

    public BattleStories? Stories { get; init; }

    /// <summary>Shown after a win.</summary>
    public IReadOnlyList<ItemInfo> Rewards { get; init; } = [];

    /// <summary>The same where it depends on the course of the battle.</summary>
    public Func<Outcome, IReadOnlyList<ItemInfo>>? Earnings { get; init; }

    /// <summary>Gold that falls from the enemies of all waves together.</summary>
    public int Gold { get; init; }

    /// <summary>Coins for each enemy who falls, by waves. Where it is empty, chance shares out the gold.</summary>
    public IReadOnlyList<int> Bounties { get; init; } = [];

    /// <summary>Tells those who are waiting that the player leaves in the middle. Where the end is reported, that counts as a defeat.</summary>
    public Action? Abandon { get; init; }

    /// <summary>Whoever leaves is paid for the waves that are over.</summary>
    public bool PaysWaves { get; init; }

    /// <summary>Key of what the pause says that leaving costs.</summary>
    public string LeaveHint { get; init; } = "Battle_LeaveHint";

    /// <summary>Key of what whoever has closed the game in the middle hears of it.</summary>
    public string ClosedNews { get; init; } = "Battle_ClosedLeft";

    /// <summary>The match goes on with another battle, and the score is told first.</summary>
    public Func<bool> GoesOn { get; init; } = static () => false;

    /// <summary>The window that ends the battle.</summary>
    public Func<bool, UITYPE> Closing { get; init; } = static isVictory => isVictory ? UITYPE.UI_BattleWin : UITYPE.UI_BattleFail;

    /// <summary>Nobody has won, and no word is lost about it.</summary>
    public bool EndsSilently { get; init; }

    public WinLook Win { get; init; } = new();

    /// <summary>Opens, once the city is there, the screen from which the player came.</summary>
    public Action? Return { get; init; }
}

/// <summary>How a battle ended.</summary>
/// <param name="Stars">0 when it was lost.</param>
/// <param name="Fallen">Heroes of side A who fell or changed sides; summoned ones do not count.</param>
/// <param name="Seconds">Without the pauses of ultimates, all waves together.</param>
/// <param name="Wave">The last one, from 0.</param>
public sealed record Outcome(BATTLE_SIDE Winner, int Stars, int Fallen, float Seconds, int Wave, GCPVPBattleResult Result)
{
    public bool IsWon => Winner == BATTLE_SIDE.A;

    /// <summary>Enemies of the last wave who have fallen.</summary>
    public int Beaten => Result.finalTeamB.Count(static enemy => enemy.lastHp < 1);

    /// <summary>As the server wants to hear it.</summary>
    public int Grade => IsWon ? Stars : -1;

    /// <summary>What side A has cast; empty where nobody counted.</summary>
    public CastCount Casts { get; init; } = new();

    public bool IsManual { get; init; }

    /// <summary>Battle seconds in a second, as "x1.5".</summary>
    public string Speed { get; init; } = "x1";

    /// <summary>For those who improve the game.</summary>
    internal BattleReport Report => new(
        IsWon, Grade, Result.heroAInit.Count, IsManual, Casts.Ultimates, Casts.Awakenings,
        Casts.Combos.GetValueOrDefault(2), Casts.Combos.GetValueOrDefault(3), Casts.Combos.GetValueOrDefault(4), Casts.Combos.GetValueOrDefault(5));
}

/// <param name="Combos">How often, by the number of skills in a combo.</param>
/// <param name="BestCombo">The most damage that one combo has done.</param>
public sealed record CastCount(int Ultimates, int Awakenings, IReadOnlyDictionary<int, int> Combos, int BestCombo = 0)
{
    public CastCount() : this(0, 0, new Dictionary<int, int>()) { }
}

/// <summary>What the window after a victory tells beside heroes and rewards. What is null has no place there.</summary>
public sealed record WinLook
{
    public int? Gold { get; init; } = 0;
    public int? Exp { get; init; } = 0;

    /// <summary>What every hero learns; null where heroes show no bar.</summary>
    public int? HeroExp { get; init; }

    public bool ShowsStars { get; init; }

    /// <summary>The player's bonus stands beside gold and experience. Elsewhere the experience is told with it.</summary>
    public bool ShowsBonus { get; init; }

    /// <summary>The way back leads to the star chests, and a dot tells when one is full.</summary>
    public bool LeadsToChests { get; init; }

    /// <summary>A line of its own, such as how far a page has been explored.</summary>
    public Func<string>? Remark { get; init; }

    /// <summary>Rank or bracket, before and after.</summary>
    public Func<RankChange?>? Rank { get; init; }

    /// <summary>Leads on to the next fight; null where there is none.</summary>
    public Func<Action?>? Next { get; init; }

    public Action? Again { get; init; }
}

/// <summary>Two pictures or two texts.</summary>
public sealed record RankChange(string Before, string After, bool ArePictures = false);

/// <summary>Stories before each wave and after the battle, by wave and as their ids; 0 for none.</summary>
public sealed record BattleStories(IReadOnlyList<int> Before, IReadOnlyList<int> AfterWin, IReadOnlyList<int> AnimatedAfterWin, IReadOnlyList<int> AfterLoss);

/// <summary>What the display offers in one kind of battle.</summary>
public sealed record HudLook
{
    public string Music { get; init; } = "BattleBGM";

    /// <summary>The piece consists of so many phrases of four bars. Most fights are shorter than it, so each begins with any of them.</summary>
    public int Phrases { get; init; } = 15;

    /// <summary>The waves that a boss leads; they are announced.</summary>
    public IReadOnlyList<int> Bosses { get; init; } = [];

    /// <summary>Key under which the chosen speed is kept; null where there is nothing to keep.</summary>
    public string? SpeedKey { get; init; }

    /// <summary>The speed to begin with, as a place in the list of speeds.</summary>
    public int Speed { get; init; }

    public bool CanChooseSpeed { get; init; }

    /// <summary>The same for the automatic mode.</summary>
    public string? AutoKey { get; init; }

    public bool IsAutomatic { get; init; }

    /// <summary>The player may change between orders and the automatic mode.</summary>
    public bool CanChooseAuto { get; init; }

    /// <summary>Speed and automatic mode are to be seen, in grey, where they cannot be chosen: whoever gives orders in vain learns why.</summary>
    public bool ShowsPace { get; init; }

    public bool CanPause { get; init; } = true;
    public bool CanSkip { get; init; }

    /// <summary>Both players with portraits, and the marks of their won rounds.</summary>
    public MatchHeader? Header { get; init; }

    /// <summary>What was dropped is counted.</summary>
    public bool ShowsDrops { get; init; }

    /// <summary>Seconds and stars that a win within them brings, longest first; empty where time does not count.</summary>
    public IReadOnlyList<(float Seconds, int Stars)> StarTimes { get; init; } = [];

    /// <summary>Key of the text about them, with the seconds left and the stars.</summary>
    public string StarText { get; init; } = "PveBattle_StageCompletionFixedTime";

    /// <summary>The side that the player commands; it stands where his heads are shown.</summary>
    public BATTLE_SIDE OwnSide { get; init; } = BATTLE_SIDE.A;

    /// <summary>Both teams take orders, and skills and damage are explained.</summary>
    public bool IsTraining { get; init; }

    public Lessons Lessons { get; init; }

    /// <summary>A lesson that is given in this fight alone; 0 for none.</summary>
    public int OwnLesson { get; init; }
}

/// <summary>What the display teaches: all about the first steps, or what the player does not know yet, when its moment has come.</summary>
public enum Lessons { None, FirstSteps, AsTheyCome }

/// <param name="WonByA">Rounds that were decided before this battle.</param>
public sealed record MatchHeader(MatchPlayer A, MatchPlayer B, int Rounds = 1, int WonByA = 0, int WonByB = 0);

public sealed record MatchPlayer(string Name, int Level, string Portrait, string Frame, string Server = "");
