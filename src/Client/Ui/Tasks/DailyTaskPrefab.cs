using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The row of a task. Its rules also serve the red dots.</summary>
public sealed partial class DailyTaskPrefab : LayoutScript
{
    public static TaskState GetTaskState(ZOR_Data_DailyTask? row, GCDailyTaskInfo? record) =>
        row is null ? TaskState.Go : AClientApis.myAvatar?.GetTaskState(row, record) ?? TaskState.Go;

    public static TaskState GetTaskState(ZOR_Data_Assignment? row, GCAssignmentInfo? record) =>
        row is null ? TaskState.Go : AClientApis.myAvatar?.GetTaskState(row, record, HeroLevel) ?? TaskState.Go;

    static int HeroLevel(int id) => DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(id)?.heroLevel ?? 0;
}
