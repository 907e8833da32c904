using Client.Modules;

namespace Client.Ui.Bag;

/// <summary>The page of the bag that describes one item.</summary>
public sealed partial class UI_BackPackItemDesc : UIBase
{
    public void SetData(ItemBase shown)
    {
        item.SetData(shown);
        itemName.Text = LanguageManager.GetValue(shown.itemName);
        desc.Text = LanguageManager.GetValue(shown.descripe);
        itemStat.Text = string.Join('\n', shown.attributeList.Select(a => $"{GameCommon.GetAttrName(a.field1)}  <color={PaperInk.Gain}>+{GameCommon.Count(a.field2)}</color>"));
        stats.Active = shown.attributeList.Count > 0;
        sellButton.Node.Active = price.Node.Active = shown.buyBackPrice > 0;
        itemPrice.Text = GameCommon.Count(shown.buyBackPrice);
        useButton.Node.Active = shown.canUse == 1;
        useText.Text = LanguageManager.GetValue(UI_BackPackProcessor.IsTape(shown) ? "Bag_Read" : "Bag_Use");
    }
}
