/*
 * Sells energy for diamonds and lets the player use up energy flasks. Both buttons only send a
 * request; the figures change when the events for resources or items arrive and call Refresh. The
 * check before paying and the refusals are shared with the gold window through Exchange.
 */
using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>Energy for diamonds, or out of a flask.</summary>
[Panel(UITYPE.UI_ExchangeEnergy, "Game/UI/ExchangeEnergy/UI_ExchangeEnergy", Bar = PanelBar.Standard)]
public sealed partial class UI_ExchangeEnergyProgress : UIBase
{
    const int ItemId = InitValueDefs.EnergyItem;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public override void OnInit()
    {
        closeButton.Clicked = CloseOrPop;
        diamondButton.Clicked = DiamondBuyEnergy;
        usePotionButton.Clicked = UsePotion;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => Refresh());
        // The cast keeps only the number, so both enums must use the same numbers for the same
        // results. A success shows no message here.
        Listen<ExchangeEnergyEvent>(answer => Exchange.Tell((GCExchangeGoldResult.EResult)answer.eResult));
        Listen<ResourcesUpdateEvent>(_ => Refresh());
    }

    public override void OnHide() => FaceBookAnalyticsaManager.OnEvent_Convert_Energy();

    public override void Refresh()
    {
        // Without an exchange the pattern fails, and both labels keep their last text.
        if (Avatar.GetExchange(ExchangeKind.Energy) is var (price, energy))
        {
            diamondPriceText.Text = $"{GameCommon.Count(Avatar.Money)}/{GameCommon.Count(price)}";
            energyText.Text = GameCommon.Count(energy);
        }

        // The button then tells how to get more.
        diamondButton.Node.IsGrey = Avatar.GetExchangesLeft(ExchangeKind.Energy).Count == 0;
        dailyCountText.Text = GameCommon.Format("Oil_Today", Exchange.CountText(ExchangeKind.Energy));
        potionEnergyText.Text = GameCommon.Count(GameTables.Current.ItemMaterial.GetElement(ItemId)?.paramValue ?? 0);
        potionTipText.Text = GameCommon.Format("ExchangeEnergy_SurplusCount", GameCommon.GetItemNum(ItemId));
    }

    /// <summary>
    /// Uses no state of the panel, so it can be called while the panel is closed, but it needs an
    /// avatar.
    /// </summary>
    public static void DiamondBuyEnergy()
    {
        if (Exchange.MayPay(ExchangeKind.Energy, all: false))
            AClientApis.OnExchangeEnergy();
    }

    static void UsePotion()
    {
        // One click uses one flask; with none left, the refusal names the item.
        if (GameCommon.GetItemNum(ItemId) > 0)
            AClientApis.OnUseProp(ItemId, 1);
        else
            GameCommon.Refuse("ExchangeEnergy_Insufficient", LanguageManager.GetValue(new ItemBase(ItemId).itemName));
    }
}
