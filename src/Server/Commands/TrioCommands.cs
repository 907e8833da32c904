/*
 * Runs the arena where the three teams of one player meet those of another for a place on a
 * ranking. A challenge passes through Check, Prepare and Fight, then through Check again and End,
 * which writes the logs, counts the challenge, moves the ranks and grants rewards. The lists of
 * opponents, of the best and of past fights add the avatars they show to player.TrioRivals, and
 * Check refuses whoever is missing there. Teams supplies the line-ups, saved or dealt.
 */
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCChallenge3v3BeginResult.EResult;

namespace Server.Commands;

/// <summary>The arena of three teams: team fights against team, and who wins twice has won.</summary>
static class TrioCommands
{
    /// <summary>
    /// How many places above and below the player's own are offered as opponents.
    /// </summary>
    const int OpponentsAbove = 6, OpponentsBelow = 3;
    const int Best = 10;
    const int LogsKept = 15;
    const int Wins = 2;
    /// <summary>
    /// Rows passed to ArenaCommands.Items to pick the rewards; the loser gets some as well.
    /// </summary>
    const int WinRow = 8, LossRow = 9;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGGet3v3ForChallengeRequest, GCGet3v3ForChallengeResult>((player, _, answer) => Get3v3ForChallenge(world, player, answer));
        on.On<CGGet3v3RankRequest, GCGet3v3RankResult>((player, _, answer) => Get3v3Rank(world, player, answer));
        on.On<CGGet3V3LogsRequest, GCGet3V3LogsResult>((player, _, answer) => answer.cells = Logs(world, player));
        on.On<CGRefresh3V3CountRequest, GCRefresh3V3CountResult>((player, _, _) => Refresh3V3Count(world, player));
        // The first function checks and prepares, the function it returns fights, and the last one
        // books the results. Returning null ends the request with the answer already set.
        on.On<CGChallenge3v3BeginRequest, GCChallenge3v3BeginResult, List<GCPVPBattleResult>>(
            (player, request, answer) =>
            {
                answer.eResult = Check(world, player, request);
                if (answer.eResult != EResult.Success)
                    return null;
                // Tables, seed and battles are fetched beforehand, so that the fight itself reads
                // neither world nor player, whose state may change before the results are booked.
                var (tables, seed) = (world.Rules.Tables, world.Random.Next());
                var battles = Prepare(world, player, world.Find(request.avatarID));
                return () => Fight(tables, battles, seed);
            },
            (player, request, answer, results) =>
            {
                // Meanwhile somebody else may have taken the place.
                answer.eResult = Check(world, player, request);
                // If the second check fails, the results are dropped: no log, no reward, and no
                // challenge is counted.
                if (answer.eResult == EResult.Success)
                    End(world, player, world.Find(request.avatarID), results);
            });
    }

    static void Get3v3ForChallenge(GameWorld world, Player player, GCGet3v3ForChallengeResult answer)
    {
        // Entering comes before the rank is read, since the places shown are worked out from that
        // rank.
        world.Ladder.Enter(player);
        var rank = player.Avatar.Arena3V3Rank;
        var first = Math.Max(rank - OpponentsAbove, 1);
        // At rank 10, first is 4 and the range 3..13 takes ranks 4 to 13; at rank 3, first is 1
        // and ranks 1 to 6 are taken. The player is filtered out after the ranks are given, so the
        // others keep their true places.
        answer.lCells = [.. world.Ladder.Trio.Members.Take((first - 1)..(rank + OpponentsBelow)).Select(world.Look).Select((other, place) => new Arena3v3Cell
        {
            avatarID = other.avatarID,
            avatarName = other.name,
            rank = first + place,
            headImage = other.headImage,
            headImageBorder = other.headImageBorder,
            level = other.level,
            lHeroeGroups = other.trio,
        }).Where(other => other.avatarID != player.Id)];
        // Check accepts only avatars noted here or by the other lists, so leaving this out would
        // turn the offered opponents into RankChanged.
        player.TrioRivals.UnionWith(answer.lCells.Select(static other => other.avatarID));
    }

    static void Get3v3Rank(GameWorld world, Player player, GCGet3v3RankResult answer)
    {
        answer.lRanks =
        [
            .. world.Ladder.Trio.Members.Take(Best).Select(world.Look).Select((other, place) =>
            {
                // The general description knows nothing of this board, so place and teams are set
                // on top of it.
                var entry = RankCommands.Describe(other);
                (entry.rank, entry.arena3Heroes) = (place + 1, other.trio);
                return entry;
            }),
        ];
        player.TrioRivals.UnionWith(answer.lRanks.Select(static other => other.avatarID));
        world.Seasons.Mark(Ladder.TrioBoard, answer.lRanks);
    }

    static void Refresh3V3Count(GameWorld world, Player player)
    {
        var avatar = player.Avatar;
        // At least one challenge must have been used, or the ticket would buy nothing. The count
        // of used challenges returns to 0, while that of refreshes rises towards the VIP limit.
        if (avatar.Arena3V3ChallengeCount > 0 && avatar.Arena3V3RefreshCount < avatar.vipData.pvp3v3BoughtCount && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1))
            (avatar.Arena3V3ChallengeCount, avatar.Arena3V3RefreshCount) = (0, avatar.Arena3V3RefreshCount + 1);
    }

    static EResult Check(GameWorld world, Player player, CGChallenge3v3BeginRequest request)
    {
        world.Ladder.Enter(player);
        // The opponent must be someone else, have been shown to the player and still hold the rank
        // named in the request. Ranks start at 1 and the list at 0, hence the minus 1; a rank
        // beyond the list finds nobody instead of throwing.
        return request.avatarID == player.Id || !player.TrioRivals.Contains(request.avatarID)
            || world.Ladder.Trio.Members.ElementAtOrDefault(request.rank - 1) != request.avatarID ? EResult.RankChanged
            : !player.Avatar.IsOpen(FunctionOpenType.PVP3v3) || !HeroCommands.Trio.SelectMany(player.Avatar.OnGetHeroQueue).Any(player.Heroes.ContainsKey) ? EResult.RankLocked
            : player.Avatar.Arena3V3ChallengeCount >= player.Avatar.vipData.ThreePVPChallenage ? EResult.NotEnoughCount
            : EResult.Success;
    }

    static List<CGPVPBattleRequest> Prepare(GameWorld world, Player player, Player other)
    {
        // The opponent's teams are worked out once and then matched to the queues by number.
        var (scenes, teams) = (world.Rules.Tables.SceneList.Select(scene => scene.ID).ToArray(), Teams(other));
        return [.. HeroCommands.Trio.Select((queue, number) =>
        {
            // Scenes repeat when there are fewer than teams: with two, the teams get scenes 0, 1
            // and 0. Team B is then replaced by the line-up from Teams, which also covers
            // opponents who have saved none.
            var battle = Fights.Prepare(player, other, queue, scenes[number % scenes.Length]);
            (battle.teamBHeroList, battle.enableTeamBSkillQueue) = (teams[number].lHeroes, teams[number].bEnableHeroesSkillsQueue);
            return battle;
        })];
    }

    static List<GCPVPBattleResult> Fight(GameTables tables, List<CGPVPBattleRequest> battles, int seed)
    {
        var results = new List<GCPVPBattleResult>();
        foreach (var battle in battles)
        {
            // Stops as soon as one side has two results: after 2:0 the third battle is skipped,
            // after 1:1 it is fought. Whatever side A has not won counts for the other side.
            if (results.GroupBy(result => IsWon(result)).Any(side => side.Count() >= Wins))
                break;
            // Each battle gets its own seed, the first the given one, the next that plus 1, so the
            // same seed and battles lead to the same series of seeds.
            results.Add(Fights.Run(tables, battle, seed + results.Count));
        }

        return results;
    }

    static void End(GameWorld world, Player player, Player other, List<GCPVPBattleResult> results)
    {
        world.Touch(other.Id);
        var isWon = results.Count(IsWon) >= Wins;
        // Built before the ladder moves, because oldRank and the ranks in the log are those from
        // before the fight.
        var end = new GCChallenge3v3EndResult
        {
            oldRank = player.Avatar.Arena3V3Rank,
            myStatus = [.. results.Select(result => Describe(result.heroAInit, result.finalTeamA))],
            targetStatus = [.. results.Select(result => Describe(result.heroBInit, result.finalTeamB))],
            bWin = isWon,
            results = results,
            targetName = other.Avatar.AvatarName,
            level = other.Avatar.Level,
            headImage = other.Avatar.HeadImage,
            headImageBorder = other.Avatar.HeadImageBorder,
            rewards = ArenaCommands.Items(world, isWon ? WinRow : LossRow),
        };
        var log = new Arena3V3LogCell { attacker = Describe(player, end.myStatus), target = Describe(other, end.targetStatus), attackerWin = isWon };
        // Both players receive the log, each under the number after their own last one, starting
        // at 1. The limit passed along keeps the list at 15.
        foreach (var side in new[] { player, other })
            side.TrioLogs.Put(new() { number = (side.TrioLogs.All.LastOrDefault()?.number ?? 0) + 1, log = log }, LogsKept);
        player.Avatar.Arena3V3ChallengeCount++;
        // A defeat leaves the ladder as it is. This has to come before newRank is read below.
        if (isWon)
            world.Ladder.BeatTrio(player, other.Id);
        player.Grant(end.rewards);
        player.Count(EDailyTaskType.FightArena);
        end.newRank = player.Avatar.Arena3V3Rank;
        // A player who has gone offline misses this message, but the log, rank and rewards are
        // booked by then.
        world.FindOnline(player.Id)?.Push(end);
    }

    /// <summary>The three teams of a player. Whoever has set none has his heroes dealt out.</summary>
    public static List<HeroList> Teams(Player player)
    {
        var queues = HeroCommands.Trio;
        // One owned hero in any of the queues is enough for the saved teams to be used, even if
        // the other queues are empty.
        if (!queues.SelectMany(player.Avatar.OnGetHeroQueue).Any(player.Heroes.ContainsKey))
        {
            // Heroes are read in another order than they have come, and others have seen these teams before.
            var heroes = player.Heroes.Values.OrderByDescending(static hero => (hero.Level, hero.HeroQuality, hero.Star)).ThenBy(static hero => hero.ContentID).Select(static hero => hero.data!);
            // Index runs before the empty places are dropped, so heroes keep their positions: a
            // team of 5, 0, 7 yields places 0 and 2.
            return [.. HeroCommands.Deal(heroes, queues.Length).Select(team => new HeroList
            {
                lHeroes = [.. team.Index().Where(static place => place.Item > 0).Select(place => player.DescribeForBattle(player.Heroes[place.Item], place.Index))],
            })];
        }

        return [.. queues.Select(queue => new HeroList
        {
            lHeroes = player.DescribeTeam(queue, forBattle: true),
            superSkillID = player.Avatar.GetSuperSkillID(queue),
            skillQueue = AAvatarCommon.HeroSkillQueueToString(player.Avatar.GetHeroesSkillsQueue(queue)),
            bEnableHeroesSkillsQueue = player.Avatar.IsHeroesSkillsQueueEnabled(queue),
        })];
    }

    static bool IsWon(GCPVPBattleResult result) => result.winSide == (int)BATTLE_SIDE.A;

    /// <summary>With the names, portraits and ranks of today.</summary>
    static List<Arena3V3LogCell> Logs(GameWorld world, Player player)
    {
        // The stored entries are brought up to date in place, and their avatars become rivals, so
        // that a player can challenge someone straight from the log.
        List<Arena3V3LogCell> logs = [.. player.TrioLogs.All.Select(log => log.log!)];
        foreach (var side in logs.SelectMany(log => new[] { log.attacker, log.target }).OfType<Arena3V3Status>())
        {
            (side.avatarName, side.headImage, side.headImageBorder) = world.Look(side.avatarID).Face;
            side.rank = world.Ladder.Trio.RankOf(side.avatarID);
            player.TrioRivals.Add(side.avatarID);
        }

        return logs;
    }

    /// <summary>
    /// Pairs each hero's state before the battle with that after it by charid. Level, star and
    /// power come from the start, damage and remaining health from the end; a hero found on one
    /// side only is left out.
    /// </summary>
    static BattleStatus Describe(List<HeroInfo> before, List<HeroInfo> after) => new()
    {
        cells = [.. from start in before join end in after on start.charid equals end.charid select new BattleStatusCell
        {
            heroID = start.contentID, level = start.level, star = start.star, quality = start.quality, skinID = start.skinID, power = start.fightPower, dps = end.totalOutputDamage, lastHp = (int)end.lastHp,
        }],
    };

    /// <summary>
    /// Takes a snapshot at the time of the fight; Logs later replaces name, portrait and rank but
    /// leaves the level.
    /// </summary>
    static Arena3V3Status Describe(Player player, List<BattleStatus> status) => new()
    {
        avatarID = player.Id,
        avatarName = player.Avatar.AvatarName,
        status = status,
        rank = player.Avatar.Arena3V3Rank,
        headImage = player.Avatar.HeadImage,
        headImageBorder = player.Avatar.HeadImageBorder,
        level = player.Avatar.Level,
    };
}
