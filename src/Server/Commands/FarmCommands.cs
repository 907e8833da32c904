/*
 * Answers the requests to enter, end and rush a farm or training ground. EnterFarm and RushFarm
 * both pass through Check, which only tests, and draw the goods with Goods. Entering stores the
 * reward and the right to extra rewards in a running battle, which EndFarm gets back; RushFarm
 * builds such a battle itself and settles at once. Both ways end in Pay, which hands everything
 * out and raises the daily count that HasExtraRewards reads.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCEnterFarmResult.EResult;

namespace Server.Commands;

/// <summary>
/// Farms bring goods on some days of the week, training grounds bring coins for each enemy that falls. The first wins of a
/// day bring more; how many of them depends on the VIP level.
/// </summary>
static class FarmCommands
{
    /// <summary>
    /// Both the rating that allows rushing and the one that a rush records.
    /// </summary>
    const int ThreeStars = 3;

    public static void Register(CommandTable on)
    {
        on.On<CGEnterFarmRequest, GCEnterFarmResult>(EnterFarm);
        on.On<CGEndFarmRequest, GCEndFarmResult>(EndFarm);
        on.On<CGRushFarmRequest, GCRushFarmResult>(RushFarm);
    }

    static void EnterFarm(Player player, CGEnterFarmRequest request, GCEnterFarmResult answer)
    {
        player.GiveUp();
        answer.eResult = Check(player, request.farmID, out var farm);
        answer.HasExtraRewards = farm is not null && HasExtraRewards(player, farm);
        // Told even when entry is refused, as long as the farm exists, so the player can see what
        // it would bring.
        answer.reward = farm is null ? new() : Goods(player, farm, answer.HasExtraRewards);
        if (answer.eResult != EResult.Success)
            return;
        var teams = (farm as ZOR_Data_PVEStageFarmEndless)?.allowTeamCount ?? 1;
        // Success from Check means that farm is not null. The right to extra rewards is fixed
        // here, so the count at the end of the fight does not matter.
        player.Begin(BattleMode.Farm, farm!.id, [answer.reward], request.heroes, farm.EnterEnergy, farm.WinEnergy, teams: teams, hasExtraRewards: answer.HasExtraRewards);
    }

    static void EndFarm(Player player, CGEndFarmRequest request, GCEndFarmResult answer)
    {
        var farm = Find(player, request.farmID);

        // A lost training is paid for the enemies who fell.
        var isWon = farm is not null && (request.star > 0 || farm is ZOR_Data_PVEStageFarmEndless && (request.monsterKilledGroup > 0 || request.monsterKilledInLastScene > 0));
        answer.bSuccess = player.End(BattleMode.Farm, request.farmID, isWon, battle =>
        {
            // A lost training with some kills gets its coins but is not recorded as cleared.
            if (request.star > 0)
                player.Clear(farm!.id, request.star);
            Pay(player, farm!, battle, farm is ZOR_Data_PVEStageFarmEndless ground
                ? TrainingGrounds.Coins(ground, request.monsterKilledGroup, request.monsterKilledInLastScene, battle.hasExtraRewards)
                : 0);
        })?.isWon ?? false;
    }

    static void RushFarm(Player player, CGRushFarmRequest request, GCRushFarmResult answer)
    {
        player.GiveUp();
        // The arms are tried from the top, so the ticket is paid only after the other checks and
        // the three stars have passed. Other refusals from Check go through unchanged.
        answer.eResult = Check(player, request.farmID, out var farm) switch
        {
            EResult.Success when player.Stages[request.farmID] is not { levelStar: ThreeStars } => EResult.NotThrough,
            EResult.Success when !player.Pay(InitValueDefs.RushLevelItem, 1) => EResult.NotEnoughTicket,
            var result => result,
        };
        if (answer.eResult != EResult.Success)
            return;
        // Asked before Pay, which raises the count this depends on.
        var hasExtra = HasExtraRewards(player, farm!);
        // Both parts of the energy are taken at once, as no battle is begun that could take them.
        player.Avatar.Energy -= farm!.EnterEnergy + farm.WinEnergy;
        player.Clear(farm.id, ThreeStars);

        // Only the client knows whom the player sends to farms, so the usual team learns from it.
        var battle = new RunningBattle { id = farm.id, rewards = [Goods(player, farm, hasExtra)], heroes = player.Avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType), hasExtraRewards = hasExtra };
        var items = Pay(player, farm, battle, farm is ZOR_Data_PVEStageFarmEndless ground ? TrainingGrounds.AllCoins(ground, hasExtra) : 0);

        // Training grounds name the bonus beside it.
        var exp = farm is ZOR_Data_PVEStageFarmEndless ? farm.SucExp : ACommonUtils.Raise(farm.SucExp, player.Avatar.MultiExp);
        answer.lRewares = [.. items, new() { contentID = InitValueDefs.ID_EXP, num = exp }];
    }

    static IFarmRow? Find(Player player, int id) => player.Avatar.Rules.Items.OnGetFarmData(id) as IFarmRow;

    static EResult Check(Player player, int id, out IFarmRow? farm)
    {
        var avatar = player.Avatar;
        farm = Find(player, id);
        // The first failing test names the result. The row's difficulty serves as the lowest
        // level, and the energy must cover entering and winning together, though nothing is taken
        // here.
        return farm is null || !avatar.IsReached(farm) ? EResult.PreStageNotThrough
            : avatar.Level < farm.difficulty || !avatar.IsBuilt(BuildingType.Pagoda) ? EResult.LowLevel
            : !Openings.IsFarmOpen(farm.validTimes, avatar.Rules.Clock.Now) ? EResult.NotValidDay
            : avatar.Energy < farm.EnterEnergy + farm.WinEnergy ? EResult.NotEnoughEnergy
            : EResult.Success;
    }

    /// <summary>
    /// With a limit of 2, counts 0 and 1 still bring more, and 2 does not. Farms of the same type
    /// share one count.
    /// </summary>
    static bool HasExtraRewards(Player player, IFarmRow farm) => player.Avatar.OnGetDailyFarmRewardCount(farm.farmType) < player.Avatar.MostExtraRewards((FarmType)farm.farmType);

    /// <summary>Entering again does not bring other goods; only a win does.</summary>
    static ItemInfo Goods(Player player, IFarmRow farm, bool hasExtra)
    {
        var items = player.Avatar.Rules.Items;
        var row = (ZOR_Data_Base)farm;
        var (least, most) = (items.OnGetFarmRandomItemMin(row), items.OnGetFarmRandomItemMax(row));
        // The draw depends on the farm, the wins so far and the day, so asking again gives the
        // same number. The + 1 lets the highest amount come up: 3 and 5 give 3 to 5. A maximum
        // below the minimum gives just the minimum.
        var count = player.DrawFor(farm.id, player.Stages[farm.id]?.completeCount ?? 0, player.Avatar.Rules.Clock.DaysFromBegin()).Next(least, Math.Max(least, most) + 1);
        // Only ordinary farms multiply their goods: 4 with a boost of 2 makes 8, and a boost of 0
        // leaves 4. Training grounds get their extra through the coins instead.
        return new() { contentID = farm.reward, num = hasExtra && farm is ZOR_Data_PVEStageFarm ? count * Math.Max(items.OnGetFarmBoostReward(row), 1) : count };
    }

    /// <returns>All that the player gets besides experience.</returns>
    static List<ItemInfo> Pay(Player player, IFarmRow farm, RunningBattle battle, int coins)
    {
        // Training grounds pay the coins counted from the kills in place of the reward stored at
        // entry.
        List<ItemInfo> items = farm is ZOR_Data_PVEStageFarmEndless ? [new() { contentID = InitValueDefs.ID_GOLD, num = coins }] : [.. battle.rewards];
        if (battle.hasExtraRewards)
        {
            items.AddRange(Rewards.List(farm.extraRewards));
            // Only a win that brought more uses up one of the day's extra rewards.
            player.Avatar.OnSetDailyFarmRewardCount(farm.farmType, player.Avatar.OnGetDailyFarmRewardCount(farm.farmType) + 1);
        }

        player.Win(farm.SucExp, farm.SucHeroExp, battle.heroes, items);

        // As on the map, the bonus is told beside the coins and not among them.
        player.Grant(InitValueDefs.ID_GOLD, ACommonUtils.Raise(coins, player.Avatar.MultiGold) - coins);
        return items;
    }
}
