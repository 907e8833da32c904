using Server.Commands;
using Server.Storage;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EInvitation = Shared.Net.Packets.CGRealTimeInviteRequest.EType;
using EInvited = Shared.Net.Packets.GCRealTimeInviteResult.EResult;
using EResult = Shared.Net.Packets.GCRealtimeBattleEnqueueResult.EResult;

namespace Server.Live;

/// <summary>
/// Where players wait for a live match, and where the matches go on. Nothing of it is stored before a match has ended, so one
/// that the server does not live to see costs nobody anything.
/// </summary>
public sealed class Hall(GameWorld world)
{
    const int StepMilliseconds = 100;

    // Whoever does not insist on a player gets a neighbour after this.
    const int RobotAfterMilliseconds = InitValueDefs.RealtimeRobotSeconds * 1000;

    // Whoever does may be waiting for a friend. But where they are alone in the world for so long, nobody else would ever come.
    const int AloneMilliseconds = 30_000;

    // Others of the same bracket come first.
    const int PatienceMilliseconds = 5000;

    const int InvitationMilliseconds = 30_000;
    const int WinRow = 7;
    const int PassPoints = 20;
    const int LogsKept = 10;

    readonly BattleUnits units = new(world.Rules.Tables);
    readonly List<Waiting> queue = [];
    readonly Dictionary<string, Match> matches = [];
    readonly List<(Match Match, long Due)> running = [];

    /// <summary>By who has sent them.</summary>
    readonly Dictionary<string, (string To, long Until)> invitations = [];
    long now;

    sealed record Waiting(string Id, RealtimeAvatarInfo Info, bool WantsPlayer, long Since);

    /// <summary>How many wait for a player and for nobody else.</summary>
    public int SeekingPlayers => queue.Count(guest => guest.WantsPlayer);

    public int Matches => running.Count;

    public Match? Find(string player) => matches.GetValueOrDefault(player);

    public EResult Enter(Player player, CGRealtimeBattleEnqueueRequest request)
    {
        if (Find(player.Id) is { } match)
        {
            // Whoever asks to come back was told with the login where the match stands.
            if (!request.returnBattle)
                match.Return(player.Id);
            return EResult.WasOffline;
        }

        if (request.returnBattle)
        {
            // Whoever asks has not heard how it ended.
            foreach (var news in player.DuelEnd)
                world.FindOnline(player.Id)?.Push(news);
            return EResult.BattleEnd;
        }

        if (Guest(player) is not { } guest)
            return EResult.NotSetQueue;
        if (!player.Avatar.IsBuilt(BuildingType.Call) || player.Avatar.DailyRealtimeBattleCount >= player.Avatar.vipData.dailyRealtimeBattleCount
            || request.ignoreRobot && !Openings.Duels(world.Rules.Tables).IsOpen(world.Rules.Clock.Now))
            return EResult.Failed;
        Leave(player.Id);
        queue.Add(new(player.Id, guest, request.ignoreRobot, now));
        return EResult.Success;
    }

    /// <summary>Invites somebody to a match that counts for nobody, or answers who has.</summary>
    public EInvited Invite(Player player, EInvitation what, string other)
    {
        var (from, to) = what is EInvitation.Accept or EInvitation.Refuse ? (other, player.Id) : (player.Id, other);
        var isWaiting = invitations.TryGetValue(from, out var known) && known.To == to && known.Until > now;

        // Only the two whom it concerns may end it.
        if (isWaiting || from == player.Id)
            invitations.Remove(from);
        if (what == EInvitation.Invite)
        {
            // Whoever has blocked the player is never there for them.
            if (player.Id == other || world.FindOnline(other) is not { } target || world.Store.FindLink(other, Link.Blocked, player.Id) > 0)
                return EInvited.TargetOffline;
            if (!target.HasRoom || !player.MayCall())
                return EInvited.TargetIsBusy;
            if (Find(player.Id) is not null || Guest(player) is not { } guest)
                return EInvited.RefuseAccess;
            if (Find(other) is not null || invitations.Values.Any(waiting => waiting.To == other && waiting.Until > now))
                return EInvited.TargetIsBusy;
            invitations[player.Id] = (other, now + InvitationMilliseconds);
            target.Push(new GCRealtimeInform { eType = what, avatarInfo = guest, avatarID = player.Id });
            return EInvited.WaitForAccept;
        }

        if (!isWaiting)
            return EInvited.TimeOut;
        if (what != EInvitation.Accept)
        {
            world.FindOnline(other)?.Push(new GCRealtimeInform { eType = what, avatarID = player.Id });
            return what == EInvitation.Quit ? EInvited.QuitSuccess : EInvited.Success;
        }

        if (world.FindOnline(from)?.Player is not { } host || Guest(host) is not { } first)
            return EInvited.TargetOffline;
        if (Guest(player) is not { } second)
            return EInvited.RefuseAccess;
        if (Find(from) is not null || Find(to) is not null)
            return EInvited.TargetIsBusy;
        Leave(from);
        Leave(to);
        Begin(new(first, IsRobot: false), new(second, IsRobot: false), isFriendly: true);
        return EInvited.Success;
    }

