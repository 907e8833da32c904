using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.Modes;

/// <summary>Monsters of the tables as the other side, wave by wave.</summary>
static class Enemies
{
    /// <summary>Places and monsters.</summary>
    public readonly record struct Wave(IReadOnlyList<Int2> Bosses, IReadOnlyList<Int2> Others)
    {
        public IEnumerable<Int2> All => Bosses.Concat(Others).Where(static enemy => enemy.field2 > 0);
    }

    public static List<Wave> Of(ZOR_Data_PVEStage row) => Waves(
        new(row.SceneOneBoosIds, row.SceneOneEnemyIds), new(row.SceneTwoBoosIds, row.SceneTwoEnemyIds), new(row.SceneThreeBoosIds, row.SceneThreeEnemyIds));

    public static List<Wave> Of(ZOR_Data_PVEStageFarm row) => Waves(
        new(row.SceneOneBoosIds, row.SceneOneEnemyIds), new(row.SceneTwoBoosIds, row.SceneTwoEnemyIds), new(row.SceneThreeBoosIds, row.SceneThreeEnemyIds));

    public static List<Wave> Of(ZOR_Data_SoulMine row) => Waves(
        new(row.SceneOneBoosIds, row.SceneOneEnemyIds), new(row.SceneTwoBoosIds, row.SceneTwoEnemyIds), new(row.SceneThreeBoosIds, row.SceneThreeEnemyIds));

    /// <summary>Waves without anybody are none.</summary>
    public static List<Wave> Waves(params IEnumerable<Wave> waves) => [.. waves.Where(static wave => wave.All.Any())];

    public static List<int> WithBosses(IReadOnlyList<Wave> waves) => [.. Enumerable.Range(0, waves.Count).Where(i => waves[i].Bosses.Any(static boss => boss.field2 > 0))];

    /// <summary>Working out everybody's attributes takes a while, so this belongs on a worker.</summary>
    public static Fight Fight(CGPVPBattleRequest request, IReadOnlyList<Wave> waves, Func<FightSetup, FightSetup>? more = null)
    {
        var units = new BattleUnits(GameTables.Current);

        // The last boss of the first wave leads the whole side.
        request.levelB = waves.FirstOrDefault().Bosses?.LastOrDefault(static boss => boss.field2 > 0) is { field2: > 0 } leader
            ? GameTables.Current.PVEMonster.GetElement(leader.field2)?.HeroLevel ?? 1 : 1;
        var setup = new FightSetup(request, [.. waves.Select(wave => wave.All.Select(enemy => units.Monster(enemy.field2, enemy.field1)).ToList())]);
        return new OwnFight(more?.Invoke(setup) ?? setup);
    }
}
