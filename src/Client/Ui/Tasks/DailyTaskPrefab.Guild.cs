/*
 * Shows the guild's weekly tasks, one to a row, and a summary row that counts the finished ones.
 * Progress comes from the guild's comma-separated counts and the goal from the row's count for
 * this week's difficulty; the state follows from comparing the two. These rows are only ever Go or
 * Finish and set no claim, so nothing is collected from them here.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The weekly tasks of the player's guild, whose members share their progress.</summary>
public sealed partial class DailyTaskPrefab
{
    /// <summary>
    /// Difficulties 0 and 1 have a reward to show in the summary; for higher ones its list stays
    /// empty.
    /// </summary>
    const int LastPaidDifficulty = 1;

    public static TaskState GetGuildTaskState(ZOR_Data_GuildWeeklyTask? row) =>
        row is null || GetGuildTaskProcess(row.ID) < GetGuildTaskCompleteTotalCount(row) ? TaskState.Go : TaskState.Finish;

    public static int GetGuildTaskProcess(int id)
    {
        var counts = Guild?.weeklyTaskProcess?.Split(',') ?? [];
        // Task IDs are places counted from 1: with "3,0,5" the ID 3 gives 5. An ID outside the
        // list, or no guild, gives 0.
        return id > 0 && id <= counts.Length ? typeParser.intParse(counts[id - 1], 0) : 0;
    }

    /// <summary>What this week's difficulty asks for; 0 without a guild.</summary>
    public static int GetGuildTaskCompleteTotalCount(ZOR_Data_GuildWeeklyTask row) =>
        Guild is { thisWeekDiffculty: >= 0 and var difficulty } && difficulty < row.DifficultlyCounts.Length ? row.DifficultlyCounts[difficulty] : 0;

    public void SetGuildTaskInfo(ZOR_Data_GuildWeeklyTask row)
    {
        showAgain = () => SetGuildTaskInfo(row);
        Show(TaskRowKind.GuildTask, row.ID, GetGuildTaskState(row), LanguageManager.GetValue(row.TaskName), LanguageManager.GetValue(row.desc));
        (uitype, goBN.Clicked) = (TABLE.IsInvalid(row.UIType) ? UITYPE.NONE : (UITYPE)row.UIType, GuildTaskGo);
        ShowProgress(GetGuildTaskProcess(row.ID), GetGuildTaskCompleteTotalCount(row));
        // An empty list hides the reward strip that an earlier use of this row may have left; the
        // summary row shows the reward.
        ShowRewards([]);
        SetBnState();
    }

    /// <summary>All tasks of the week together; their reward comes by mail.</summary>
    public void SetGuildTaskReward()
    {
        showAgain = SetGuildTaskReward;
        var tasks = GameTables.Current.GuildWeeklyTask;
        var done = tasks.Count(static row => GetGuildTaskState(row) == TaskState.Finish);
        Show(TaskRowKind.GuildSummary, 0, done < tasks.Count ? TaskState.Go : TaskState.Finish, LanguageManager.GetValue("GuildTaskReward_Tips"), LanguageManager.GetValue("GuildTaskReward_Content"));
        ShowProgress(done, tasks.Count);
        ShowRewards(GameCommon.RewardsOf(Guild is { thisWeekDiffculty: >= 0 and <= LastPaidDifficulty and var difficulty } ? TaskRules.GuildWeekReward(GameTables.Current, difficulty) : []));
        SetBnState();
    }

    public void GuildTaskGo()
    {
        // Does nothing when the target is UI_TradeUnion or the row has no Home.
        if (uitype != UITYPE.UI_TradeUnion && Home is { } guild)
            GameCommon.GoTo(guild, uitype);
    }

    /// <summary>
    /// Guild data counts only while the avatar is in a guild; otherwise the callers see null and
    /// fall back to 0 or an empty list.
    /// </summary>
    static Shared.Net.Packets.GCGuildInfo? Guild => AClientApis.myAvatar is { IsInGuild: true } avatar ? avatar.myGuildInfo : null;
}
