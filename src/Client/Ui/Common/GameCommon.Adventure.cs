using Client.Ui.Formation;
using Client.Ui.Pve;
using Engine.Ui;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>Lets the player set up a team and set out. The screen that they come from waits until they are back.</summary>
    public static void SetOut(UIBase from, FormationRequest request)
    {
        from.Push();
        OpenFormation(request);
    }

    /// <summary>Shows what a sweep has brought.</summary>
    public static void ShowSweep(IReadOnlyList<RushLevelData> rounds, IReadOnlyList<ItemInfo> extra) =>
        UIManager.Instance.Open<UI_SweepProcessors>(panel => panel.ShowPanel(rounds, extra));

    /// <summary>Greys a button while the player's level does not open what it leads to. It still answers with the level that does.</summary>
    internal static void ShowOpening(Button button, FunctionOpenType function) => ShowOpen(button, FunctionIsOpen(function));

    internal static void ShowOpen(Button button, bool isOpen)
    {
        if (isOpen)
            SetImageNormalChild(button.Node, on: false);
        else
            SetImageGrayChild(button.Node, off: false);
    }
}
