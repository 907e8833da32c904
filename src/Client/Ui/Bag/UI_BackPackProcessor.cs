using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Engine.Ui;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Bag;

/// <summary>Everything that the player holds, with what can be done with it.</summary>
[Panel(UITYPE.UI_BackPack, "Game/UI/BackPack/UI_BackPack", Bar = PanelBar.Standard)]
public sealed partial class UI_BackPackProcessor : UIBase
{
    const int OilFlask = 110120;

    /// <summary>Places that can be seen at once; those without an item are drawn empty.</summary>
    const int Slots = 48;

    /// <summary>What passes the filter. Items keep their places; what arrives later stands at the end.</summary>
    readonly List<ItemBase> mBagItemList = [];
    Func<ItemBase, bool> passes = static _ => true;
    ItemBase? lastSelectItem;

    /// <summary>The item to begin with; whoever opens the bag may choose it.</summary>
    public int preSelectionid { get; set; } = -1;

    static Dictionary<int, ItemBase> Items => DataManager.Instance.bagData.normalItemList;

    public override void OnInit()
    {
        for (var i = 0; i < Slots; i++)
            slot.New();
        exitButton.Clicked = Pop;
        descPanel.sellButton.Clicked = Sell;
        descPanel.infoButton.Clicked = ShowSources;
        descPanel.useButton.Clicked = Use;
        foreach (var (tab, filter) in new (Toggle, Action)[]
                 { (allTab, FilterAll), (equipmentTab, FilterEquipment), (propTab, FilterProp), (goodsTab, FilterGoods), (fragmentTab, FilterFragment) })
            tab.Changed = isOn =>
            {
                if (isOn)
                    filter();
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(change => UpdateItems(change.items));
        Listen<CouponEvent>(MeetDrawnHero);
        Listen<UseItemEvent>(TellUse);
    }

    /// <summary>Potions show what they do where they are given, and joined bits come as something new.</summary>
    static void TellUse(UseItemEvent answer)
    {
        if (new ItemBase(answer.contentID) is not { needHero: not 1 } item)
            return;
        if (answer.iResult != 0)
            GameCommon.Refuse("CommonMaterialNotEnough");
        else if (item.materialType != MaterialType.SynthesisItem)
            GameCommon.Tell("Bag_Used", TipsType.Reward, LanguageManager.GetValue(item.itemName));
    }

    /// <summary>The answer of a draw whose screen was left before it came.</summary>
    static void MeetDrawnHero(CouponEvent answer)
    {
        if (answer.lItems1 is [{ contentID: var hero }, ..] && GameTables.Current.HeroBase.Contains(hero) && !UIManager.Instance.IsOpen(UITYPE.UI_LuckyDraw))
            GameCommon.ShowNewHero(hero);
    }

    public override void Refresh()
    {
        Choose();
        var wanted = preSelectionid != -1 ? preSelectionid : lastSelectItem?.mTableId ?? mBagItemList.FirstOrDefault()?.mTableId ?? -1;
        preSelectionid = -1;
        Select(Items.GetValueOrDefault(wanted));
    }

    /// <summary>By worth and count; stories stand together in the order of their numbers.</summary>
    internal static List<ItemBase> Sort(IReadOnlyCollection<ItemBase> items)
    {
        var worthOfStories = items.Where(IsTape).Select(static i => i.quality).DefaultIfEmpty().Max();
        return
        [
            .. items.OrderByDescending(static i => i.size > 0)
                .ThenByDescending(i => IsTape(i) ? worthOfStories : i.quality)
                .ThenBy(static i => IsTape(i) ? i.useNumber : int.MaxValue)
                .ThenByDescending(static i => i.size),
        ];
    }

    void UpdateItems(IEnumerable<BagItemInfo> changed)
    {
        foreach (var info in changed)
            if (Items.TryGetValue(int.Parse(info.itemID!, System.Globalization.CultureInfo.InvariantCulture), out var item))
            {
                if (!IsShown(item))
                    mBagItemList.Remove(item);
                else if (!mBagItemList.Contains(item))
                    mBagItemList.Add(item);
            }

        Select(lastSelectItem);
    }

    void Choose()
    {
        mBagItemList.Clear();
        mBagItemList.AddRange(Sort(Items.Values).Where(IsShown));
    }

    void ShowCell(ItemCommon cell, ItemBase item)
    {
        cell.SetEvent(ClickItem);
        cell.SetData(item);
        cell.selectBorder.Node.Active = item == lastSelectItem;
    }

    bool IsShown(ItemBase item) => item.size > 0 && passes(item);

    void ClickItem(ItemCommon cell) => Select(Items.GetValueOrDefault(cell.tableId));

    /// <summary>What is gone or filtered away cannot be selected.</summary>
    void Select(ItemBase? item)
    {
        if (item is not null && !IsShown(item))
            item = null;
        lastSelectItem = item;
        itemsGrid.Fill(itemCommon, mBagItemList, ShowCell);
        descPanel.Node.Active = item is not null;
        if (item is not null)
            descPanel.SetData(item);
        selectionTipsText.Node.Active = item is null;
        slots.Node.Active = mBagItemList.Count > 0;
        emptyText.Node.Active = mBagItemList.Count == 0;
    }

    public void FilterAll() => Filter(static _ => true);
    public void FilterEquipment() => Filter(static item => item.mTableType == ItemType.Equipment);
    public void FilterProp() => Filter(static item => item.isCanUse || item.canUse == 1);
    public void FilterFragment() => Filter(static item => item.materialType == MaterialType.HeroFragment);

    public void FilterGoods()
    {
        Filter(IsTape);
        DataManager.Instance.bagData.SeeTapes();
    }

    void Filter(Func<ItemBase, bool> test)
    {
        passes = test;
        Choose();
        Select(lastSelectItem);
        itemsScroll.ToStart();
    }

    internal static bool IsTape(ItemBase item) => item is { mTableType: ItemType.Material, materialType: MaterialType.Tape };

    void ShowSources()
    {
        if (lastSelectItem is { } item)
            GameCommon.OpenItemDetails(item.mTableId);
    }

    void Sell()
    {
        if (lastSelectItem is { size: > 0, buyBackPrice: > 0 } item)
            UIManager.Instance.Open<UI_SellItemProcessor>(panel => panel.SetData(item.mTableId));
    }

    void Use()
    {
        if (lastSelectItem is not { canUse: 1 } item)
            return;
        var id = item.mTableId;
        if (item.needHero == 1)
        {
            // The player chooses there who gets it.
            if (UIManager.Instance.Open<UI_UseExpProcessors>() is { } panel)
                panel.itemID = id;
        }
        else if (id == OilFlask)
            GameCommon.CommonOpenExchangeEnergy();
        else if (IsTape(item))
        {
            UIManager.Instance.Open<UI_StoryTelling>(panel => panel.SetStoryData(id));

            // All of them stand together, on whichever page.
            DataManager.Instance.bagData.SeeTapes();
        }
        else if (item.materialType != MaterialType.SynthesisItem)
            AClientApis.OnUseProp(1, id, 1);
        else if (item.size >= item.useNumber)
            AClientApis.OnUseProp(id, item.useNumber);
        else
            GameCommon.Refuse("CommonMaterialNotEnough");
    }
}
