using Client.Ui.Formation;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>Lets the player set up a team; the panel starts the battle or stores the team, whatever the mode asks for.</summary>
    /// <returns>Whether the panel is open.</returns>
    public static bool OpenFormation(FormationRequest request) =>
        UIManager.Instance.Open<UI_ForMationProcessors>(panel => panel.InitBattleForMation(request)) is not null;
}