    /// <summary>Stops waiting, or gives up a match.</summary>
    public void Quit(string player)
    {
        Leave(player);
        Find(player)?.Surrender(player);
    }

    public void Disconnected(string player)
    {
        Leave(player);
        invitations.Remove(player);
        Find(player)?.Leave(player);
    }

    /// <summary>The heroes whom a player may send, none of them weak. The hero of the month fights for everybody.</summary>
    public List<HeroInfo> Team(Player player, IEnumerable<int> heroes) =>
        [.. HeroCommands.Team(heroes, hero => IsAllowed(player, hero)).Select(hero => Master(hero.Id, hero.Slot, player.Heroes.GetValueOrDefault(hero.Id)))];

    /// <summary>The team that a player has set up for live matches, or else the usual one.</summary>
    public List<HeroInfo> Team(Player player) => Team(player, player.Avatar.OnGetHeroQueue(InitValueDefs.RealtimeBattleHeroQueueType)) is { Count: > 0 } chosen
        ? chosen : Team(player, player.DescribeTeam().Select(hero => hero.contentID));

    HeroInfo Master(int hero, int place, AHeroCommon? own = null) => units.Master(hero, place, own?.Level ?? 0, own?.Star ?? 0, own?.HeroQuality ?? 0, own?.SkinID ?? 0);

    public static bool IsAllowed(Player player, int hero) => player.Heroes.ContainsKey(hero) || Rewards.IsLent(player.Avatar.Rules, hero);

    /// <summary>Time passes: matches take their steps, and those who wait are brought together.</summary>
    public void Advance(int milliseconds)
    {
        now += milliseconds;
        for (var i = running.Count - 1; i >= 0; i--)
        {
            var (match, due) = running[i];
            if (due > now)
                continue;

            // After a halt a match goes on; it does not run to catch up.
            running[i] = (match, Math.Max(due + StepMilliseconds, now - StepMilliseconds));
            match.Advance();
        }

        running.RemoveAll(entry => Find(entry.Match.A.Id) != entry.Match);
        Pair();
    }

    void Pair()
    {
        for (var i = 0; i < queue.Count; i++)
        {
            var guest = queue[i];
            var other = queue.Skip(i + 1).Where(other => other.Info.bracket == guest.Info.bracket || now - guest.Since > PatienceMilliseconds)
                .MinBy(other => Math.Abs(other.Info.bracket - guest.Info.bracket));
            if (other is null && (guest.WantsPlayer ? now - guest.Since < AloneMilliseconds || world.Online.Any(player => player.Player!.Id != guest.Id) : now - guest.Since < RobotAfterMilliseconds))
                continue;
            queue.Remove(guest);
            if (other is not null)
                queue.Remove(other);
            Begin(new(guest.Info, IsRobot: false), other is null ? Robot(guest) : new(other.Info, IsRobot: false));
            i--;
        }
    }

    void Begin(Duellist a, Duellist b, bool isFriendly = false)
    {
        var match = new Match(world.Rules.Tables, a, b, world.Random, (side, packet) => world.FindOnline(side.Id)?.Stream(packet), End) { IsFriendly = isFriendly };
        foreach (var side in new[] { a, b }.Where(side => !side.IsRobot))
            matches[side.Id] = match;
        running.Add((match, now + StepMilliseconds));
        match.Begin();
    }

    Duellist Robot(Waiting guest)
    {
        var neighbours = Neighbours.Ids(world).ToList();
        var heroes = world.Rules.Tables.HeroBase.Where(hero => hero.Enable == 1).Select(hero => hero.Id).ToArray();
        world.Random.Shuffle(heroes);
        var front = heroes.Where(hero => world.Rules.Tables.HeroBase.GetElement(hero)!.StationType == 1).Take(2);
        var back = heroes.Where(hero => world.Rules.Tables.HeroBase.GetElement(hero)!.StationType != 1).Take(3);

        // Three places in front, of which one stays free.
        int[] team = [.. front, 0, .. back];
        var neighbour = world.Find(neighbours.Count > 0 ? neighbours[world.Random.Next(neighbours.Count)] : guest.Id);
        var info = Describe(neighbour, [.. team.Index().Where(hero => hero.Item > 0)
            .Select(hero => Master(hero.Item, hero.Index))]);
        info.bracket = guest.Info.bracket;
        return new(info, IsRobot: true);
    }

