using Server.World;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>What is remembered of the fights for places, and how players are described to each other there.</summary>
static class ArenaFights
{
    const int LogsKept = 15;
    const int BestKept = 10;

    /// <summary>Both sides remember a fight, and the bracket those for its first places.</summary>
    public static void Keep(GameWorld world, Player attacker, Player target, PktAreneLog log, LiveBout bout, EBracket bracket, int rank)
    {
        foreach (var player in new[] { attacker, target })
        {
            player.ArenaLogs.Put(log, LogsKept);
            player.ArenaBattles.Put(bout, LogsKept);
        }

        if (rank <= BestKept || world.Store.LoadBestFights((int)bracket).Count < BestKept)
            world.Store.SaveBestFight((int)bracket, log.logID, log.DoWrite(), bout.DoWrite(), BestKept);
    }

    public static int LastLog(Player player) => player.ArenaLogs.All.LastOrDefault()?.logID ?? 0;

    public static List<PktAreneLog> Logs(GameWorld world, Player player)
    {
        foreach (var side in player.ArenaLogs.All.SelectMany(log => Renew(world, log)))
            if (side.avatarID != player.Id && side.bracket == (int)player.Avatar.Bracket)
                player.Rivals[side.rank] = side.avatarID;
        return [.. player.ArenaLogs.All];
    }

    public static List<PktAreneLog> Best(GameWorld world, EBracket bracket)
    {
        List<PktAreneLog> logs = [.. world.Store.LoadBestFights((int)bracket).Select(PktAreneLog.Decode)];
        foreach (var log in logs)
            Renew(world, log);
        return logs;
    }

    /// <summary>Gives both sides the names, portraits and ranks of today.</summary>
    static List<PktArenaInfo> Renew(GameWorld world, PktAreneLog log)
    {
        List<PktArenaInfo> sides = [.. new[] { log.attacker, log.target }.OfType<PktArenaInfo>()];
        foreach (var side in sides)
        {
            (var bracket, side.rank) = world.Ladder.PlaceOf(side.avatarID);
            side.bracket = (int)bracket;
            (side.avatarName, side.headImage, side.headImageBorder) = world.Look(side.avatarID).Face;
        }

        return sides;
    }

    /// <summary>The same for fights that change no rank of the arena.</summary>
    public static void Renew(GameWorld world, IEnumerable<AvatarInfo?> sides)
    {
        foreach (var side in sides.OfType<AvatarInfo>())
            (side.nickName, side.headImage, side.headImageBorder) = world.Look(side.avatarID).Face;
    }

    /// <summary>
    /// Fights a battle again, one of the player's own or one of the best of the bracket. Since the rules may have changed, it
    /// counts only if the same side wins.
    /// </summary>
    public static Func<GCPVPBattleResult?>? Replay(GameWorld world, Player player, int number)
    {
        var (log, bout) = (player.ArenaLogs[number], player.ArenaBattles[number]);
        if (bout is null && world.Store.FindBestFight((int)player.Avatar.Bracket, number) is var (logBytes, boutBytes))
            (log, bout) = (PktAreneLog.Decode(logBytes), LiveBout.Decode(boutBytes));
        if (bout is not { battleReq: { } battle, seed: var seed })
            return null;
        var tables = world.Rules.Tables;
        return () => Fights.Run(tables, battle, seed) is var result && result.winSide == log?.result?.winSide ? result : null;
    }

    public static PktAreneLog Describe(Player attacker, Player target, GCPVPBattleResult result, int number)
    {
        var earlier = attacker.ArenaLogs.All.Where(log => log.attacker?.avatarID == attacker.Id && log.target?.avatarID == target.Id).ToList();
        var won = earlier.Count(IsWon) + (result.winSide == (int)BATTLE_SIDE.A ? 1 : 0);
        var log = new PktAreneLog
        {
            logID = number,
            attacker = Describe(attacker.Card, attacker.Avatar.Bracket, attacker.Avatar.BracketRank),
            target = Describe(target.Card, target.Avatar.Bracket, target.Avatar.BracketRank),
            lAttackHeroes = attacker.DescribeTeam(InitValueDefs.ArenaHeroQueueType),
            attackerDeadHeroes = Fights.Fallen(result.finalTeamA),
            targetDeadHeroes = Fights.Fallen(result.finalTeamB),
            myWin = won,
            myLose = earlier.Count + 1 - won,
            result = new() { sceneID = result.sceneID, winSide = result.winSide },
        };

        // A shadow fights with the heroes of another day.
        log.target.lDefenceHeroes = Cards(result.heroBInit);
        return log;
    }

    static PktArenaInfo Describe(CaptainCard player, EBracket bracket, int rank) => new()
    {
        avatarID = player.avatarID,
        avatarName = player.name,
        rank = rank,
        bracket = (int)bracket,
        level = player.level,
        headImage = player.headImage,
        headImageBorder = player.headImageBorder,
        lDefenceHeroes = player.Team(InitValueDefs.ArenaHeroQueueType),
        myWin = player.arenaWins,
        myLose = player.arenaLosses,
    };

    /// <summary>Who stands on some ranks, or whose shadows do.</summary>
    public static IEnumerable<PktArenaInfo> Describe(GameWorld world, EBracket bracket, int first, int count)
    {
        first = Math.Max(first, 1);
        foreach (var (place, id) in world.Ladder[bracket].Skip(first - 1).Take(count).Index())
        {
            var rank = first + place;
            if (!Ladder.IsGuard(bracket, rank) || world.Guards[bracket] is not { } shadow)
            {
                yield return Describe(world.Look(id), bracket, rank);
                continue;
            }

            var info = Describe(world.Look(shadow.Owner), bracket, rank);
            (info.level, info.lDefenceHeroes, info.IsShadow, info.defendCount) = (shadow.Fight.levelA, Cards(shadow.Fight.teamAHeroList), true, shadow.Defences);
            yield return info;
        }
    }

    /// <summary>How the last fights of a player went, on either side.</summary>
    public static (int Won, int Lost) Score(Player player)
    {
        var won = player.ArenaLogs.All.Count(log => IsWon(log) == (log.attacker?.avatarID == player.Id));
        return (won, player.ArenaLogs.All.Count - won);
    }

    static bool IsWon(PktAreneLog log) => log.result?.winSide == (int)BATTLE_SIDE.A;

    /// <summary>As much of heroes as their cards show.</summary>
    public static List<HeroInfo> Cards(IEnumerable<HeroInfo> team) => [.. team.Select(hero => new HeroInfo
    {
        contentID = hero.contentID, level = hero.level, star = hero.star, quality = hero.quality, skinID = hero.skinID, fightPower = hero.fightPower, loc = hero.loc,
    })];
}
