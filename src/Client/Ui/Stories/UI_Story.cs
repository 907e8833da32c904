using Client.Battle.Flow;
using Shared.Tables;

namespace Client.Ui.Stories;

/// <summary>A talk of some lines, numbered from its id times a thousand on. Whoever opens the panel waits until it is closed.</summary>
[Panel(UITYPE.UI_Story, "Game/UI/BattleUI/UI_Story", Back = 0)]
public sealed partial class UI_Story : TalkPanel
{
    public int storyid { get; private set; }
    public int index { get; private set; }
    public ZOR_Data_Story? data { get; private set; }

    /// <summary>Without it nobody can skip.</summary>
    public bool isPveStory { get; set; } = true;

    protected override void Created()
    {
        dialogue = new(contentL, contentR);
        dialogue.CloseAll();
        base.Created();
    }

    public override void OnInit()
    {
        leftSkipButton.Clicked = rightSkipButton.Clicked = OnSkipStory;
        Bind(storyRecordButton, nextButton, leftNextButton, leftBtnNextButton, rightNextButton, rightBtnNextButton);
    }

    public override void OnShow()
    {
        base.OnShow();
        if (!SceneManager.Instance.IsBattleScene())
            leftSkipButton.Node.Active = rightSkipButton.Node.Active = false;
        storyRecordButton.Node.Active = false;
    }

    /// <summary>There is nothing to go back to: the key leads on, like a tap.</summary>
    public override bool GoBack()
    {
        OnClickScreenEvent();
        return true;
    }

    public override void ProcessNextIndex()
    {
        index++;
        ShowLine();
    }

    public void CloseSkipButton() => leftSkipButton.Node.Active = rightSkipButton.Node.Active = storyRecordButton.Node.Active = false;

    /// <summary>Taps beside the paper do nothing.</summary>
    public void CloseAllSceneButton() => nextButton.Node.Active = false;

    /// <summary>Taps on the paper lead on.</summary>
    public void ShowNextButton()
    {
        leftBtnNextButton.Node.Active = rightBtnNextButton.Node.Active = true;
        dialogue.ShowNextButton();
    }

    public void ShowFullScreen() => dialogue.ShowFullScreen();

    public override void SetStoryData(int story)
    {
        (storyid, index) = (story, 0);
        if (!isPveStory)
            CloseSkipButton();
        nextButton.Node.Active = isClickNext;
        ShowLine();
    }

    void ShowLine()
    {
        data = GameTables.Current.Story.GetElement(storyid * 1000 + index);
        if (data is null)
            CloseUI();
        else
            dialogue.Show(data, isClickNext);
    }

    void OnSkipStory()
    {
        if (data is not null)
            FaceBookAnalyticsaManager.OnEvent_Skip("Skip", data.TextKey ?? "");
        if (SceneManager.Instance.mSceneAI is SceneAI_BattleAuto battle)
            battle.isSkipStory = true;
        CloseUI();
    }
}
