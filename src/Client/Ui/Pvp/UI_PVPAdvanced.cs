using Client.Api;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>Congratulates the player on a new bracket of the arena.</summary>
[Panel(UITYPE.UI_PVPAdvanced, "Game/UI/PvpMain/UI_PVPAdvanced")]
public sealed partial class UI_PVPAdvanced : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void Refresh()
    {
        var bracket = AClientApis.myAvatar!.Bracket;
        GameCommon.SetSprite(bracketImage, GameCommon.GetPvpBrackeIamge(bracket));
        bracketName.Text = GameCommon.GetPvpBrackeName(bracket);
        brackeSuccessTip.Text = LanguageManager.GetValue("PVPBracketSuccessTip");
        brackeUnion.Text = LanguageManager.GetValue("PVPBracketUnion");
        foreach (var (place, effect) in effects.Index())
            effect.Node.Active = place == (int)bracket;
        brackeTip.Text = LanguageManager.GetValue(bracket switch
        {
            EBracket.Novel => "PVPBracket_01",
            EBracket.Growth => "PVPBracket_02",
            EBracket.Breakout => "PVPBracket_03",
            EBracket.SaWW100000 => "PVPBracket_07",
            _ => "PVPBracket_08",
        });
    }
}
