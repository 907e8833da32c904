using Client.App;
using Client.Startup;
using Client.Ui.Tasks;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules.DailyTask;

/// <summary>Counts the tasks that players complete.</summary>
public sealed class DailyTaskProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit() => Listen(UEvents.DailyTasksEvent, OnDailyTasksEvent);

    static void OnDailyTasksEvent(EventBase data)
    {
        if (data.eventValues is not [GCDailyTasksInform.EOp.Update, IEnumerable<GCDailyTaskInfo> tasks])
            return;
        foreach (var task in tasks)
            if (GameTables.Current.DailyTask.GetElement(task.dailyTaskID) is { } row && DailyTaskPrefab.GetTaskState(row, task) == TaskState.Clam)
                FaceBookAnalyticsaManager.LogUnlocked_Daily_TaskEvent(row.ID);
    }
}
