using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCArenaChallengeResult.EResult;

namespace Server.Commands;

/// <summary>Battles for a place on the ladder. The server fights them out; against those below, clients fight for coins only.</summary>
static class ArenaCommands
{
    const int OpponentsAbove = 6, OpponentsBelow = 3;
    const int MostListed = 100;
    const int LogsKept = 15;
    const int TopLogs = 10;
    const int WinRow = 5, LossRow = 6;
    const int ColdTimePrice = 10;
    const int PassPoints = 10;

    /// <param name="Number">Of the log.</param>
    /// <param name="Seed">With which the battle can be fought again. Nobody can tell it beforehand.</param>
    sealed record Fight(int Number, long Seed, CGPVPBattleRequest Battle, GCPVPBattleResult Result);

    public static void Register(CommandTable on, GameWorld world)
    {
        var topLogs = new Dictionary<EBracket, List<PktAreneLog>>();

        on.On<CGSelectArenaListRequest, GCSelectArenaListResult>((player, request, answer) =>
        {
            world.Ladder.Enter(player);
            var (bracket, rank) = (player.Avatar.Bracket, player.Avatar.BracketRank);
            var (first, last) = request.targetRank > 0
                ? (request.targetRank, (int)Math.Min((long)request.targetRank + Math.Clamp(request.rankCount, 1, MostListed) - 1, int.MaxValue))
                : (rank - OpponentsAbove, rank + OpponentsBelow);
            answer.lArenaInfo = [.. world.Ladder[bracket].Take((Math.Max(first, 1) - 1)..last).Where(id => id != player.Id).Select(id => Describe(player, world.Find(id)))];
            (answer.myRank, answer.bracket, answer.avatarID) = (rank, (int)bracket, player.Id);
        });
        on.On<CGOnlineRegisterRequest, GCOnlineRegisterResult>((_, _, _) => { });
        var lastFight = 0;
        on.On<CGArenaChallengeRequest, GCArenaChallengeResult, Fight>(
            (player, request, answer) =>
            {
                answer.eResult = Check(world, player, request, out var other);
                Place(player, answer);
                if (answer.eResult != EResult.Success)
                    return null;
                var (tables, battle) = (world.Rules.Tables, Fights.Prepare(player, other!, InitValueDefs.ArenaHeroQueueType, request.sceneID));
                var number = lastFight = new[] { (int)world.Rules.Now, lastFight + 1, LastLog(player) + 1, LastLog(other!) + 1 }.Max();
                var seed = world.Random.NextInt64();
                return () => new(number, seed, battle, Fights.Run(tables, battle, seed));
            },
            (player, request, answer, fight) =>
            {
                // Meanwhile somebody else may have taken the place.
                answer.eResult = Check(world, player, request, out var other);
                if (answer.eResult == EResult.Success && other!.Id != fight.Battle.avatarIDB)
                    answer.eResult = EResult.SystemError;
                if (answer.eResult == EResult.Success)
                    End(world, player, other!, fight, request.rank, answer, topLogs);
                Place(player, answer);
            });
        on.On<CGArenaLogRequest, GCArenaLogResult>((player, _, answer) => (answer.lLogs, answer.avatarID) = ([.. player.ArenaLogs.All], player.Id));
        on.On<CGArenaLogDetailRequest, GCArenaLogDetailResult, GCPVPBattleResult>(
            (player, request, _) =>
            {
                var tables = world.Rules.Tables;
                return player.ArenaBattles[request.arenaLogID] is { battleReq: { } battle, seed: var seed } ? () => Fights.Run(tables, battle, seed) : null;
            },
            (_, _, answer, result) => answer.result = result);
        on.On<CGGetBracketTopLogsRequest, GCGetBracketTopLogsResult>((player, _, answer) => answer.lLogs = topLogs.GetValueOrDefault(player.Avatar.Bracket, []));
        on.On<CGBuyArenaCountRequest, GCBuyArenaCountResult>((player, _, answer) =>
        {
            var avatar = player.Avatar;
            answer.eResult = avatar.ArenaDailyLastBoughtChallengeCount < 1 ? GCBuyArenaCountResult.EResult.LowVip
                : !player.Pay(world.Rules.Items.GetRefreshTicketID(), 1) ? GCBuyArenaCountResult.EResult.NotEnoughMoney
                : GCBuyArenaCountResult.EResult.Success;
            if (answer.eResult == GCBuyArenaCountResult.EResult.Success)
                (avatar.ArenaDailyBoughtChallengeCount, avatar.ArenaDailyChallengeCount) = (avatar.ArenaDailyBoughtChallengeCount + 1, 0);
        });
        on.On<CGClearArenaColdTimeRequest, GCClearArenaColdTimeResult>((player, _, answer) =>
        {
            answer.eResult = player.Avatar.vipData.disablePvpTimer == 0 ? GCClearArenaColdTimeResult.EResult.LowVip
                : !player.Pay(InitValueDefs.ID_MONEY, ColdTimePrice) ? GCClearArenaColdTimeResult.EResult.NotEnoughMoney
                : GCClearArenaColdTimeResult.EResult.Success;
            if (answer.eResult == GCClearArenaColdTimeResult.EResult.Success)
                player.Avatar.ArenaDailyChallengeColdEndTime = 0;
        });

        // The client fights against those who stand below, so the outcome moves nobody.
        on.On<CGChallengePvpBeginRequest, GCChallengePvpBeginResult>((player, request, answer) =>
        {
            world.Ladder.Enter(player);
            if (!world.Store.HasAvatar(request.avatarID) || world.Find(request.avatarID) is not { } other || other == player
                || player.Avatar.ArenaChallengeColdTime > 0 || !player.Limit(ParamNameDefs.ArenaDailyChallengeCount, player.Avatar.vipData.pvpReplay))
                return;
            var queue = other.LineUp(InitValueDefs.ArenaHeroQueueType);
            answer.heroes = new()
            {
                lHeroes = other.DescribeTeam(queue, forBattle: true),
                superSkillID = other.Avatar.GetSuperSkillID(queue),
                skillQueue = AAvatarCommon.HeroSkillQueueToString(other.Avatar.GetHeroesSkillsQueue(queue)),
                bEnableHeroesSkillsQueue = other.Avatar.IsHeroesSkillsQueueEnabled(queue),
            };
            answer.rewards = Items(world, WinRow);
            player.Begin(BattleMode.Duel, 0, answer.rewards, []);
        });
        on.On<CGChallengePvpEndRequest, GCChallengePvpEndResult>((player, request, answer) =>
        {
            // Clients report no loss, only the points of the conditions that they won with.
            player.End(BattleMode.Duel, 0, isWon: true, duel =>
            {
                if (request.bonusCount < 1)
                    duel.rewards = Items(world, LossRow);
                player.Grant(duel.rewards);
                player.Count(EDailyTaskType.FightArena);
            });
            answer.rewards = player.Battles[(int)BattleMode.Duel]?.rewards ?? [];
        });
    }

