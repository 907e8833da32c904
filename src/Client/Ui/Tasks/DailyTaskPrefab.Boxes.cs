/*
 * Fills a row with the daily or weekly chest, which opens after enough finished tasks. Both public
 * setters pass their TaskBox to the private Show, which uses the shared row methods for texts,
 * progress, rewards and buttons, and GetBoxState gives the chest's state.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The chests for a good day and a good week.</summary>
public sealed partial class DailyTaskPrefab
{
    /// <param name="type">0 for the day's chest, 1 for the week's.</param>
    public static TaskState GetBoxState(int type) => AClientApis.myAvatar is { } avatar ? avatar.GetBoxState(TaskRules.Boxes[type], avatar.OnGetDailyTask) : TaskState.Lock;

    public void SetDailyTasksReward() => Show(TaskRowKind.DailyBox, TaskRules.Boxes[0], "DailyTaskReward");
    public void SetWeekTasksReward() => Show(TaskRowKind.WeeklyBox, TaskRules.Boxes[1], "WeekTaskReward");

    void Show(TaskRowKind kind, TaskBox box, string text)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        showAgain = () => Show(kind, box, text);
        Show(kind, 0, GetBoxState(box.TaskType), LanguageManager.GetValue($"{text}_Tips"), LanguageManager.GetValue($"{text}_Content"));
        // Has to follow the shared Show, which sets claim to null.
        claim = () => AClientApis.OnReceiveDailyTasksReward(box.TaskType);
        // Finished tasks beyond the need are not counted: 7 done where 5 are needed reads as 5 of
        // 5.
        ShowProgress(Math.Min(avatar.CountFinishedTasks(box.TaskType, avatar.OnGetDailyTask), box.Needed), box.Needed);
        ShowRewards(GameCommon.RewardsOf(GameTables.Current.RewardConfig.GetElement(box.RewardRow)?.reward ?? []));
        lockOpenLevelText.Text = GameCommon.Format("CommonFunctionOpenTips", GameCommon.GetFunctionOpenLevel(box.Function));
        SetBnState();

        // An open chest tells when the next one comes.
        dailyRewardTime.Node.Active = taskState == TaskState.Finish && box.TaskType == 0;
        // Only the day's chest counts down to tomorrow; the week's chest leaves this text hidden.
        if (dailyRewardTime.Node.Active)
            Countdown.Start(dailyRewardTime, static () => ApiDateTime.SecondsToTomorrow, static time => GameCommon.Format("Task_NextChest", time));
    }
}
