/*
 * Plays the rows of one story group, each handed to the dialogue in turn. SetStoryData looks up
 * the item, shows its name as a title and, after a pause, calls ProcessNextIndex, which finds the
 * next row and runs SetupStory for it, or closes the panel when none is left. The fields group and
 * storyid hold the position in the story, and isChanging keeps CanGoOn false until SetupStory is
 * about to show its line.
 */
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Stories;

/// <summary>A story out of the bag, played in a paper theatre: all rows of the item's group, with a new backdrop wherever a row names another place.</summary>
[Panel(UITYPE.UI_StoryTelling, "Game/UI/BattleUI/UI_StoryTelling", Back = 0)]
public sealed partial class UI_StoryTelling : TalkPanel
{
    /// <summary>
    /// The title stays for 1.5 seconds and fades for 0.5, so it is gone when the first row starts
    /// after 2.
    /// </summary>
    const float TitleSeconds = 1.5f, TitleFade = 0.5f, BeforeFirst = 2;
    const float FadeSeconds = 0.8f, Dark = 1.5f, Light = 0.5f, EntranceDelay = 1.5f, Size = 1.2f;

    int group;

    /// <summary>The backdrop is being exchanged; taps wait for the next line.</summary>
    bool isChanging = true;

    public int storyid { get; private set; }
    /// <summary>
    /// Stays -1 until a backdrop was shown, which tells the first place, shown at once, from a
    /// later one that needs the fade.
    /// </summary>
    public int lastShowBattleSceneid { get; private set; } = -1;

    private protected override bool CanGoOn => !isChanging && base.CanGoOn;

    protected override void Created()
    {
        dialogue = new(contentL, contentR);
        dialogue.CloseAll();
        base.Created();
    }

    public override void OnInit()
    {
        leftSkipButton.Clicked = rightSkipButton.Clicked = CloseUI;
        Bind(storyRecordButton, nextButton, leftNextButton, leftBtnNextButton, rightNextButton, rightBtnNextButton);
    }

    public override void OnShow()
    {
        base.OnShow();
        storyRecordButton.Node.Active = false;
    }

    public override bool GoBack()
    {
        CloseUI();
        return true;
    }

    public override void ProcessNextIndex()
    {
        // Takes the first match in table order, so the rows of a group must stand there by rising
        // ID or some are passed over. With rows 701 and 702, a storyid of 0 finds 701, then 702,
        // then nothing.
        if (GameTables.Current.Story.FirstOrDefault(row => row.ID > storyid && row.StoryGroupId == group) is { } next)
            Run(SetupStory(next));
        else
            CloseUI();
    }

    /// <param name="story">The item that holds it.</param>
    public override void SetStoryData(int story)
    {
        backImage.Active = false;
        blackImage.Color = Color.Transparent;
        if (GameTables.Current.ItemMaterial.GetElement(story) is not { } item)
        {
            CloseUI();
            return;
        }

        (group, storyid) = (item.paramValue, 0);
        storyNameText.Text = LanguageManager.GetValue(item._Name);
        var title = storyNameText.Node.Parent!.GetOrAdd<Group>();
        title.Alpha = 1;
        title.Node.Animate(TitleFade, t => title.Alpha = 1 - t).Delayed(TitleSeconds);
        nextButton.Node.Active = isClickNext;
        After(BeforeFirst, ProcessNextIndex);
    }

    IEnumerator<Wait> SetupStory(ZOR_Data_Story row)
    {
        (storyid, isChanging) = (row.ID, true);
        // A scene that the table lacks does not count as a new place: the old backdrop stays, and
        // ShowPlace may rely on finding its row.
        var isNewPlace = row.BattleSceneId != lastShowBattleSceneid && GameTables.Current.SceneList.GetElement(row.BattleSceneId) is not null;
        if (isNewPlace && lastShowBattleSceneid != -1)
        {
            Fade(0, 1);
            // The wait of 1.5 seconds outlasts the fade of 0.8, so the backdrop is exchanged while
            // the screen is wholly black.
            yield return Wait.Seconds(Dark);
            ShowPlace(row.BattleSceneId);
            Fade(1, 0);
            yield return Wait.Seconds(Light);
        }
        else if (isNewPlace)
        {
            ShowPlace(row.BattleSceneId);
        }

        isChanging = false;
        dialogue.Show(row, isClickNext, enters: isNewPlace, delay: isNewPlace ? EntranceDelay : 0, Size);
    }

    void ShowPlace(int scene)
    {
        lastShowBattleSceneid = scene;
        backImage.Active = true;
        var assets = UIManager.Instance.Assets;
        var file = assets.GetScenery(GameTables.Current.SceneList.GetElement(scene)!.LevelName);
        battleBackImage.Node.Active = file is not null;
        if (file is not null)
            battleBackImage.Show(file, assets);
    }

    void Fade(float from, float to) => blackImage.Node.Animate(FadeSeconds, t => blackImage.Color = Color.Black * (from + (to - from) * t));
}