    static EResult Check(GameWorld world, Player player, CGArenaChallengeRequest request, out Player? other)
    {
        var avatar = player.Avatar;
        world.Ladder.Enter(player);
        other = world.Ladder[avatar.Bracket].ElementAtOrDefault(request.rank - 1) is { } id && id != player.Id ? world.Find(id) : null;
        return other is null || !world.Rules.Tables.SceneList.Contains(request.sceneID) ? EResult.SystemError
            : !avatar.OnGetHeroQueue(InitValueDefs.ArenaHeroQueueType).Exists(player.Heroes.ContainsKey) ? EResult.NoHeroInQueue
            : avatar.ArenaChallengeColdTime > 0 ? EResult.InCold
            : avatar.ArenaDailyLastChallengeCount < 1 ? EResult.NoChallengeCount
            : EResult.Success;
    }

    static void Place(Player player, GCArenaChallengeResult answer) =>
        (answer.myRank, answer.myBracket, answer.avatarID) = (player.Avatar.BracketRank, (int)player.Avatar.Bracket, player.Id);

    static void End(GameWorld world, Player player, Player other, Fight fight, int rank, GCArenaChallengeResult answer, Dictionary<EBracket, List<PktAreneLog>> topLogs)
    {
        var avatar = player.Avatar;
        var bracket = avatar.Bracket;
        answer.pvpResult = fight.Result;
        var isWon = fight.Result.winSide == (int)Shared.Battle.BATTLE_SIDE.A;
        var log = Log(player, other, fight.Result, fight.Number);
        foreach (var side in new[] { player, other })
            Keep(side, log, fight);
        if (topLogs.TryAdd(bracket, []) || topLogs[bracket].Count < TopLogs || rank <= TopLogs)
            topLogs[bracket] = [.. topLogs[bracket].TakeLast(TopLogs - 1), log];

        avatar.ArenaDailyChallengeCount++;
        avatar.ArenaDailyChallengeColdEndTime = world.Rules.Now;
        answer.isEnterNewBracket = isWon && world.Ladder.Beat(player, rank);
        answer.rewards = Items(world, isWon ? WinRow : LossRow);
        player.Grant(answer.rewards);
        player.Count(EDailyTaskType.FightArena);
        if (isWon)
            player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore1, PassPoints);
        other.Save(world.Store);
    }

    static int LastLog(Player player) => player.ArenaLogs.All.LastOrDefault()?.logID ?? 0;

    static void Keep(Player player, PktAreneLog log, Fight fight)
    {
        player.ArenaLogs.Put(log);
        player.ArenaBattles.Put(new() { createTime = log.logID, battleReq = fight.Battle, seed = fight.Seed });
        foreach (var old in player.ArenaLogs.All.SkipLast(LogsKept).Select(old => old.logID).ToList())
        {
            player.ArenaLogs.Remove(old);
            player.ArenaBattles.Remove(old);
        }
    }

    static PktAreneLog Log(Player attacker, Player target, GCPVPBattleResult result, int id)
    {
        var (won, lost) = Score(attacker, target);
        var isWon = result.winSide == (int)Shared.Battle.BATTLE_SIDE.A;
        return new()
        {
            logID = id,
            attacker = Describe(target, attacker),
            target = Describe(attacker, target),
            lAttackHeroes = attacker.DescribeTeam(InitValueDefs.ArenaHeroQueueType),
            attackerDeadHeroes = Fights.Fallen(result.finalTeamA),
            targetDeadHeroes = Fights.Fallen(result.finalTeamB),
            myWin = won + (isWon ? 1 : 0),
            myLose = lost + (isWon ? 0 : 1),
            result = new() { sceneID = result.sceneID, winSide = result.winSide },
        };
    }

    /// <summary>How often one has won and lost against another lately.</summary>
    static (int Won, int Lost) Score(Player player, Player other)
    {
        var fights = player.ArenaLogs.All.Where(log => log.attacker?.avatarID == player.Id && log.target?.avatarID == other.Id).ToList();
        var won = fights.Count(log => log.result?.winSide == (int)Shared.Battle.BATTLE_SIDE.A);
        return (won, fights.Count - won);
    }

    static PktArenaInfo Describe(Player player, Player other)
    {
        var (lost, won) = Score(player, other);
        return new()
        {
            avatarID = other.Id,
            avatarName = other.Avatar.AvatarName,
            rank = other.Avatar.BracketRank,
            bracket = (int)other.Avatar.Bracket,
            level = other.Avatar.Level,
            headImage = other.Avatar.HeadImage,
            headImageBorder = other.Avatar.HeadImageBorder,
            lDefenceHeroes = other.DescribeTeam(other.LineUp(InitValueDefs.ArenaHeroQueueType)),
            IsShadow = Ladder.IsGuard(other.Avatar.Bracket, other.Avatar.BracketRank),
            myWin = won,
            myLose = lost,
        };
    }

    public static List<ItemInfo> Items(GameWorld world, int row) =>
        Rewards.List(world.Rules.Tables.RewardConfig.GetElement(row)?.reward ?? []);
}
