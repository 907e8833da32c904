using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The chests for a good day and a good week.</summary>
public sealed partial class DailyTaskPrefab
{
    /// <param name="TaskType">The tasks that open it.</param>
    /// <param name="Received">The parameter that tells whether it was opened.</param>
    /// <param name="RewardRow">What lies in it.</param>
    sealed record Box(TaskRowKind Kind, int TaskType, FunctionOpenType Function, int Needed, string Received, int RewardRow, string Text);

    static readonly Box[] Boxes =
    [
        new(TaskRowKind.DailyBox, 0, FunctionOpenType.DailyTasksReward, InitValueDefs.CompleteDailyTaskCount, ParamNameDefs.DailyTaskCompleteRewardReceived, 2, "DailyTaskReward"),
        new(TaskRowKind.WeeklyBox, 1, FunctionOpenType.WeeklyTasksReward, InitValueDefs.CompleteWeeklyTaskCount, ParamNameDefs.WeeklyTaskCompleteRewardReceived, 3, "WeekTaskReward"),
    ];

    /// <param name="type">0 for the day's chest, 1 for the week's.</param>
    public static TaskState GetBoxState(int type) => AClientApis.myAvatar is not { } avatar || !GameCommon.FunctionIsOpen(Boxes[type].Function) ? TaskState.Lock
        : avatar.GetIntParamValue(Boxes[type].Received) > 0 ? TaskState.Finish
        : avatar.CountFinishedTasks(type, avatar.OnGetDailyTask) < Boxes[type].Needed ? TaskState.Go
        : TaskState.Clam;

    public void SetDailyTasksReward() => Show(Boxes[0]);
    public void SetWeekTasksReward() => Show(Boxes[1]);

    void Show(Box box)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        showAgain = () => Show(box);
        Show(box.Kind, 0, GetBoxState(box.TaskType), LanguageManager.GetValue($"{box.Text}_Tips"), LanguageManager.GetValue($"{box.Text}_Content"));
        claim = () => AClientApis.OnReceiveDailyTasksReward(box.TaskType);
        ShowProgress(Math.Min(avatar.CountFinishedTasks(box.TaskType, avatar.OnGetDailyTask), box.Needed), box.Needed);
        ShowRewards(GameCommon.RewardsOf(GameTables.Current.RewardConfig.GetElement(box.RewardRow)?.reward ?? []));
        lockOpenLevelText.Text = GameCommon.Format("CommonFunctionOpenTips", GameCommon.GetFunctionOpenLevel(box.Function));
        SetBnState();

        // An open chest tells when the next one comes.
        dailyRewardTime.Node.Active = taskState == TaskState.Finish && box.TaskType == 0;
        if (dailyRewardTime.Node.Active)
            Countdown.Start(dailyRewardTime, static () => ApiDateTime.SecondsToTomorrow, static time => GameCommon.Format("Task_NextChest", time));
    }
}
