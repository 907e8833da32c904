using Client.App.Features;
using Client.Ui.Formation;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>Lets the player set up a team; the panel starts the battle or stores the team, whatever the mode asks for.</summary>
    /// <returns>Whether the panel is open.</returns>
    public static bool OpenFormation(FormationRequest request)
    {
        if (!UIManager.Instance.OpenUIWindow(UITYPE.UI_ForMation))
            return false;
        Frame.DispatchEvent(CommonEvent.InitBattleForMation, new(request));
        return true;
    }
}
