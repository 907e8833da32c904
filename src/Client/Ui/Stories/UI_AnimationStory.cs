using Engine.Scene;
using Shared.Tables;

namespace Client.Ui.Stories;

/// <summary>A story that tells itself, line after line over pictures.</summary>
[Panel(UITYPE.UI_AnimationStory, "Game/UI/BattleUI/UI_AnimationStory", Back = 0)]
public sealed partial class UI_AnimationStory : UIBase, IStoryPanel
{
    const float FirstDelay = 3, LetterSeconds = 0.1f, BetweenLines = 1;

    UI_StoryContent? currentActive;
    float showTime;
    bool isTold;

    public int storyid { get; private set; }
    public int index { get; private set; }
    public ZOR_Data_AnimationStory? data { get; private set; }

    public override void OnInit() => skipButton.Clicked = nextButton.Clicked = CloseUI;

    public override void OnHide()
    {
        base.OnHide();
        CloseAll();
    }

    public override bool GoBack()
    {
        CloseUI();
        return true;
    }

    public void NextIndex() => ProcessNextIndex();

    public void ProcessNextIndex()
    {
        index++;
        if (GameTables.Current.AnimationStory.GetElement(storyid * 1000 + index) is { } row)
        {
            SetupStory(row, delay: 0);
            return;
        }

        isTold = true;
        nextButton.Node.Active = true;
        skipButton.Node.Active = false;
    }

    public void CloseAll()
    {
        foreach (var box in new[] { contentL, contentR, contentC })
        {
            box.Clear();
            box.Node.Parent!.Active = false;
        }
    }

    protected override void Update(Time time)
    {
        if (data is null || isTold || currentActive is { iseffecting: true } || (showTime -= time.Delta) > 0)
            return;
        ProcessNextIndex();
    }

    public void SetStoryData(int story)
    {
        (storyid, index, isTold) = (story, 0, false);
        if (GameTables.Current.AnimationStory.GetElement(storyid * 1000) is { } first)
            SetupStory(first, FirstDelay);
        else
            CloseUI();
    }

    void SetupStory(ZOR_Data_AnimationStory row, float delay)
    {
        (data, showTime) = (row, BetweenLines);
        backgroundMapImage.Node.Active = row.ShowBackgroundMap == 1;
        if (row.ShowBackgroundMap == 1 && !string.IsNullOrEmpty(row.BackgroundMap))
            GameCommon.SetSprite(backgroundMapImage, row.BackgroundMap);
        CloseAll();
        currentActive = row.Position switch { 0 => contentC, 1 => contentL, 2 => contentR, _ => null };
        if (currentActive is not { } box)
            return;
        box.Node.Parent!.Active = true;
        box.delayBetweenSymbols = LetterSeconds;
        box.SetStoryContent(0, "", new(1, 1, 1), 0, "", row.Face, LanguageManager.GetValue(row.NameKey), LanguageManager.GetValue(row.TextKey), active: false, delay, drawscale: 1);
    }
}
