/*
 * Runs the battles of the campaign's stages and of world events, the rushing of stages already
 * mastered, and the purchase of further tries. Enter and EnterWorldEvent check the request, draw
 * the rewards and hand them to player.Begin; End and EndWorldEvent pass the outcome to player.End,
 * whose callback gives those same rewards. Rush has no battle in between, so it takes the energy
 * itself and calls Win directly. Check decides for both Enter and Rush whether a stage may be
 * fought.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>
/// The campaign's stages. The client fights; what a win brings is fixed when the stage is entered and given once,
/// however often the client reports the end.
/// </summary>
static class StageCommands
{
    const int ThreeStars = 3;
    /// <summary>
    /// Caps what one report may add for a combo: 5000 counts as 1000, and a negative number as 0.
    /// </summary>
    const int MostCombos = 1000;
    const int PassPoints = 5;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGEnterLevelRequest, GCEnterLevelResult>(Enter);
        on.On<CGLevelEndRequest, GCLevelEndResult>(End);
        on.On<CGRushLevelRequest, GCRushLevelResult>(Rush);
        on.On<CGBuyLevelCountRequest, GCBuyLevelCountResult>((player, request, answer) => answer.eResult = BuyCount(player, request.levelID));
        on.On<CGSyncComboCountRequest>(CountCombos);
        on.On<CGEnterWorldEventRequest, GCEnterWorldEventResult>((player, request, answer) => EnterWorldEvent(world, player, request, answer));
        on.On<CGEndWorldEventRequest, GCEndWorldEventResult>((player, request, answer) => EndWorldEvent(world, player, request, answer));
    }

    static void EnterWorldEvent(GameWorld world, Player player, CGEnterWorldEventRequest request, GCEnterWorldEventResult answer)
    {
        player.GiveUp();
        answer.eventID = request.eventID;
        // The event must be among the player's own; a row in the table alone is not enough, and
        // either one missing ends in Failed.
        var row = player.WorldEvents[request.eventID] is null ? null : world.Rules.Tables.PVEWorldEvent.GetElement(request.eventID);
        answer.eResult = row is null ? GCEnterWorldEventResult.EResult.Failed
            : player.Avatar.Energy < row.EnterEnergy + row.WinEnergy ? GCEnterWorldEventResult.EResult.NotEnoughEnergy
            : GCEnterWorldEventResult.EResult.Success;
        if (answer.eResult != GCEnterWorldEventResult.EResult.Success)
            return;

        // Entering again does not bring other goods.
        var random = player.DrawFor(row!.ID, (int)player.WorldEvents[row.ID]!.StartTime);
        // Next leaves out its upper bound, hence the + 1: with 2 and 4 it draws from Next(2, 5),
        // so 4 can come up. Each item gets a draw of its own.
        answer.rewards = [.. row.rewardIDs.Select(item => new ItemInfo { contentID = item, num = random.Next(row.minnumber, row.maxnumber + 1) })];
        // The battle keeps the rewards the client has just been shown, and EndWorldEvent grants
        // them from there. Both energy costs go along, as the check above has only compared them.
        player.Begin(BattleMode.Event, row.ID, answer.rewards, player.Avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType), row.EnterEnergy, row.WinEnergy);
    }

    static void EndWorldEvent(GameWorld world, Player player, CGEndWorldEventRequest request, GCEndWorldEventResult answer)
    {
        answer.eventID = request.eventID;
        var row = world.Rules.Tables.PVEWorldEvent.GetElement(request.eventID);
        // A win needs a known row and at least one star, which is why row! holds inside the
        // callback. The event leaves the player's list there, so EnterWorldEvent no longer finds
        // it.
        var battle = player.End(BattleMode.Event, request.eventID, row is not null && request.starCount > 0, battle =>
        {
            player.WorldEvents.Remove(row!.ID);
            player.Avatar.CompleteWorldEventCount++;
            player.Win(row.SucExp, row.SucHeroExp, battle.heroes, battle.rewards);
        });
        // Both a lost battle and a null one, where End found nothing to finish, are reported as
        // Failed.
        answer.eResult = battle is { isWon: true } ? GCEndWorldEventResult.EResult.Success : GCEndWorldEventResult.EResult.Failed;
    }

    /// <summary>How often skills of two to five heroes came together in a battle.</summary>
    static void CountCombos(Player player, CGSyncComboCountRequest request)
    {
        // The names of parameters are made of this number, so no other may get through.
        foreach (var (combo, count) in request.combos.Zip(request.combosCounts))
            if (combo is >= AAvatarCommon.SmallestCombo and <= AAvatarCommon.LargestCombo)
                player.Avatar.OnAddComboCount(combo, Math.Clamp(count, 0, MostCombos));
    }

    static void Enter(Player player, CGEnterLevelRequest request, GCEnterLevelResult answer)
    {
        // Comes before the checks, so a refused request goes through it as well.
        player.GiveUp();
        answer.levelID = request.levelID;
        answer.eResult = Check(player, request.levelID, 1, out var stage);
        // Only stages with conditions weigh the line-up; its points must reach FilterConditions,
        // and equal is enough.
        if (answer.eResult == GCEnterLevelResult.EResult.Success && AsksForTeam(stage!)
            && player.Avatar.ConditionPoints(player.Avatar.OnGetHeroQueue(player.LineUp(QueueOf(stage!)))) < stage!.FilterConditions)
            answer.eResult = GCEnterLevelResult.EResult.WrongTeam;
        if (answer.eResult != GCEnterLevelResult.EResult.Success)
            return;
        // Drops are worked out once, here. Client and battle get the same list, and End passes on
        // what the battle holds.
        answer.lDrops = Drops(player, stage!);
        player.Begin(BattleMode.Stage, stage!.ID, answer.lDrops, player.Avatar.OnGetHeroQueue(QueueOf(stage)), stage.EnterEnergy, stage.WinEnergy);
    }

    static void End(Player player, CGLevelEndRequest request, GCLevelEndResult answer)
    {
        (answer.levelID, answer.star) = (request.levelID, request.star);
        // An unknown stage gets only its own number and stars back, and no battle is ended.
        if (player.Tables.PVEStage.GetElement(request.levelID) is { } stage)
            player.End(BattleMode.Stage, stage.ID, request.star > 0, battle => Win(player, stage, request.star, battle.heroes, battle.rewards));
    }

    static void Rush(Player player, CGRushLevelRequest request, GCRushLevelResult answer)
    {
        player.GiveUp();
        (answer.levelID, answer.times) = (request.levelID, request.times);
        // The arms are tried from top to bottom. A stage without three stars is NotThrough even if
        // its count is also used up, and Pay stands behind all other refusals, so tickets are
        // taken only when the rush will happen.
        answer.eResult = Check(player, request.levelID, request.times, out var stage) switch
        {
            _ when player.Stages[request.levelID] is not { levelStar: ThreeStars } => GCRushLevelResult.EResult.NotThrough,
            GCEnterLevelResult.EResult.PreLevelLocked => GCRushLevelResult.EResult.NotThrough,
            GCEnterLevelResult.EResult.NotEnoughCount => GCRushLevelResult.EResult.NotEnoughCount,
            GCEnterLevelResult.EResult.NotEnoughEnergy => GCRushLevelResult.EResult.NotEnoughEnergy,
            _ when !player.Pay(InitValueDefs.RushLevelItem, request.times) => GCRushLevelResult.EResult.NotEnoughTicket,
            _ => GCRushLevelResult.EResult.Success,
        };
        if (answer.eResult != GCRushLevelResult.EResult.Success)
            return;
        // Takes the energy for all rounds at once, the same product that Check compared: 3 rounds
        // at 1 + 5 cost 18.
        player.Avatar.Energy -= (stage!.EnterEnergy + stage.WinEnergy) * request.times;
        // Each round is a full win with three stars, so it counts for the daily task and the pass,
        // and has its own list of drops.
        for (var i = 0; i < request.times; i++)
        {
            var drops = Drops(player, stage);
            Win(player, stage, ThreeStars, player.Avatar.OnGetHeroQueue(QueueOf(stage)), drops);
            answer.lRushLevelData.Add(new() { DropItemList = drops, exp = stage.SucExp, gold = stage.SucMoney });
        }

        // The extra drop is multiplied instead of repeated: 2 of an item over 5 rounds make one
        // entry of 10.
        answer.lExtraDrop = Rewards.List(stage.MopUpDropItem, request.times);
        player.Grant(answer.lExtraDrop);
    }

    /// <summary>The day's battles at a stage start anew for a ticket, as often as the VIP level allows.</summary>
    static GCBuyLevelCountResult.EResult BuyCount(Player player, int id)
    {
        // A refill is sold only when the day's battles are used up: with a limit of 3, a player
        // who has fought 2 is told NoNeed.
        if (player.Stages[id] is not { } record || player.Tables.PVEStage.GetElement(id) is not { } stage || record.completeCount < stage.DBattleTimes)
            return GCBuyLevelCountResult.EResult.NoNeed;
        if (record.boughtCount >= player.Avatar.MostBought(stage))
            return GCBuyLevelCountResult.EResult.LowVipLevel;
        // Pay is the last check, since it takes the ticket at once; the record changes only
        // afterwards.
        if (!player.Pay(player.Avatar.Rules.Items.GetRefreshTicketID(), 1))
            return GCBuyLevelCountResult.EResult.NotEnoughMoney;
        (record.completeCount, record.boughtCount) = (0, record.boughtCount + 1);
        player.Stages.Put(record);
        return GCBuyLevelCountResult.EResult.Success;
    }

    /// <summary>
    /// The stage is null only together with PreLevelLocked, and callers rely on that when they
    /// write stage! after a success.
    /// </summary>
    static GCEnterLevelResult.EResult Check(Player player, int id, int times, out ZOR_Data_PVEStage? stage)
    {
        stage = player.Tables.PVEStage.GetElement(id);
        if (stage is null || !player.Avatar.IsOpen(stage))
            return GCEnterLevelResult.EResult.PreLevelLocked;
        // A limit of 0 or int.MaxValue means none. With a limit of 3 and 1 battle fought, 2 more
        // pass and 3 do not. The sum is made as long, so a huge number of times cannot wrap around
        // and slip under the limit.
        if (times < 1 || stage.DBattleTimes is > 0 and < int.MaxValue && (player.Stages[id]?.completeCount ?? 0) + (long)times > stage.DBattleTimes)
            return GCEnterLevelResult.EResult.NotEnoughCount;
        // The product is long too, so many rounds cannot overflow into a small cost.
        return player.Avatar.Energy < (long)(stage.EnterEnergy + stage.WinEnergy) * times ? GCEnterLevelResult.EResult.NotEnoughEnergy : GCEnterLevelResult.EResult.Success;
    }

    /// <summary>
    /// Entries whose item id is zero or less are left out; the other amounts are raised by the
    /// player's MultiDrop.
    /// </summary>
    static List<ItemInfo> Drops(Player player, ZOR_Data_PVEStage stage) =>
        [.. stage.DropItem.Where(drop => drop.field1 > 0).Select(drop => new ItemInfo { contentID = drop.field1, num = ACommonUtils.Raise(drop.field2, player.Avatar.MultiDrop) })];

    /// <summary>
    /// Zero and int.MaxValue both stand for a stage without conditions.
    /// </summary>
    static bool AsksForTeam(ZOR_Data_PVEStage stage) => stage.FilterConditions is > 0 and < int.MaxValue;

    /// <summary>Stages with conditions are fought with a line-up of their own.</summary>
    static int QueueOf(ZOR_Data_PVEStage stage) =>
        AsksForTeam(stage) ? InitValueDefs.ConditionalPVEQueueType : InitValueDefs.PveHeroQueueType;

    /// <summary>
    /// Gives all that a won stage brings, for End and for each round of Rush alike. Energy is not
    /// touched here; the callers see to it.
    /// </summary>
    static void Win(Player player, ZOR_Data_PVEStage stage, int star, IEnumerable<int> heroes, List<ItemInfo> drops)
    {
        var stars = player.Clear(stage.ID, star);

        // Those of a festival go with it.
        if (stage.StageType < (int)StageType.ActivityExplore)
            player.Avatar.TotalStar += stars;
        // Gold is granted apart, because player.Win covers only experience and items.
        player.Grant(InitValueDefs.ID_GOLD, ACommonUtils.Raise(stage.SucMoney, player.Avatar.MultiGold));
        player.Win(stage.SucExp, stage.SucHeroExp, heroes, drops);
        player.Count(EDailyTaskType.WinStage);
        // AddPassPoints grants the 5 points twice, once for this pass and once for the last one.
        player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore2, PassPoints);
    }
}
