namespace Client.App;

/// <summary>Questions that come up when something could not go on, also while no feature runs yet.</summary>
static class GameDialogs
{
    /// <param name="text">Key of the question.</param>
    /// <param name="answers">Key of each button and what it does.</param>
    public static void Ask(string text, params (string Label, Action? Chosen)[] answers)
    {
        if (UIManager.Instance.UIController is null)
            UIManager.Instance.Initialize();
        GameCommon.OpenSecondUI(LanguageManager.GetValue(text), LanguageManager.GetValue("App_Title"), [.. answers.Select(a => new DataSecondButton(a.Label, a.Chosen))], onTop: true);
    }
}
