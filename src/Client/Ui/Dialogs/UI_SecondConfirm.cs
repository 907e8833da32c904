using Client.Modules;
using Engine.Ui;

namespace Client.Ui.Dialogs;

/// <summary>
/// A question to the player with one or several answers, asked through <see cref="GameCommon.OpenSecondUI"/>. Others wait
/// until it is answered.
/// </summary>
[Panel(UITYPE.UI_SecondConfirm, "Game/UI/SecondConfirm/UI_SecondConfirm", Layer = UI_PRIORITY.SYSTEMPROMPT)]
public sealed partial class UI_SecondConfirm : UIBase
{
    /// <summary>In the order in which they are asked; the first is on the screen.</summary>
    readonly List<Question> questions = [];

    public override void OnInit() => closeButton.Clicked = Next;

    /// <summary>Whoever closes the panel from outside, as a change of scene does, needs no answers any more.</summary>
    public override void OnHide() => questions.Clear();

    /// <summary>Refuses, where one can.</summary>
    public override bool GoBack()
    {
        if (closeButton.Node.Active)
            closeButton.Click();
        else
            grid.Node.Children.LastOrDefault()?.Get<Button>()?.Click();
        return true;
    }

    internal void Add(Question question)
    {
        var shown = questions.FirstOrDefault();
        if (questions.FindIndex(other => other.Content == question.Content && other.OnTop == question.OnTop) is >= 0 and var same)
            questions[same] = question;
        else
            questions.Insert(question.OnTop ? questions.FindLastIndex(static other => other.OnTop) + 1 : questions.Count, question);
        if (questions[0] != shown)
            Show(questions[0]);
    }

    internal void Withdraw(string content)
    {
        if (questions.FirstOrDefault()?.Content == content)
            Next();
        else
            questions.RemoveAll(question => question.Content == content);
    }

    /// <summary>The present question is answered.</summary>
    void Next()
    {
        var waiting = questions.Skip(1).ToArray();
        CloseUI();
        foreach (var question in waiting)
            GameCommon.Ask(question);
    }

    void Show(Question question)
    {
        if (question.Content is { } text)
            Content.Text = text;
        title.Text = question.Title;
        title.Node.Active = question.Title.Length > 0;
        closeButton.Node.Active = question.ShowClose;
        holding.Node.Active = question.ResourceId > 0;
        if (question.ResourceId > 0)
        {
            var item = new ItemBase(question.ResourceId);
            GameCommon.SetSprite(resourceImage, item.atlasPath, item.iconName);
            resourcesText.Text = GameCommon.Count(DataManager.Instance.resourceData.GetResourceNum(question.ResourceId));
        }

        grid.Node.DestroyChildren();
        for (var i = 0; i < question.Buttons.Count; i++)
            if (question.Buttons[i] is { } button)
            {
                var answer = (button.destroys ? redbuttonObj : i == 0 ? yellowbuttonObj : buttonObj).New(grid.Node);
                answer.callback = Next;
                answer.SetData(button);
            }

        if (question.OnTop)
            UIManager.Instance.RaisePanel(UITYPE.UI_SecondConfirm);
    }
}
