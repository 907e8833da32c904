/*
 * Finds the payment rows sold in the current channel and writes what their cards have in common. A
 * card gets its row through Find or All, then hands its own labels, nodes and images to the
 * extension members, which fill them from that row. Nothing is kept here, so each reading of All
 * asks PurchaseChecks again.
 */
using Client.Api;
using Engine.Scene;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>What the cards of all products show alike.</summary>
static class Products
{
    const string Icons = "Game/UIAtlas/Final_Recharge/";

    public static IEnumerable<ZOR_Data_Payment> All => PurchaseChecks.Goods(GameMain.Instance.channel);

    /// <summary>
    /// Takes the first row of that type and gives null when the channel has none, so callers must
    /// allow for a missing product.
    /// </summary>
    public static ZOR_Data_Payment? Find(EPaymentType type) => All.FirstOrDefault(row => row.payType == (int)type);

    extension(ZOR_Data_Payment product)
    {
        public void ShowPrice(Label price, Node discount, Label discountText)
        {
            GameCommon.SetChannelPayMentPrice(price, product.price);
            discount.Active = product.Discount != "";
            discountText.Text = GameCommon.Format("PayMent_Discount", product.Discount);
        }

        public void ShowName(Label name, Image icon)
        {
            name.Text = LanguageManager.GetValue(product.name);
            GameCommon.SetSprite(icon, Icons + product.icon);
        }

        /// <summary>How much of a limited product was bought; empty without a limit.</summary>
        public string LimitText => product.TimeLimit switch
        {
            1 => "PayLimitTips_Day",
            2 => "PayLimitTips_Week",
            3 => "PayLimitTips_Month",
            _ => "",
        } is { Length: > 0 } key ? GameCommon.Format(key, AClientApis.myAvatar?.CountPurchases(product) ?? 0, product.CountLimit) : "";

        /// <summary>Diamonds first, then the items.</summary>
        public IReadOnlyList<Int2> Content => [.. product.gainMoney > 0 ? [new Int2((int)ResourceType.Diamonds, product.gainMoney)] : Array.Empty<Int2>(), .. product.gainItems];
    }
}
