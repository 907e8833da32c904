using System.Globalization;
using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>Another player as the lists of the arena and the leaderboards show them, whichever answer told of them.</summary>
/// <param name="Rank">As the server counts.</param>
sealed record Rival(string Id, int Rank, string Name, int Level, string Head, string Frame)
{
    static readonly int[] TeamsOfThree = [0, 1, 2];

    /// <summary>One team, or three.</summary>
    public IReadOnlyList<IReadOnlyList<HeroInfo>> Teams { get; init; } = [];

    /// <summary>Fights won and lost.</summary>
    public (int Won, int Lost) Score { get; init; }

    public EBracket Bracket { get; init; }

    /// <summary>Stands before the way into the next bracket and has no rank of its own.</summary>
    public bool IsGuard { get; init; }

    /// <summary>How often a guard has held.</summary>
    public int Defences { get; init; }

    public static Rival Of(PktArenaInfo player) => new(player.avatarID, player.rank, player.avatarName, player.level, player.headImage, player.headImageBorder)
    {
        Teams = [player.lDefenceHeroes],
        Score = (player.myWin, player.myLose),
        Bracket = (EBracket)player.bracket,
        IsGuard = player.IsShadow,
        Defences = player.defendCount,
    };

    public static Rival Of(RankInfo player) => new(player.avatarID, player.rank, player.avatarName, player.level, player.headImage, player.headImageBorder)
    {
        Teams = player.arena3Heroes.Count > 0 ? TeamsOf(player.arena3Heroes) : [player.lHeroes],
        Score = (player.arenaWin, player.arenaLose),
        Bracket = (EBracket)player.bracket,
        IsGuard = player.IsShadow,
        Defences = player.defendCount,
    };

    public static Rival Of(Arena3v3Cell player) => player.isrobot && Robot(int.TryParse(player.avatarID, NumberStyles.None, CultureInfo.InvariantCulture, out var row) ? row : 0) is { } robot
        ? robot with { Rank = player.rank }
        : new(player.avatarID, player.rank, player.avatarName, player.level, player.headImage, player.headImageBorder) { Teams = TeamsOf(player.lHeroeGroups) };

    /// <summary>The best of the arena of three teams. Ranks that nobody has taken yet belong to the computer's players.</summary>
    public static IEnumerable<Rival> BestOfThree(IReadOnlyList<RankInfo> players)
    {
        const int best = 10;
        return players.Select(Of).Concat(Enumerable.Range(1, best).Where(rank => !players.Any(player => player.rank == rank)).Select(Robot).OfType<Rival>());
    }

    /// <summary>A player of the computer, who is challenged by the number of the rank.</summary>
    static Rival? Robot(int rank) => GameTables.Current.BracketData3v3.GetElement(rank) is not { } row ? null
        : new(rank.ToString(CultureInfo.InvariantCulture), rank, row.ProfileName, row.RobotLevel, row.headImage, row.headImageBorder)
        {
            Teams = [.. new[] { row.Team1, row.Team2, row.Team3 }.Select(static team => team.Select(static place => AClientApis.Robot(GameTables.Current, place.field1, place.field2)).OfType<HeroInfo>().ToList())],
        };

    static IReadOnlyList<IReadOnlyList<HeroInfo>> TeamsOf(List<HeroList> teams) => [.. TeamsOfThree.Select(team => teams.ElementAtOrDefault(team)?.lHeroes ?? [])];
}
