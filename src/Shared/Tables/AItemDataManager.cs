using Shared.Util;

namespace Shared.Tables;

/// <summary>
/// Answers what takes more than one look into a table: searches by other columns, choices among tables, random picks.
/// Missing rows give null, 0 or an empty list. Where several rows fit, the first in the table counts.
/// </summary>
public sealed partial class AItemDataManager(GameTables tables, GameClock? clock = null, Random? random = null)
{
    static AItemDataManager? instance;

    int unknownHeroReported;

    /// <summary>Looks at the tables published last.</summary>
    public static AItemDataManager Instance =>
        instance is { } current && current.Tables == GameTables.Current ? current : instance = new(GameTables.Current);

    public GameTables Tables => tables;

    /// <summary>The guest of these two weeks, whom the server tells; 0 until then.</summary>
    public int TrailHero3 { get; set; }

    GameClock Clock => clock ?? ApiDateTime.Clock;

    Random Random => random ?? ApiRandom.Instance;

    public ZOR_Data_Base? OnGetItemData(int id) =>
        tables.ItemMaterial.GetElement(id)
        ?? tables.ItemEquipment.GetElement(id)
        ?? tables.ItemFragment.GetElement(id)
        ?? tables.HeroBase.GetElement(id)
        ?? (ZOR_Data_Base?)tables.ItemParams.GetElement(id);

    public int OnGetItemSellPrice(int contentID) => OnGetItemData(contentID) switch
    {
        ZOR_Data_ItemMaterial material => material._SellPrice,
        ZOR_Data_ItemEquipment equipment => equipment._SellPrice,
        ZOR_Data_ItemFragment fragment => fragment._SellPrice,
        _ => 0,
    };

    /// <summary>What can be used in place of a material, by its quality; 0 for nothing.</summary>
    public int GetUniversalMaterial(int contentID)
    {
        var (type, quality) = OnGetItemData(contentID) switch
        {
            ZOR_Data_ItemMaterial material => (material._Type, material._Quality),
            ZOR_Data_ItemFragment fragment => (fragment._Type, fragment._Quality),
            _ => (0, 0),
        };
        return type is not ((int)MaterialType.GoodsItem or (int)MaterialType.DesignChartFragment) ? 0 : quality switch
        {
            3 => InitValueDefs.ID_WANNENG_QUALITY3,
            4 => InitValueDefs.ID_WANNENG_QUALITY4,
            5 => InitValueDefs.ID_WANNENG_QUALITY5,
            _ => 0,
        };
    }

    /// <summary>The points an item yields when it is fed to a piece of equipment.</summary>
    public int OnGetEquipEnhancePoint(int contentID) => OnGetItemData(contentID) switch
    {
        ZOR_Data_ItemMaterial material => material.EnhancePoint,
        ZOR_Data_ItemEquipment equipment => equipment.EnhancePoint,
        ZOR_Data_ItemFragment fragment => fragment.EnhancePoint,
        _ => 0,
    };

    /// <summary>The enhance level that so many points give equipment of a quality.</summary>
    /// <param name="lastPoint">The points since that level.</param>
    public int OnGetMultiPlusLevel(int equipQuality, int plusPoint, out int lastPoint)
    {
        lastPoint = plusPoint;
        if (tables.EquipEnhance.GetElement(equipQuality) is not { } steps || steps.LevelOf(plusPoint) is not (> 0 and var level))
            return 0;
        lastPoint -= steps.lMaxExps[level - 1];
        return level;
    }

    /// <summary>What it takes to get on from a level, for scripts; 0 at the highest.</summary>
    /// <param name="forShow">At the highest level, gives what the last one took.</param>
    public int OnGetMultiPlusMaxPoint(int equipQuality, int plusLevel, bool forShow)
    {
        var totals = tables.EquipEnhance.GetElement(equipQuality)?.lMaxExps ?? [];
        var level = forShow && plusLevel == totals.Length ? plusLevel - 1 : plusLevel;
        return (uint)level < (uint)totals.Length ? totals[level] - (level > 0 ? totals[level - 1] : 0) : 0;
    }

    public int OnGetMultiPlusMaxLevel(int equip) => EnhanceSteps(equip).Length;

    public int OnGetMultiPlusMaxPoint(int equip) => EnhanceSteps(equip) is [.., var last] ? last : 0;

    /// <summary>Some item ids stand for what is chosen while the game runs.</summary>
    public int ItemTranslation(int id) => id switch
    {
        InitValueDefs.ID_TrialHero3 => TrailHero3,
        InitValueDefs.ID_TrialHero_Fragment => Fragment(TrailHero3, id),
        InitValueDefs.ID_MonthSubscriptionHeroPiece when tables.MonthSubscriptionHeroes.GetElement(Clock.Now.Month) is { } month =>
            Fragment(month.heroID, id),
        _ => id,
    };

    /// <summary>Items are shown before the server has told the hero, so an unknown hero leaves the id as it is.</summary>
    int Fragment(int hero, int id)
    {
        if (tables.HeroBase.GetElement(hero) is { } row)
            return row.HeroFragmentId;
        if (Interlocked.Exchange(ref unknownHeroReported, 1) == 0)
            AOutput.LogError($"Item {id} stands for a fragment of hero {hero}, who is unknown");
        return id;
    }

    System.Collections.Immutable.ImmutableArray<int> EnhanceSteps(int equip) =>
        tables.ItemEquipment.GetElement(equip) is { } item && tables.EquipEnhance.GetElement(item._Quality) is { } steps ? steps.lMaxExps : [];

    static Lazy<Dictionary<TKey, IReadOnlyList<TRow>>> Group<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> key) where TKey : notnull =>
        new(() => rows.GroupBy(key).ToDictionary(group => group.Key, group => (IReadOnlyList<TRow>)[.. group]));

    /// <summary>Of rows with the same key the first stays.</summary>
    static Lazy<Dictionary<TKey, TRow>> Index<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> key)
        where TKey : notnull where TRow : ZOR_Data_Base => new(() =>
    {
        var index = new Dictionary<TKey, TRow>();
        foreach (var row in rows)
        {
            if (!index.TryAdd(key(row), row))
                AOutput.LogError($"{row.Table.Name} {row.ID} repeats {key(row)}");
        }

        return index;
    });

    T? Pick<T>(IReadOnlyList<T> list) where T : class => list.Count == 0 ? null : list[Random.Next(list.Count)];
}
