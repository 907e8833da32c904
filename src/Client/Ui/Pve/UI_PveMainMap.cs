using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Pve.Map;
using Engine.Ui;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>The world above the clouds: where the player is, and the way into every fight there.</summary>
[Panel(UITYPE.UI_PveMainMap, "Game/UI/PveMap/UI_PVEMainMap", IsKept = true, Back = 2)]
public sealed partial class UI_PveMainMap : UIBase
{
    /// <summary>Where a stage stands while the list covers the right of the screen, as a share of the way to the map's end.</summary>
    const float BesideList = 0.35f;
    const float ListWidth = 482;
    const float GoalSeconds = 0.4f;

    (StageMapType Map, int Chapter, int Stage, StageType Round)? wanted = (StageMapType.PveStage, -1, -1, StageType.Explore);
    (Button Tab, Engine.Scene.Node Chosen, Engine.Scene.Node? Lock, StageMapType Map)[] lines = [];

    /// <summary>Handed on to the battle when the player came here for an item.</summary>
    public BattleGetItemInfo? returnItemInfo { get; set; }

    public StageMapType curStageMapType => world.Map;

    static int GuildChapter => GameTables.Current.PVEMap.First(static chapter => chapter.Type == (int)StageMapType.GuildStage).ID;

    static PveStageData Data => DataManager.Instance.pveStageData;
    static UIManager Windows => UIManager.Instance;

    /// <summary>Shows a line of stories, and in it a stage; -1 for wherever the player is.</summary>
    public void SetMapStageType(StageMapType map, int chapter = -1, int stage = -1, StageType tier = StageType.Explore)
    {
        wanted = (map, chapter, stage, tier);
        if (IsInitialization)
            Present();
    }

    public override void OnInit()
    {
        stages.Panel = functions.Panel = this;
        stages.Selected = item => Look(item.Stages.Closing);
        world.StageTapped = GoTo;

        // Whoever has turned to something else meanwhile is not held up.
        world.ChapterWon = chapter => list.IsOpen || replicaActivituPanel.Node.Active ? null : Run(chapterEnd.Show(chapter, world.Map));
        world.ChapterTapped = chapter => OpenChapter(chapter.ID);
        world.VoyageTapped = () => OpenStages(GuildChapter, StageType.Explore, -1);
        world.Sailed = ShowSea;
        world.Moved = GoOn;
        seaBackButton.Clicked = () => Sail(-1);
        seaOnButton.Clicked = () => Sail(1);
        closeButton.Clicked = Leave;
        stages.closeStageButton!.Clicked = CloseStages;
        lines =
        [
            (mainThreadButton, mainThreadSelectImage.Node, null, StageMapType.PveStage),
            (secondaryLineOneButton, secondaryLineOneSelectImage.Node, secondaryLineOneLockImage.Node, StageMapType.SecondaryLineOne),
            (secondaryLineTwoeButton, secondaryLineTwoeSelectImage.Node, secondaryLineTwoLockImage.Node, StageMapType.SecondaryLineTwo),
            (secondaryLineThreeButton, secondaryLineThreeImage.Node, secondaryLineThreeLockImage.Node, StageMapType.SecondaryLineThree),
            (activityButton, activityImage.Node, null, StageMapType.ActivityStage),
        ];
        BindMenus();
        goalButton.Clicked = () => GoTo(AdventureWorld.NextOf(world.Map));
        foreach (var (tab, _, _, map) in lines)
            tab.Clicked = () => ChangeLine(map);
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic("newpvemusic");
        Listen<LevelInfoUpdateEvent>(_ => OnProgress());
        Listen<PVEStarRewardInfoUpdateEvent>(_ =>
        {
            world.OnStarRewards();
            stages.OnStarRewards();
            ShowLines();
        });
        Listen<RushLevelEvent>(answer => stages.OnSwept(answer.result));
        Listen<PVEWorldEventInfoUpdateEvent>(_ => ShowTrouble());
        Listen<CmdEndlessDungeon>(replicaActivituPanel.OnProgress);
        Listen<CmdRushDungeon>(replicaActivituPanel.OnSwept);
        Listen<ResourcesUpdateEvent>(_ => replicaActivituPanel.ShowLimits());
        Listen<UpdateItemEvent>(_ =>
        {
            stages.OnProgress();
            replicaActivituPanel.ShowLimits();
        });

        // How far the player is on a voyage may have been lost with the link.
        Listen<NetReconnectEvent>(_ => replicaActivituPanel.Refresh());
        functions.Arrive();
        replicaActivituPanel.Refresh();
        ShowTrouble();
        ShowVoyages();
        Listen<GetGuildLevelInfoEvent>(_ => OnVoyage());
        if (wanted is not null)
            Present();
        else if (world.IsVoyage)
            AClientApis.OnGetGuildLevelInfo();
        PresentVoyage();
    }

