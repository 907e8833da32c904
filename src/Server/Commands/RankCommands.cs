using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Boards of the best players, and what else the city asks for when it opens.</summary>
static class RankCommands
{
    const int BoardLength = 100, DuellistsListed = 10;

    // What places players on a board; of equals the stronger comes first. The total order is one of strength alone.
    static readonly Dictionary<ERankType, string?> Boards = new()
    {
        [ERankType.TotalRank] = null,
        [ERankType.PVE] = ParamNameDefs.TotalStar,
        [ERankType.Tower] = ParamNameDefs.TowerFloorScore,
    };

    public static void Register(CommandTable on, GameWorld world)
    {
        var drawn = new Dictionary<ERankType, (int Day, List<RankInfo> Board)>();

        // A board is drawn up once a day, as its countdown says.
        List<RankInfo> Board(int type)
        {
            var (kind, today) = ((ERankType)type, world.Rules.Clock.DaysFromBegin());
            if (!Boards.TryGetValue(kind, out var measure))
                return [];
            if (!drawn.TryGetValue(kind, out var board) || board.Day != today)
            {
                drawn[kind] = board = (today, DrawUp(world, measure));
                world.Seasons.Mark(kind, board.Board);
            }

            return board.Board;
        }

        on.On<CGGetRankRequest, GCGetRankResult>((player, request, answer) => GetRank(world, Board, player, request, answer));

        // How strong the teams are takes a while to work out, and everybody waits meanwhile.
        on.On<CGRealtimeRankRequest, GCGetRankResult>((player, request, answer) =>
            (answer.rankType, answer.lRanks) = (request.rankType, request.rankType == (int)ERankType.RealtimeBattle && player.MayCall() ? Duellists(world, request) : []));
        on.On<CGGetMyRankRequest, GCGetMyRankResult>((player, request, answer) => answer.myRank = request.rankType == (int)ERankType.Arena
            ? player.Avatar.BracketRank
            : Board(request.rankType) is var board && board.Find(entry => entry.avatarID == player.Id) is { rank: var rank } ? rank
            : request.rankType == (int)ERankType.Tower ? FindClimber(world, player, board.Count) : 0);

        on.On<CGMonthHeroRequest, GCMonthHeroResult>((_, _, answer) => answer.heroID = Rewards.MonthHero(world.Rules));

        on.Add<CGCommonRequest>((session, request) => Common(world, session, request));
    }

    static void GetRank(GameWorld world, Func<int, List<RankInfo>> board, Player player, CGGetRankRequest request, GCGetRankResult answer)
    {
        // The city asks for two and honours the leader when only one comes.
        const int leaderAlone = 2;
        answer.rankType = request.rankType;
        if (request.rankType == (int)ERankType.Guild)
        {
            // Leagues are asked for by their number, not by a rank.
            answer.lGuilds = world.Guilds.Describe(Math.Clamp(request.count, 0, BoardLength), (_, rank) => (int)world.Guilds.LeagueOf(rank) == request.targetRank);
            return;
        }

        answer.lRanks = request.rankType == (int)ERankType.Arena
            ? Arena(world, player, request)
            : [.. board(request.rankType).Where(entry => entry.rank >= request.targetRank).Take(request.count == leaderAlone ? 1 : Math.Clamp(request.count, 0, BoardLength))];
    }

    static void Common(GameWorld world, Session session, CGCommonRequest request)
    {
        if (session.Player is not { } player)
            return;
        switch (request.sarg)
        {
            case "levelList":
                session.Push(player.Stages.Describe()!);
                break;
            case "extractmails":
                MailCommands.TakeAll(world, player);
                session.Answer(new GCDeleteAllReadMailResult());
                break;
        }
    }

