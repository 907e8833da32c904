using Client.Api;
using Client.Modules;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>A higher rank in live duels.</summary>
[Panel(UITYPE.UI_RealTimeAdvanced, "Game/UI/RealTimeBattle/UI_RealTimeAdvanced")]
public sealed partial class UI_RealTimeAdvanced : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void Refresh()
    {
        var bracket = AClientApis.myAvatar?.realtimeBracket ?? 0;
        GameCommon.SetSprite(bracketImage, GameCommon.GetRealTimeBrackeIamge((ERealtimeBattleBracket)bracket));
        bracketName.Text = GameCommon.GetRealTimeBrackeName((ERealtimeBattleBracket)bracket);
        brackeSuccessTip.Text = LanguageManager.GetValue("PVPBracketSuccessTip");
        brackeUnion.Text = LanguageManager.GetValue("PVPBracketUnion");
        brackeTip.Text = bracket >= 0 && bracket < effects.Length ? LanguageManager.GetValue($"RealTimeBracket0{bracket + 1}") : "";
        for (var i = 0; i < effects.Length; i++)
            effects[i].Node.Active = i == bracket;
    }

    public override void OnHide() => DataManager.Instance.duelData.isEnterNewBracket = false;
}
