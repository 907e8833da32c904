using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>Training grounds pay for each enemy that fell, in lost battles as well.</summary>
public static class TrainingGrounds
{
    /// <summary>Up to ten waves, each as long as there are enemies in it.</summary>
    /// <param name="Coins">For each enemy.</param>
    public readonly record struct Wave(IReadOnlyList<Int2> Bosses, IReadOnlyList<Int2> Enemies, int Coins)
    {
        public int Count => Bosses.Concat(Enemies).Count(enemy => enemy.field2 > 0);
    }

    public static List<Wave> Waves(ZOR_Data_PVEStageFarmEndless row) => new List<Wave>
    {
        new(row.SceneBoosIds1, row.SceneEnemyIds1, row.rewardCoin1),
        new(row.SceneBoosIds2, row.SceneEnemyIds2, row.rewardCoin2),
        new(row.SceneBoosIds3, row.SceneEnemyIds3, row.rewardCoin3),
        new(row.SceneBoosIds4, row.SceneEnemyIds4, row.rewardCoin4),
        new(row.SceneBoosIds5, row.SceneEnemyIds5, row.rewardCoin5),
        new(row.SceneBoosIds6, row.SceneEnemyIds6, row.rewardCoin6),
        new(row.SceneBoosIds7, row.SceneEnemyIds7, row.rewardCoin7),
        new(row.SceneBoosIds8, row.SceneEnemyIds8, row.rewardCoin8),
        new(row.SceneBoosIds9, row.SceneEnemyIds9, row.rewardCoin9),
        new(row.SceneBoosIds10, row.SceneEnemyIds10, row.rewardCoin10),
    }.FindAll(wave => wave.Count > 0);

    /// <param name="cleared">Waves of which nobody is left.</param>
    /// <param name="fallen">Enemies who fell in the wave after them.</param>
    /// <param name="isBoosted">For the first battles of a day.</param>
    public static int Coins(ZOR_Data_PVEStageFarmEndless row, int cleared, int fallen, bool isBoosted)
    {
        var waves = Waves(row);
        var coins = waves.Take(cleared).Sum(wave => wave.Count * wave.Coins);
        if (cleared >= 0 && cleared < waves.Count)
            coins += Math.Clamp(fallen, 0, waves[cleared].Count) * waves[cleared].Coins;
        return isBoosted ? coins * Math.Max(row.DailyBoostMultipler, 1) : coins;
    }

    /// <summary>The coins for the whole way.</summary>
    public static int AllCoins(ZOR_Data_PVEStageFarmEndless row, bool isBoosted) => Coins(row, int.MaxValue, 0, isBoosted);
}
