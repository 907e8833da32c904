using Server.World;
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

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGEnterLevelRequest, GCEnterLevelResult>((player, request, answer) => Enter(player, request, answer));
        on.On<CGLevelEndRequest, GCLevelEndResult>((player, request, answer) => End(player, request, answer));
        on.On<CGRushLevelRequest, GCRushLevelResult>((player, request, answer) => Rush(player, request, answer));
        on.On<CGBuyLevelCountRequest, GCBuyLevelCountResult>((player, request, answer) => answer.eResult = BuyCount(player, request.levelID));
        on.On<CGEnterWorldEventRequest, GCEnterWorldEventResult>((player, request, answer) =>
        {
            answer.eventID = request.eventID;
            var row = player.WorldEvents[request.eventID] is null ? null : world.Rules.Tables.PVEWorldEvent.GetElement(request.eventID);
            answer.eResult = row is null ? GCEnterWorldEventResult.EResult.Failed
                : player.Avatar.Energy < row.EnterEnergy + row.WinEnergy ? GCEnterWorldEventResult.EResult.NotEnoughEnergy
                : GCEnterWorldEventResult.EResult.Success;
            if (answer.eResult != GCEnterWorldEventResult.EResult.Success)
                return;
            player.Avatar.Energy -= row!.EnterEnergy;
            answer.rewards = [.. row.rewardIDs.Select(item => new ItemInfo { contentID = item, num = world.Random.Next(row.minnumber, row.maxnumber + 1) })];
            player.EventBattle.Put(answer);
        });
        on.On<CGEndWorldEventRequest, GCEndWorldEventResult>((player, request, answer) =>
        {
            (answer.eventID, answer.eResult) = (request.eventID, GCEndWorldEventResult.EResult.Failed);
            if (player.EventBattle[0]?.eventID != request.eventID || player.EventBattle.Take(0) is not { } battle)
                return;
            if (request.starCount < 1 || world.Rules.Tables.PVEWorldEvent.GetElement(battle.eventID) is not { } row)
                return;
            player.WorldEvents.Remove(row.ID);
            player.Avatar.CompleteWorldEventCount++;
            PayForWin(player, row.WinEnergy);
            Reward(player, row.SucExp, row.SucHeroExp, battle.rewards);
            answer.eResult = GCEndWorldEventResult.EResult.Success;
        });
    }

    static void Enter(Player player, CGEnterLevelRequest request, GCEnterLevelResult answer)
    {
        answer.levelID = request.levelID;
        answer.eResult = Check(player, request.levelID, 1, out var stage);
        if (answer.eResult != GCEnterLevelResult.EResult.Success)
            return;
        player.Avatar.Energy -= stage!.EnterEnergy;
        answer.lDrops = Drops(player, stage);
        player.Battle.Put(answer);
    }

    static void End(Player player, CGLevelEndRequest request, GCLevelEndResult answer)
    {
        (answer.levelID, answer.star) = (request.levelID, request.star);
        if (player.Battle[0]?.levelID != request.levelID || player.Battle.Take(0) is not { } battle)
            return;
        if (request.star < 1 || player.Tables.PVEStage.GetElement(request.levelID) is not { } stage)
            return;

        Win(player, stage, Math.Min(request.star, ThreeStars), battle.lDrops);
    }

    static void Rush(Player player, CGRushLevelRequest request, GCRushLevelResult answer)
    {
        (answer.levelID, answer.times) = (request.levelID, request.times);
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
        player.Avatar.Energy -= stage!.EnterEnergy * request.times;
        for (var i = 0; i < request.times; i++)
        {
            var drops = Drops(player, stage);
            Win(player, stage, ThreeStars, drops);
            answer.lRushLevelData.Add(new() { DropItemList = drops, exp = stage.SucExp, gold = stage.SucMoney });
        }
    }

    /// <summary>The day's battles at a stage start anew for a ticket, as often as the VIP level allows.</summary>
    static GCBuyLevelCountResult.EResult BuyCount(Player player, int id)
    {
        if (player.Stages[id] is not { } record || player.Tables.PVEStage.GetElement(id) is not { } stage || record.completeCount < stage.DBattleTimes)
            return GCBuyLevelCountResult.EResult.NoNeed;
        var vip = player.Avatar.vipData;
        int[] limits = [vip.normalStageReplay, vip.advanceStageReplay, vip.nightmareStageReplay];
        if (record.boughtCount >= limits[(stage.StageType - 1) % limits.Length])
            return GCBuyLevelCountResult.EResult.LowVipLevel;
        if (!player.Pay(player.Avatar.Rules.Items.GetRefreshTicketID(), 1))
            return GCBuyLevelCountResult.EResult.NotEnoughMoney;
        (record.completeCount, record.boughtCount) = (0, record.boughtCount + 1);
        player.Stages.Put(record);
        return GCBuyLevelCountResult.EResult.Success;
    }

    static GCEnterLevelResult.EResult Check(Player player, int id, int times, out ZOR_Data_PVEStage? stage)
    {
        stage = player.Tables.PVEStage.GetElement(id);
        if (stage is null || stage.ParentStageID is var parent and not int.MaxValue && player.Stages[parent] is null)
            return GCEnterLevelResult.EResult.PreLevelLocked;
        if (times < 1 || stage.DBattleTimes is > 0 and < int.MaxValue && (player.Stages[id]?.completeCount ?? 0) + (long)times > stage.DBattleTimes)
            return GCEnterLevelResult.EResult.NotEnoughCount;
        return player.Avatar.Energy < (long)(stage.EnterEnergy + stage.WinEnergy) * times ? GCEnterLevelResult.EResult.NotEnoughEnergy : GCEnterLevelResult.EResult.Success;
    }

    static List<ItemInfo> Drops(Player player, ZOR_Data_PVEStage stage) =>
        [.. stage.DropItem.Where(drop => drop.field1 > 0).Select(drop => new ItemInfo { contentID = drop.field1, num = Raised(drop.field2, player.Avatar.MultiDrop) })];

    static void Win(Player player, ZOR_Data_PVEStage stage, int star, List<ItemInfo> drops)
    {
        var record = player.Stages[stage.ID] ?? new() { levelID = stage.ID };
        var gained = Math.Max(star - record.levelStar, 0);
        record.levelStar += gained;
        record.completeCount++;
        player.Stages.Put(record);

        var avatar = player.Avatar;
        avatar.TotalStar += gained;
        PayForWin(player, stage.WinEnergy);
        player.Grant(InitValueDefs.ID_GOLD, Raised(stage.SucMoney, avatar.MultiGold));
        Reward(player, stage.SucExp, stage.SucHeroExp, drops);
        player.Count(EDailyTaskType.WinStage);
    }

    /// <summary>Whoever has spent the energy elsewhere since the battle began is left with none, not with a debt.</summary>
    static void PayForWin(Player player, int energy) => player.Avatar.Energy = Math.Max(player.Avatar.Energy - energy, 0);

    static void Reward(Player player, int exp, int heroExp, List<ItemInfo> items)
    {
        var bonus = player.Avatar.MultiExp;
        player.AddExp(Raised(exp, bonus));
        player.Grant(items);
        foreach (var id in player.Avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType))
            if (player.Heroes.TryGetValue(id, out var hero))
                hero.OnAddExp(Raised(heroExp, bonus));
    }

    static int Raised(int amount, int percent) => (int)(amount * (100L + percent) / 100);
}
