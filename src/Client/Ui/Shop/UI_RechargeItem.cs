/*
 * Shows one diamond product, looked up by its ID, and orders it on a click; Refresh redraws price,
 * limit and first-purchase bonus from the product that SetData kept.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>Diamonds to buy.</summary>
public sealed partial class UI_RechargeItem : LayoutScript
{
    ZOR_Data_Payment? goodsData;

    protected override void Created() => Node.Get<Button>()!.Clicked = () => BuyProduct.Order(goodsData);

    public void SetData(int product)
    {
        goodsData = GameTables.Current.Payment.GetElement(product);
        if (goodsData is null)
        {
            AOutput.LogError($"There is no product {product}");
            return;
        }

        // Plain diamonds pass an empty list, so goods from an earlier product don't stay on a
        // reused card.
        goods.Fill(goodsData.gainItems.Length > 0 ? goodsData.Content : []);
        Refresh();
    }

    public void Refresh()
    {
        if (goodsData is not { } product)
            return;
        product.ShowName(nameText, icon);
        product.ShowPrice(priceText, discountObject.Node, discountText);
        moneyText.Text = product.gainItems.Length > 0 ? "" : GameCommon.Format("Payment_guanyingbiTips", GameCommon.Count(product.gainMoney), GameCommon.Count(product.gainVIPExp));
        goodsLimit.Text = product.LimitText;
        firstBounsObject.Active = product.FirstBonus.Length > 0 && AClientApis.myAvatar?.IsPayIDFirst(product.ID) == true;
        // The length check above makes index 0 valid here. Only the first bonus entry is shown: a
        // field2 of 60 reads as "+60".
        if (firstBounsObject.Active)
            firstBounsText.Text = $"+{GameCommon.Count(product.FirstBonus[0].field2)}";
    }
}
