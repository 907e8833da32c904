/*
 * Shows one shop offer as a card and passes a click on to whoever set Chosen. SetItemInfo must
 * come first, because Refresh and the click both read the offer it stores. Refresh can then be
 * called alone when money or purchases change, without filling in name and icon again.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>Goods on a shelf, with their price.</summary>
public sealed partial class ShopItem : LayoutScript
{
    ShopOffer offer;

    /// <summary>Told when the player wants these goods.</summary>
    public Action<ShopOffer>? Chosen { get; set; }

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = BuyItem;
        itemCommon.SetEvent(_ => BuyItem());
    }

    public void SetItemInfo(ShopOffer goods)
    {
        offer = goods;
        var item = new ItemBase(AItemDataManager.Instance.ItemTranslation(goods.Goods.itemID)) { size = goods.Count };
        itemCommon.SetData(item);
        goodsNameText.Text = LanguageManager.GetValue(item.itemName);
        // Hidden below 1 and for the table's invalid mark.
        discountImage.Node.Active = goods.Goods.Discount >= 1 && !TABLE.IsInvalid(goods.Goods.Discount);
        discountText.Text = GameCommon.Format("RandomShop_Discount", goods.Goods.Discount);
        Refresh();
    }

    /// <summary>What changes while the goods lie there: the price's colour, the month's limit and whether they are gone.</summary>
    public void Refresh()
    {
        GameCommon.SetCost(priceText, new Int2(offer.Goods.costType, (int)offer.Price), costIcon);
        sellOut.Active = Avatar.IsSoldOut(offer);
        var limit = offer.Goods.MonthlyLimit;
        limitImage.Active = limit > 0 && !TABLE.IsInvalid(limit);
        if (!limitImage.Active)
            return;
        var today = ApiDateTime.Now;
        // Once the limit is reached, the card counts the days to the next month, today included:
        // in a month of 30 days, the 30th gives 1 and the 1st gives 30. Until then purchases stand
        // against the limit.
        limitText.Text = Avatar.IsMonthlyLimitReached(offer.Goods)
            ? GameCommon.Format("RandomShop_LimitRefreshTime", DateTime.DaysInMonth(today.Year, today.Month) - today.Day + 1)
            : GameCommon.Format("RandomShop_Limit", Avatar.MonthlyLimit.GetValueOrDefault(offer.Goods.ID), limit);
    }

    void BuyItem()
    {
        // Checked at the click, as the goods may have sold out since the card was filled.
        if (Avatar.IsSoldOut(offer))
            GameCommon.Refuse("CommonSelledOut");
        else
            Chosen?.Invoke(offer);
    }
}