    /// <summary>A bracket's ranks are those of the moment.</summary>
    static List<RankInfo> Arena(GameWorld world, Player player, CGGetRankRequest request)
    {
        var bracket = Enum.IsDefined((EBracket)request.arg) ? (EBracket)request.arg : player.Avatar.Bracket;
        List<RankInfo> board =
        [
            .. ArenaFights.Describe(world, bracket, request.targetRank, Math.Clamp(request.count, 0, BoardLength)).Select(other => new RankInfo
            {
                avatarID = other.avatarID,
                avatarName = other.avatarName,
                rank = other.rank,
                bracket = other.bracket,
                level = other.level,
                headImage = other.headImage,
                headImageBorder = other.headImageBorder,
                firstHero = other.lDefenceHeroes.FirstOrDefault()?.contentID ?? 0,
                lHeroes = other.lDefenceHeroes,
                arenaWin = other.myWin,
                arenaLose = other.myLose,
                IsShadow = other.IsShadow,
                defendCount = other.defendCount,
            }),
        ];
        if (bracket == player.Avatar.Bracket)
            foreach (var other in board)
                player.Rivals[other.rank] = other.avatarID;
        world.Seasons.Mark((int)bracket, board);
        return board;
    }

    /// <summary>The highest bracket of live matches, with the teams that fight there.</summary>
    static List<RankInfo> Duellists(GameWorld world, CGRealtimeRankRequest request)
    {
        var first = Math.Max(request.targetRank, 1);
        List<RankInfo> board =
        [
            .. world.Ladder.Duels.Members.Skip(first - 1).Take(Math.Clamp(request.count, 0, DuellistsListed)).Select(world.Find).Select((player, i) =>
            {
                var entry = Describe(player.Card);
                (entry.rank, entry.bracket, entry.lHeroes) = (first + i, (int)ERealtimeBattleBracket.B1_Highest, world.Hall.Team(player));
                return entry;
            }),
        ];
        world.Seasons.Mark(Ladder.DuelBoard, board);
        return board;
    }

    static List<RankInfo> DrawUp(GameWorld world, string? measure)
    {
        // The strong fill up what is free.
        List<(string Id, long Value)> best =
        [
            .. measure switch { null => [], ParamNameDefs.TowerFloorScore => Climbers(world), _ => world.Store.FindHighest(measure, BoardLength) },
            .. world.Store.FindHighest(ParamNameDefs.Level, BoardLength).Select(player => (player.Id, 0L)),
        ];
        var entries = best.DistinctBy(player => player.Id).Take(BoardLength).Select(player => (Entry: Describe(world.Look(player.Id)), player.Value))
            .OrderByDescending(player => player.Value).ThenByDescending(player => player.Entry.lHeroes.Sum(hero => (long)hero.fightPower)).Select(player => player.Entry).ToList();
        foreach (var (place, entry) in entries.Index())
            (entry.rank, entry.bracket) = (place + 1, (int)world.Ladder.PlaceOf(entry.avatarID).Bracket);
        return entries;
    }

    /// <summary>Where scores in the tower of this month begin, and those of the neighbours, who live there.</summary>
    static int[] FirstScores(GameWorld world) => [TowerCommands.FirstScore(world.Rules.Clock), 0];

    /// <summary>The rank of somebody who climbs below the end of the board; 0 for who has not begun, or where counting would hold up the others.</summary>
    static int FindClimber(GameWorld world, Player player, int listed)
    {
        const int most = 10_000;
        var floor = player.Avatar.TowerFloorScore - TowerCommands.FirstScore(world.Rules.Clock);
        if (floor < 1)
            return 0;
        var ahead = FirstScores(world).Sum(first => world.Store.Count(ParamNameDefs.TowerFloorScore, most, first + floor + 1, first + TowerCommands.ScoresOfMonth - 1));
        return ahead < most ? Math.Max(listed, ahead) + 1 : 0;
    }

    /// <summary>Who is highest in the tower of this month.</summary>
    static IEnumerable<(string Id, long Value)> Climbers(GameWorld world) => FirstScores(world)
        .SelectMany(first => world.Store.FindHighest(ParamNameDefs.TowerFloorScore, BoardLength, first + 1, first + TowerCommands.ScoresOfMonth - 1)
            .Select(player => (player.Id, Value: player.Value - first)))
        .OrderByDescending(static player => player.Value);

    public static RankInfo Describe(CaptainCard player) => new()
    {
        avatarID = player.avatarID,
        avatarName = player.name,
        headImage = player.headImage,
        headImageBorder = player.headImageBorder,
        level = player.level,
        firstHero = player.Team().FirstOrDefault()?.contentID ?? 0,
        lHeroes = player.Team(),
        TowerTotalTime = player.towerTime,
    };
}
