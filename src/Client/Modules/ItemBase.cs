using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules;

public enum ItemType { None = -1, All, Material, Equipment, HeroFragment, Hero, Resource }

/// <summary>An item as screens show it. The id alone tells which table describes it.</summary>
public sealed class ItemBase
{
    public ItemBase() { }

    public ItemBase(int id, int skinid = -1)
    {
        (mTableId, skinId) = (id, skinid);
        var known = id switch
        {
            < 10000 => ReadResource(id),
            < 100000 => GameTables.Current.HeroBase.GetElement(id) is { } row && Read(row),
            < 200000 => GameTables.Current.ItemMaterial.GetElement(id) is { } row && Read(row),
            < 300000 => GameTables.Current.ItemEquipment.GetElement(id) is { } row && Read(row),
            < 399999 => GameTables.Current.ItemFragment.GetElement(id) is { } row && Read(row),
            _ => true,
        };
        if (!known)
            AOutput.LogError($"{id} item is not exsit");
    }

    public ItemBase(BagItemInfo item) : this(int.Parse(item.itemID!, System.Globalization.CultureInfo.InvariantCulture)) =>
        (size, receivingTime) = (item.itemCount, item.receivingTime);

    public int mTableId { get; } = -1;
    public int skinId { get; } = -1;

    /// <summary>Count held or shown.</summary>
    public int size { get; set; }
    public ZOR_Data_Base? mTableData { get; private set; }
    public ItemType mTableType { get; private set; } = ItemType.None;
    public MaterialType materialType { get; private set; }
    public bool isCurrency { get; private set; }
    public int mSortOrder { get; private set; }
    public string atlasPath { get; private set; } = "";
    public string iconName { get; private set; } = "";
    public string iconFrame { get; private set; } = "";
    public int buyBackPrice { get; private set; }

    /// <summary>Text key.</summary>
    public string? itemName { get; private set; }

    /// <summary>Text key.</summary>
    public string? descripe { get; private set; }

    /// <summary>For heroes the star level they begin with.</summary>
    public int quality { get; private set; }
    public int classLevel { get; private set; }
    public int maxSize { get; private set; } = 1;
    public int useLevel { get; private set; } = 1;
    public IReadOnlyList<Int2> attributeList { get; private set; } = [];
    public IReadOnlyList<Int2> upgradeAttrIncrementsPerLevel { get; private set; } = [];

    /// <summary>What it adds when it is fed to another item.</summary>
    public int enhancePoint { get; private set; }
    public IReadOnlyList<int> forgingExp { get; private set; } = [];
    public int enhanceExp { get; set; }
    public int enhanceConsume { get; private set; }
    public IReadOnlyList<int> channel { get; private set; } = [];
    public IReadOnlyList<Int2> returnMaterialList { get; private set; } = [];
    public int canUse { get; private set; }
    public int useNumber { get; private set; }
    public int needHero { get; private set; }
    public bool isCanUse { get; private set; }
    public long receivingTime { get; set; }

    public bool isFragment() => materialType is MaterialType.DesignChartFragment or MaterialType.HeroFragment or MaterialType.GoodsItem;

    /// <summary>The level that so many points from the forge give.</summary>
    public int GetForgingLevel(int exp) => forgingExp.Count > 0 ? GameCommon.GetEquipEnhanceLevel(exp, quality) : 0;

    /// <summary>The glow of good equipment; empty for other items.</summary>
    public string GetEquipQualityEffect() => mTableType == ItemType.Equipment ? GameCommon.GetEquipQualityEffect(quality) : "";

    bool ReadResource(int id)
    {
        mTableType = ItemType.Resource;
        isCurrency = true;
        atlasPath = GameCommon.GetResourceIcon(id);
        itemName = GameCommon.GetResourceName(id);
        descripe = GameCommon.GetResourceDes(id);
        if (GameTables.Current.ItemParams.GetElement(id) is { } row)
            SetQuality(row._Quality);
        return true;
    }

    bool Read(ZOR_Data_HeroBase row)
    {
        (mTableData, mTableType) = (row, ItemType.Hero);
        (mSortOrder, itemName, descripe) = (row.SortOrder, row.NameKey, "");
        atlasPath = row.HeadResourcePath;
        iconName = GameCommon.GetHeadResource(row.Id, skinId);
        (quality, classLevel) = (row.InitHero_star_lv, 1);
        iconFrame = GameCommon.GetHeroClassLevelSprite(classLevel);
        return true;
    }

    bool Read(ZOR_Data_ItemMaterial row)
    {
        (mTableData, mTableType) = (row, ItemType.Material);
        (mSortOrder, itemName, descripe) = (row._SortOrder, row._Name, row._Descripe);
        (atlasPath, iconName) = (row._IconPath, row._Icon);
        SetQuality(row._Quality);
        SetKind(row._Type);
        buyBackPrice = Given(row._SellPrice);
        (maxSize, enhancePoint, channel) = (row._MaxStackCount, row.EnhancePoint, row.channel);
        (canUse, useNumber, needHero) = (row.canUse, Given(row.paramValue), row.needHero);
        isCurrency = mTableId == (int)ResourceType.ExpeditionaryCoin;
        isCanUse |= materialType == MaterialType.SynthesisItem;
        return true;
    }

    bool Read(ZOR_Data_ItemEquipment row)
    {
        (mTableData, mTableType) = (row, ItemType.Equipment);
        (mSortOrder, itemName, descripe) = (row._SortOrder, row._Name, row._Descripe);
        (atlasPath, iconName) = (row._IconPath, row._Icon);
        SetQuality(row._Quality);
        buyBackPrice = Given(row._SellPrice);
        (attributeList, upgradeAttrIncrementsPerLevel) = (row.BaseAttrs, row.UpgradeAttrIncrementsPerLevel);
        (enhancePoint, enhanceConsume, channel, useLevel) = (row.EnhancePoint, row.EnhanceConsume, row.channel, row.Level);
        if (quality >= 2 && GameTables.Current.EquipEnhance.GetElement(quality) is { } steps)
            (forgingExp, returnMaterialList) = (steps.lMaxExps, steps.lReturns);
        return true;
    }

    bool Read(ZOR_Data_ItemFragment row)
    {
        (mTableData, mTableType) = (row, ItemType.HeroFragment);
        (mSortOrder, itemName, descripe) = (row._SortOrder, row._Name, row._Descripe);
        (atlasPath, iconName) = (row._iconPath, row._Icon);
        SetQuality(row._Quality);
        iconFrame = GameCommon.GetItemFragmentSprite();
        SetKind(row._Type);
        buyBackPrice = Given(row._SellPrice);
        (enhancePoint, channel) = (row.EnhancePoint, row.channel);
        return true;
    }

    void SetQuality(int value)
    {
        quality = value;
        iconFrame = GameCommon.GetItemClassLevelSprite(value);
    }

    void SetKind(int kind)
    {
        materialType = (MaterialType)Given(kind);
        isCanUse = materialType == MaterialType.ExpBottle;
    }

    static int Given(int cell) => TABLE.IsInvalid(cell) ? 0 : cell;
}
