/*
 * Sends the client's requests for arena, leaderboards and battle ends, and handles the answers and
 * pushes that come back. The handlers bring myAvatar up to date first and then call Tell, so that
 * whatever Tell sets off finds the new state. They cope with a missing avatar by skipping the
 * update and still telling. An empty realtime leaderboard is filled here from the tables before it
 * is passed on.
 */
using System.Globalization;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Api;

public static partial class AClientApis
{
    public static void OnSelectArenaListForChallenge() => OnSelectArenaList(0, 0);

    public static void OnGet3v3ForChallenge() => Send(new CGGet3v3ForChallengeRequest { avatarID = myAvatar?.AvatarID ?? "" }, Tell);

    /// <summary>
    /// The two realtime boards go by a request of their own, for which arg is dropped. The rest
    /// share one request, answered in GetRankCb.
    /// </summary>
    public static void OnGetRank(ERankType rankType, int targetRank, int count, int arg)
    {
        if (rankType is ERankType.RealtimeBattle or ERankType.RealtimeBattleLastMonth)
            OnRealtimeRank(rankType, targetRank, count);
        else
            Send(new CGGetRankRequest { rankType = (int)rankType, targetRank = targetRank, count = count, arg = arg }, GetRankCb);
    }

    public static void OnGetArenaRank() => OnGetRank(ERankType.Arena, 1, 10, -1);

    public static void OnGetWorldBossRank() => OnGetRank(ERankType.WorldBoss, 0, 0, -1);

    /// <summary>The request may come from an earlier run, so the handlers of its answer are there from the start.</summary>
    internal static void EndBattle(PacketBase request) => Gateway.RemoteCall(request);

    static void receiveLevelInfoUpdate(GCLevelInfoUpdate message)
    {
        myAvatar?.OnLevelUpdate(message.lLevelInfo, message.eOp);
        Tell(message);
    }

    static void receivePVEStarRewardInfoUpdate(GCPVEStarRewardInfoUpdate message)
    {
        myAvatar?.OnPVEStarRewardUpdate(message.lRewardInfo, message.eOp);
        Tell(message);
    }

    static void receivePVEWorldEventInfoUpdate(GCPVEWorldEventInfoUpdate message)
    {
        myAvatar?.OnPVEWorldEventUpdate(message.lInfo, message.eOp);
        Tell(message);
    }

    /// <summary>
    /// The event leaves the avatar only on success, but a refusal is told as well.
    /// </summary>
    static void EndWorldEventCb(GCEndWorldEventResult answer)
    {
        if (answer.eResult == GCEndWorldEventResult.EResult.Success)
            myAvatar?.OnRemovePVEWorldEventInfo(answer.eventID);
        Tell(answer);
    }

    /// <summary>
    /// The registration doesn't depend on the avatar. Rank and bracket are set together from the
    /// same answer.
    /// </summary>
    static void SelectArenaListCb(GCSelectArenaListResult answer)
    {
        OnOnlineRegister();
        if (myAvatar is { } avatar)
            (avatar.BracketRank, avatar.Bracket) = (answer.myRank, (EBracket)answer.bracket);
        Tell(answer);
    }

    static void ArenaChallengeCb(GCArenaChallengeResult answer)
    {
        if (myAvatar is { } avatar)
            avatar.BracketRank = answer.myRank;
        Tell(answer);
    }

    /// <summary>
    /// Only the current realtime board is treated here; last month's may stay empty. If the player
    /// is among the entries, their rank is stored with the avatar; if not, the stored rank stays as
    /// it was.
    /// </summary>
    static void GetRankCb(GCGetRankResult answer)
    {
        if (answer.rankType == (int)ERankType.RealtimeBattle)
        {
            if (answer.lRanks.Count == 0)
                answer.lRanks = Robots(AItemDataManager.Instance.Tables);
            else if (myAvatar is { } avatar && answer.lRanks.Find(entry => entry.avatarID == avatar.AvatarID) is { } mine)
                avatar.SetParamValue(ParamNameDefs.realtimeBracketRank, mine.rank, false);
        }

        Tell(answer);
    }

    /// <summary>Fills an empty leaderboard with the computer's players of the highest bracket. Those without heroes stay out.</summary>
    static List<RankInfo> Robots(GameTables tables)
    {
        var robots = new List<RankInfo>();
        foreach (var row in tables.RealtimeBattleAI.Where(row => row.Bracket == 1))
        {
            // Robot gives null for a monster that isn't in the table, and OfType drops it, so a
            // team may come out smaller than its row.
            var heroes = row.Team.Select(place => Robot(tables, place.field1, place.field2)).OfType<HeroInfo>().ToList();
            if (heroes.Count == 0)
                continue;

            // The rank counts the robots added so far, so rows left out make no gap: of three rows
            // with the second empty, the others get 1 and 2. The order of the table is thus the
            // order of the board. Taking heroes[0] relies on the check above.
            robots.Add(new RankInfo
            {
                avatarID = row.ID.ToString(CultureInfo.InvariantCulture),
                avatarName = row.ProfileName,
                headImage = row.headImage,
                headImageBorder = row.headImageBorder,
                level = row.Level,
                bracket = 1,
                rank = robots.Count + 1,
                lHeroes = heroes,
                firstHero = heroes[0].contentID,
            });
        }

        return robots;
    }

    /// <summary>
    /// Builds a hero from a monster's row, or gives null if there is none. The fight power isn't in
    /// the row but calculated from class, level and stars by a fresh parameter manager, so nothing
    /// of the player's own enters it. The hero's level also serves as the avatar's: a monster of
    /// level 40 counts as led by an avatar of level 40.
    /// </summary>
    internal static HeroInfo? Robot(GameTables tables, int position, int monsterID)
    {
        if (tables.PVEMonster.GetElement(monsterID) is not { } monster)
            return null;

        var attributes = new AAvatarParamManager(tables);
        var build = new HeroBuild(monster.HeroId, monster.HeroClassLevel, monster.HeroLevel, monster.HeroStarLevel) { AvatarLevel = monster.HeroLevel };
        return new HeroInfo
        {
            loc = position,
            contentID = monster.HeroId,
            level = monster.HeroLevel,
            star = monster.HeroStarLevel,
            quality = monster.HeroClassLevel,
            fightPower = attributes.CalculateFightPoint(attributes.Calculate(build)),
        };
    }
}
