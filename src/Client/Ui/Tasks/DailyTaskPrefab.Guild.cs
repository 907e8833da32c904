using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The weekly tasks of the player's guild, whose members share their progress.</summary>
public sealed partial class DailyTaskPrefab
{
    public static TaskState GetGuildTaskState(ZOR_Data_GuildWeeklyTask? row) =>
        row is null || GetGuildTaskProcess(row.ID) < GetGuildTaskCompleteTotalCount(row) ? TaskState.Go : TaskState.Finish;

    public static int GetGuildTaskProcess(int id)
    {
        var counts = Guild?.weeklyTaskProcess?.Split(',') ?? [];
        return id > 0 && id <= counts.Length ? typeParser.intParse(counts[id - 1], 0) : 0;
    }

    /// <summary>What this week's difficulty asks for; 0 without a guild.</summary>
    public static int GetGuildTaskCompleteTotalCount(ZOR_Data_GuildWeeklyTask row) =>
        Guild is { thisWeekDiffculty: >= 0 and var difficulty } && difficulty < row.DifficultlyCounts.Length ? row.DifficultlyCounts[difficulty] : 0;

    static Shared.Net.Packets.GCGuildInfo? Guild => AClientApis.myAvatar is { IsInGuild: true } avatar ? avatar.myGuildInfo : null;
}
