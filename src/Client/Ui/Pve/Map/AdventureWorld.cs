using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>The islands of one line of stories, with all that shows how far the player is there.</summary>
public sealed partial class AdventureWorld : LayoutScript
{
    const float MistSeconds = 1.4f, DuskSeconds = 0.35f, DawnSeconds = 0.8f, BetweenLanterns = 0.11f;

    /// <summary>From one chapter's islands to the next one's.</summary>
    const float PartWidth = 680;

    IReadOnlyList<int> newlyWon = [];
    Sea sea = null!;
    Routine? celebration;
    float plates;

    public StageMapType Map { get; private set; }

    /// <summary>The sea that all members of the guild sail together is shown.</summary>
    public bool IsVoyage => Map == StageMapType.GuildStage;

    /// <summary>New stars are landing; the way goes on when they have.</summary>
    public bool IsCelebrating { get; private set; }

    /// <summary>The stage to play now; where the way on is still closed, the one before it.</summary>
    public ZOR_Data_PVEStage? Current { get; private set; }

    /// <summary>The chapter whose end is celebrated now, or was just before the way went on.</summary>
    public ZOR_Data_PVEMap? Ended { get; private set; }

    public Action<ZOR_Data_PVEStage>? StageTapped { get; set; }
    public Action<ZOR_Data_PVEMap>? ChapterTapped { get; set; }

    /// <summary>Told when the player wants to see where the guild's voyage leads.</summary>
    public Action? VoyageTapped { get; set; }

    /// <summary>Tells the player that a chapter is won, and lasts as long as they listen.</summary>
    public Func<ZOR_Data_PVEMap, Routine?>? ChapterWon { get; set; }

    /// <summary>Told when another sea is shown.</summary>
    public Action? Sailed { get; set; }

    /// <summary>Told the stage to play when the way has gone on, after the celebration if there is one.</summary>
    public Action<ZOR_Data_PVEStage>? Moved { get; set; }

    /// <summary>The text key of the sea that is shown.</summary>
    public string SeaTitle => sea.Title;

    /// <summary>Whether another sea follows this one, or lies before it, that the player may enter.</summary>
    /// <param name="way">1 or -1.</param>
    public bool CanSail(int way) => !IsVoyage && Beyond(way) is { } chapter && UI_MapChapterItem.Refusal(chapter) is null;

    /// <summary>Full chests of stars wait on another sea of this line.</summary>
    /// <param name="way">1 for those that follow, -1 for those before.</param>
    public bool HasChests(int way)
    {
        var chapters = ChaptersOfMap.ToList();
        var here = chapters.FindIndex(chapter => SeaOf(chapter) == sea);
        return chapters.Where((chapter, place) => SeaOf(chapter) != sea && place > here == way > 0).Any(static chapter => AClientApis.myAvatar!.HasFullBox(chapter.ID));
    }

    IEnumerable<ZOR_Data_PVEMap> ChaptersOfMap => GameTables.Current.PVEMap.Where(row => row.Type == (int)Map);

    static PveStageData Memory => DataManager.Instance.pveStageData;

    /// <summary>A line without stages cannot be shown.</summary>
    public static ZOR_Data_PVEStage? CurrentOf(StageMapType map)
    {
        var goal = GoalOf(map);
        return goal is not null && ClosedAt(goal) is not null && GameTables.Current.PVEStage.GetElement(goal.ParentStageID) is { } before ? before : goal;
    }

    /// <summary>
    /// The stage to which the way leads next, also where its chapter is still closed. After the last one it stays there, and before a
    /// chapter that is only announced.
    /// </summary>
    public static ZOR_Data_PVEStage? GoalOf(StageMapType map, StageType round = StageType.Explore)
    {
        var goal = AClientApis.myAvatar?.OnGetLastPveStage(Chapters.TypeOf(map, round));
        return goal is not null && GameTables.Current.PVEMap.GetElement(goal.ChapterI) is { enable: 0 } ? GameTables.Current.PVEStage.GetElement(goal.ParentStageID) : goal;
    }

    /// <summary>
    /// What is still to be won: the way on and, where it has ended, the later rounds. While those wait for stars, the stage that lacks
    /// them. Null when nothing is left.
    /// </summary>
    public static ZOR_Data_PVEStage? NextOf(StageMapType map)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return null;
        for (var round = StageType.Explore; round <= StageType.Nightmare; round++)
            if (GoalOf(map, round) is { } next && avatar.GetLevelInfo(next.ID) is null)
                return round > StageType.Explore && GameTables.Current.RunsOf(map, next.ChapterI, round - 1).Find(LacksStars) is { } run ? GameTables.Current.PVEStage.GetElement(run.Closing) : next;
        return null;

