/*
 * Connects the requests of live matches to the Hall, which queues players and finds the match that
 * a player is in. Orders during a match go to the match that Hall.Find returns, and the choice of
 * heroes is checked here before it is passed on. The battle logs are worked out in two steps: the
 * player's bouts are collected first, and a returned function then replays them into the answer.
 */
using Server.Live;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>What players order before and during live matches.</summary>
static class DuelCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        var hall = world.Hall;
        on.On<CGRealtimeBattleEnqueueRequest, GCRealtimeBattleEnqueueResult>((player, request, answer) =>
            (answer.eResult, answer.startTime) = (hall.Enter(player, request), world.Rules.Now));
        on.On<CGRealTimeInviteRequest, GCRealTimeInviteResult>((player, request, answer) => answer.eResult = hall.Invite(player, request.eType, request.target));
        on.On<CGRealtimeQuitRequest, GCRealtimeQuitResult>((player, _, answer) => RealtimeQuit(hall, player, answer));
        on.On<CGRealtimePvpIgnoreRobotCountRequest, GCRealtimePvpIgnoreRobotCountResult>((_, _, answer) => answer.count = hall.SeekingPlayers);
        // Without a match Find gives null and the order is dropped; this and the two skill orders
        // below have no answer to report it in.
        on.On<CGRealtimeReadyRequest>((player, _) => hall.Find(player.Id)?.Ready(player.Id));
        on.On<CGRealtimeUseSkillRequest>((player, request) => hall.Find(player.Id)?.Order(player.Id, request.charId, request.skillType));
        on.On<CGRealtimeUseTeamSkillRequest>((player, request) => hall.Find(player.Id)?.OrderTeam(player.Id, request.skillType));
        on.On<CGRealtimeSetHeroRequest, GCRealtimeSetHeroResult>((player, request, answer) => RealtimeSetHero(hall, player, request, answer));
        on.On<CGGetRealtimeBattleLogsRequest, GCGetRealtimeBattleLogsResult, List<RealtimeLogCell>>(
            (player, _, _) =>
            {
                // ToList fixes the set of bouts here, so the function returned below does not go
                // back to the player's collection.
                var (tables, bouts) = (world.Rules.Tables, player.LiveBouts.All.ToList());
                // Runs before the function is handed back, because that function copies the infos
                // into the log cells.
                ArenaFights.Renew(world, bouts.SelectMany(static bout => bout.infos));
                return () => [.. bouts.Select(bout => new RealtimeLogCell
                {
                    battleReq = bout.battleReq, battleResult = Bout.Repeat(tables, bout), infos = bout.infos, createTime = bout.createTime, winner = bout.winner,
                })];
            },
            (_, _, answer, logs) => answer.lLogs = logs, isReplay: true);
    }

    static void RealtimeQuit(Hall hall, Player player, GCRealtimeQuitResult answer)
    {
        hall.Quit(player.Id);
        answer.avatarID = player.Id;
    }

    static void RealtimeSetHero(Hall hall, Player player, CGRealtimeSetHeroRequest request, GCRealtimeSetHeroResult answer)
    {
        // The checks run from left to right, so a team is put together only for a player who is
        // still choosing. If any fails, answer.heroes stays as it was and the match hears nothing.
        if (hall.Find(player.Id) is not { } match || !match.IsChoosing(player.Id) || hall.Team(player, request.heroes) is not { Count: > 0 } heroes)
            return;
        // Reports the heroes that hall.Team returned, which need not be the ones requested.
        answer.heroes = [.. heroes.Select(hero => hero.contentID)];
        match.Choose(player.Id, heroes, player.Avatar.GetSuperSkillID(InitValueDefs.RealtimeBattleHeroQueueType));
    }
}
