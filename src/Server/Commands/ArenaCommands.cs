/*
 * Handles the requests about the arena: listing opponents, challenging for a rank, logs, buying
 * further challenges and duels fought by the client. A challenge depends on an earlier list,
 * because SelectArenaList notes in the player's Rivals who stood at which rank and Check compares
 * with that. Check runs before the battle and again before End, which keeps the log, uses up the
 * challenge, moves the ladder and grants the rewards. Duels go through the player's Begin and End
 * instead and leave the ladder alone.
 */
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
    /// <summary>
    /// Rows of the RewardConfig table, used for challenges and for duels.
    /// </summary>
    const int WinRow = 5, LossRow = 6;
    const int ColdTimePrice = InitValueDefs.ArenaRestPrice;
    const int PassPoints = 10;

    /// <param name="Number">Of the log.</param>
    /// <param name="Target">Who is challenged; for a guard's shadow, its owner.</param>
    /// <param name="Seed">With which the battle can be fought again. Nobody can tell it beforehand.</param>
    sealed record Fight(int Number, string Target, long Seed, CGPVPBattleRequest Battle, GCPVPBattleResult Result);

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSelectArenaListRequest, GCSelectArenaListResult>((player, request, answer) => SelectArenaList(world, player, request, answer));
        on.On<CGOnlineRegisterRequest, GCOnlineRegisterResult>((_, _, _) => { });
        var lastFight = 0;
        // The first function checks and returns the battle as a function still to be run, or null
        // if the challenge is refused. The second receives the Fight that came of it. The
        // challenge is not used up before End.
        on.On<CGArenaChallengeRequest, GCArenaChallengeResult, Fight>(
            (player, request, answer) =>
            {
                answer.eResult = Check(world, player, request, out var target);
                Place(player, answer);
                if (answer.eResult != EResult.Success)
                    return null;
                // Tables and line-ups are taken out here, so that the function returned below need
                // not read them from the world or the players.
                var (tables, battle) = (world.Rules.Tables, Fights.Prepare(player, target!, InitValueDefs.ArenaHeroQueueType, request.sceneID));
                // Must come before the battle is run, since the guard's shadow works on the same
                // request that Fights.Run is given.
                if (Ladder.IsGuard(player.Avatar.Bracket, request.rank))
                    world.Guards[player.Avatar.Bracket]?.Defend(battle);
                // The number must exceed the last one given here and the last in both players'
                // logs, even if several battles fall into one second. With the time at 1000,
                // lastFight at 1000 and last logs 990 and 1004, it is 1005.
                var number = lastFight = new[] { (int)world.Rules.Now, lastFight + 1, ArenaFights.LastLog(player) + 1, ArenaFights.LastLog(target!) + 1 }.Max();
                var seed = world.Random.NextInt64();
                return () => new(number, target!.Id, seed, battle, Fights.Run(tables, battle, seed));
            },
            (player, request, answer, fight) =>
            {
                // Meanwhile somebody else may have taken the place.
                answer.eResult = Check(world, player, request, out var target);
                // Check alone would pass if the player has listed the ladder again in the meantime
                // and the rank now belongs to another. The result holds only for the opponent who
                // was fought.
                if (answer.eResult == EResult.Success && target!.Id != fight.Target)
                    answer.eResult = EResult.SystemError;
                if (answer.eResult == EResult.Success)
                    End(world, player, target!, fight, request.rank, answer);
                // Set again after End, so that the answer shows the rank after the battle.
                Place(player, answer);
            });
        on.On<CGArenaLogRequest, GCArenaLogResult>((player, _, answer) => (answer.lLogs, answer.avatarID) = (ArenaFights.Logs(world, player), player.Id));
        on.On<CGArenaLogDetailRequest, GCArenaLogDetailResult, GCPVPBattleResult?>(
            (player, request, _) => ArenaFights.Replay(world, player, request.arenaLogID), (_, _, answer, result) => answer.result = result, isReplay: true);
        on.On<CGGetBracketTopLogsRequest, GCGetBracketTopLogsResult>((player, _, answer) => answer.lLogs = ArenaFights.Best(world, player.Avatar.Bracket));
        on.On<CGBuyArenaCountRequest, GCBuyArenaCountResult>((player, _, answer) => BuyArenaCount(world, player, answer));
        on.On<CGClearArenaColdTimeRequest, GCClearArenaColdTimeResult>((player, _, answer) => ClearArenaColdTime(player, answer));
        on.On<CGChallengePvpBeginRequest, GCChallengePvpBeginResult>((player, request, answer) => ChallengePvpBegin(world, player, request, answer));
        on.On<CGChallengePvpEndRequest, GCChallengePvpEndResult>((player, request, answer) => ChallengePvpEnd(world, player, request, answer));
    }

    static void SelectArenaList(GameWorld world, Player player, CGSelectArenaListRequest request, GCSelectArenaListResult answer)
    {
        // Comes first, because the bracket and rank are read right after it.
        world.Ladder.Enter(player);
        var (bracket, rank) = (player.Avatar.Bracket, player.Avatar.BracketRank);
        var above = Math.Min(OpponentsAbove, rank - 1);
        // At rank 20 the list asks for 10 places from rank 14; at rank 4 only three stand above,
        // so it asks for 7 from rank 1. The player's own entry is left out below. If the client
        // names a rank, its count is held between 1 and 100.
        var (first, count) = request.targetRank > 0 ? (request.targetRank, Math.Clamp(request.rankCount, 1, MostListed)) : (rank - above, above + 1 + OpponentsBelow);
        answer.lArenaInfo = [.. ArenaFights.Describe(world, bracket, first, count).Where(other => other.avatarID != player.Id)];
        // Check accepts a challenge only if the opponent noted here still holds that rank.
        foreach (var rival in answer.lArenaInfo)
            player.Rivals[rival.rank] = rival.avatarID;
        (answer.myRank, answer.bracket, answer.avatarID) = (rank, (int)bracket, player.Id);
    }

    static void BuyArenaCount(GameWorld world, Player player, GCBuyArenaCountResult answer)
    {
        var avatar = player.Avatar;

        // While the player was asked, midnight may have given all challenges back.
        if (avatar.ArenaDailyChallengeCount == 0)
            return;
        // The right to buy is tested before Pay, so a refusal for that reason costs no ticket.
        answer.eResult = avatar.ArenaDailyLastBoughtChallengeCount < 1 ? GCBuyArenaCountResult.EResult.LowVip
            : !player.Pay(world.Rules.Items.GetRefreshTicketID(), 1) ? GCBuyArenaCountResult.EResult.NotEnoughMoney
            : GCBuyArenaCountResult.EResult.Success;
        // Counts the purchase and sets the used challenges back to 0; End counts them up again.
        if (answer.eResult == GCBuyArenaCountResult.EResult.Success)
            (avatar.ArenaDailyBoughtChallengeCount, avatar.ArenaDailyChallengeCount) = (avatar.ArenaDailyBoughtChallengeCount + 1, 0);
    }

    static void ClearArenaColdTime(Player player, GCClearArenaColdTimeResult answer)
    {
        // The rest may have ended by itself meanwhile.
        if (player.Avatar.ArenaChallengeColdTime == 0)
            return;
        // As in BuyArenaCount, the right is tested first, so that Pay is reached only by those who
        // may clear the rest.
        answer.eResult = player.Avatar.vipData.disablePvpTimer == 0 ? GCClearArenaColdTimeResult.EResult.LowVip
            : !player.Pay(InitValueDefs.ID_MONEY, ColdTimePrice) ? GCClearArenaColdTimeResult.EResult.NotEnoughMoney
            : GCClearArenaColdTimeResult.EResult.Success;
        if (answer.eResult == GCClearArenaColdTimeResult.EResult.Success)
            player.Avatar.ArenaDailyChallengeColdEndTime = 0;
    }

    // The client fights against those who stand below, so the outcome moves nobody.
    static void ChallengePvpBegin(GameWorld world, Player player, CGChallengePvpBeginRequest request, GCChallengePvpBeginResult answer)
    {
        world.Ladder.Enter(player);
        // HasAvatar guards Find against ids that the store does not know. Limit comes last and is
        // skipped while a duel is still owed, so a request that fails earlier does not reach it.
        // On refusal the answer goes back without heroes or rewards.
        if (!world.Store.HasAvatar(request.avatarID) || world.Find(request.avatarID) is not { } other || other == player
            || !player.Avatar.IsBuilt(BuildingType.Fortune) || player.Avatar.ArenaChallengeColdTime > 0
            || !player.IsOwed(BattleMode.Duel) && !player.Limit(ParamNameDefs.ArenaDailyChallengeCount, player.Avatar.vipData.pvpReplay))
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
        // The winner's rewards are stored with the duel. ChallengePvpEnd grants them or puts
        // others in their place.
        player.Begin(BattleMode.Duel, 0, answer.rewards, []);
    }

    static void ChallengePvpEnd(GameWorld world, Player player, CGChallengePvpEndRequest request, GCChallengePvpEndResult answer)
    {
        // Clients report no loss, only the points of the conditions that they won with.
        player.End(BattleMode.Duel, 0, isWon: true, duel =>
        {
            // Without bonus points the duel counts as lost: no pass points, and the loser's
            // rewards replace those from the start. This must happen before Grant.
            if (request.bonusCount > 0)
                player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore1, PassPoints);
            else
                duel.rewards = Items(world, LossRow);
            player.Grant(duel.rewards);
            player.Count(EDailyTaskType.FightArena);
        });
        // Read after End, so a replacement made in the function above shows in the answer. If
        // there is no duel, the list is empty.
        answer.rewards = player.Battles[(int)BattleMode.Duel]?.rewards ?? [];
    }

    /// <param name="target">Who is to be challenged; for a guard's shadow, its owner.</param>
    static EResult Check(GameWorld world, Player player, CGArenaChallengeRequest request, out Player? target)
    {
        var avatar = player.Avatar;
        world.Ladder.Enter(player);
        // Ranks count from one. A rank of 0 or beyond the end gives null and so SystemError below.
        var id = world.Ladder[avatar.Bracket].ElementAtOrDefault(request.rank - 1);
        if (id is not null && Ladder.IsGuard(avatar.Bracket, request.rank) && world.Guards[avatar.Bracket] is { } shadow)
            id = shadow.Owner;
        // The opponent must be somebody else and the one last listed at this rank. If B was listed
        // at rank 3 and C stands there now, there is no target.
        target = id is not null && id != player.Id && player.Rivals.GetValueOrDefault(request.rank) == id ? world.Find(id) : null;
        // The first reason that applies is the answer, so a player who is both resting and out of
        // challenges is told InCold.
        return target is null || !avatar.IsBuilt(BuildingType.Fortune) || !world.Rules.Tables.SceneList.Contains(request.sceneID) ? EResult.SystemError
            : !avatar.OnGetHeroQueue(InitValueDefs.ArenaHeroQueueType).Exists(player.Heroes.ContainsKey) ? EResult.NoHeroInQueue
            : avatar.ArenaChallengeColdTime > 0 ? EResult.InCold
            : avatar.ArenaDailyLastChallengeCount < 1 ? EResult.NoChallengeCount
            : EResult.Success;
    }

    static void Place(Player player, GCArenaChallengeResult answer) =>
        (answer.myRank, answer.myBracket, answer.avatarID) = (player.Avatar.BracketRank, (int)player.Avatar.Bracket, player.Id);

    static void End(GameWorld world, Player player, Player target, Fight fight, int rank, GCArenaChallengeResult answer)
    {
        world.Touch(target.Id);
        var avatar = player.Avatar;
        // Kept from before the battle, because Beat can move the player to a new bracket while the
        // log and the guards belong to the old one.
        var bracket = avatar.Bracket;
        answer.pvpResult = fight.Result;
        // The challenger fights on side A.
        var isWon = fight.Result.winSide == (int)Shared.Battle.BATTLE_SIDE.A;
        var log = ArenaFights.Describe(player, target, fight.Result, fight.Number);
        // Keeps the request and the seed beside the result, so that the battle can be fought again
        // for a replay.
        ArenaFights.Keep(world, player, target, log, new() { createTime = fight.Number, battleReq = fight.Battle, seed = fight.Seed }, bracket, rank);

        avatar.ArenaDailyChallengeCount++;
        avatar.ArenaDailyChallengeColdEndTime = world.Rules.Now;
        if (Ladder.IsGuard(bracket, rank))
        {
            if (isWon)
                world.Guards.Pass(bracket, fight.Battle);
            else
                world.Guards.Hold(bracket);
        }

        // Beat is called only after a win, so a loss leaves the ladder as it is.
        answer.isEnterNewBracket = isWon && world.Ladder.Beat(player, rank);
        answer.rewards = Items(world, isWon ? WinRow : LossRow);
        player.Grant(answer.rewards);
        player.Count(EDailyTaskType.FightArena);
        if (isWon)
            player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore1, PassPoints);
    }

    /// <summary>
    /// A row that the table lacks gives an empty list, not an error.
    /// </summary>
    public static List<ItemInfo> Items(GameWorld world, int row) =>
        Rewards.List(world.Rules.Tables.RewardConfig.GetElement(row)?.reward ?? []);
}
