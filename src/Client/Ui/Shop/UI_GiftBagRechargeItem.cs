/*
 * Shows one parcel on a shop card and orders it on a click. SetData has to come first, because it
 * keeps the product that Refresh draws and OnCreateOrder passes on; after a purchase Refresh alone
 * brings the stamp and the lock up to date.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>A parcel. Those of the usual kind are sold one after the other.</summary>
public sealed partial class UI_GiftBagRechargeItem : LayoutScript
{
    ZOR_Data_Payment? goodsData;

    static bool IsBought(ZOR_Data_Payment package) => AClientApis.myAvatar?.IfPayGiftPackageBought(package.ID) == true;

    protected override void Created() => Node.Get<Button>()!.Clicked = OnCreateOrder;

    public void SetData(ZOR_Data_Payment product)
    {
        goodsData = product;
        goods.Fill(product.Content);
        Refresh();
    }

    public void Refresh()
    {
        if (goodsData is not { } product)
            return;
        product.ShowName(nameText, icon);
        product.ShowPrice(priceText, discountObject.Node, discountText);
        var isLevelPackage = product.payType == (int)EPaymentType.LevelPackage;
        goodsLimit.Text = isLevelPackage ? product.LimitText : "";
        completeImage.Active = IsBought(product);
        // Level packages skip this lookup and so never show a lock. Another parcel is locked while
        // the one before it is unbought; the first in a row has none before it and stays open.
        var before = isLevelPackage ? null : AClientApis.myAvatar?.GetPackageBefore(product);
        lockImge.Active = before is not null && !IsBought(before);
        if (lockImge.Active)
            lockText.Text = GameCommon.Format("Payment_OpenGiftBagTips", LanguageManager.GetValue(before!.name));
    }

    /// <summary>The stamp on a parcel that was bought says enough.</summary>
    void OnCreateOrder()
    {
        if (goodsData is null || !IsBought(goodsData))
            BuyProduct.Order(goodsData);
    }
}
