/*
 * Runs the duels between guilds and lets officers choose who fights and in which order. A
 * challenge goes through three steps: the first checks it and prepares the bouts, the second only
 * computes them from the tables, and the third checks again and then books the outcome for both
 * guilds. Each guild keeps its own history of duels in guild.Duels, with the bouts and their seeds
 * but not the results. A replay therefore fetches the stored bouts and fights them once more.
 */
using System.Globalization;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCGuildChallengeResult.EResult;

namespace Server.Commands;

/// <summary>Guild against guild: their fighters meet in pairs, in the order that the officers have chosen.</summary>
static class GuildDuels
{
    /// <summary>
    /// Stake is the guild gold that changes hands, Coins what each challenging fighter earns for a
    /// win; a defeat brings half, which is 10.
    /// </summary>
    const int Stake = 15, DuelsKept = 10, Coins = 20;

    /// <param name="Guild">Whose fighters they were.</param>
    sealed record Outcome(string Guild, List<LiveBout> Bouts, List<GCPVPBattleResult> Results);

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGIncludeBattleRequest, GCIncludeBattleResult>((player, request, answer) => IncludeBattle(world, player, request, answer));
        on.On<CGGuildBattleOrderRequest, GCGuildBattleOrderResult>((player, request, answer) => GuildBattleOrder(world, player, request, answer));
        on.On<CGGuildBattleListRequest, GCGuildBattleListResult>((player, _, answer) => GuildBattleList(world, player, answer));
        on.On<CGGuildChallengeRequest, GCGuildChallengeResult, Outcome>(
            (player, request, answer) =>
            {
                answer.eResult = Check(world, player, request, out var guild, out var rival);
                // Without a fight to return, the refusal stays in the answer.
                if (answer.eResult != EResult.Success)
                    return null;
                // A scene that the tables do not know is replaced by their first one.
                var scene = world.Rules.Tables.SceneList.Contains(request.sceneID) ? request.sceneID : world.Rules.Tables.SceneList.First().ID;
                // Zip ends with the shorter side: five fighters against three make three bouts,
                // and the last two of the five do not fight. The seed is drawn here and kept with
                // the bout, because the replay needs the same one.
                List<LiveBout> bouts = [.. world.Guilds.Fighters(guild!).Zip(world.Guilds.Fighters(rival!)).Select(pair => new LiveBout
                {
                    battleReq = Fights.Prepare(pair.First, pair.Second, pair.First.LineUp(InitValueDefs.GuildMateHeroQueueType), scene, InitValueDefs.GuildMateHeroQueueType), seed = world.Random.NextInt64(),
                })];
                // What the fight needs is taken out beforehand, so that the returned step works on
                // tables and bouts and does not reach into guilds that may change meanwhile.
                var (tables, home) = (world.Rules.Tables, guild!.Id);
                return () => new(home, bouts, Fight(tables, bouts));
            },
            (player, request, answer, outcome) =>
            {
                // Meanwhile the guilds may have changed, or the player leads another.
                answer.eResult = Check(world, player, request, out var guild, out var rival);
                // The check passes for whichever guild the player leads now, but the bouts were
                // fought by the members of the earlier one.
                if (answer.eResult == EResult.Success && guild!.Id != outcome.Guild)
                    answer.eResult = EResult.NotSetQueue;
                if (answer.eResult == EResult.Success)
                    End(world, guild!, rival!, outcome, answer);
            });
        // A player without a guild gets an empty history.
        on.On<CGGuildChallengeHistoryRequest, GCGuildChallengeHistoryResult>((player, _, answer) =>
            answer.lHistory = [.. world.Guilds.Of(player)?.Duels.All.Select(static duel => duel.entry!) ?? []]);
        on.On<CGGuildChallengeReplayRequest, GCGuildChallengeReplayResult, List<GCPVPBattleResult>>(
            (player, request, _) =>
            {
                var (tables, guild) = (world.Rules.Tables, world.Guilds.Of(player));
                // The history of the player's own guild leads from the text id to the number, and
                // the number to the stored record. If the guild, the entry or the record is
                // missing, there is nothing to replay and null is returned.
                return guild?.Duels.All.FirstOrDefault(duel => duel.entry!.battleResultID == request.resultID) is { number: var number }
                    && world.Store.FindRecord(guild.Id, Guild.DuelKind, number) is { } stored ? () => Fight(tables, StoredGuildDuel.Decode(stored).bouts) : null;
            },
            static (_, _, answer, results) => answer.lResults = results, isReplay: true);
    }

    static void IncludeBattle(GameWorld world, Player player, CGIncludeBattleRequest request, GCIncludeBattleResult answer)
    {
        (answer.mateID, answer.bRemove, answer.eResult) = (request.mateID, request.bRemove, GCIncludeBattleResult.EResult.NotIn);
        if (GuildOffice.Office(world, player) is not { } guild || !GuildOffice.IsMate(world, guild, request.mateID))
            return;
        var order = guild.State.order;
        // Equal means that the request makes sense: to remove somebody who is in, or to add
        // somebody who is not. Only adding needs a free place. If they differ, whoever is to be
        // removed is not in, or whoever is to be added is in already.
        answer.eResult = order.Contains(request.mateID) == request.bRemove
            ? request.bRemove || order.Count < world.Guilds.Places(guild) ? GCIncludeBattleResult.EResult.Success : GCIncludeBattleResult.EResult.BattleMateFull
            : request.bRemove ? GCIncludeBattleResult.EResult.NotIn : GCIncludeBattleResult.EResult.AlreadyIn;
        if (answer.eResult != GCIncludeBattleResult.EResult.Success)
            return;
        // Remove is false for somebody who is not in the order. After the check above that can
        // only be an addition, so one step serves both.
        if (!order.Remove(request.mateID))
            order.Add(request.mateID);
        // Comes after the change, so that it sees the new order.
        world.Guilds.Measure(guild);
    }

    static void GuildBattleOrder(GameWorld world, Player player, CGGuildBattleOrderRequest request, GCGuildBattleOrderResult answer)
    {
        if (GuildOffice.Office(world, player) is not { } guild)
            return;
        // Officers may only rearrange here. With a, b and c in the order, the list a, b, b has the
        // right length but lacks c, and a, b, c, c is too long; both are turned down.
        answer.bSuccess = request.lMates.Count == guild.State.order.Count && request.lMates.ToHashSet().SetEquals(guild.State.order);
        if (answer.bSuccess)
            guild.State.order = [.. request.lMates];
        // After a refusal too, so the answer shows the order that holds.
        answer.lMates = [.. guild.State.order];
    }

    static void GuildBattleList(GameWorld world, Player player, GCGuildBattleListResult answer)
    {
        const int around = 5;
        if (world.Guilds.Of(player) is not { } guild)
            return;
        var rank = world.Guilds.RankOf(guild);
        // From rank 8 the guilds from rank 3 on pass, and the limit of 11 leaves five on either
        // side. Near the top there are fewer above, and more from below fill the list.
        answer.lGuilds = world.Guilds.Describe(2 * around + 1, (_, other) => other >= rank - around);
    }

    /// <summary>
    /// Changes nothing, as it runs both before and after the fight. Guild and rival may be null on
    /// a refusal but never on success, which is why the callers use them without a further look.
    /// </summary>
    static EResult Check(GameWorld world, Player player, CGGuildChallengeRequest request, out Guild? guild, out Guild? rival)
    {
        (guild, rival) = (world.Guilds.Of(player), world.Guilds.Find(request.guildID));
        return guild is null || rival is null || guild == rival || guild.PostOf(player.Id) != GuildPost.Leader || guild.State.order.Count == 0 || rival.State.order.Count == 0 ? EResult.NotSetQueue
            : Openings.GuildRest(guild.Info.GuildLastChallengeTime, world.Rules.Now) > 0 ? EResult.InCold
            : EResult.Success;
    }

    /// <summary>
    /// Results stand in the order of the bouts. It takes only tables and bouts, so the challenge
    /// and the replay can share it.
    /// </summary>
    static List<GCPVPBattleResult> Fight(GameTables tables, List<LiveBout> bouts) => [.. bouts.Select(bout => Fights.Run(tables, bout.battleReq!, bout.seed))];

    static void End(GameWorld world, Guild guild, Guild rival, Outcome outcome, GCGuildChallengeResult answer)
    {
        // Side A is the challenger, whose fighter goes first into each pair.
        var won = outcome.Results.Count(static result => result.winSide == (int)BATTLE_SIDE.A);
        // More than half is needed: three of five win, while two of four leave the victory to the
        // rival.
        var isWon = won * 2 > outcome.Results.Count;
        // The loser pays no more than it has, but the winner gets the full stake: with 9 in the
        // loser's chest, the change is -9 on one side and 15 on the other.
        var (gain, loss) = (Stake, (int)-Math.Min(Stake, (isWon ? rival : guild).Info.guildGold));
        var now = world.Rules.Now;
        // Only the challenger has to rest; being challenged does not hold up the rival.
        guild.Info.GuildLastChallengeTime = now;
        // Each guild books the duel from its own side, so result, bouts won and change are turned
        // round for the rival.
        Keep(world, guild, rival, outcome, isWon, won, isWon ? gain : loss);
        Keep(world, rival, guild, outcome, !isWon, outcome.Results.Count - won, isWon ? loss : gain);
        // Only the challengers earn coins. They are found by the bouts and not by the guild's
        // order, which may be another by now.
        foreach (var bout in outcome.Bouts)
            world.Touch(bout.battleReq!.avatarIDA).Grant(InitValueDefs.ID_GuildGold, isWon ? Coins : Coins / 2);
        (answer.lResults, answer.winSide, answer.fundChange) = (outcome.Results, (int)(isWon ? BATTLE_SIDE.A : BATTLE_SIDE.B), isWon ? gain : loss);
        (answer.curGuildGold, answer.GuildLastChallengeTime) = (guild.Info.guildGold, now);
    }

    static void Keep(GameWorld world, Guild guild, Guild other, Outcome outcome, bool isWon, int won, int change)
    {
        // Counts on from the last duel and not from how many are kept, as older ones drop out and
        // a number would come twice. Each guild counts for itself, so one duel may have two
        // numbers.
        var number = (guild.Duels.All.LastOrDefault()?.number ?? 0) + 1;
        // Negative for the loser, and limited by End so that the chest does not fall below zero.
        guild.Info.guildGold += change;
        guild.Duels.Put(new()
        {
            number = number,
            bouts = outcome.Bouts,
            entry = new()
            {
                win = isWon, guildName = other.Info.guildName, guildSignID = other.Info.guildSignID, guildLevel = other.Info.guildLevel, battleTime = world.Rules.Now,
                battleResultID = number.ToString(CultureInfo.InvariantCulture), fundChange = change, myWinCount = won, targetWinCount = outcome.Results.Count - won,
            },
        }, DuelsKept);
        // Comes last, when the chest and the history are up to date.
        world.Guilds.TellMembers(guild);
    }
}
