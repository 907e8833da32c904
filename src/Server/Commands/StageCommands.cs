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
        on.On<CGEnterLevelRequest, GCEnterLevelResult>((player, request, answer) => Enter(world, player, request, answer));
        on.On<CGLevelEndRequest, GCLevelEndResult>((player, request, answer) => End(world, player, request, answer));
        on.On<CGRushLevelRequest, GCRushLevelResult>((player, request, answer) => Rush(world, player, request, answer));
    }

    static void Enter(GameWorld world, Player player, CGEnterLevelRequest request, GCEnterLevelResult answer)
    {
        answer.levelID = request.levelID;
        answer.eResult = Check(world, player, request.levelID, 1, out var stage);
        if (answer.eResult != GCEnterLevelResult.EResult.Success)
            return;
        player.Avatar.Energy -= stage!.EnterEnergy;
        answer.lDrops = Drops(stage);
        player.Battle = (stage.ID, answer.lDrops);
    }

    static void End(GameWorld world, Player player, CGLevelEndRequest request, GCLevelEndResult answer)
    {
        (answer.levelID, answer.star) = (request.levelID, request.star);
        if (player.Battle is not { } battle || battle.Stage != request.levelID)
            return;
        player.Battle = null;
        if (request.star < 1 || world.Rules.Tables.PVEStage.GetElement(request.levelID) is not { } stage)
            return;

        Win(world, player, stage, Math.Min(request.star, ThreeStars), 1, battle.Drops);
    }

    static void Rush(GameWorld world, Player player, CGRushLevelRequest request, GCRushLevelResult answer)
    {
        (answer.levelID, answer.times) = (request.levelID, request.times);
        var isOpen = Check(world, player, request.levelID, Math.Max(request.times, 1), out var stage) == GCEnterLevelResult.EResult.Success;
        if (!isOpen || player.Stages[request.levelID] is not { levelStar: ThreeStars })
        {
            answer.eResult = (GCRushLevelResult.EResult)1;
            return;
        }

        player.Avatar.Energy -= stage!.EnterEnergy * answer.times;
        for (var i = 0; i < answer.times; i++)
        {
            var drops = Drops(stage);
            Win(world, player, stage, ThreeStars, 1, drops);
            answer.lRushLevelData.Add(new() { DropItemList = drops, exp = stage.SucExp, gold = stage.SucMoney });
        }
    }

    static GCEnterLevelResult.EResult Check(GameWorld world, Player player, int id, int times, out ZOR_Data_PVEStage? stage)
    {
        stage = world.Rules.Tables.PVEStage.GetElement(id);
        if (stage is null || stage.ParentStageID is var parent and not int.MaxValue && player.Stages[parent] is null)
            return GCEnterLevelResult.EResult.PreLevelLocked;
        if (stage.DBattleTimes is > 0 and < int.MaxValue && (player.Stages[id]?.completeCount ?? 0) + times > stage.DBattleTimes)
            return GCEnterLevelResult.EResult.NotEnoughCount;
        return player.Avatar.Energy < (long)(stage.EnterEnergy + stage.WinEnergy) * times ? GCEnterLevelResult.EResult.NotEnoughEnergy : GCEnterLevelResult.EResult.Success;
    }

    static List<ItemInfo> Drops(ZOR_Data_PVEStage stage) =>
        [.. stage.DropItem.Where(drop => drop.field1 > 0).Select(drop => new ItemInfo { contentID = drop.field1, num = drop.field2 })];

    static void Win(GameWorld world, Player player, ZOR_Data_PVEStage stage, int star, int count, List<ItemInfo> drops)
    {
        var record = player.Stages[stage.ID] ?? new() { levelID = stage.ID };
        record.levelStar = Math.Max(record.levelStar, star);
        record.completeCount += count;
        player.Stages.Put(record);

        player.Avatar.Energy -= stage.WinEnergy;
        player.AddExp(stage.SucExp);
        player.Grant(world, InitValueDefs.ID_GOLD, stage.SucMoney);
        player.Grant(world, drops);
        foreach (var id in player.Avatar.OnGetHeroQueue(0))
            if (player.Heroes.TryGetValue(id, out var hero))
                hero.OnAddExp(stage.SucHeroExp);
    }
}
