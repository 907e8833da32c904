using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>The islands of one line of stories, with all that shows how far the player is there.</summary>
public sealed partial class AdventureWorld : LayoutScript
{
    const float MistSeconds = 1.4f;

    IReadOnlyList<int> newlyWon = [];

    public StageMapType Map { get; private set; }

    /// <summary>New stars are landing; the way goes on when they have.</summary>
    public bool IsCelebrating { get; private set; }

    /// <summary>The stage to play now; where the way on is still closed, the one before it.</summary>
    public ZOR_Data_PVEStage? Current { get; private set; }

    public Action<ZOR_Data_PVEStage>? StageTapped { get; set; }
    public Action<ZOR_Data_PVEMap>? ChapterTapped { get; set; }

    static PveStageData Memory => DataManager.Instance.pveStageData;

    /// <summary>A line without stages cannot be shown.</summary>
    public static ZOR_Data_PVEStage? CurrentOf(StageMapType map)
    {
        var stage = AClientApis.myAvatar?.OnGetLastPveStage(Chapters.TypeOf(map, StageType.Explore));
        return stage is not null && GameTables.Current.PVEMap.GetElement(stage.ChapterI) is { } chapter && !Chapters.IsOpen(chapter) && GameTables.Current.PVEStage.GetElement(stage.ParentStageID) is { } before
            ? before
            : stage;
    }

    protected override void Created()
    {
        scenery.Viewer = Node.Parent;
        foreach (var lantern in stageLanterns)
            lantern.Tapped = Enter;
        foreach (var call in mStageMapList)
        {
            call.Tapped = stage => StageTapped?.Invoke(stage);

            // Calls nobody before the celebration has come to the stage to play.
            call.Node.Active = false;
        }
    }

    /// <summary>The player has won it for the first time since they last saw the map.</summary>
    public bool IsNew(int stage) => newlyWon.Contains(stage);

    /// <summary>What stands for a stage on the map.</summary>
    public Node? PlaceOf(int stage) => stageLanterns.FirstOrDefault(lantern => lantern.Row?.ID == stage)?.Node;

    /// <summary>Shows a line as it is now. What was won since the player last looked is celebrated.</summary>
    /// <param name="moved">Told the stage to play once the celebration has come to it.</param>
    public void Show(StageMapType map, Action<ZOR_Data_PVEStage>? moved = null)
    {
        if (IsCelebrating && map == Map)
            return;
        (Map, Current) = (map, CurrentOf(map));
        var chapters = GameTables.Current.PVEMap.Where(row => row.Type == (int)map).ToList();
        ShowChapters(chapters);

        var rows = chapters.SelectMany(chapter => Chapters.RunsOf(map, chapter.ID, StageType.Explore))
            .Select(static run => GameTables.Current.PVEStage.GetElement(run.Closing)!).ToDictionary(static row => row.StagePosition - 1);
        var won = new List<(StageLantern, int)>();
        var seen = Memory.SeenStars;
        Memory.SeenStars ??= [];
        for (var i = 0; i < stageLanterns.Length; i++)
        {
            var (lantern, row) = (stageLanterns[i], rows.GetValueOrDefault(i));
            lantern.SetData(row, isBoss: rows.GetValueOrDefault(i + 1)?.ChapterI != row?.ChapterI, isNext: row is not null && row.ID == Current?.ID);
            if (row is null)
                continue;
            if (seen is not null && seen.TryGetValue(row.ID, out var before) && lantern.Stars > before)
                won.Add((lantern, before));
            Memory.SeenStars[row.ID] = lantern.Stars;
        }

        newlyWon = [.. won.Where(static one => one.Item2 == 0).Select(static one => one.Item1.Row!.ID)];
        if (won.Count > 0)
            Run(Celebrate(won, moved));
        else
            Arrive();
    }

    /// <summary>Calls the player to the stage to play.</summary>
    public void ShowLastStage() => ShowCall(Current?.ID ?? -1);

    /// <summary>Lets the call stand over one stage.</summary>
    public void ShowCall(int stage)
    {
        for (var i = 0; i < mStageMapList.Length; i++)
        {
            var isHere = stageLanterns[i].Row?.ID == stage;
            if (isHere)
            {
                // Lanterns further up would lie over the call and take its taps.
                mStageMapList[i].Node.Parent!.SiblingIndex = int.MaxValue;
                mStageMapList[i].SetData(stage);
            }

            mStageMapList[i].Node.Active = isHere;
        }
    }

    void Enter(StageLantern lantern)
    {
        if (lantern.Light != LanternLight.Dark)
            StageTapped?.Invoke(lantern.Row!);
        else
            UIManager.Instance.PushFunctionTip(
                GameTables.Current.PVEMap.GetElement(lantern.Row!.ChapterI) is { } chapter && UI_MapChapterItem.Refusal(chapter) is { } reason ? reason : LanguageManager.GetValue("Map_StageDark"), TipsType.Error);
    }

    void ShowChapters(List<ZOR_Data_PVEMap> chapters)
    {
        copyChaperItem.Fill(chapters, (plate, row) =>
        {
            plate.SetData(row);
            plate.Tapped = chapter => ChapterTapped?.Invoke(chapter);
        });

        // What was open when the player came needs no ceremony.
        if (Memory.SeenStars is null)
            Memory.SeenChapters.UnionWith(chapters.Where(Chapters.IsOpen).Select(static chapter => chapter.ID));

        // The first chapter has no mist.
        for (var i = 0; i < cloudObject.Length; i++)
            cloudObject[i].Node.Active = chapters.ElementAtOrDefault(i + 1) is { } chapter && !Memory.SeenChapters.Contains(chapter.ID);
    }

    /// <summary>Stars land, the lantern lights up, and only then the way goes on.</summary>
    IEnumerator<Wait> Celebrate(List<(StageLantern Lantern, int Before)> won, Action<ZOR_Data_PVEStage>? moved)
    {
        IsCelebrating = true;
        try
        {
            var next = stageLanterns.FirstOrDefault(static lantern => lantern.Light == LanternLight.Next);
            next?.SetNext(false);
            ShowCall(-1);
            foreach (var (lantern, before) in won)
                lantern.Show(before);
            yield return Wait.Seconds(0.35f);
            yield return Wait.Seconds(won.Max(static one => one.Lantern.Celebrate(one.Before)) + 0.25f);
            next?.SetNext(true);
        }
        finally
        {
            IsCelebrating = false;
        }

        Arrive();
        if (Current is not null)
            moved?.Invoke(Current);
    }

    void Arrive()
    {
        ShowLastStage();
        var chapters = GameTables.Current.PVEMap.Where(row => row.Type == (int)Map).ToList();
        for (var i = 0; i < cloudObject.Length; i++)
            if (chapters.ElementAtOrDefault(i + 1) is { } chapter && Chapters.IsOpen(chapter) && Memory.SeenChapters.Add(chapter.ID))
                DrawAway(cloudObject[i].Node);
    }

    static void DrawAway(Node mist)
    {
        var (home, group) = (mist.Position, mist.GetOrAdd<Group>());
        mist.Animate(MistSeconds, t => (mist.Position, group.Alpha) = (home + new Vector3(220, 40, 0) * t, 1 - t)).Eased(Ease.InOutSine)
            .Then(() => (mist.Active, mist.Position, group.Alpha) = (false, home, 1));
    }
}
