using Client.Api;
using Client.Modules;

namespace Client.Ui.Bag;

/// <summary>Asks how many of an item to sell.</summary>
[Panel(UITYPE.UI_SellItemPanel, "Game/UI/BackPack/UI_ItemSellPanel", Bar = PanelBar.Standard)]
public sealed partial class UI_SellItemProcessor : UIBase
{
    ItemBase? itembase;

    public int currentItemId => itembase?.mTableId ?? -1;
    public int currentItemAllNumber { get; private set; }
    public int currentItemSelectNumber { get; private set; } = 1;

    public void SetData(int item) => itembase = new(item);

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        addItemButton.Clicked = () => Change(1);
        addTenItemButton.Clicked = () => Change(10);
        reduceButton.Clicked = () => Change(-1);
        reduceTenButton.Clicked = () => Change(-10);
        sellButton.Clicked = Sell;
    }

    public override void Refresh()
    {
        if (itembase is null)
            return;
        itembase.size = currentItemAllNumber = (int)DataManager.Instance.resourceData.GetResourceNum(currentItemId);
        itemCommon.SetData(itembase);
        itemNameText.Text = LanguageManager.GetValue(itembase.itemName);
        unitPriceText.Text = GameCommon.Count(itembase.buyBackPrice);
        Change(0);
    }

    /// <summary>At least one, even while the last piece is leaving the bag.</summary>
    void Change(int step)
    {
        if (itembase is null)
            return;
        currentItemSelectNumber = Math.Max(Math.Min(currentItemSelectNumber + step, currentItemAllNumber), 1);
        countSlider.Value = (float)currentItemSelectNumber / Math.Max(currentItemAllNumber, 1);
        totalPriceText.Text = GameCommon.Count((long)currentItemSelectNumber * itembase.buyBackPrice);
        selectCountText.Text = $"{GameCommon.Count(currentItemSelectNumber)}/{GameCommon.Count(currentItemAllNumber)}";
        addItemButton.Interactable = addTenItemButton.Interactable = currentItemSelectNumber < currentItemAllNumber;
        reduceButton.Interactable = reduceTenButton.Interactable = currentItemSelectNumber > 1;
    }

    void Sell()
    {
        if (itembase is not null && currentItemSelectNumber <= currentItemAllNumber)
            AClientApis.OnSellItem(currentItemId, currentItemSelectNumber);
        CloseUI();
    }
}
