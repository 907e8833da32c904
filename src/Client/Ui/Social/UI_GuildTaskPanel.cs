using Client.Ui.Tasks;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>What the guild does together this week. Everybody's deeds count, and the reward comes by mail to those who helped.</summary>
public sealed partial class UI_GuildTaskPanel : UIBase
{
    public override void Refresh()
    {
        guildTasksReward.SetGuildTaskReward();
        var hall = UIManager.Instance.GetUIScript<UI_TradeUnionProcessors>();

        // What is over makes room for the rest.
        dailyTaskPrefab.Fill([.. GameTables.Current.GuildWeeklyTask.OrderBy(static task => DailyTaskPrefab.GetGuildTaskState(task) == TaskState.Finish)], (row, task) =>
        {
            row.Home = hall;
            row.SetGuildTaskInfo(task);
        });
    }
}
