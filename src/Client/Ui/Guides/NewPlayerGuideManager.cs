using Client.Api;
using Client.Ui.Pve;
using Engine.Scene;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Guides;

/// <summary>
/// Leads new players through their first steps. A step of the table opens on <see cref="UI_NewPlayerGuide"/> when all its
/// conditions hold; from then on the next one waits for its own, which is what the open step asks the player to do.
/// Chains: the main one, and one for each level whose row names a group. A group holds the steps of one hundred ids.
/// Whoever goes another way is met there: see <see cref="FindPlace"/>.
/// </summary>
public sealed partial class NewPlayerGuideManager : Singleton<NewPlayerGuideManager>
{
    const int FirstStep = 1000;

    /// <summary>Leads through the gate, and has no more to say about it once the first stage is won.</summary>
    const int FirstFight = 1100, FirstStage = 100100;
    const int End = -1;

    /// <summary>The last level whose chain the player has heard.</summary>
    const string LevelKey = "LevelGuide";

    /// <summary>Share of a path in a second.</summary>
    const float CameraSpeed = 1;

    /// <summary>Seconds without anything to tap before the guide looks where the player is.</summary>
    const float Patience = 0.8f;

    /// <summary>Where the chains of levels invite the player, by their first step.</summary>
    static readonly Dictionary<int, UITYPE> Invitations = new()
    {
        [2000] = UITYPE.UI_ChatSystem, [2100] = UITYPE.UI_Friend, [2200] = UITYPE.UI_DailyTask, [2300] = UITYPE.UI_PveTrain,
        [2400] = UITYPE.UI_PveFarmMain, [2500] = UITYPE.UI_PvpMain, [2600] = UITYPE.UI_TowerPanel,
    };

    readonly bool[] mConditionList = new bool[4];

    /// <summary>Panels that have closed since must not stay in memory for this.</summary>
    readonly Dictionary<int, WeakReference<Node>> guideObejctDataList = [];

    /// <summary>Those whose chains have not been heard to the end.</summary>
    readonly List<int> levels = [];
    readonly HashSet<int> told = [];
    UI_NewPlayerGuide? newplayerguide;
    string player = "";
    float waitTime;
    float lostFor;
    float spaceTime = 1;

    /// <summary>The city turns to what the step is about before it opens: shares of the camera's two paths.</summary>
    (CityRig City, Float2 Target)? moving;

    /// <summary>A chain is running and hears of panels and levels; only then do panels report what the player does.</summary>
    public bool isGuideOpen { get; private set; }

    /// <summary>The last step lasts for some time, whatever the player does.</summary>
    public bool isWaitGuideEnd => waitTime > 0;

    /// <summary>The present step leaves the screen to the player.</summary>
    public bool isFreeTime { get; private set; } = true;

    public PlayerGuideModel mCurrentGuideModel { get; private set; }
    public PlayerGuideType mCurrentEvent { get; private set; }

    public int GetCurrentID => tableData?.Id ?? End;

    /// <summary>The step that waits to open.</summary>
    public ZOR_Data_NewPlayerGuide? tableData { get; private set; }

    /// <summary>The hero, skill or slot that the step has chosen; -1 when any will do.</summary>
    public int specialGuildHeroId { get; private set; } = End;

    static int Level => AClientApis.myAvatar?.Level ?? 0;

    static string GetNewPlayerGuideKey => $"{AClientApis.myAvatar?.AvatarID}NewPlayerGuide";

    /// <summary>The overlay, opened when it is not.</summary>
    public UI_NewPlayerGuide? GuideUI
    {
        get
        {
            if (!newplayerguide.Exists())
            {
                UIManager.Instance.OpenUIWindow(UITYPE.UI_NewPlayerGuide);
                newplayerguide = UIManager.Instance.GetUIScript<UI_NewPlayerGuide>();
            }

            return newplayerguide;
        }
    }

    /// <summary>The present step has something on the screen.</summary>
    public bool IsPlayerGuideing() => GuideUI is { } overlay && (isWaitGuideEnd || overlay.IsPlayerGuideing());

