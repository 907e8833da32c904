/*
 * Reacts to task news, assignment news and resource changes by having RedTipsManager work out its
 * dots again. It keeps no state: the dots are recomputed whole rather than adjusted by what
 * changed. Task news additionally goes through the task table to find the tasks to log.
 */
using Client.Ui.Tasks;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules.DailyTask;

/// <summary>Keeps the red dots of events and tasks up to date, and counts the tasks that players complete.</summary>
public sealed class DailyTaskProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<DailyTasksEvent>(OnDailyTasksEvent);
        Listen<AssignmentsInformEvent>(static _ => RedTipsManager.Instance.RefreshTasks());
        Listen<ResourcesUpdateEvent>(static _ => ResourcesUpdate());
    }

    /// <summary>Tasks may count any of the player's parameters.</summary>
    static void ResourcesUpdate()
    {
        var dots = RedTipsManager.Instance;
        dots.RefreshTimeLimitHero();
        dots.RefreshSevenLogin();
        dots.RefreshQualifications();
        dots.RefreshAcvitity();
        dots.RefreshFreeBoat();
        dots.RefreshTasks();
        dots.RefreshChat();
    }

    static void OnDailyTasksEvent(DailyTasksEvent news)
    {
        // Stands before the check because the dots depend on any task news, while the logging
        // below is for updates alone.
        RedTipsManager.Instance.RefreshTasks();
        if (news is not { eOp: GCDailyTasksInform.EOp.Update, lDailyTasks: var tasks })
            return;
        // A task whose ID has no table row is passed over, as its state is worked out from the row
        // and the server's task together.
        foreach (var task in tasks)
            if (GameTables.Current.DailyTask.GetElement(task.dailyTaskID) is { } row && DailyTaskPrefab.GetTaskState(row, task) == TaskState.Clam)
                FaceBookAnalyticsaManager.LogUnlocked_Daily_TaskEvent(row.ID);
    }
}
