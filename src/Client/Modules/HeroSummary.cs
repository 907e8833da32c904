using Shared.Tables;

namespace Client.Modules;

/// <summary>How strong a player's heroes are on the whole.</summary>
public sealed record HeroSummary
{
    public HeroSummary(IReadOnlyCollection<HeroInfoData> heroes)
    {
        // Gear is compared by its quality, and a hero without any counts too.
        int[] levels = [.. heroes.Select(static hero => hero.heroLevel).Order()];
        int[] stars = [.. heroes.Select(static hero => hero.heroStar).Order()];
        int[] gear = [.. heroes.SelectMany(static hero => hero.mheroEequipList).Where(static item => item > 0).Select(static item => new ItemBase(item).quality).Order()];

        Count = heroes.Count;
        (AverageLevel, MedianLevel) = (Average(levels), GameCommon.SeekMedian(levels));
        (AverageStar, MedianStar) = (Average(stars), GameCommon.SeekMedian(stars));
        (AverageGear, MedianGear) = (Average(gear), GameCommon.SeekMedian(gear));
        InitialStars = heroes.Select(static hero => GameTables.Current.HeroBase.GetElement(hero.heroId)).OfType<ZOR_Data_HeroBase>()
            .CountBy(static row => row.InitHero_star_lv).ToDictionary();

        int Average(int[] values) => Count == 0 ? 0 : values.Sum() / Count;
    }

    public int Count { get; }
    public int AverageLevel { get; }
    public int MedianLevel { get; }
    public int AverageStar { get; }
    public int MedianStar { get; }
    public int AverageGear { get; }
    public int MedianGear { get; }

    /// <summary>Heroes by the stars that they begin with.</summary>
    public IReadOnlyDictionary<int, int> InitialStars { get; }
}
