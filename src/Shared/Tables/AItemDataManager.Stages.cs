/*
 * Answers questions about stages, farms, world events, activity times, guild tasks, texts and
 * configured arguments. Farm rows live in two tables: OnGetFarmData finds the row, and the
 * OnGetFarm getters read it through IFarmRow, so callers need not know which table it came from.
 * Opening times are judged by Clock, so a clock handed to the constructor decides what is open.
 * Groupings and indexes are built on first use and then kept.
 */
using System.Collections.Immutable;
using Shared.Util;

namespace Shared.Tables;

public partial class AItemDataManager
{
    readonly Lazy<Dictionary<int, IReadOnlyList<ZOR_Data_Assignment>>> assignments = Group(tables.Assignment, row => row.AssignmentType);
    readonly Lazy<Dictionary<int, IReadOnlyList<ZOR_Data_PVEStage>>> pveStages = Group(tables.PVEStage, row => row.StageType);
    readonly Lazy<Dictionary<int, IReadOnlyList<ZOR_Data_PVEWorldEvent>>> worldEvents = Group(tables.PVEWorldEvent, row => row.Type);
    /// <summary>
    /// Tag and index form one key, so the exact row and the -1 row of a tag are each a single
    /// lookup.
    /// </summary>
    readonly Lazy<Dictionary<(string Tag, int Index), ZOR_Data_CommonIntArguments>> arguments =
        Index(tables.CommonIntArguments, row => (row.ArgumentTagPre, row.ArgumentTagIndex));
    readonly Lazy<Dictionary<string, ZOR_Data_Language>> languages = Index(tables.Language, row => row.Key);

    public IReadOnlyDictionary<int, IReadOnlyList<ZOR_Data_PVEWorldEvent>> dPVEWorldEvents => worldEvents.Value;

    public IReadOnlyDictionary<string, ZOR_Data_Language> dLanguages => languages.Value;

    public IReadOnlyList<ZOR_Data_Assignment> OnGetTypedAssignment(int assignmentType) =>
        assignments.Value.GetValueOrDefault(assignmentType, []);

    public IReadOnlyList<ZOR_Data_PVEStage> OnGetTypedPveStages(int stageType) => pveStages.Value.GetValueOrDefault(stageType, []);

    public ZOR_Data_ExploreData? OnGetExploreData(int x, int y) =>
        tables.ExploreData.FirstOrDefault(cell => cell.x == x && cell.y == y);

    /// <summary>An event that suits every level, this one or the next.</summary>
    public ZOR_Data_PVEWorldEvent? OnGetRandomPVEWorldEvent(int eventType, int level) =>
        Pick([.. dPVEWorldEvents.GetValueOrDefault(eventType, []).Where(row => row.lvl == -1 || row.lvl == level || row.lvl == level + 1)]);

    /// <summary>
    /// The endless table is asked only when the first has no such row, so an id found in both means
    /// the PVEStageFarm row.
    /// </summary>
    public ZOR_Data_Base? OnGetFarmData(int farmID) =>
        tables.PVEStageFarm.GetElement(farmID) ?? (ZOR_Data_Base?)tables.PVEStageFarmEndless.GetElement(farmID);

    /// <summary>
    /// Null, or a row that is no farm, gives 0 here, so the result of OnGetFarmData can be passed
    /// on unchecked. The getters below follow the same rule with their own fallbacks.
    /// </summary>
    public int OnGetFarmDataID(ZOR_Data_Base? farm) => (farm as IFarmRow)?.id ?? 0;
    public int OnGetFarmFarmType(ZOR_Data_Base? farm) => (farm as IFarmRow)?.farmType ?? 0;
    public int OnGetFarmParentStageID(ZOR_Data_Base? farm) => (farm as IFarmRow)?.ParentStageID ?? 0;
    public int OnGetFarmEnterEnergy(ZOR_Data_Base? farm) => (farm as IFarmRow)?.EnterEnergy ?? 0;
    public int OnGetFarmWinEnergy(ZOR_Data_Base? farm) => (farm as IFarmRow)?.WinEnergy ?? 0;
    /// <summary>
    /// OrZero is used where the column itself may hold the invalid marker; a plain ?? would let
    /// that marker through as an amount.
    /// </summary>
    public int OnGetFarmSucExp(ZOR_Data_Base? farm) => OrZero((farm as IFarmRow)?.SucExp);
    public int OnGetFarmSucHeroExp(ZOR_Data_Base? farm) => OrZero((farm as IFarmRow)?.SucHeroExp);
    public int OnGetFarmReward(ZOR_Data_Base? farm) => (farm as IFarmRow)?.reward ?? 0;
    public int OnGetFarmRandomItemMin(ZOR_Data_Base? farm) => OrZero((farm as IFarmRow)?.RandomItemMin);
    public int OnGetFarmRandomItemMax(ZOR_Data_Base? farm) => OrZero((farm as IFarmRow)?.RandomItemMax);
    /// <summary>
    /// The fallback is an empty array rather than a default ImmutableArray, which throws when it is
    /// enumerated.
    /// </summary>
    public ImmutableArray<int> OnGetFarmValidTimes(ZOR_Data_Base? farm) => (farm as IFarmRow)?.validTimes ?? [];
    public ImmutableArray<Int2> OnGetFarmExtraRewards(ZOR_Data_Base? farm) => (farm as IFarmRow)?.extraRewards ?? [];
    /// <summary>
    /// The fallback is 1 here, not 0 as for the other numbers.
    /// </summary>
    public int OnGetFarmBoostReward(ZOR_Data_Base? farm) => (farm as IFarmRow)?.BoostReward ?? 1;

