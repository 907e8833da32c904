using Client.Api;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>The best duellists, and duels to see again.</summary>
public sealed partial class UI_RealTimeBattle
{
    const int BoardLength = 10;

    void OnRank(bool isActive)
    {
        rankPanel.Active = isActive;
        if (isActive)
            AClientApis.OnGetRank(ERankType.RealtimeBattle, 1, BoardLength, -1);
    }

    void GetRankCb(GetRankEvent answer)
    {
        if (answer.rankType != ERankType.RealtimeBattle)
            return;

        // The player's own row shows the team as it stands now.
        var own = team.Team.Heroes.Where(static hero => hero > 0).Select(hero => team.Heroes[hero]).ToList();
        rankItem.Fill(answer.lRanks.OrderBy(static entry => entry.rank).ToList(), (row, entry) =>
        {
            row.SetData(entry);
            if (entry.avatarID == Avatar.AvatarID && own.Count > 0)
                row.RefreshMyBattleHero(own, team.Strength);
        });
    }

    /// <summary>Whole fights are large, so they are asked for when somebody wants to see one.</summary>
    void OnTopVideos(bool isActive)
    {
        topVideosPanel.Active = isActive;
        topvideosNotLogText.Node.Active = false;
        if (isActive)
            AClientApis.OnGetRealtimeBattleLogs();
    }

    void OnGetRealtimeBattleLogs(CmdGetRealtimeBattleLogs answer)
    {
        topvideosNotLogText.Node.Active = answer.lLogs.Count == 0;
        topVideosLogItem.Fill(Enumerable.Reverse(answer.lLogs).ToList(), static (row, log) => row.SetData(log));
    }
}
