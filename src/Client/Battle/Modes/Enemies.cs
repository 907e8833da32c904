using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.Modes;

/// <summary>Monsters of the tables as the other side. Working out their attributes takes a while, so all of this belongs on a worker.</summary>
static class Enemies
{
    public static Fight Fight(CGPVPBattleRequest request, ZOR_Data_PVEStage stage) => Fight(request,
    [
        [.. stage.SceneOneBoosIds, .. stage.SceneOneEnemyIds], [.. stage.SceneTwoBoosIds, .. stage.SceneTwoEnemyIds], [.. stage.SceneThreeBoosIds, .. stage.SceneThreeEnemyIds],
    ], stage.SceneOneBoosIds.Length);

    /// <summary>The waves of a stage that a boss leads, counted as they are fought.</summary>
    public static IReadOnlyList<int> Bosses(ZOR_Data_PVEStage stage) =>
    [
        .. new[] { (stage.SceneOneBoosIds, stage.SceneOneEnemyIds), (stage.SceneTwoBoosIds, stage.SceneTwoEnemyIds), (stage.SceneThreeBoosIds, stage.SceneThreeEnemyIds) }
            .Where(static wave => wave.Item1.Concat(wave.Item2).Any(static enemy => enemy.field2 > 0))
            .Index().Where(static wave => wave.Item.Item1.Any(static boss => boss.field2 > 0)).Select(static wave => wave.Index),
    ];

    /// <param name="waves">Places and monsters of each wave, bosses first.</param>
    /// <param name="bosses">How many of the first wave's are bosses; the last one's level is that of the whole side.</param>
    public static Fight Fight(CGPVPBattleRequest request, IEnumerable<IEnumerable<Int2>> waves, int bosses = 0, Func<FightSetup, FightSetup>? more = null)
    {
        var units = new BattleUnits(GameTables.Current);
        var enemies = waves.Select(wave => wave.Where(static enemy => enemy.field2 > 0).Select(enemy => units.Monster(enemy.field2, enemy.field1)).ToList())
            .Where(static wave => wave.Count > 0).ToList();
        if (enemies is [var first, ..] && first.Take(bosses).LastOrDefault() is { } leader)
            request.levelB = leader.level;
        var setup = new FightSetup(request, enemies);
        return new OwnFight(more?.Invoke(setup) ?? setup);
    }
}