        bool LacksStars(StageRun run) => avatar.GetLevelInfo(run.Closing) is not { levelStar: >= Chapters.AllStars };
    }

    /// <summary>Its number, after the round where that is a later one.</summary>
    public static string NameOf(ZOR_Data_PVEStage stage) =>
        Chapters.RoundOf(stage.StageType) is > StageType.Explore and var round ? $"{LanguageManager.GetValue($"Stage_{round}")} {Chapters.NumberOf(stage)}" : Chapters.NumberOf(stage);

    /// <summary>The chapter of a stage while it is closed.</summary>
    public static ZOR_Data_PVEMap? ClosedAt(ZOR_Data_PVEStage stage) => GameTables.Current.PVEMap.GetElement(stage.ChapterI) is { } chapter && !AClientApis.myAvatar!.IsOpen(chapter) ? chapter : null;

    protected override void Created()
    {
        scenery.Viewer = Node.Parent;
        (sea, plates) = (seas[0], grid.Node.Rect!.AnchoredPosition.X);
        foreach (var lantern in stageLanterns)
            lantern.Tapped = Enter;
        foreach (var call in mStageMapList)
        {
            call.Tapped = stage =>
            {
                if (stage is null)
                    VoyageTapped?.Invoke();
                else
                    StageTapped?.Invoke(stage);
            };

            // Calls nobody before the celebration has come to the stage to play.
            call.Node.Active = false;
        }
    }

    /// <summary>The player has won it for the first time since they last saw the map.</summary>
    public bool IsNew(int stage) => newlyWon.Contains(stage);

    /// <summary>What stands for a stage on the map, in whichever round it is, or for the one to which it leads.</summary>
    public Node? PlaceOf(int stage) => LanternAt(stage)?.Node;

    StageLantern? LanternAt(int stage) => IsVoyage ? StopOf(stage) : LanternOf(GameTables.Current.PVEStage.GetElement(stage));

    /// <summary>Shows the sea in which a stage lies.</summary>
    public void SailTo(int stage)
    {
        if (SeaOf(GameTables.Current.PVEStage.GetElement(stage)) is { } other && other != sea)
            Enter(other);
    }

    /// <summary>Goes on to the next sea or back to the one before.</summary>
    /// <param name="way">1 or -1.</param>
    /// <returns>The stage at which one arrives; null while one may not go.</returns>
    public int? Sail(int way)
    {
        if (IsCelebrating || !CanSail(way) || Beyond(way) is not { } chapter)
            return null;
        Enter(SeaOf(chapter));
        Arrive();
        return SeaOf(Current) == sea ? Current!.ID : GameTables.Current.RunsOf(Map, chapter.ID, StageType.Explore)[0].Closing;
    }

    /// <summary>Shows a line as it is now. What was won since the player last looked is celebrated.</summary>
    public void Show(StageMapType map)
    {
        if (IsCelebrating && map == Map)
            return;
        celebration?.Stop();
        if (map == StageMapType.GuildStage)
        {
            ShowVoyage();
            return;
        }

        var (isSame, last) = (map == Map, Current);
        (Map, Current) = (map, CurrentOf(map));
        var rows = ChaptersOfMap.SelectMany(chapter => GameTables.Current.RunsOf(map, chapter.ID, StageType.Explore))
            .Select(static run => GameTables.Current.PVEStage.GetElement(run.Closing)!).ToDictionary(static row => row.StagePosition - 1);
        // What was open when the player came needs no ceremony.
        if (Memory.SeenStars is null)
            Memory.SeenChapters.UnionWith(GameTables.Current.PVEMap.Where(AClientApis.myAvatar!.IsOpen).Select(static chapter => chapter.ID));

        var won = new List<(StageLantern, int)>();
        var seen = Memory.SeenStars;
        Memory.SeenStars ??= [];
        for (var i = 0; i < stageLanterns.Length; i++)
        {
            var (lantern, row) = (stageLanterns[i], rows.GetValueOrDefault(i));
            lantern.SetData(row, isBoss: rows.GetValueOrDefault(i + 1)?.ChapterI != row?.ChapterI, isNext: row is not null && row.StagePosition == Current?.StagePosition);
            if (row is null)
                continue;
            if (seen is not null && seen.TryGetValue(row.ID, out var before) && lantern.Stars > before)
                won.Add((lantern, before));
            Memory.SeenStars[row.ID] = lantern.Stars;
        }

        newlyWon = [.. won.Where(static one => one.Item2 == 0).Select(static one => one.Item1.Row!.ID)];
        Ended = won.Find(static one => one is { Item1.IsBoss: true, Item2: 0 }).Item1 is { Row: { } end } ? GameTables.Current.PVEMap.GetElement(end.ChapterI) : null;

        // A chapter may also open with the player's level, long after the last fight.
        var leadsOn = isSame && last is not null && Current is not null && last.ID != Current.ID;
        Enter(won.Count > 0 ? SeaOf(won[0].Item1.Row) : isSame && !leadsOn ? sea : SeaOf(Current));
        if (won.Count > 0)
        {
            celebration = Run(Celebrate(won));
            return;
        }

        Arrive();
        if (leadsOn)
            Moved?.Invoke(Current!);
    }

    /// <summary>Calls the player to the stage to play.</summary>
    public void ShowLastStage() => ShowCall(IsVoyage ? Memory.guildLevelInfo?.levelID ?? -1 : GoalOf(Map)?.ID ?? -1);

    /// <summary>Lets the call stand over one stage.</summary>
    public void ShowCall(int stage)
    {
        var place = LanternAt(stage);
        for (var i = 0; i < mStageMapList.Length; i++)
        {
            var isHere = stageLanterns[i] == place;
            if (isHere)
            {
                // Lanterns further up would lie over the call and take its taps.
                mStageMapList[i].Node.Parent!.SiblingIndex = int.MaxValue;
                if (IsVoyage)
                    mStageMapList[i].SetStop(NumberOf(stage));
                else
                    mStageMapList[i].SetData(stage);
            }

            mStageMapList[i].Node.Active = isHere;
        }
    }

    void Enter(StageLantern lantern)
    {
        if (lantern.Light != LanternLight.Dark && lantern.Row is null)
            VoyageTapped?.Invoke();
        else if (lantern.Light != LanternLight.Dark)
            StageTapped?.Invoke(lantern.Row!);
        else
            UIManager.Instance.PushFunctionTip(
                GameTables.Current.PVEMap.GetElement(lantern.Row?.ChapterI ?? -1) is { } chapter && UI_MapChapterItem.Refusal(chapter) is { } reason ? reason : LanguageManager.GetValue("Map_StageDark"), TipsType.Error);
    }

    StageLantern? LanternOf(ZOR_Data_PVEStage? stage) =>
        stage is not null && stageLanterns.ElementAtOrDefault(stage.StagePosition - 1) is { Row: { } row } lantern && row.ChapterI == stage.ChapterI ? lantern : null;

    Sea? SeaOf(ZOR_Data_PVEStage? stage) => LanternOf(stage)?.Node.GetAbove<Sea>();

    /// <summary>The chapter with which the next sea begins, or the one before ends.</summary>
    ZOR_Data_PVEMap? Beyond(int way)
    {
        var chapters = ChaptersOfMap.ToList();
        return chapters.ElementAtOrDefault(way > 0 ? chapters.FindLastIndex(chapter => SeaOf(chapter) == sea) + 1 : chapters.FindIndex(chapter => SeaOf(chapter) == sea) - 1);
    }

    Sea? SeaOf(ZOR_Data_PVEMap chapter) => GameTables.Current.RunsOf(Map, chapter.ID, StageType.Explore) is [var first, ..] ? SeaOf(GameTables.Current.PVEStage.GetElement(first.Closing)) : null;

    /// <summary>Boxes that were emptied no longer call from their chapters.</summary>
    public void OnStarRewards() => Enter(sea);

    void Enter(Sea? next)
    {
        if (next is not null && next != sea)
        {
            sea = next;
            scenery.Data = sea.Picture;
        }

        foreach (var one in seas)
            one.Node.Active = one == sea;
        ShowChapters([.. ChaptersOfMap.Where(chapter => SeaOf(chapter) == sea)]);
        Sailed?.Invoke();
    }

    void ShowChapters(List<ZOR_Data_PVEMap> chapters)
    {
        copyChaperItem.Fill(chapters, (plate, row) =>
        {
            plate.SetData(row);
            plate.Tapped = chapter => ChapterTapped?.Invoke(chapter);
        });

        // Each part of a sea has its own plate; a tale may begin further along.
        if (chapters is [var first, ..] && GameTables.Current.RunsOf(Map, first.ID, StageType.Explore) is [var run, ..] && PlaceOf(run.Closing) is { } start)
            grid.Node.Rect!.AnchoredPosition = new(plates + MathF.Floor(start.Parent!.Rect!.AnchoredPosition.X / PartWidth) * PartWidth, grid.Node.Rect.AnchoredPosition.Y);

        // The first chapter has no mist.
        for (var i = 0; i < cloudObject.Length; i++)
            cloudObject[i].Node.Active = chapters.ElementAtOrDefault(i + 1) is { } chapter && !Memory.SeenChapters.Contains(chapter.ID);
    }

    /// <summary>Stars land, the lantern lights up, and only then the way goes on.</summary>
    IEnumerator<Wait> Celebrate(List<(StageLantern Lantern, int Before)> won)
    {
        var before = won.Select(static one => (one.Lantern.Row!.ID, one.Before)).ToList();
        IsCelebrating = true;
        try
        {
            var next = stageLanterns.FirstOrDefault(static lantern => lantern.Light == LanternLight.Next);
            next?.SetNext(false);
            ShowCall(-1);
            foreach (var (lantern, stars) in won)
                lantern.Show(stars);
            yield return Wait.Seconds(0.35f);
            yield return Wait.Seconds(won.Max(static one => one.Lantern.Celebrate(one.Before)) + 0.25f);
            if (Ended is not null)
            {
                using var steps = LightUp(Ended);
                while (steps.MoveNext())
                    yield return steps.Current;
            }

            next?.SetNext(true);
            before.Clear();
        }
        finally
        {
            IsCelebrating = false;

            // Whoever has turned away in the middle, also to another line, sees it when they are back.
            foreach (var (stage, stars) in before)
                Memory.SeenStars?[stage] = stars;
        }

        if (SeaOf(Current) != sea)
            Enter(SeaOf(Current));
        Arrive();
        if (Current is not null)
            Moved?.Invoke(Current);
        Ended = null;
    }

    /// <summary>The sea falls dark, and lantern after lantern lights up the chapter that is won.</summary>
    IEnumerator<Wait> LightUp(ZOR_Data_PVEMap chapter)
    {
        var lanterns = stageLanterns.Where(lantern => lantern.Row?.ChapterI == chapter.ID).ToList();
        try
        {
            dusk.Node.Active = true;
            dusk.Node.Animate(DuskSeconds, Darken);
            foreach (var lantern in lanterns)
                lantern.Show(0);
            yield return Wait.Seconds(DuskSeconds);
            foreach (var lantern in lanterns)
            {
                lantern.Flare();
                SoundManager.Instance.PlaySE("Game/Sound/SE/PVEstar");
                yield return Wait.Seconds(BetweenLanterns);
            }

            dusk.Node.Animate(DawnSeconds, t => Darken(1 - t));
            if (ChapterWon?.Invoke(chapter) is { } telling)
                yield return Wait.For(telling);
        }
        finally
        {
            Darken(0);
            dusk.Node.Active = false;
            foreach (var lantern in lanterns)
                lantern.Show(lantern.Stars);
        }
    }

    /// <summary>The mist is too bright for the night.</summary>
    void Darken(float share)
    {
        dusk.Node.GetOrAdd<Group>().Alpha = share;
        foreach (var mist in cloudObject)
            mist.Node.GetOrAdd<Group>().Alpha = 1 - share;
    }

    void Arrive()
    {
        ShowLastStage();
        var chapters = ChaptersOfMap.Where(chapter => SeaOf(chapter) == sea).ToList();
        for (var i = 0; i < cloudObject.Length; i++)
            if (chapters.ElementAtOrDefault(i + 1) is { } chapter && AClientApis.myAvatar!.IsOpen(chapter) && Memory.SeenChapters.Add(chapter.ID))
                DrawAway(cloudObject[i].Node);
    }

    static void DrawAway(Node mist)
    {
        var (home, group) = (mist.Position, mist.GetOrAdd<Group>());
        mist.Animate(MistSeconds, t => (mist.Position, group.Alpha) = (home + new Vector3(220, 40, 0) * t, 1 - t)).Eased(Ease.InOutSine)
            .Then(() => (mist.Active, mist.Position, group.Alpha) = (false, home, 1));
    }
}
