/*
 * Sells one pass: SetData keeps the product and fills the card, Refresh alone updates the bought
 * mark, and a click orders whatever product is held at that moment.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>A pass for sale. It opens the golden side of one of the captain's papers.</summary>
public sealed partial class UI_QualificationsCardItem : LayoutScript
{
    ZOR_Data_Payment? goodsData;

    protected override void Created() => Node.Get<Button>()!.Clicked = () => BuyProduct.Order(goodsData, linksAccount: true);

    public void SetData(ZOR_Data_Payment product)
    {
        goodsData = product;
        product.ShowName(goodsName, goodsIcon);
        product.ShowPrice(priceText, discountText.Node.Parent!, discountText);
        // Four pass types have a text of their own; the others, such as DoubleTask5 and
        // DoubleTask6, share the summary text.
        monthGetText.Text = LanguageManager.GetValue((EPaymentType)product.payType switch
        {
            EPaymentType.DoubleTask1 => "PayPvpQualificationsIntegralDes",
            EPaymentType.DoubleTask2 => "PayPveQualificationsIntegralDes",
            EPaymentType.DoubleTask3 => "PayRealTimeQualificationsIntegralDes",
            EPaymentType.DoubleTask4 => "PayExpeditionQualificationsIntegralDes",
            _ => "PaySummaryQualificationsIntegralDes",
        });
        Refresh();
    }

    /// <summary>
    /// Ownership goes by payment type, not by product ID, so another product of the same type marks
    /// this pass as bought too.
    /// </summary>
    public void Refresh() => completeImage.Node.Active = goodsData is { payType: var type } && AClientApis.myAvatar?.IfPayTypeBought(type) == true;
}
