using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Client.Ui.Pve.Farm;
using Shared.Tables;

namespace Client.Ui.Bag;

/// <summary>Where an item is to be had: ways that are open first, each with a button that leads there.</summary>
[Panel(UITYPE.UI_ItemDetails, "Game/UI/EquipPanel/UI_CommonItemDetails")]
public sealed partial class UI_CommonItemDetails : UIBase
{
    /// <summary>Stages of this group are only on the way to another, where the map leads.</summary>
    const int OrdinaryStage = 1;

    /// <summary>Rows that have room before the list scrolls, and what the window measures without any.</summary>
    const int MostRows = 4;
    const int RowHeight = 80, HeightWithoutRows = 204;

    public int currenShowItemBase { get; set; } = -1;

    /// <summary>For what the player needs the item, if for something.</summary>
    public BattleGetItemInfo? Wish { get; set; }

    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => Refresh());
    }

    public override void Refresh()
    {
        if (currenShowItemBase != -1)
            ShowGetPathList();
    }

    /// <summary>On the way people look up what the item is made of.</summary>
    internal override Action WayBack()
    {
        var (item, wish) = (currenShowItemBase, Wish);
        return () => GameCommon.OpenItemDetails(item, wish);
    }

    public void ShowGetPathList()
    {
        var item = new ItemBase(currenShowItemBase) { size = GameCommon.GetItemNum(currenShowItemBase) };
        itemCommon.SetData(item);
        itemNameText.Text = LanguageManager.GetValue(item.itemName);
        descText.Text = LanguageManager.GetValue(item.descripe);
        var ways = WaysTo(item).OrderByDescending(static way => way.IsOpen).ThenBy(static way => way is { IsShop: true, Note: not "" }).ToList();
        getPathItem.Fill(ways, static (row, way) => row.SetData(way));
        noWayText.Node.Active = ways.Count == 0;
        window.Rect!.Height = HeightWithoutRows + RowHeight * Math.Clamp(ways.Count, 2, MostRows);
    }

    IEnumerable<ItemWay> WaysTo(ItemBase item)
    {
        var (id, tables) = (item.mTableId, GameTables.Current);

        // Whoever has a wish comes from the workbench.
        if (Wish is null && DataManager.Instance.bagData.GetItemCompositeFunction(id) > 0)
            yield return ItemWay.Workbench with { Go = () => OnClickWorkbench(item) };
        foreach (var stage in tables.PVEStage.Where(s => s.StageGroup != OrdinaryStage && s.DropItem.Any(drop => drop.field1 == id)))
            yield return ItemWay.Stage(stage) with { Go = () => OnClickStageInfo(stage) };
        foreach (var farms in tables.PVEStageFarm.Concat<IFarmRow>(tables.PVEStageFarmEndless).Where(farm => Rewards(farm) && !Farms.IsOver(farm)).GroupBy(static farm => farm.farmType))
            yield return ItemWay.Farm(farms.Key, [.. farms]) with { Go = OnClickStageFarmInfo };
        for (var shop = ERandomShopType.NormalShop; shop < ERandomShopType.Num; shop++)
        {
            var kind = shop;
            var goods = tables.RandomShop.Where(goods => goods.shopType == (int)kind && goods.itemID == id).ToList();
            if (goods.Count > 0)
                yield return ItemWay.Shop(kind, goods) with { Go = () => OnClickShopInfo(kind) };
        }

        foreach (var guide in item.channel)
            if (tables.ProduceGuide.GetElement(guide) is { } row)
                yield return ItemWay.Screen(row) with { Go = () => OnClickUIInfo((UITYPE)row.ID) };

        bool Rewards(IFarmRow farm) => farm.reward == id || farm.extraRewards.Any(extra => extra.field1 == id);
    }

    void OnClickWorkbench(ItemBase item)
    {
        var hero = GameTables.Current.HeroBase.FirstOrDefault(row => row.HeroFragmentId == item.mTableId)?.Id ?? -1;
        if (UIManager.Instance.Open<UI_CommonEquipPanel>(panel => panel.SetData(item, slot: -1, isequiped: false, hero)) is not null)
            Push();
    }

    void OnClickStageInfo(ZOR_Data_PVEStage stage)
    {
        if (!Leave(UITYPE.UI_PveMainMap) || UIManager.Instance.GetUIScript<UI_PveMainMap>() is not { } map)
            return;
        map.returnItemInfo = Wish ?? new() { returnPath = ReturntTargetType.BackPack, getItemId = currenShowItemBase };
        var type = (StageMapType)(GameTables.Current.PVEMap.GetElement(stage.ChapterI)?.Type ?? 0);
        map.SetMapStageType(type, stage.ChapterI, stage.ID, (StageType)GameCommon.TransformationStageType(stage.StageType));
    }

    void OnClickStageFarmInfo() => Leave(UITYPE.UI_PveFarmMain);

    void OnClickShopInfo(ERandomShopType shop)
    {
        if (Leave(UITYPE.UI_GeneralShop))
            GameCommon.OpenShop(shop);
    }

    void OnClickUIInfo(UITYPE panel)
    {
        switch (panel)
        {
            case 0 or UITYPE.UI_ItemDetails:
                break;
            case UITYPE.UI_Recharge:
                GameCommon.CommonOpenVipRecharge();
                break;
            default:
                if (GameCommon.OpenScreen(panel))
                    Push();
                break;
        }
    }

    /// <summary>Waits on the back stack until the other panel is closed; stays where there is no other panel.</summary>
    bool Leave(UITYPE panel)
    {
        if (!UIManager.Instance.OpenUIWindow(panel, isRepeat: true))
            return false;
        Push();
        return true;
    }
}
