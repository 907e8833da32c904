using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Client.Ui.Tasks;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>What is open to the player now, and what waits to be claimed.</summary>
public static partial class GameCommon
{
    /// <summary>Sold all over the world, and not only in China.</summary>
    static bool IsGlobalChannel => GameMain.Instance.channel is Channel.AppleUSA or Channel.Google;

    /// <param name="isShowTips">Tells the player why not.</param>
    public static bool FunctionIsOpen(FunctionOpenType type, bool isShowTips = false)
    {
        if (AClientApis.myAvatar?.IsOpen(type) == true)
            return true;
        if (isShowTips && GameTables.Current.FunctionOpenLevel.GetElement((int)type) is { } row)
            UIManager.Instance.PushFunctionTip(row.Playerlevel == -1 ? LanguageManager.GetValue("CommonNotOpen")
                : TABLE.IsInvalid(row.Playerlevel) ? Format("CommonVIPLevelOpen", row.Viplevel)
                : TABLE.IsInvalid(row.Viplevel) ? Format("CommonPlayerLevelOpen", row.Playerlevel)
                : Format("CommonVIPorPlayerLevelOpen", row.Playerlevel, row.Viplevel), TipsType.Error);
        return false;
    }

    public static int GetFunctionOpenLevel(FunctionOpenType type) =>
        GameTables.Current.FunctionOpenLevel.GetElement((int)type) is { Playerlevel: var level } && !TABLE.IsInvalid(level) ? level : 1;

    /// <summary>Whether a panel may be opened now.</summary>
    /// <param name="isShowTips">Tells the player why not.</param>
    public static bool FunctionuiIsOpen(UITYPE panel, bool isShowTips = false)
    {
        return panel switch
        {
            UITYPE.UI_PvpMain => IsBuilt(BuildingType.Fortune, isShowTips),
            UITYPE.UI_Forging => FunctionIsOpen(FunctionOpenType.Forging, isShowTips),
            UITYPE.UI_ExploreGrid => IsBuilt(BuildingType.Airport, isShowTips),
            UITYPE.UI_RealTimeBattle => IsBuilt(BuildingType.Call, isShowTips),
            UITYPE.UI_PveFarmMain => IsBuilt(BuildingType.Pagoda, isShowTips),
            UITYPE.UI_Expedition => IsBuilt(BuildingType.Wharf, isShowTips) && IsOnTime(RefreshYuanZhengState(), RefreshYuanZhengOpenTime),
            UITYPE.UI_Friend => FunctionIsOpen(FunctionOpenType.Friends, isShowTips),
            UITYPE.UI_TowerPanel => IsBuilt(BuildingType.Tower, isShowTips) && IsOnTime(RefreshTowerState(), RefreshTowerOpenTime),
            _ => true,
        };

        bool IsOnTime(bool isOpen, Func<int> secondsToOpen)
        {
            if (!isOpen && isShowTips)
                Refuse("YuanZheng_Error01", GetTimeDayString(secondsToOpen()));
            return isOpen;
        }
    }

    public static bool ShopIsOpen(ERandomShopType shop) => shop switch
    {
        ERandomShopType.ArenaShop => IsBuilt(BuildingType.Fortune),
        ERandomShopType.FriendShop => FunctionIsOpen(FunctionOpenType.Friends),
        ERandomShopType.GuildShop => FunctionIsOpen(FunctionOpenType.Guild) && AClientApis.myAvatar is { IsInGuild: true },
        ERandomShopType.YuanZhengShop => IsBuilt(BuildingType.Wharf),
        ERandomShopType.TowerShop => IsBuilt(BuildingType.Tower),
        _ => true,
    };

    /// <summary>Whether the player's level has opened a building of the city.</summary>
    /// <param name="isShowTips">Tells the player why not.</param>
    internal static bool IsBuilt(BuildingType building, bool isShowTips = false)
    {
        var isBuilt = DataManager.Instance.buildData.BuildActive((int)building);
        if (!isBuilt && isShowTips && GameTables.Current.Building.GetElement((int)building) is { MinPlayerLevel: var needed })
            Refuse(needed == UI_BuildingItem.NeverOpens ? "CommonTemporaryNotOpen" : "CommonPlayerLevelOpen", needed);
        return isBuilt;
    }

    /// <summary>Whether the player has set up a formation of this kind.</summary>
    public static bool CheckForMationState(int type) => AClientApis.myAvatar?.OnGetHeroQueue(type)?.Exists(static hero => hero > 0) == true;

    static (GameTables? Tables, bool IsGlobal, OpeningHours RealTime, OpeningHours Expedition) plans;

    static OpeningHours RealTimeHours => Plans().RealTime;
    static OpeningHours ExpeditionHours => Plans().Expedition;

    // Read once for all who ask: the red dots do so every second.
    static (GameTables? Tables, bool IsGlobal, OpeningHours RealTime, OpeningHours Expedition) Plans()
    {
        var tables = GameTables.Current;
        if (plans.Tables != tables || plans.IsGlobal != IsGlobalChannel)
            plans = (tables, IsGlobalChannel, Openings.Duels(tables, OpeningPlan), Openings.Expeditions(tables, OpeningPlan));
        return plans;
    }

    /// <summary>There is one plan for China and one for everybody else.</summary>
    internal static string OpeningPlan => (IsGlobalChannel ? Channel.AppleUSA : Channel.AppleCHN).ToString();

