using System.Text;
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Stories;

/// <summary>What was said so far, chapter by chapter, for those who want to read it again.</summary>
[Panel(UITYPE.UI_StoryAllContent, "Game/UI/BattleUI/UI_StoryAllContent")]
public sealed partial class UI_StoryAllContent : UIBase
{
    const int CampaignType = 1, FirstStage = 100;

    readonly List<StoryChapterItem> chapterButtonList = [];
    (StoryChapterItem Button, ZOR_Data_PVEMap Chapter)? shown;

    /// <summary>The record may be opened in the middle of a fight; what was said before it belongs there already.</summary>
    static int Present => SceneManager.Instance.mSceneAI?.Plan.StageId ?? -1;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        foreach (var chapter in GameTables.Current.PVEMap.Where(static chapter => chapter.Type == CampaignType))
        {
            var item = chapterButton.New();
            var canRead = chapter.ID == GameTables.Current.PVEStage.GetElement(Present)?.ChapterI || IsReached(chapter.ID * 1000 + FirstStage);
            item.Show(LanguageManager.GetValue(chapter.Name), canRead, () => Choose(item, chapter));
            chapterButtonList.Add(item);
            shown ??= (item, chapter);
        }
    }

    public override void Refresh()
    {
        if (shown is not var (chosen, chapter))
            return;
        foreach (var item in chapterButtonList)
            item.Mark(item == chosen);
        strotContent.Text = Write(chapter);
    }

    void Choose(StoryChapterItem chosen, ZOR_Data_PVEMap chapter)
    {
        shown = (chosen, chapter);
        Refresh();
        page.ToStart();
    }

    static string Write(ZOR_Data_PVEMap chapter)
    {
        var text = new StringBuilder($"<color=#5a47b5><b>{LanguageManager.GetValue(chapter.Name)}</b></color>\n");
        for (var stage = GameTables.Current.PVEStage.GetElement(chapter.ID * 1000 + FirstStage); stage is not null && IsReached(stage.ID); stage = GameTables.Current.PVEStage.GetElement(stage.ID + 1))
        {
            text.Append($"\n<b>{LanguageManager.GetValue(stage.Name)}</b>\n");
            Tell(text, stage.StartStoryID, "Story_BattleFront", "#4b3560");
            Tell(text, stage.SuccessStoryID, "Story_BattleAfter", PaperInk.Amber);
            if (!stage.StartStoryID.Concat(stage.SuccessStoryID).SelectMany(Lines).Any())
                text.Append($"<color=#6f5782>{LanguageManager.GetValue(stage.StoryDesc)}</color>\n");
        }

        if (!IsReached(chapter.ID * 1000 + FirstStage))
            text.Append($"\n{LanguageManager.GetValue("Story_RecordEmpty")}");
        return text.ToString();
    }

    /// <param name="names">Colour of the speakers' names, which tells both sides of a fight apart at a glance.</param>
    static void Tell(StringBuilder text, IEnumerable<int> stories, string title, string names)
    {
        foreach (var (number, row) in stories.SelectMany(Lines).Index())
        {
            if (number == 0)
                text.Append($"<color=#6f5782>{LanguageManager.GetValue(title)}</color>\n");
            text.Append($"<color={names}><b>{LanguageManager.GetValue(NameOf(row))}{LanguageManager.GetValue("Common_Colon")}</b></color>{LanguageManager.GetValue(row.TextKey)}\n");
        }
    }

    static IEnumerable<ZOR_Data_Story> Lines(int story)
    {
        for (var id = story * 1000; story > 0 && GameTables.Current.Story.GetElement(id) is { } row; id++)
            yield return row;
    }

    static string NameOf(ZOR_Data_Story row) => GameTables.Current.HeroBase.GetElement(row.HeroId)?.NameKey ?? row.NameKey ?? "";

    static bool IsReached(int stage) => stage == Present || AClientApis.myAvatar?.GetLevelInfo(stage) is not null;
}

public sealed partial class StoryChapterItem : LayoutScript
{
    bool isOpen;

    public void Show(string name, bool canRead, Action chosen)
    {
        (chapterName.Text, isOpen, lockImage.Node.Active) = (name, canRead, !canRead);
        var button = Node.Get<Button>()!;
        (button.Interactable, button.Clicked) = (canRead, canRead ? chosen : null);
    }

    public void Mark(bool isChosen) => GameCommon.SetSprite(markImage, !isOpen ? "ui/card-done" : isChosen ? "ui/card-ready" : "ui/card");
}