    /// <summary>The next tap brings another line, so it leads nowhere else, not even on what the finger points at.</summary>
    internal bool HasMoreToSay => mCurrentEvent == PlayerGuideType.ClickScreen && !string.IsNullOrEmpty(tableData?.GuideDesc);

    /// <summary>What a new level opens is being said, or will be.</summary>
    internal bool HasNews => levels.Count > 0;

    /// <summary>Begins the main chain, or goes on where the player left off.</summary>
    public void SetGuideInfo()
    {
        if (player != (player = AClientApis.myAvatar?.AvatarID ?? ""))
        {
            told.Clear();
            RecallLevels();
            if (HasPlayed(FirstStage))
                told.Add(FirstFight);
        }

        Listen();
        mCurrentGuideModel = PlayerGuideModel.OrderGuide;
        var status = AClientApis.myAvatar?.NewCommerStatus ?? 0;
        var step = status > 0 ? NextGroup(status)
            : AClientApis.myAvatar is null ? FirstStep
            : PlayerPrefsManager.GetInt(GetNewPlayerGuideKey, FirstStep);

        Begin(step);

        // The game ended while the hero to whom this group leads was on the way: they have come, and nobody has met them.
        if (step % 100 == 0 && step != GetCurrentID && GameTables.Current.NewPlayerGuide.GetElement(step) is { } first
            && GoalOf(first) is { SkipGuideEvent: var guest } && Heroes.ContainsKey(guest))
            GameCommon.ShowNewHero(guest);
    }

    /// <summary>The chain of a level that the player has reached. It waits until the main one has nothing to show, and that goes on afterwards.</summary>
    public void SetLevelGuideInfo(int level)
    {
        if (FindLevelGroup(level) is not null)
            levels.Add(level);
        RememberLevels();
    }

    /// <summary>The player goes by themselves to what the level has opened, and needs no invitation afterwards.</summary>
    internal void SkipLevelGuide(int level)
    {
        levels.Remove(level);
        RememberLevels();
    }

    static int? FindLevelGroup(int level) =>
        GameTables.Current.ExpData.GetElement(level) is { } row && !TABLE.IsInvalid(row.GuildId) ? row.GuildId * 100 : null;

    /// <summary>The game may have ended before the player heard what a new level opens, or even before it heard of the level.</summary>
    void RecallLevels()
    {
        levels.Clear();
        var before = PlayerPrefsManager.GetAvatarInt(LevelKey, Level);
        foreach (var level in GameTables.Current.ExpData.Datas.Keys.Where(level => level > before && level <= Level))
            if (FindLevelGroup(level) is not null)
                levels.Add(level);
        RememberLevels();
    }

    void RememberLevels() => PlayerPrefsManager.SetAvatarInt(LevelKey, levels is [var next, ..] ? next - 1 : Level);

    /// <summary>Leaves out the rest of the group.</summary>
    /// <param name="isContinue">A level's chain goes on with its next group instead of ending.</param>
    public void SkipGuide(bool isContinue)
    {
        if (tableData is not { } step)
            return;
        ClearSpecifiedObjec();
        if (Level == 1)
            AClientApis.OnSkipGuide();
        LeaveGroup(step, isContinue);
    }

    void LeaveGroup(ZOR_Data_NewPlayerGuide step, bool isContinue = false)
    {
        if (mCurrentGuideModel == PlayerGuideModel.LevelGuide)
        {
            Begin(isContinue ? NextGroup(step.Id) : End);
            return;
        }

        for (var row = step; row is not null; row = GameTables.Current.NewPlayerGuide.GetElement(row.Id + 1))
            if (row.isKeyStep == 1)
            {
                AClientApis.OnNewCommerStatus(row.Id);
                break;
            }

        Begin(NextGroup(step.Id));
    }

