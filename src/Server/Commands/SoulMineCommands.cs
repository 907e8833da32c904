/*
 * Runs the battles of heroes' memories and the dreams that yield resources over time. A battle
 * goes from EnterSoulMineLevel, which fixes its rewards, to EndSoulMineLevel, which gives them
 * after a win. A dream is one record per hero in player.SoulMines, holding its start and its
 * maximum; the amount is computed from the elapsed time whenever it is needed. Gather ends a
 * dream, and SetSoulMineHeroes starts one after gathering the finished one.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>
/// What heroes dream of. Their memories are fought like stages and make the dreams richer; a dream takes twelve hours, and
/// one that is dreamt to its end brings twice as much.
/// </summary>
static class SoulMineCommands
{
    const int ThreeStars = 3;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGEnterSoulMineLevelRequest, GCEnterSoulMineLevelResult>((player, request, answer) => EnterSoulMineLevel(world, player, request, answer));
        on.On<CGEndSoulMineLevelRequest, GCEndSoulMineLevelResult>((player, request, answer) => EndSoulMineLevel(world, player, request, answer));
        on.On<CGReceiveSoulMineRewardRequest, GCReceiveSoulMineRewardResult>((player, request, answer) => ReceiveSoulMineReward(world, player, request, answer));
        on.On<CGSetSoulMineHeroesRequest, GCSetSoulMineHeroesResult>((player, request, answer) => SetSoulMineHeroes(world, player, request, answer));
        // Here a dream may end at any time, without the check that SetSoulMineHeroes makes; the
        // rewards are empty when nothing has been gathered yet.
        on.On<CGAbondonSoulMineGatherRequest, GCAbondonSoulMineGatherResult>((player, request, answer) =>
            (answer.heroID, answer.rewards) = (request.heroID, Gather(player, request.heroID)));
    }

    static void EnterSoulMineLevel(GameWorld world, Player player, CGEnterSoulMineLevelRequest request, GCEnterSoulMineLevelResult answer)
    {
        // This runs before the checks, so a refused request goes through it too.
        player.GiveUp();
        (answer.id, answer.heroes) = (request.id, request.heroes);
        // Entries of zero or less are dropped, so only real heroes count towards the size of the
        // team.
        var team = request.heroes.Where(hero => hero > 0).ToList();
        // The energy has to cover entering and winning together: a scene with 2 and 10 needs 12.
        // An empty AllowedHeroes lets any owned hero fight.
        if (world.Rules.Tables.SoulMine.GetElement(request.id) is not { } scene || player.Avatar.Energy < scene.EnterEnergy + scene.WinEnergy || !player.Avatar.IsReached(scene))
            answer.eResult = GCEnterSoulMineLevelResult.EResult.PreStageNotThrough;
        else if (team.Count is 0 or > InitValueDefs.TeamHeroCount || team.Exists(hero => !player.Heroes.ContainsKey(hero) || scene.AllowedHeroes.Length > 0 && !scene.AllowedHeroes.Contains(hero)))
            answer.eResult = GCEnterSoulMineLevelResult.EResult.InvalidHero;
        else
            player.Begin(BattleMode.SoulMine, scene.ID, Rewards.List(scene.dropItem), team, scene.EnterEnergy, scene.WinEnergy);
    }

    static void EndSoulMineLevel(GameWorld world, Player player, CGEndSoulMineLevelRequest request, GCEndSoulMineLevelResult answer)
    {
        var scene = world.Rules.Tables.SoulMine.GetElement(request.id);
        // The win flag is false when the scene is unknown, and the scene! in the callback relies
        // on that. A null battle counts as no success.
        answer.bSuccess = player.End(BattleMode.SoulMine, request.id, scene is not null && request.star > 0, battle =>
        {
            player.Clear(battle.id, request.star);
            player.Win(scene!.SuccExp, scene.SuccHeroExp, battle.heroes, battle.rewards);
        })?.isWon ?? false;
    }

    static void ReceiveSoulMineReward(GameWorld world, Player player, CGReceiveSoulMineRewardRequest request, GCReceiveSoulMineRewardResult answer)
    {
        answer.id = request.id;
        if (world.Rules.Tables.SoulMine.GetElement(request.id) is { } scene && player.Stages[scene.ID] is { levelStar: ThreeStars } && !player.Avatar.IsSoulMineRewardReceived(scene.ID))
        {
            // The scene is noted as received, which the condition above looks up, so its reward
            // comes once.
            player.Avatar.AddSoulMineReward(scene.ID);
            player.Grant(scene.rewards);
        }
    }

    // A dream that has ended is gathered and dreamt again.
    static void SetSoulMineHeroes(GameWorld world, Player player, CGSetSoulMineHeroesRequest request, GCSetSoulMineHeroesResult answer)
    {
        // Check has to run before Gather, which takes the old record away; a dream still under way
        // is refused and stays as it is.
        answer.eResult = Check(player, request.id);
        if (answer.eResult == GCSetSoulMineHeroesResult.EResult.Success)
        {
            Gather(player, request.id);
            // The maximum is fixed at the start, so a memory cleared later enriches only the next
            // dream.
            player.SoulMines.Put(new() { dataID = request.id, startTime = world.Rules.Now, soulMineMaxCount = Yield(player, request.id), lHeroes = [request.id] });
        }

        // The client takes the record whatever the result, so it always gets the true one.
        answer.info = player.SoulMines[request.id] ?? new() { dataID = request.id };
    }

    /// <summary>
    /// A dream that has ended skips the VIP limit, because the new one takes its place and the
    /// number of dreams stays the same.
    /// </summary>
    static GCSetSoulMineHeroesResult.EResult Check(Player player, int hero) =>
        !player.Heroes.ContainsKey(hero) || player.Avatar.Rules.Items.GetInitialSoulMine(hero) is null ? GCSetSoulMineHeroesResult.EResult.InvalidHero
        : player.SoulMines[hero] is { } running ? Gathered(player, running) < running.soulMineMaxCount ? GCSetSoulMineHeroesResult.EResult.InvalidHero : GCSetSoulMineHeroesResult.EResult.Success
        : player.SoulMines.All.Count >= player.Avatar.vipData.maxSoulMineExploreCount ? GCSetSoulMineHeroesResult.EResult.LowVipLevel
        : GCSetSoulMineHeroesResult.EResult.Success;

    /// <summary>Takes what a dream has brought so far and ends it. No screen tells of it, so the client is asked to.</summary>
    static List<ItemInfo> Gather(Player player, int hero)
    {
        // Take comes first, so the dream ends even when nothing was gathered; the pattern lets
        // only amounts above zero through.
        if (player.SoulMines.Take(hero) is not { } mine || Gathered(player, mine) is not (> 0 and var amount))
            return [];
        // With a maximum of 100, a dream left at 60 brings 60, while a full one brings 100 + 100 =
        // 200.
        if (amount >= mine.soulMineMaxCount)
            amount += mine.soulMineMaxCount;
        // A hero without an initial mine in the tables yields gold.
        var item = player.Avatar.Rules.Items.GetInitialSoulMine(hero)?.resource1 ?? InitValueDefs.ID_GOLD;
        player.Grant(item, amount);
        player.Announce(item, amount);
        return [new() { contentID = item, num = amount }];
    }

    /// <summary>
    /// Counts with one miner, one hero and no multiplier, so only the elapsed time and the record's
    /// maximum make the difference.
    /// </summary>
    static int Gathered(Player player, ExploreInfo mine) =>
        ACommonUtils.Gathered(player.Avatar.Rules.Now - mine.startTime, miners: 1, mine.soulMineMaxCount, heroes: 1, multiplier: 1);

    /// <summary>The most that the hero's cleared memories have shown, or what every dream brings.</summary>
    static int Yield(Player player, int hero) => player.Tables.SoulMine
        .Where(scene => scene.HeroID == hero && !TABLE.IsInvalid(scene.resourceMaxCount1) && player.Stages[scene.ID] is not null).Select(scene => scene.resourceMaxCount1)
        .Append(player.Avatar.Rules.Items.GetInitialSoulMine(hero)?.resourceMaxCount1 ?? 0).Max();
}
