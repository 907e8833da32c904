/*
 * Lets the player type or roll a new name, checks it and asks the server for the change. OnShow
 * reads the price and starts the countdown of the waiting time; SendMsg runs the local checks and
 * sends only a name that passes them all. The panel stays open until ChangeNameCb hears of
 * success, so a refused name remains in the field to be mended.
 */
using Client.Api;
using Engine.Motion;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>Gives the avatar another name. The first change is free, and each is followed by two days without one.</summary>
[Panel(UITYPE.UI_ChangeNamePanel, "Game/UI/ChangeNamePanel/UI_ChangeNamePanel", Bar = PanelBar.Standard)]
public sealed partial class UI_ChangeNameProcessors : UIBase
{
    int cost;

    /// <summary>
    /// Read anew at each use, so countdown, check and message go by the same source. Without an
    /// avatar it is 0, which means no wait.
    /// </summary>
    static long WaitSeconds => AClientApis.myAvatar?.NextCanChangeNameSeconds ?? 0;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        rollButton.Clicked = RollName;
        confirmButton.Clicked = SendMsg;
        input.Submitted = _ => SendMsg();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ChangeNameEvent>(answer => ChangeNameCb(answer.eResult));
        cost = AClientApis.myAvatar?.ChangeNameCost ?? 0;
        costText.Text = cost < 1 ? LanguageManager.GetValue("CommonFree") : GameCommon.Count(cost);
        costIcon.Node.Active = cost > 0;
        Run(CountDown());
        input.Focus();
    }

    IEnumerator<Wait> CountDown()
    {
        // Checked before the first tick: with no wait left, the clock is hidden at once.
        while (WaitSeconds > 0)
        {
            cdTimeText.Text = GameCommon.GetTimeFormat(WaitSeconds);
            yield return Wait.RealSeconds(1);
        }

        cdTimeGo.Node.Active = false;
    }

    void RollName()
    {
        if (GameMain.Instance.tableManager?.Names is not { } names)
            return;
        // Draws lazily, up to 20 names, and stops at the first that is allowed. If none is,
        // FirstOrDefault gives null and the field keeps its text.
        input.Text = Enumerable.Range(0, 20).Select(_ => names.GetLastname(Any()) + names.GetFirstname(Any())).FirstOrDefault(Names.IsAllowed) ?? input.Text;
        // Counts from 1: with 500 names Next gives 0 to 499, so this gives 1 to 500.
        int Any() => Random.Shared.Next(names.Count) + 1;
    }

    void SendMsg()
    {
        // Typed without noticing, blanks at the ends would only be refused.
        input.Text = input.Text.Trim();
        // Only the first failed check is told. A name of exactly the shortest or the longest
        // length passes.
        if (input.Text == "")
            Refuse("ChangeNameIsNull");
        else if (WaitSeconds > 0)
            TellToWait();
        else if (GameCommon.GetStringLength(input.Text) is < InitValueDefs.ShortestNameLength or > InitValueDefs.LongestNameLength)
            Refuse("PlayerNameFormatError");
        else if (!Names.IsReadable(input.Text))
            Refuse("PlayerInfo_ChangeName_Error_Prompt");
        else if (!GameCommon.IsMaterialEnough(ResourceType.Diamonds, cost, autoBuy: false))
            Refuse("CommonDiamondNotEnought");
        else
            AClientApis.OnChangeName(input.Text);
    }

    void ChangeNameCb(GCChangeNameResult.EResult result)
    {
        // A result without a case here leaves the panel as it is.
        switch (result)
        {
            case GCChangeNameResult.EResult.Success:
                CloseUI();
                break;
            case GCChangeNameResult.EResult.InvalidNickName: Refuse("InvalidNickName"); break;
            case GCChangeNameResult.EResult.SameName: Refuse("SameName"); break;
            case GCChangeNameResult.EResult.NotEnoughMoney: Refuse("CommonDiamondNotEnought"); break;
            case GCChangeNameResult.EResult.InCold: TellToWait(); break;
        }
    }

    void TellToWait() => Refuse("ChangeNameCD", GameCommon.GetTimeFormat(WaitSeconds));

    /// <summary>The player can go on typing.</summary>
    void Refuse(string key, params object[] values)
    {
        GameCommon.Refuse(key, values);
        input.Focus();
    }
}
