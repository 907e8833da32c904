using Engine.Scene;
using Engine.Ui;

namespace Client.Ui.Stories;

/// <summary>Two sides talk. A press completes the line, and a tap after that leads to the next one.</summary>
public abstract class TalkPanel : UIBase, IStoryPanel
{
    private protected Dialogue dialogue = null!;

    /// <summary>Without it the line stays until somebody closes the panel.</summary>
    public bool isClickNext { get; set; } = true;

    private protected virtual bool CanGoOn => isClickNext && dialogue.CanGoOn;

    public abstract void SetStoryData(int story);

    /// <summary>Shows the next line, or ends the story.</summary>
    public abstract void ProcessNextIndex();

    public void NextIndex()
    {
        dialogue.CloseAll();
        ProcessNextIndex();
    }

    public void CloseAll() => dialogue.CloseAll();

    public override void OnShow()
    {
        base.OnShow();
        Listen<ClickScreenEvent>(_ => dialogue.CompleteLine());
        SoundManager.Instance.Hush(true);
    }

    public override void OnHide()
    {
        base.OnHide();
        SoundManager.Instance.Hush(false);
        dialogue.CloseAll();
    }

    protected override void Update(Time time) => dialogue.Update(time.Delta);

    private protected void Bind(Button record, params ReadOnlySpan<Button> next)
    {
        record.Clicked = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_StoryAllContent);
        foreach (var button in next)
            button.Clicked = OnClickScreenEvent;
    }

    private protected void OnClickScreenEvent()
    {
        if (CanGoOn)
            NextIndex();
    }
}
