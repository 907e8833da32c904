/*
 * Shows one shop offer in detail and sends the purchase when the player confirms. The shop opens
 * it through SetPanelInfo, which must run before Buy because it stores the offer and clears
 * isPaying. Buy then sets isPaying, and the shop closes the panel on any answer, refusals
 * included. If the connection comes back while an answer is still due, the panel closes itself.
 */
using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>Shows goods from all sides before they are paid for. The shop closes it once they are bought.</summary>
[Panel(UITYPE.UI_BuyConfirm, "Game/UI/BuyConfirm/UI_BuyConfirm")]
public sealed partial class UI_BuyConfirmProcessors : UIBase
{
    ShopOffer offer;
    /// <summary>
    /// True from sending the request until SetPanelInfo runs again; it keeps repeated clicks from
    /// paying twice.
    /// </summary>
    bool isPaying;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        buyButton.Clicked = Buy;
    }

    public override void OnShow()
    {
        base.OnShow();

        // Nobody can tell whether the lost answer was a yes, and paying twice would be worse than looking again.
        Listen<NetReconnectEvent>(_ =>
        {
            if (!isPaying)
                return;
            GameCommon.Refuse("Shop_LinkLost");
            CloseUI();
        });
    }

    public void SetPanelInfo(ShopOffer goods)
    {
        (offer, isPaying) = (goods, false);
        var item = new ItemBase(AItemDataManager.Instance.ItemTranslation(goods.Goods.itemID)) { size = goods.Count };
        itemCommon.SetData(item);
        itemNum.Text = GameCommon.Format("Common_Amount", GameCommon.Count(goods.Count));
        itemName.Text = LanguageManager.GetValue(item.itemName);
        itemDescribe.Text = LanguageManager.GetValue(item.descripe);
        GameCommon.SetCost(costText, new Int2(goods.Goods.costType, (int)goods.Price), costIcon);
        // Nameless attributes are dropped before names and values are split, so that the same line
        // in both labels belongs to the same attribute.
        var attributes = item.attributeList.Select(static a => (Name: GameCommon.GetAttrName(a.field1), Value: a.field2)).Where(static a => a.Name != "").ToList();
        equipAttrNameText.Text = string.Join("\r\n", attributes.Select(static a => a.Name));
        equipAttrValueText.Text = string.Join("\r\n", attributes.Select(static a => GameCommon.Count(a.Value)));
    }

    void Buy()
    {
        var goods = offer.Goods;
        if (isPaying || !GameCommon.IsMaterialEnough((ResourceType)goods.costType, (int)offer.Price, autoBuy: true))
            return;
        isPaying = true;
        AClientApis.OnRandomShopBuy((ERandomShopType)goods.shopType, goods.ID);
        // Logged when the request goes out, before the answer is known.
        FaceBookAnalyticsaManager.LogSpentCreditsEvent(goods.itemID, goods.costType, (int)offer.Price, offer.Count);
    }
}
