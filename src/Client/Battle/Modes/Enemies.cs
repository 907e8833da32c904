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
