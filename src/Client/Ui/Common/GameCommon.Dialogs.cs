using Client.Ui.Pve;
using Shared.Util;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>Tells the player in passing why something is not done.</summary>
    /// <param name="key">Of the text.</param>
    public static void Refuse(string key) => Tell(key, TipsType.Error);

    public static void Tell(string key, TipsType kind) => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(key), kind);

    /// <param name="values">What the text names.</param>
    internal static void Refuse(string key, params object[] values) => Tell(key, TipsType.Error, values);

    internal static void Tell(string key, TipsType kind, params object[] values) => UIManager.Instance.PushFunctionTip(Format(key, values), kind);

    /// <summary>Asks the player something. Questions wait for each other; the same one again takes the place of the first.</summary>
    /// <param name="onTop">Before all others and above waiting prompts and loading screens: nothing goes on without an answer.</param>
    /// <param name="resourceId">Shows how much of this item the player holds.</param>
    public static void OpenSecondUI(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool onTop = false, bool showClose = false, int resourceId = -1) =>
        Ask(new(content, title ?? "", buttons ?? [], onTop, showClose, resourceId));

    /// <summary>Asks the player whether to go on.</summary>
    /// <param name="question">The finished text.</param>
    /// <param name="title">Its key.</param>
    /// <param name="destroys">Something is lost for good.</param>
    internal static void Confirm(string question, Action confirmed, string title = "", bool destroys = false, bool onTop = false) =>
        OpenSecondUI(question, LanguageManager.GetValue(title), [new("CommonConfirm", confirmed, destroys: destroys), new("CommonCancel")], onTop);

    /// <summary>Takes back a question that no longer needs an answer.</summary>
    public static void Withdraw(string content) => UIManager.Instance.GetUIScript<UI_SecondConfirm>()?.Withdraw(content);

    internal static void Ask(Question question) => UIManager.Instance.Open<UI_SecondConfirm>(panel => panel.Add(question));

    /// <summary>The same question as the farm asks it, beside the sweep tickets that the player has left.</summary>
    public static void OpenPveFramSecondUI(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool onTop = false, bool showClose = false)
    {
        var windows = UIManager.Instance;
        if (windows.Open<UI_PveFarmSecondConfirm>(panel => panel.SetData(content, title, buttons, showClose)) is not null && onTop)
            windows.RaisePanel(UITYPE.UI_PveFramSecondConfirm);
    }

    /// <summary>Asks before something is paid for; whoever is short of it is led to more instead.</summary>
    public static void AskToPay(string question, ResourceType resource, int count, Action pay)
    {
        if (IsMaterialEnough(resource, count, autoBuy: true))
            OpenSecondUI(question, "", [new("CommonConfirm", pay, new Int2((int)resource, count)), new("CommonCancel")], resourceId: (int)resource);
    }

    /// <summary>Explains a screen, paragraph by paragraph.</summary>
    public static void OpenIntroduction(IReadOnlyList<HelpData> helps) => UIManager.Instance.Open<UI_FunctionIntroduce>(panel => panel.SetContent(helps, null));

    /// <summary>The same where the keys of titles and texts count up.</summary>
    internal static void OpenIntroduction(string key, int paragraphs) =>
        OpenIntroduction([.. Enumerable.Range(1, paragraphs).Select(place => new HelpData($"{key}Title0{place}", $"{key}Content0{place}"))]);
}
