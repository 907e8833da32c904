using Engine.Motion;
using Engine.Ui.Layouts;

namespace Client.Ui.Dialogs;

/// <summary>A paragraph of help.</summary>
/// <param name="titlp">Text or its key; may be empty.</param>
public sealed record HelpData(string titlp, string content);

/// <summary>Explains something. Whoever opens it brings the texts.</summary>
[Panel(UITYPE.UI_FunctionIntroduce, "Game/UI/SystemPrompt/UI_FunctionIntroduce")]
public sealed partial class UI_FunctionIntroduce : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public void SetContent(string content, string? tips) => SetContent([new HelpData("", content)], tips);

    public void SetContent(IReadOnlyList<HelpData> helps, string? tips)
    {
        tipsText.Text = string.IsNullOrEmpty(tips) ? LanguageManager.GetValue("Common_FunctionIntroduce") : tips;
        functionButton.Active = false;
        Run(Fill());

        // Long explanations must not hold up the frame in which they open.
        IEnumerator<Wait> Fill()
        {
            foreach (var help in helps)
            {
                introduceItme.New().SetHelpData(help);
                yield return Wait.EndOfFrame;
            }
        }
    }

    /// <summary>Offers one thing to do, below the explanation.</summary>
    public void SetButtonContent(string name, Action callback)
    {
        functionButton.Active = true;
        functionButtonText.Text = LanguageManager.GetValue(name);
        functionAction.Clicked = callback;
    }
}

public sealed partial class UI_IntroduceTitleItem : LayoutScript
{
    public void SetHelpData(HelpData data)
    {
        titleText.Text = LanguageManager.GetValue(data.titlp);
        titleText.Node.Active = titleText.Text != "";
        contentText.Text = LanguageManager.GetValue(data.content);
    }
}
