using Client.Api;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>Names a chapter that is won and its stars, until the player has read it or taps.</summary>
public sealed partial class ChapterEnd : LayoutScript
{
    const float ReadingSeconds = 3;

    bool isRead;

    protected override void Created() => goOn.Clicked = () => isRead = true;

    public IEnumerator<Wait> Show(ZOR_Data_PVEMap chapter, StageMapType map)
    {
        var runs = GameTables.Current.RunsOf(map, chapter.ID, StageType.Explore);
        chapterName.Text = GameCommon.GetTaleText(chapter.Name);
        chapterStars.Text = $"{AClientApis.myAvatar!.StarsOf(runs)}/{runs.Count * Chapters.AllStars}";
        (isRead, Node.Active) = (false, true);
        try
        {
            Stage.PlaySound("lingqujiangli");
            var reading = After(ReadingSeconds, static () => { });
            yield return Wait.Until(() => isRead || !reading.IsRunning);
            motion.Leave();
            yield return Wait.RealSeconds(PopupMotion.LeaveSeconds);
        }
        finally
        {
            Node.Active = false;
        }
    }
}