    public static bool RefreshRealTimeState() => RealTimeHours.IsOpen(ApiDateTime.Now);
    public static int RefreshRealTimeOpenTime() => RealTimeHours.SecondsToOpen(ApiDateTime.Now);
    public static int RefreshRealTimeCloseTime() => RealTimeHours.SecondsToClose(ApiDateTime.Now) ?? 0;
    public static bool RefreshYuanZhengState() => ExpeditionHours.IsOpen(ApiDateTime.Now);
    public static int RefreshYuanZhengOpenTime() => ExpeditionHours.SecondsToOpen(ApiDateTime.Now);
    public static int RefreshYuanZhengCloseTime() => ExpeditionHours.SecondsToClose(ApiDateTime.Now) ?? 0;

    public static bool RefreshTowerState() => Openings.IsTowerOpen(ApiDateTime.Now);
    public static int RefreshTowerCloseTime() => SecondsTo(Openings.TowerCloses(ApiDateTime.Now));
    public static int RefreshTowerOpenTime() => SecondsTo(Openings.TowerOpens(ApiDateTime.Now));

    static int SecondsTo(DateTime time) => (int)(time - ApiDateTime.Now).TotalSeconds;

    /// <summary>Any task or assignment waits to be claimed.</summary>
    public static bool CheckIsShowRedPoint() => CheckDailyTask(0) || CheckDailyTask(1) || CheckAssignment() || CheckPayAssignment();

    /// <summary>A task waits to be claimed, or the chest for many of them.</summary>
    /// <param name="type">0 for daily, 1 for weekly tasks.</param>
    public static bool CheckDailyTask(int type) => AClientApis.myAvatar is { } avatar
        && (type != 1 || FunctionIsOpen(FunctionOpenType.WeeklyTasksReward))
        && (avatar.OnGetValidDailyTasks().Exists(task => task.TaskType == type && DailyTaskPrefab.GetTaskState(task, avatar.OnGetDailyTask(task.ID)) == TaskState.Clam)
            || DailyTaskPrefab.GetBoxState(type) == TaskState.Clam);

    /// <summary>In each chain only the first assignment that was not claimed yet counts.</summary>
    public static bool CheckAssignment() => AClientApis.myAvatar is not null
        && Unclaimed(1).DistinctBy(row => row.AssignmentType).Any(IsClaimable);

    public static bool CheckPayAssignment() => AClientApis.myAvatar is { TotalPayScore: > 0 } && Unclaimed(2).Any(IsClaimable);

    /// <param name="type">1 for achievements, 2 for those of people who have paid for something.</param>
    internal static IEnumerable<ZOR_Data_Assignment> Unclaimed(int type) => GameTables.Current.Assignment
        .Where(row => row.Type == type && AClientApis.myAvatar!.OnGetAssignment(row.ID) is not { receivedRewards: true });

    static bool IsClaimable(ZOR_Data_Assignment row) => DailyTaskPrefab.GetTaskState(row, AClientApis.myAvatar!.OnGetAssignment(row.ID)) == TaskState.Clam;

    public static bool CheckMonthlySignIn() => AClientApis.myAvatar is { } avatar && ApiDateTime.Clock.IsNewDaySince(avatar.MonthlyCheckTime);

    /// <summary>A hero can be called from keepsakes, or something in the memory space waits.</summary>
    public static bool CheckIsCanComposeHero() => CanCallHero() || RedTipsManager.Instance.RefreshTipsState(nameof(RedTipsType.MemorySpace));

    internal static bool CanCallHero() =>
        GameTables.Current.HeroBase.Any(static hero => hero.Enable != 0 && !IsHaveHero(hero.Id) && GetItemNum(hero.HeroFragmentId) >= hero.Er_FragmentCount);

    /// <summary>The bag holds all that the item's recipe asks for.</summary>
    public static bool CanCompoiste(int item) =>
        GameTables.Current.Composite.LastOrDefault(r => r.targetID == item) is { } recipe && recipe.needItems.All(need => GetItemNum(need.field1) >= need.field2);

    /// <summary>The first week's event is over for this player.</summary>
    public static bool SevenLoginTaskEnd() => AClientApis.myAvatar is { } avatar && (avatar.CreatedDay > LastLoginTaskDay
        || avatar.CheckLoginTaskRewardReceived(GameTables.Current.LoginTasks.LastOrDefault(t => !TABLE.IsInvalid(t.NeedScore) && t.NeedScore > 0)?.ID ?? 0));

    public static bool SevenLoginTaskAllComplete() => AClientApis.myAvatar is not { } avatar
        || avatar.CreatedDay > LastLoginTaskDay || GameTables.Current.LoginTasks.All(task => avatar.CheckLoginTaskRewardReceived(task.ID));

    internal static int LastLoginTaskDay => GameTables.Current.LastLoginTaskDay;

    // What is missing comes by itself while people play, so no screen offers to fetch it.
    public static bool CheckAssetsDownLoadComplete(int chapter) => false;
    public static bool CheckAssetsIsComplete() => true;
    public static bool CheckAssetsExplorGridDownLoadComplete(int cell) => false;

    /// <summary>The files for the battle in a cell of the explore grid are on this device.</summary>
    public static bool CheckExplorGridAssetsIsComplete(int cell)
    {
        var files = ResourcesManager.Instance;
        return GameTables.Current.ExploreData.GetElement(cell) is not { } row
            || files.SceneIsExistence(row.BattleBackGroundID) && row.SceneOneEnemyIds.Concat(row.SceneOneBoosIds).All(IsHere);

        bool IsHere(Int2 place) => GameTables.Current.PVEMonster.GetElement(place.field2) is not { } monster || files.HeroIsExistence(monster.HeroId);
    }
}