    public override void Refresh()
    {
        functions.Refresh();
        if (world.Map == StageMapType.None)
            return;
        if (world.IsVoyage && AClientApis.myAvatar is { IsInGuild: false })
        {
            GameCommon.Refuse("Guild_SentAway");
            Leave();
            return;
        }

        // The festival may end while the player is there.
        if (world.Map == StageMapType.ActivityStage && AClientApis.myAvatar is not { IsFestivalOn: true })
        {
            if (list.IsOpen)
                CloseList();
            SetMapStageType(StageMapType.PveStage);
            return;
        }

        world.Show(world.Map);
        ShowLines();
        ShowGoal();
        ShowTrouble();
        ShowVoyages();
        if (!list.IsOpen)
            return;
        stages.RefreshUI(stages.currentSeleciton?.Stages.Closing ?? -1);
        if (!world.IsCelebrating && stages.currentSeleciton is { } chosen)
            world.ShowCall(chosen.Stages.Closing);
    }

    public override void OnHide()
    {
        returnItemInfo = null;
        if (world.IsVoyage)
            wanted ??= (StageMapType.PveStage, -1, -1, StageType.Explore);
        list.Place(false);
        replicaActivituPanel.Node.Active = false;
        troubleDrawer.Place(false);
        voyageDrawer.Place(false);
        functionsDrawer.Place(true);
        linesDrawer.Place(true);
    }

    void Present()
    {
        var (map, chapter, stage, round) = wanted!.Value;
        wanted = null;

        // A fight may end after the festival in which it began.
        if (map == StageMapType.None || map == StageMapType.ActivityStage && AClientApis.myAvatar is not { IsFestivalOn: true })
            (map, stage) = (StageMapType.PveStage, -1);

        Data.lastStageMapType = map;

        // Nobody is met on the guild's sea, and no other line leads away from it.
        var isVoyage = map == StageMapType.GuildStage;
        menus.Node.Active = !isVoyage;
        if (isVoyage || world.IsVoyage)
            linesDrawer.Place(!isVoyage);
        world.Show(map);
        ShowLines();
        ShowTrouble();
        ShowVoyages();
        if (isVoyage)
        {
            AClientApis.OnGetGuildLevelInfo();
            OpenStages(GuildChapter, StageType.Explore, -1);
            return;
        }

        // Whoever went on at once into the next chapter sees the end of the last one first.
        if (world.Ended is { } ended)
            stage = GameTables.Current.RunsOf(map, ended.ID, StageType.Explore)[^1].Closing;
        if (stage >= 1 && world.PlaceOf(stage) is { } place)
        {
            world.SailTo(stage);
            dragMap.SetTargetPos(place);
        }

        // A stage just won for the first time leads to the next one, the last one to the end of its chapter; any other is shown itself.
        if (world.IsNew(stage) && world.Current is { } next)
        {
            if (world.Ended is null)
                OpenStages(next.ChapterI, round, -1);
        }
        else if (stage >= 1)
            OpenStages(chapter, round, stage);
        else if (!list.IsOpen && world.Current is { } current)
            Stand(current.ID);
        ShowGoal();
    }

