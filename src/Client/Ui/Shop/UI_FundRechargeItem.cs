/*
 * Looks up the savings product once on creation, orders it on a click, and lets Refresh redraw
 * price, amount and bar from the avatar.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>The savings jar: it fills while one plays, and can be opened once it is full.</summary>
public sealed partial class UI_FundRechargeItem : LayoutScript
{
    ZOR_Data_Payment? goodsData;

    protected override void Created()
    {
        goodsData = Products.Find(EPaymentType.Ensurance);
        Node.Get<Button>()!.Clicked = () => BuyProduct.Order(goodsData);
        Refresh();
    }

    public void Refresh()
    {
        // Also hides the card when no row was found, which is why it comes before the return.
        Node.Active = goodsData is { Enable: 1 };
        if (goodsData is not { } product)
            return;
        var saved = AClientApis.myAvatar?.PayEnsurance ?? 0;
        nameText.Text = LanguageManager.GetValue(product.name);
        product.ShowPrice(priceText, discountObject.Node, discountText);
        moneyText.Text = GameCommon.Format("Payment_FundTips", saved);
        // Divided as float to keep the fraction: half of FullSavings fills 0.5 of the bar.
        progress.FillAmount = saved / (float)InitValueDefs.FullSavings;
    }
}
