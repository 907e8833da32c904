using Server.World;
using Shared.Net.Packets;

namespace Server.Commands;

/// <summary>The board of the strongest players, and what else the city asks for when it opens.</summary>
static class RankCommands
{
    const int BoardLength = 100;

    public static void Register(CommandTable on, GameWorld world)
    {
        var (day, board) = (-1, new List<RankInfo>());

        // The board is drawn up once a day, as its countdown says.
        List<RankInfo> Board()
        {
            if (day != world.Rules.Clock.DaysFromBegin())
                (day, board) = (world.Rules.Clock.DaysFromBegin(), DrawUp(world));
            return board;
        }

        on.On<CGGetRankRequest, GCGetRankResult>((_, request, answer) =>
        {
            answer.rankType = request.rankType;

            // The last rank is not part of the range: the city asks for 1 to 2 and honours the leader when only one comes.
            if (request.rankType == (int)ERankType.TotalRank)
                answer.lRanks = [.. Board().Where(entry => entry.rank >= request.targetRank && entry.rank < request.count)];
        });
        on.On<CGRealtimeRankRequest, GCGetRankResult>((_, request, answer) => answer.rankType = request.rankType);
        on.On<CGGetMyRankRequest, GCGetMyRankResult>((player, request, answer) =>
            answer.myRank = request.rankType == (int)ERankType.TotalRank ? Board().Find(entry => entry.avatarID == player.Id)?.rank ?? 0 : 0);

        on.On<CGMonthHeroRequest, GCMonthHeroResult>((_, _, answer) =>
            answer.heroID = Rewards.MonthHero(world.Rules));

        // Nobody has set out yet; a new road cannot be asked for.
        on.On<CGRequestYuanZhengInfoRequest, GCRequestYuanZhengInfoResult>((player, request, answer) =>
        {
            answer.avatarID = player.Id;
            answer.eResult = request.bForceRefresh ? GCRequestYuanZhengInfoResult.EResult.NotEnoughCount : GCRequestYuanZhengInfoResult.EResult.Success;
        });
        on.Add<CGCommonRequest>((session, request) =>
        {
            if (session.Player is not { } player)
                return;
            switch (request.sarg)
            {
                case "levelList":
                    session.Push(new GCLevelInfoUpdate { eOp = GCLevelInfoUpdate.EOp.Init, lLevelInfo = [.. player.Stages.All] });
                    break;
                case "extractmails":
                    MailCommands.TakeAll(world, player);
                    session.Answer(new GCDeleteAllReadMailResult());
                    break;
            }
        });
    }

    static List<RankInfo> DrawUp(GameWorld world)
    {
        var entries = world.Store.FindHighest(BoardLength).Select(world.Find).Select(player =>
        {
            var heroes = player.DescribeTeam();
            return new RankInfo
            {
                avatarID = player.Id,
                avatarName = player.Avatar.AvatarName,
                headImage = player.Avatar.HeadImage,
                headImageBorder = player.Avatar.HeadImageBorder,
                level = player.Avatar.Level,
                firstHero = heroes.FirstOrDefault()?.contentID ?? 0,
                lHeroes = heroes,
            };
        }).OrderByDescending(entry => entry.lHeroes.Sum(hero => (long)hero.fightPower)).ToList();
        for (var i = 0; i < entries.Count; i++)
            entries[i].rank = i + 1;
        return entries;
    }
}