    /// <summary>The guild may have sailed on while this player was elsewhere.</summary>
    void OnVoyage()
    {
        // Wounds of enemies change nothing here, and the player may be looking around.
        if (!world.IsVoyage || stages.currentSeleciton?.cuttentStageId == Data.guildLevelInfo?.levelID)
            return;
        world.Show(world.Map);
        if (list.IsOpen)
            stages.RefreshUI();
    }

    /// <summary>The celebration on the map has come to the stage to play. After the end of a chapter the next one is seen, open or not.</summary>
    void GoOn(ZOR_Data_PVEStage stage)
    {
        Look(list.IsOpen ? stages.currentSeleciton?.Stages.Closing ?? stage.ID : (world.Ended is null ? stage : AdventureWorld.GoalOf(world.Map) ?? stage).ID);
        ShowGoal();
        if (world.Ended is not null)
            goalRow.Node.Spring(0.6f, GoalSeconds);
    }

    /// <summary>Shows the player's own place from the first picture on.</summary>
    void Stand(int stage)
    {
        if (world.IsCelebrating || world.PlaceOf(stage) is not { } place)
            return;
        world.SailTo(stage);
        dragMap.Cover = 0;
        dragMap.SetTargetPos(place);
    }

    /// <summary>What is to be won next, or what is still missing for it.</summary>
    void ShowGoal()
    {
        var goal = world.Map is StageMapType.GuildStage or StageMapType.None || list.IsOpen || world.IsCelebrating ? null : AdventureWorld.NextOf(world.Map);
        goalRow.Node.Active = goal is not null;
        if (goal is null)
            return;
        var closed = AdventureWorld.ClosedAt(goal);

        // The list names each place after its last fight.
        var last = GameTables.Current.RunsOf(world.Map, goal.ChapterI, Chapters.RoundOf(goal.StageType)).Find(run => run.Closing >= goal.ID)?.Closing ?? goal.ID;
        goalText.Text = closed is null
            ? GameCommon.Format(AClientApis.myAvatar!.GetLevelInfo(goal.ID) is null ? "Map_NextStage" : "Map_NextStars", AdventureWorld.NameOf(goal), LanguageManager.GetValue(GameTables.Current.PVEStage.GetElement(last)!.Name))
            : GameCommon.Format("Map_NextChapter", LanguageManager.GetValue(closed.Name), closed.OpenLevel, AClientApis.myAvatar!.Level);
        goalButtonText.Text = LanguageManager.GetValue(closed is null ? "Map_Go" : HasChests ? "Map_Chests" : "City_Quests");
    }

    /// <summary>Full star chests hold more experience than anything else. Those of later rounds hold none.</summary>
    bool HasChests => world.Current is { } current && AClientApis.myAvatar!.HasFullBox(current.ChapterI, StageType.Explore);

    /// <summary>Opens a stage of the map. While its chapter waits for the player's level, the way leads to where experience comes from.</summary>
    void GoTo(ZOR_Data_PVEStage? stage)
    {
        if (stage is null)
            return;
        if (AdventureWorld.ClosedAt(stage) is null)
            OpenStages(stage.ChapterI, Chapters.RoundOf(stage.StageType), stage.ID);
        else if (HasChests)
            OpenStages(world.Current!.ChapterI, StageType.Explore, world.Current.ID);
        else
            GameCommon.GoTo(this, UITYPE.UI_DailyTask);
    }

    void Look(int stage)
    {
        if (world.IsCelebrating || world.PlaceOf(stage) is not { } place)
            return;
        world.SailTo(stage);
        dragMap.Cover = list.IsOpen ? ListWidth : 0;
        dragMap.Move(place, list.IsOpen, list.IsOpen ? BesideList : 0);
        if (list.IsOpen)
            world.ShowCall(stage);
    }

    void Sail(int way)
    {
        if (world.Sail(way) is not { } stage)
            return;
        if (list.IsOpen)
            CloseList();
        dragMap.Cover = 0;
        dragMap.SetTargetPos(world.PlaceOf(stage)!);
    }

