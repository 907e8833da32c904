/*
 * Runs timed dungeons made of consecutive legs. A normal run goes from EnterDungeon, which rolls
 * the rewards and begins a battle, to EndDungeon, which settles it; RushDungeon does both at once
 * for a leg already won with three stars. Find decides for both ways whether the dungeon and the
 * leg are open. Clear records progress and Win pays out, and the daily count that Win raises
 * decides in Finds whether rewards are doubled.
 */
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>
/// Dungeons that are open for a while. Each leg opens with the one before it and has its enemies, the same for everybody.
/// The first wins of a day bring twice as much.
/// </summary>
static class DungeonCommands
{
    /// <summary>
    /// Both the most stars that Clear stores and what RushDungeon demands.
    /// </summary>
    const int ThreeStars = 3;

    public static void Register(CommandTable on)
    {
        on.On<CGEndlessDungeonRequest, GCEndlessDungeonResult>(EndlessDungeon);
        on.On<CGGetDungeonEnemyRequest, GCGetDungeonEnemyResult>(GetDungeonEnemy);
        on.On<CGEnterDungeonRequest, GCEnterDungeonResult>(EnterDungeon);
        on.On<CGEndDungeonRequest, GCEndDungeonResult>(EndDungeon);
        on.On<CGRushDungeonRequest, GCRushDungeonResult>(RushDungeon);
    }

    static void EndlessDungeon(Player player, CGEndlessDungeonRequest request, GCEndlessDungeonResult answer)
    {
        answer.dungeonID = request.dungeonID;
        if (player.Avatar.dDungeonDatas.TryGetValue(request.dungeonID, out var progress))
            (answer.currentStageLvl, answer.stars) = (progress.stage, progress.stars);
    }

    static void GetDungeonEnemy(Player player, CGGetDungeonEnemyRequest request, GCGetDungeonEnemyResult answer)
    {
        if (Find(player, request.dungeonID, request.stage) is { } dungeon)
            (answer.monsters, answer.debuff) = Opponents.OfLeg(player.Tables, dungeon, request.stage);
    }

    static void EnterDungeon(Player player, CGEnterDungeonRequest request, GCEnterDungeonResult answer)
    {
        // Comes before the checks, so it takes effect even when the entry is then refused.
        player.GiveUp();
        // The energy must cover entering and winning together, although the two amounts are handed
        // to Begin separately.
        if (Find(player, request.dungeonID, request.stage) is not { } dungeon || player.Avatar.Energy < dungeon.EnterEnergy + dungeon.WinEnergy)
            return;
        (answer.monsters, answer.debuff) = Opponents.OfLeg(player.Tables, dungeon, request.stage);
        // Rolled at the start and stored with the battle, so the rewards shown on entering are the
        // ones that EndDungeon pays.
        answer.lRewards = Finds(player, dungeon);
        player.Begin(BattleMode.Dungeon, dungeon.ID, answer.lRewards, player.Avatar.OnGetHeroQueue(InitValueDefs.TowerHeroQueueType), dungeon.EnterEnergy, dungeon.WinEnergy, request.stage);
    }

    static void EndDungeon(Player player, CGEndDungeonRequest request, GCEndDungeonResult answer)
    {
        (answer.dungeonID, answer.stage, answer.star) = (request.dungeonID, request.stage, request.star);
        // Looked up without Find, so a battle begun in time can still be ended after the dungeon
        // closes. An unknown id counts as not won, which the dungeon! in the callback relies on.
        var dungeon = player.Tables.EndlessDoungon.GetElement(request.dungeonID);
        var battle = player.End(BattleMode.Dungeon, request.dungeonID, dungeon is not null && request.star > 0, battle =>
        {
            Clear(player.Avatar, dungeon!, request.stage, request.star);
            Win(player, dungeon!, battle.heroes, battle.rewards);
        }, request.stage);
        if (battle is { isWon: true })
            answer.lRewards = battle.rewards;
    }

    static void RushDungeon(Player player, CGRushDungeonRequest request, GCRushDungeonResult answer)
    {
        player.GiveUp();
        // A leg without a record gives null or 0 stars and is refused. The payment stands last, so
        // no rush item is taken when another condition fails.
        if (Find(player, request.dungeonID, request.stage) is not { } dungeon || player.Avatar.Energy < dungeon.EnterEnergy + dungeon.WinEnergy
            || player.Avatar.dDungeonDatas.GetValueOrDefault(dungeon.ID)?.stars.ElementAtOrDefault(request.stage) != ThreeStars
            || !player.Pay(InitValueDefs.RushLevelItem, 1))
            return;
        player.Avatar.Energy -= dungeon.EnterEnergy + dungeon.WinEnergy;
        // Must precede Win, which raises the daily count that Finds compares with the limit.
        var finds = Finds(player, dungeon);
        Win(player, dungeon, player.Avatar.OnGetHeroQueue(InitValueDefs.TowerHeroQueueType), finds);
        // The experience is added to the answer's list alone; Win gets it as a number of its own,
        // so putting it into finds as well would hand it over twice.
        answer.lRewards = [.. finds, new() { contentID = InitValueDefs.ID_EXP, num = ACommonUtils.Raise(dungeon.SucExp, player.Avatar.MultiExp) }];
    }

    /// <summary>A dungeon that is open now, if its leg is.</summary>
    /// <param name="stage">The first leg is 0.</param>
    static ZOR_Data_EndlessDoungon? Find(Player player, int id, int stage) =>
        player.Tables.EndlessDoungon.GetElement(id) is { } dungeon && player.Avatar.Rules.Items.IsEndlessDoungeonInTime(dungeon)
        && stage >= 0 && stage < dungeon.MaxStageCap - dungeon.StartingLvl && stage <= (player.Avatar.dDungeonDatas.GetValueOrDefault(id)?.stage ?? 0)
            ? dungeon
            : null;

    /// <summary>
    /// With a daily limit of 3, wins made at counts 0, 1 and 2 bring double, and from count 3 on
    /// single.
    /// </summary>
    static List<ItemInfo> Finds(Player player, ZOR_Data_EndlessDoungon dungeon) =>
        Rewards.List(dungeon.Drops, player.Avatar.DungeonDailyCount < player.Avatar.vipData.DungeonDailyCount ? 2 : 1);

    static void Clear(AAvatarCommon avatar, ZOR_Data_EndlessDoungon dungeon, int stage, int star)
    {
        var dungeons = avatar.dDungeonDatas;
        if (!dungeons.TryGetValue(dungeon.ID, out var progress))
            dungeons[dungeon.ID] = progress = new() { ID = dungeon.ID };
        // Fills up legs without a record, so that the index below exists: for stage 2 an empty
        // list becomes 0, 0, 0.
        while (progress.stars.Count <= stage)
            progress.stars.Add(0);
        // A worse repeat does not lower the stars.
        progress.stars[stage] = Math.Max(progress.stars[stage], Math.Min(star, ThreeStars));
        // This is the furthest leg that Find lets through: winning leg 2 makes it 3, and repeating
        // leg 0 afterwards leaves it at 3.
        progress.stage = Math.Max(progress.stage, stage + 1);
        avatar.SaveDungeonDatas(dungeons);
    }

    static void Win(Player player, ZOR_Data_EndlessDoungon dungeon, IEnumerable<int> heroes, List<ItemInfo> finds)
    {
        player.Avatar.DungeonDailyCount++;
        player.Win(dungeon.SucExp, dungeon.SucExp, heroes, finds);
    }
}
