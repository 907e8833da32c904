using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Where experience has taken a hero. No hero grows far beyond the captain.</summary>
readonly record struct HeroGrowth(int Level, long Exp)
{
    public static int HighestLevel => AClientApis.myAvatar?.MaxHeroLevel ?? 1;

    static int LastToFill => Math.Min(HighestLevel, AHeroCommon.s_maxLevel - 1);

    public static HeroGrowth Of(HeroInfoData hero) => new(hero.heroLevel, hero.heroExp);

    public long MaxExp => ExpOf(Level);
    public float Share => MaxExp > 0 ? Math.Clamp((float)Exp / MaxExp, 0, 1) : 0;

    /// <summary>How much more the hero can take. Whoever has come to the last level of all learns nothing more.</summary>
    public long Room => Level > LastToFill ? 0 : MaxExp - Exp + Enumerable.Range(Level + 1, LastToFill - Level).Sum(ExpOf);

    public HeroGrowth Add(long exp)
    {
        var (level, total) = (Level, Exp + exp);
        for (; level < HighestLevel && ExpOf(level) is > 0 and var needed && total >= needed; level++)
            total -= needed;
        return new(level, level < HighestLevel ? total : Math.Min(total, ExpOf(level)));
    }

    public override string ToString() => $"{GameCommon.Count(Math.Min(Exp, MaxExp))}/{GameCommon.Count(MaxExp)}";

    static long ExpOf(int level) => GameTables.Current.ExpData.GetElement(level)?.HeroMaxExp ?? 0;
}