    void ShowSea()
    {
        // Whoever knows only one sea needs no way to others.
        (seaBackButton.Node.Active, seaOnButton.Node.Active) = (world.CanSail(-1), world.CanSail(1));
        seaRow.Node.Active = seaBackButton.Node.Active || seaOnButton.Node.Active;
        seaName.Text = LanguageManager.GetValue(world.SeaTitle);
        (seaBackDot.Node.Active, seaOnDot.Node.Active) = (world.HasChests(-1), world.HasChests(1));
    }

    void OnProgress()
    {
        world.Show(world.Map);
        ShowLines();
        ShowGoal();
        stages.OnProgress();
        if (list.IsOpen && stages.currentSeleciton is { } chosen)
            Look(chosen.Stages.Closing);
    }

    void OpenStages(int chapter, StageType round, int preset)
    {
        list.Open();
        CloseMenus();
        ShowGoal();
        functionsDrawer.Close();
        linesDrawer.Close();
        stages.EnterPveStage(chapter, world.Map, round, preset);

        // Whichever way led here, the stage on the map need not be tapped any more.
        NewPlayerGuideManager.Instance.Tell((PlayerGuideType)GuidePlaces.NextStage);
    }

    void CloseStages()
    {
        CloseList();
        dragMap.Restore();
        world.ShowLastStage();
    }

    void CloseList()
    {
        // Whoever turns away from the stage looks for its item no more, and the next fight leads back here.
        returnItemInfo = null;
        list.Close();
        ShowGoal();
        functionsDrawer.Open();
        if (!world.IsVoyage)
            linesDrawer.Open();
    }

    /// <summary>The whole chapter, with the place and the enemies of each fight.</summary>
    void OpenChapter(int chapter)
    {
        Push();
        Windows.Open<UI_PveStage>(panel => panel.EnterPveStage(chapter, -1, world.Map, StageType.Explore));
    }

    void ChangeLine(StageMapType map)
    {
        if (map == world.Map)
            return;
        if (AdventureWorld.CurrentOf(map) is null)
            GameCommon.Refuse("PveMap_ComingSoon");
        else if (RefusalOf(map) is { } reason)
            Windows.PushFunctionTip(reason, TipsType.Error);
        else
            SetMapStageType(map);
    }

    /// <summary>A line opens with the stage from which it branches off, and with the level of its first chapter.</summary>
    static string? RefusalOf(StageMapType map)
    {
        var tables = GameTables.Current;
        var type = Chapters.TypeOf(map, StageType.Explore);
        if (tables.PVEStage.FirstOrDefault(stage => stage.StageType == type) is not { } first)
            return null;
        return tables.PVEStage.GetElement(first.ParentStageID) is { } branch && AClientApis.myAvatar?.GetLevelInfo(branch.ID) is null
            ? GameCommon.Format("PveMap_LineClosed", Chapters.NumberOf(branch))
            : tables.PVEMap.GetElement(first.ChapterI) is { } chapter ? UI_MapChapterItem.Refusal(chapter) : null;
    }

    void ShowLines()
    {
        foreach (var (place, (tab, chosen, closed, map)) in lines.Index())
        {
            var isOpen = AdventureWorld.CurrentOf(map) is not null && RefusalOf(map) is null;
            chosen.Active = map == world.Map;
            closed?.Active = !isOpen;
            GameCommon.ShowOpen(tab, isOpen);

            // They stand on the tabs, in the same order.
            chestDots[place].Node.Active = GameTables.Current.PVEMap.Any(chapter => chapter.Type == (int)map && AClientApis.myAvatar!.HasFullBox(chapter.ID));
        }

        activityButton.Node.Active = AdventureWorld.CurrentOf(StageMapType.ActivityStage) is not null && AClientApis.myAvatar is { IsFestivalOn: true };
    }

    void Leave()
    {
        Pop();
        GameCommon.OpenApplicationInNews();
    }
}
