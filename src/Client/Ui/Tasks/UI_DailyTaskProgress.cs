using Client.Api;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The harbour master's office: what is to do today and this week, what comes of it over the years, and the calendar.</summary>
[Panel(UITYPE.UI_DailyTask, "Game/UI/DailyTask/UI_DailyTask", Bar = PanelBar.Standard)]
public sealed partial class UI_DailyTaskProgress : UIBase
{
    public enum TaskEnum { None = 0, Active = 1, DailyTask = 2, Achievement = 3, Friend = 4, WeeklyTask = 6, GuildTask = 7, PayAchievement = 8 }

    const int Normal = 1, Paid = 2;

    // What was claimed is seen for a moment before it makes room for the rest.
    const float FoldSeconds = 0.5f;

    public TaskEnum curTaskEnum { get; private set; }

    static AAvatarClient? Avatar => AClientApis.myAvatar;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        if (curTaskEnum == TaskEnum.None)
            curTaskEnum = TaskEnum.DailyTask;
        ChangeToggleState(curTaskEnum);
        foreach (var tab in new[] { TaskEnum.Active, TaskEnum.DailyTask, TaskEnum.Achievement, TaskEnum.WeeklyTask, TaskEnum.PayAchievement })
            ToggleOf(tab)!.Changed = isOn =>
            {
                if (isOn)
                    SetTaskInfo(tab);
            };
        weekDailyTaskItem.Home = this;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<DailyTaskRewardEvent>(OnTask);
        Listen<AssignmentReceiveRewardsEvent>(AssignmentReceiveRewardsCb);
        Listen<ReceiveDailyTasksRewardEvent>(OnBox);
        Listen<ResourcesUpdateEvent>(_ => ShowTabs());
        Listen<MonthlyCheckEvent>(_ => ShowTabs());
        Listen<DailyTasksEvent>(news =>
        {
            // A new day or week has begun.
            if (news.eOp == GCDailyTasksInform.EOp.Set)
                Refresh();
            else
                ShowProgress();
        });
        Listen<AssignmentsInformEvent>(_ => ShowProgress());
    }

    public override void OnHide() => RedTipsManager.Instance.RefreshTasks();

    internal override Action WayBack()
    {
        var tab = curTaskEnum;
        return () => UIManager.Instance.Open<UI_DailyTaskProgress>(panel => panel.ChangeToggleState(tab));
    }

    /// <summary>Turns to a tab. Whoever opens the panel may choose the one to begin with.</summary>
    public void ChangeToggleState(TaskEnum tab)
    {
        if (ToggleOf(tab) is not { } toggle)
            return;
        toggle.IsOn = true;
        if (!IsInitialization)
            curTaskEnum = tab;
    }

    public override void Refresh()
    {
        ShowTabs();
        if (Avatar is not { } avatar)
            return;
        weeklyTaskToggle.Node.Active = GameCommon.FunctionIsOpen(FunctionOpenType.WeeklyTasksReward);
        taskPanel.Active = curTaskEnum is TaskEnum.DailyTask or TaskEnum.WeeklyTask;
        achievementPanel.Active = curTaskEnum is TaskEnum.Achievement or TaskEnum.PayAchievement;
        calendar.Node.Active = curTaskEnum == TaskEnum.Active;
        switch (curTaskEnum)
        {
            case TaskEnum.Active:
                calendar.InitData();
                break;
            case TaskEnum.DailyTask or TaskEnum.WeeklyTask:
                var type = curTaskEnum == TaskEnum.WeeklyTask ? 1 : 0;
                dailyTaskPrefab.Fill(Sorted(avatar.OnGetValidDailyTasks().Where(task => task.TaskType == type), task => DailyTaskPrefab.GetTaskState(task, avatar.OnGetDailyTask(task.ID))),
                    (row, task) =>
                    {
                        row.Home = this;
                        row.SetTaskInfo(task);
                    });
                RefreshBox();
                break;
            case TaskEnum.Achievement or TaskEnum.PayAchievement:
                var kind = curTaskEnum == TaskEnum.PayAchievement ? Paid : Normal;
                achievementPrefab.Fill(Sorted(GameCommon.Unclaimed(kind).DistinctBy(static row => row.AssignmentType), row => DailyTaskPrefab.GetTaskState(row, avatar.OnGetAssignment(row.ID))),
                    (row, feat) =>
                    {
                        row.Home = this;
                        if (kind == Paid)
                            row.SetPayTaskInfo(feat);
                        else
                            row.SetTaskInfo(feat);
                    });
                break;
        }
    }

    /// <summary>Whoever takes one reward gets all that wait in the same list.</summary>
    public void ClaimAll()
    {
        foreach (var row in (curTaskEnum is TaskEnum.DailyTask or TaskEnum.WeeklyTask ? dailyTaskPrefab : achievementPrefab).Shown.ToArray())
            row.Claim();
    }

    Toggle? ToggleOf(TaskEnum tab) => tab switch
    {
        TaskEnum.Active => activityToogle,
        TaskEnum.DailyTask => dailyTaskToggle,
        TaskEnum.Achievement => achievementToggle,
        TaskEnum.WeeklyTask => weeklyTaskToggle,
        TaskEnum.PayAchievement => payAchievementToggle,
        _ => null,
    };

    void SetTaskInfo(TaskEnum tab)
    {
        curTaskEnum = tab;
        Refresh();
        scrollView.ToStart();
        achievementScroll.ToStart();
    }

    /// <summary>Gold is exchanged and friends are greeted in windows in front of this one. What that completes waits where the player saw it.</summary>
    void ShowProgress()
    {
        foreach (var row in dailyTaskPrefab.Shown.Concat(achievementPrefab.Shown).Where(static row => row.taskState == TaskState.Go))
        {
            row.OnEnableUpdate();

            // Whoever went elsewhere to do it comes back to a list that begins with it.
            if (row.taskState == TaskState.Clam && !Node.ActiveInTree)
            {
                scrollView.ToStart();
                achievementScroll.ToStart();
            }
        }
    }

    /// <summary>What waits stands first, what is over last.</summary>
    static List<T> Sorted<T>(IEnumerable<T> rows, Func<T, TaskState> state) => [.. rows.OrderByDescending(state)];

    void RefreshBox()
    {
        if (curTaskEnum == TaskEnum.WeeklyTask)
            weekDailyTaskItem.SetWeekTasksReward();
        else
            weekDailyTaskItem.SetDailyTasksReward();
    }

    void ShowTabs()
    {
        // The first purchase may be made in a window in front.
        payAchievementToggle.Node.Active = Avatar is { TotalPayScore: > 0 };

        // They stand on the tabs, in the same order.
        bool[] waits = [GameCommon.CheckMonthlySignIn(), GameCommon.CheckDailyTask(0), GameCommon.CheckAssignment(), GameCommon.CheckDailyTask(1), GameCommon.CheckPayAssignment()];
        for (var i = 0; i < tipsPoints.Length; i++)
            tipsPoints[i].Node.Active = waits[i];
    }

    void OnTask(DailyTaskRewardEvent answer)
    {
        if (answer.eResult != GCDailyTaskRewardResult.EDTRewardResult.Success)
        {
            GameCommon.Refuse(answer.eResult == GCDailyTaskRewardResult.EDTRewardResult.NotEnoughBag ? "NotEnoughBag" : "ReceiveFail");
            return;
        }

        if (dailyTaskPrefab.Shown.FirstOrDefault(row => row.taskId == answer.iRewardID) is { } row)
        {
            GameCommon.ShowAwards(row.rewards);
            if (row.taskType == TaskRowKind.DailyTask)
                FaceBookAnalyticsaManager.LogClaim_Daily_TaskEvent(row.taskId);
            row.Stamp();
            After(FoldSeconds, Refresh);
        }

        RefreshBox();
        ShowTabs();
    }

    void OnBox(ReceiveDailyTasksRewardEvent answer)
    {
        if (answer.eResult != GCReceiveDailyTasksRewardResult.EResult.Success)
        {
            GameCommon.Refuse("ReceiveFail");
            return;
        }

        GameCommon.ShowAwards(weekDailyTaskItem.rewards);
        weekDailyTaskItem.Stamp();
        ShowTabs();
    }

    void AssignmentReceiveRewardsCb(AssignmentReceiveRewardsEvent answer)
    {
        if (!answer.bSuccess)
        {
            GameCommon.Refuse("ReceiveFail");
            return;
        }

        FaceBookAnalyticsaManager.LogClaim_AchievementEvent(answer.assignmentID);
        ShowTabs();
        if (GameTables.Current.Assignment.GetElement(answer.assignmentID) is not { } feat)
            return;
        GameCommon.ShowAwards(DailyTaskPrefab.RewardsOf(feat));
        var next = GameCommon.Unclaimed(feat.Type).FirstOrDefault(other => other.AssignmentType == feat.AssignmentType);

        // Steps that were reached together are paid together.
        if (next is not null && DailyTaskPrefab.GetTaskState(next, Avatar?.OnGetAssignment(next.ID)) == TaskState.Clam)
            AClientApis.OnAssignmentReceiveRewards(next.ID);
        else if (achievementPrefab.Shown.FirstOrDefault(row => GameTables.Current.Assignment.GetElement(row.taskId) is { } shown && (shown.Type, shown.AssignmentType) == (feat.Type, feat.AssignmentType)) is { } row)
        {
            if (next is null)
                row.Node.Active = false;
            else
                row.SetSwitchEffectState(next);
        }
    }
}