    void End(Match match, Duellist loser)
    {
        var bout = match.Bouts[^1].Log;
        (bout.createTime, bout.winner) = (world.Rules.Now, loser == match.A ? match.B.Id : match.A.Id);
        bout.infos = [.. new[] { match.A, match.B }.Select(side => new AvatarInfo
        {
            avatarID = side.Id, nickName = side.Info.avatarName, level = side.Info.level, headImage = side.Info.headImage, headImageBorder = side.Info.headImageBorder, heroes = side.Info.lHeroes,
        })];
        foreach (var side in new[] { match.A, match.B }.Where(side => !side.IsRobot))
        {
            matches.Remove(side.Id);
            List<ItemInfo> rewards = [];
            var (bracket, rank) = (0, 0);
            try
            {
                world.Change(side.Id, player =>
                {
                    if (!match.IsFriendly)
                        rewards = Settle(player, match.Other(side), isWon: side != loser);
                    (bracket, rank) = (player.Avatar.realtimeBracket, player.Avatar.realtimeRank);
                    player.LiveBouts.Put(bout, LogsKept);
                });
            }
            catch (Exception error)
            {
                // The match is over all the same, for the other side too.
                world.Log.log($"{side.Id}: what a match has brought is lost: {error}", ELogLevel.Error);
                (rewards, bracket, rank) = ([], side.Info.bracket, 0);
            }

            List<PacketBase> end = [match.DescribeEnd(loser, side, rewards, bracket, rank)];
            if (bracket > side.Info.bracket)
                end.Insert(0, new BGBracketChangeInform { newBracket = bracket });
            end.ForEach(news => world.FindOnline(side.Id)?.Stream(news));
            world.FindLoaded(side.Id)?.DuelEnd = end;
        }
    }

    /// <summary>A star more or less, and something for the first victories of a day. A full bracket leads to the next.</summary>
    List<ItemInfo> Settle(Player player, Duellist other, bool isWon)
    {
        var avatar = player.Avatar;
        var stars = InitValueDefs.RealtimeBracketSep;
        avatar.DailyRealtimeBattleCount++;
        if (isWon)
            player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore3, PassPoints);
        if (!isWon)
            avatar.realtimeScore = Math.Max(avatar.realtimeScore - 1, 0);
        else if (avatar.realtimeBracket < stars.Count && avatar.realtimeScore >= stars[avatar.realtimeBracket])
            (avatar.realtimeBracket, avatar.realtimeScore) = (avatar.realtimeBracket + 1, 0);
        else
            avatar.realtimeScore++;
        if (isWon && avatar.realtimeBracket == (int)ERealtimeBattleBracket.B1_Highest)
            world.Ladder.BeatDuellist(player, other.Id);
        if (!isWon || !player.Limit(ParamNameDefs.RealtimePVPInstantReward, avatar.vipData.dailyRealtimeBattleInstantRewardCount))
            return [];
        var rewards = Rewards.List(player.Tables.RewardConfig.GetElement(WinRow)?.reward ?? []);
        player.Grant(rewards);
        return rewards;
    }

    void Leave(string player) => queue.RemoveAll(guest => guest.Id == player);

    /// <summary>A player with the team that he has set up; null without one.</summary>
    RealtimeAvatarInfo? Guest(Player player) =>
        Team(player, player.Avatar.OnGetHeroQueue(InitValueDefs.RealtimeBattleHeroQueueType)) is { Count: > 0 } heroes ? Describe(player, heroes) : null;

    static RealtimeAvatarInfo Describe(Player player, List<HeroInfo> heroes) => new()
    {
        avatarID = player.Id,
        avatarName = player.Avatar.AvatarName,
        headImage = player.Avatar.HeadImage,
        headImageBorder = player.Avatar.HeadImageBorder,
        bracket = player.Avatar.realtimeBracket,
        level = player.Avatar.Level,
        score = player.Avatar.realtimeScore,
        lHeroes = heroes,
        superSkill = player.Avatar.GetSuperSkillID(InitValueDefs.RealtimeBattleHeroQueueType),
    };
}
