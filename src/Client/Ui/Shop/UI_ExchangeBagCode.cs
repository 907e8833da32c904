/*
 * Sends a gift code to the server and shows the answer. Typed puts the code in capitals and locks
 * the button while it is empty; button and enter key both lead to Redeem. The answer comes later
 * as an event for Answered, while the gifts arrive in an event of their own.
 */
using Client.Api;
using Shared.Net.Packets;

namespace Client.Ui.Shop;

/// <summary>Redeems a code that came with the news or from a friend.</summary>
[Panel(UITYPE.UI_ExchangeBagCode, "Game/UI/PersonalInfo/UI_ExchangeBagCode", Back = 2)]
public sealed partial class UI_ExchangeBagCode : UIBase
{
    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        bagCodeInputField.Changed = Typed;
        exchangeButton.Clicked = Redeem;
        bagCodeInputField.Submitted = _ => Redeem();
        Typed("");
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UseGiftCodeEvent>(answer => Answered(answer.eResult));
        Listen<ItemNotifyEvent>(static gift => GameCommon.ShowAwards(gift.items));
        bagCodeInputField.Focus();
    }

    void Typed(string code)
    {
        exchangeButton.Interactable = code != "";
        bagCodeInputField.Text = code.ToUpperInvariant();
    }

    void Redeem()
    {
        // Checked here too, because the enter key does not pass through the button and its lock.
        if (bagCodeInputField.Text != "")
            AClientApis.OnUseGiftCode(bagCodeInputField.Text);
    }

    void Answered(GCUseGiftCodeResult.EResult result)
    {
        if (!Enum.IsDefined(result))
            return;
        var succeeded = result == GCUseGiftCodeResult.EResult.Success;
        // The text key holds the result's number plus one: result 0 reads ExchangeBagCode_Tips01.
        GameCommon.Tell($"ExchangeBagCode_Tips0{(int)result + 1}", succeeded ? TipsType.Reward : TipsType.Error);
        if (succeeded)
            bagCodeInputField.Text = "";
        else
            bagCodeInputField.Focus(); // not before, or enter would send the same code again
    }
}
