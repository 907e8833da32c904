using Client.Ui.Tasks;
using Shared.Util;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    const int AboveEverything = 2000;

    /// <summary>Asks the player something.</summary>
    /// <param name="onTop">Above waiting prompts and loading screens too.</param>
    /// <param name="resourceId">Shows how much of this item the player holds.</param>
    public static void OpenSecondUI(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool onTop = false, bool showClose = false, int resourceId = -1)
    {
        var windows = UIManager.Instance;
        if (!windows.OpenUIWindow(UITYPE.UI_SecondConfirm))
            return;
        windows.GetUIScript<UI_SecondConfirm>(UITYPE.UI_SecondConfirm)?.SetData(content, title, buttons, showClose, resourceId);
        if (onTop)
            windows.RaisePanel(UITYPE.UI_SecondConfirm, AboveEverything);
    }

    /// <summary>The same question as the farm asks it, beside the sweep tickets that the player has left.</summary>
    public static void OpenPveFramSecondUI(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool onTop = false, bool showClose = false) =>
        OpenSecondUI(content, title, buttons, onTop, showClose, (int)ResourceType.SweepTicket);

    /// <summary>Asks before something is paid for; whoever is short of it is led to more instead.</summary>
    public static void AskToPay(string question, ResourceType resource, int count, Action pay)
    {
        if (IsMaterialEnough(resource, count, autoBuy: true))
            OpenSecondUI(question, "", [new("CommonConfirm", pay, new Int2((int)resource, count)), new("CommonCancel")], resourceId: (int)resource);
    }

    /// <summary>Explains a screen, paragraph by paragraph.</summary>
    public static void OpenIntroduction(IReadOnlyList<HelpData> helps)
    {
        if (UIManager.Instance.OpenUIWindow(UITYPE.UI_FunctionIntroduce))
            UIManager.Instance.GetUIScript<UI_FunctionIntroduce>(UITYPE.UI_FunctionIntroduce)?.SetContent(helps, null);
    }
}
