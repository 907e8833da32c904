using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>How a task stands. Clam: its reward waits.</summary>
public enum TaskState { Normal = 0, Finish = 1, Go = 2, Clam = 3, Lock = 4 }

/// <summary>A chest for many tasks of a kind.</summary>
/// <param name="TaskType">The tasks that open it.</param>
/// <param name="Received">The parameter that tells whether it was opened.</param>
/// <param name="RewardRow">What lies in it.</param>
public sealed record TaskBox(int TaskType, FunctionOpenType Function, int Needed, string Received, int RewardRow);

/// <summary>What the client shows of a task and what the server grants for it follow from the same rules.</summary>
public static class TaskRules
{
    /// <summary>Kinds of achievements that ask for a level instead of counting something.</summary>
    public const int AccountLevelChain = 2, HeroLevelChain = 3;

    const int GuildRewardRow = 4;

    /// <summary>The day's chest and the week's.</summary>
    public static IReadOnlyList<TaskBox> Boxes { get; } =
    [
        new(0, FunctionOpenType.DailyTasksReward, InitValueDefs.CompleteDailyTaskCount, ParamNameDefs.DailyTaskCompleteRewardReceived, 2),
        new(1, FunctionOpenType.WeeklyTasksReward, InitValueDefs.CompleteWeeklyTaskCount, ParamNameDefs.WeeklyTaskCompleteRewardReceived, 3),
    ];

    /// <summary>What everybody who has helped gets for a guild's whole week; the hard one pays twice.</summary>
    public static IEnumerable<Int2> GuildWeekReward(GameTables tables, int difficulty) =>
        (tables.RewardConfig.GetElement(GuildRewardRow)?.reward ?? []).Select(item => new Int2(item.field1, item.field2 * (difficulty + 1)));

    extension(AAvatarCommon avatar)
    {
        public TaskState GetBoxState(TaskBox box, Func<int, GCDailyTaskInfo?> record) => !avatar.IsOpen(box.Function) ? TaskState.Lock
            : avatar.GetIntParamValue(box.Received) > 0 ? TaskState.Finish
            : avatar.CountFinishedTasks(box.TaskType, record) < box.Needed ? TaskState.Go
            : TaskState.Clam;

        /// <summary>The daily and weekly tasks that the avatar's level has opened.</summary>
        public List<ZOR_Data_DailyTask> OnGetValidDailyTasks() => [.. avatar.Rules.Tables.DailyTask.Where(task => task.validLevel <= avatar.Level)];

        public TaskState GetTaskState(ZOR_Data_DailyTask row, GCDailyTaskInfo? record) => row switch
        {
            { ID: (int)EDailyTaskType.EnergyBottle } => avatar.LastDailyEnergyBottleSecond < 1 ? TaskState.Clam : TaskState.Normal,
            { ID: (int)EDailyTaskType.RaidTickets } => avatar.vipData.raidTickets < 1 ? TaskState.Go : record is null ? TaskState.Clam : TaskState.Finish,
            _ when record is { bRewardReceived: true } => TaskState.Finish,
            _ => ClaimIf((record?.dailyTaskArg ?? 0) >= row.count),
        };

        /// <param name="heroLevel">The level of a hero, 0 without it.</param>
        public TaskState GetTaskState(ZOR_Data_Assignment row, GCAssignmentInfo? record, Func<int, int> heroLevel) => row switch
        {
            _ when record is null => TaskState.Go,
            _ when record.receivedRewards => TaskState.Finish,
            { AssignmentType: HeroLevelChain } => ClaimIf(TABLE.IsInvalid(row.argumentID)
                || heroLevel(row.argumentID) is > 0 and var level && level >= row.argumentCount),
            { AssignmentType: AccountLevelChain } => ClaimIf(TABLE.IsInvalid(row.neededAccountLevel) || avatar.Level >= row.neededAccountLevel),
            _ => ClaimIf(TABLE.IsInvalid(row.argumentCount) || record.arg1 >= row.argumentCount),
        };

        /// <summary>How far an achievement has come, and how far it goes.</summary>
        /// <param name="heroLevel">The level of a hero, 0 without it.</param>
        public (int Done, int Needed) GetProgress(ZOR_Data_Assignment row, GCAssignmentInfo? record, Func<int, int> heroLevel) => row.AssignmentType switch
        {
            AccountLevelChain => (avatar.Level, Or(row.neededAccountLevel, 0)),
            HeroLevelChain => (heroLevel(row.argumentID), Or(row.argumentCount, 0)),
            _ => (record?.arg1 ?? 0, Or(row.argumentCount, record?.arg1 ?? 0)),
        };

        /// <summary>How many tasks of a kind count towards its box.</summary>
        /// <param name="type">0 for daily, 1 for weekly tasks.</param>
        public int CountFinishedTasks(int type, Func<int, GCDailyTaskInfo?> record) => avatar.OnGetValidDailyTasks().Count(task => task.TaskType == type
            && (task.ID == (int)EDailyTaskType.EnergyBottle ? avatar.TodayReceivedEnergy
                : avatar.GetTaskState(task, record(task.ID)) is TaskState.Normal or TaskState.Finish));
    }

    static int Or(int cell, int blank) => TABLE.IsInvalid(cell) ? blank : cell;

    static TaskState ClaimIf(bool isDone) => isDone ? TaskState.Clam : TaskState.Go;
}