    /// <summary>Index -1 of a tag holds the value of all indices without one of their own.</summary>
    public int OnGetCommonIntArgument(string tag, int index)
    {
        // The exact index goes first. If a tag has 5 at index -1 and 9 at index 2, then index 2
        // gives 9 and index 3 gives 5.
        if (arguments.Value.TryGetValue((tag, index), out var row) || arguments.Value.TryGetValue((tag, -1), out row))
            return row.Value;

        // Runs only after a miss, to let the log tell an unknown tag from a known one that lacks
        // both this index and a -1 row.
        var known = tables.CommonIntArguments.Any(argument => argument.ArgumentTagPre == tag);
        AOutput.LogError($"OnGetCommonIntArgument Error:Cannot find tag {tag}{(known ? $" with index {index}" : "")}");
        return 0;
    }

    /// <summary>An unknown key gives a row with empty lists.</summary>
    public ZOR_Data_CommonArguments GetCommonArgument(string key) =>
        tables.CommonArguments.FirstOrDefault(row => row.ArgumentTag == key) ?? new();

    /// <summary>
    /// An unknown key or an index outside the list gives 0 without a log entry, unlike
    /// OnGetCommonIntArgument.
    /// </summary>
    public int GetCommonArgumentIdx(string key, int idx) => GetCommonArgument(key).Values.ElementAtOrDefault(idx);

    /// <summary>The item that refreshes a shop.</summary>
    public int GetRefreshTicketID() => tables.CommonArguments.GetElement(4) is { } row ? row.Values.FirstOrDefault() : 110128;

    /// <summary>
    /// One open row of the type is enough, so an activity held on several weekdays can have a row
    /// for each.
    /// </summary>
    public bool IsActivityTypeInTime(EActivity eActivity) =>
        tables.Activities.Any(activity => activity.ActivityType == (int)eActivity && IsActivityInTime(activity));

    /// <summary>The tower is open every day, other activities on one day of the week.</summary>
    public bool IsActivityInTime(ZOR_Data_Activities data) =>
        data.ActivityType == (int)EActivity.Tower || data.validWeekDay == Clock.NowDayOfWeek;

    /// <summary>
    /// An unknown id counts as closed.
    /// </summary>
    public bool IsActivityInTime(int dataID) => tables.Activities.GetElement(dataID) is { } activity && IsActivityInTime(activity);

    /// <summary>
    /// Both the start and the end belong to the open time.
    /// </summary>
    public bool IsEndlessDoungeonInTime(ZOR_Data_EndlessDoungon data) =>
        GameClock.TimeFromString(data.StartTimeTmp) <= Clock.Now && Clock.Now <= GameClock.TimeFromString(data.EndTimeTmp);

    /// <summary>
    /// The cast to uint checks both ends at once, as -1 becomes 4294967295. Tasks whose list is too
    /// short are passed over for a later one of the same type. With no match the count is
    /// int.MaxValue, a target practically out of reach, where 0 would be met at once.
    /// </summary>
    public int OnGetGuildWeeklyTaskCountByDifficulty(int eType, int difficulty) =>
        tables.GuildWeeklyTask.FirstOrDefault(task => task.TaskType == eType && (uint)difficulty < (uint)task.DifficultlyCounts.Length)
            ?.DifficultlyCounts[difficulty] ?? int.MaxValue;

    public bool IsNeedSendToOnefold(int eType) => tables.GuildWeeklyTask.Any(task => task.TaskType == eType);

    /// <summary>The score of all pass tasks that belong to no activity.</summary>
    public int OnGetAllDoubleTaskScore() =>
        tables.DoubleTasks.Where(task => task.ActivityID == 0).SelectMany(task => task.Rewards).Sum(reward => reward.field2);

    /// <summary>An unknown tag stands for itself.</summary>
    public string OnGetLanguage(string tag, bool english) =>
        !dLanguages.TryGetValue(tag, out var text) ? tag : english ? text.English : text.Chinese;

    public ZOR_Data_LoginTasks? CheckLoginTaskArg(string param, int arg) =>
        tables.LoginTasks.FirstOrDefault(task => task.ParamName == param && task.ExtraIntArg == arg);

    /// <summary>
    /// Null comes from a row that is no farm; it and the invalid marker both become 0.
    /// </summary>
    static int OrZero(int? value) => value is not { } known || TABLE.IsInvalid(known) ? 0 : known;
}