    /// <summary>Back to the beginning of the group.</summary>
    public void SkipCurGuide()
    {
        ClearSpecifiedObjec();
        Begin(mCurrentGuideModel == PlayerGuideModel.LevelGuide || tableData is null ? End : tableData.Id / 100 * 100);
    }

    /// <summary>Leaves out what is only said, up to the next step that the player has to do something for.</summary>
    public void SkipStoryGuide()
    {
        if (tableData is not { } last)
            return;
        ClearSpecifiedObjec();
        for (var row = last; row is not null && IsOnlySaid(row); row = GameTables.Current.NewPlayerGuide.GetElement(row.NextGuideId))
        {
            last = row;
            if (row.isKeyStep == 1 && mCurrentGuideModel == PlayerGuideModel.OrderGuide)
                AClientApis.OnNewCommerStatus(row.Id);
        }

        // A step that only takes away what was said has nothing left to do.
        Begin(mCurrentGuideModel == PlayerGuideModel.LevelGuide ? End : IsOnlySaid(last) && string.IsNullOrEmpty(last.GuideDesc) ? last.NextGuideId : last.Id);
    }

    static bool IsOnlySaid(ZOR_Data_NewPlayerGuide row) =>
        (TABLE.IsInvalid(row.PlayerLevel) || row.PlayerLevel <= Level)
        && TABLE.IsInvalid(row.UIId)
        && row.EventId == (int)PlayerGuideType.ClickScreen;

    static int NextGroup(int step) => step / 100 * 100 + 100;

    /// <summary>The tap has shown the rest of a line; only another one leads on.</summary>
    internal void TakeTap() => spaceTime = Math.Max(spaceTime, 0.3f);

    /// <summary>Runs with every frame of the overlay.</summary>
    internal void Update(Time time)
    {
        DropInvitations();
        BeginLevelChain();
        if (!isGuideOpen)
            return;

        // Taps in quick succession count as one, so that nobody misses a line. Nor does a tap that was meant for a window in front.
        var overlay = GuideUI!;
        if (overlay.Stage.Pointer.WentDown && spaceTime < 0 && !overlay.IsHidden && !overlay.IsOnButton(overlay.Stage.Pointer.Over))
        {
            var step = tableData;
            NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.ClickScreen);
            if (tableData != step)
                overlay.Stage.PlaySound("page");
            spaceTime = 1;
        }

        if (spaceTime >= 0)
            spaceTime -= time.Delta;
        if (isWaitGuideEnd && (waitTime -= time.Delta) <= 0)
            CheckCanOpenGuide();
        MoveCamera(time.Delta);
        if (mCurrentEvent == PlayerGuideType.BattleHeroComplete)
            CheckChosenHero();
        FindPlace(time.Unscaled);
    }

    /// <summary>Whoever finds what a level has opened needs no word about it later. The chain that is being heard ends by itself.</summary>
    void DropInvitations()
    {
        var heard = isGuideOpen && mCurrentGuideModel == PlayerGuideModel.LevelGuide ? 1 : 0;
        for (var i = levels.Count - 1; i >= heard; i--)
            if (Invitations.TryGetValue(FindLevelGroup(levels[i]) ?? End, out var screen) && UIManager.Instance.IsOpen(screen))
                SkipLevelGuide(levels[i]);
    }

    void BeginLevelChain()
    {
        if (levels.Count == 0 || isGuideOpen && (mCurrentGuideModel == PlayerGuideModel.LevelGuide || tableData!.Id % 100 != 0) || !IsInCity || GuideUI?.IsPlayerGuideing() != false)
            return;
        Listen();
        mCurrentGuideModel = PlayerGuideModel.LevelGuide;
        Begin(FindLevelGroup(levels[0]) ?? End);
    }

    void Begin(int step)
    {
        moving = null;
        lostFor = 0;
        tableData = GameTables.Current.NewPlayerGuide.GetElement(step);
        if (tableData is null || tableData.NextGuideId == End)
        {
            EndChain();
            return;
        }

        if (IsSkipGuide(tableData))
            return;
        Array.Clear(mConditionList);
        mCurrentEvent = TABLE.IsInvalid(tableData.EventId) || tableData.EventId == End ? PlayerGuideType.None : (PlayerGuideType)tableData.EventId;
        Met(NewPlayerGuideCondition.Other) = mCurrentEvent == PlayerGuideType.None;
        Met(NewPlayerGuideCondition.BuildingLevel) = TABLE.IsInvalid(tableData.BuildingLevel);
        Met(NewPlayerGuideCondition.PlayerLevel) = HasLevel(tableData);
        CheckUIState();
        if (CheckPlayerGuideEvent(tableData))
            CheckCanOpenGuide();
    }

    /// <summary>Waits for nothing any more. After a logout somebody else may play, whom a lesson half over does not concern.</summary>
    internal void Stop()
    {
        foreach (var (type, handler) in Handlers)
            NotifyManager.Instance.DeleteNotify(type, handler);
        (mCurrentEvent, isGuideOpen, isFreeTime) = (PlayerGuideType.None, false, true);
    }

    void EndChain()
    {
        Stop();
        if (mCurrentGuideModel != PlayerGuideModel.LevelGuide)
            return;
        if (levels.Count > 0)
            levels.RemoveAt(0);
        RememberLevels();
        SetGuideInfo();
    }

    void CheckCanOpenGuide()
    {
        if (isWaitGuideEnd || moving is not null || tableData is not { } step || Array.IndexOf(mConditionList, false) >= 0)
            return;
        GuideUI?.SetAllMask(false);
        if (!TABLE.IsInvalid(step.CameraPos))
            moving = (CityCamera.Instance, step.CameraPos);
        else if (!TABLE.IsInvalid(step.Camera2DPos))
            moving = (City2DCamera.Instance, step.Camera2DPos);
        if (moving is null)
            BeginNextGuide(step);
        else
            GuideUI?.MaskAllScreen();
    }

    void MoveCamera(float seconds)
    {
        if (moving is not var (city, target))
            return;
        float across = Toward(city.horizontalPath?.percent, target.field1), along = Toward(city.verticalPath?.percent, target.field2);
        city.SetPathPercentHorizontal(across);
        city.SetPathPercentVertical(along);
        city.UpdateMainItem();
        if (across != target.field1 || along != target.field2)
            return;
        moving = null;
        BeginNextGuide(tableData!);

        float Toward(float? from, float to) => from is { } share ? share + Math.Clamp(to - share, -seconds * CameraSpeed, seconds * CameraSpeed) : to;
    }

    void BeginNextGuide(ZOR_Data_NewPlayerGuide step)
    {
        if (step.Id % 100 == 0 && IsOver(step))
        {
            LeaveGroup(step);
            return;
        }

        GuideUI?.OpenGuide(step, isReminder: !told.Add(step.Id));
        isFreeTime = step.MaskType is (int)UI_NewPlayerGuide.MaskType.NoneMask or (int)UI_NewPlayerGuide.MaskType.NoneMaskBuildingGuide;
        if (!TABLE.IsInvalid(step.WaitTime))
            waitTime = step.WaitTime;
        Remember(step);
        Begin(step.NextGuideId);
    }

    /// <summary>A step counts as done when the one behind it opens.</summary>
    void Remember(ZOR_Data_NewPlayerGuide step)
    {
        if (mCurrentGuideModel != PlayerGuideModel.OrderGuide || step.Id % 100 == 0
            || GameTables.Current.NewPlayerGuide.GetElement(step.Id - 1) is not { isKeyStep: 1 } done)
            return;
        PlayerPrefsManager.SetInt(GetNewPlayerGuideKey, done.Id);
        AOutput.Log($"Guide step {done.Id} is done");
        AClientApis.OnNewCommerStatus(done.Id);
    }

    static bool HasLevel(ZOR_Data_NewPlayerGuide step) => TABLE.IsInvalid(step.PlayerLevel) || step.PlayerLevel <= Level;

    ref bool Met(NewPlayerGuideCondition condition) => ref mConditionList[(int)condition];
}
