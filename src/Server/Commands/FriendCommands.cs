/*
 * Answers the packets about friends, friend requests, the black list, daily gifts and friendly
 * challenges. Nearly all of it rests on links in the store, which go from one avatar to another,
 * have a kind and carry a time; FindLink gives 0 where there is none. A friendship is two links,
 * one each way, while a request, a block or a gift is a single link from whoever acts. Handlers
 * check first, then write links, and push news to those online last, because the pushed
 * descriptions are read back from the store.
 */
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;
using EResult = Shared.Net.Packets.GCFriendOperationResult.EResult;

namespace Server.Commands;

/// <summary>Friends, requests to become one, and the gifts that friends send each other once a day.</summary>
static class FriendCommands
{
    /// <summary>
    /// MostRequests limits how many answers a player waits for, not how many may ask them. At
    /// MostBlocked the first block gives way to the new one.
    /// </summary>
    const int MostRequests = InitValueDefs.MaxFriendRequest, MostBlocked = 100;
    /// <summary>
    /// Also the allowance that Knock hands to MayCall, so raising it shows more people and lets
    /// more pushes through.
    /// </summary>
    const int Recommended = 10;
    const int GiftRow = 1;
    const int BattlesKept = 20;

    /// <summary>
    /// Binds each packet to its handler. Handlers return nothing: they fill in the answer they are
    /// given, so an early return sends whatever has been set by then.
    /// </summary>
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGFriendListRequest, GCFriendListResult>((player, request, answer) => FriendList(world, player, request, answer));
        // Those already on the client's screen go along to be put last. They are not left out, so
        // a small world still fills the list.
        on.On<CGRefreshPendingFriendsRequest, GCRefreshPendingFriendsResult>((player, request, answer) =>
            answer.lInfo = Recommend(world, player, [.. request.curPendingFriends]));
        on.On<CGSearchAvatarRequest, GCSearchAvatarResult>((player, request, answer) => answer.lInfo = Search(world, player, request.name));
        on.On<CGFriendOperationRequest, GCFriendOperationResult>((player, request, answer) => FriendOperation(world, player, request, answer));
        on.On<CGFriendGiftRequest, GCFriendGiftResult>((player, request, answer) => Give(world, player, request, answer));
        on.On<CGFriendGiftReceiveRequest, GCFriendGiftReceiveResult>((player, request, answer) => TakeGifts(world, player, request, answer));
        on.On<CGFriendChallengeRequest, GCFriendChallengeResult>((player, request, answer) => FriendChallenge(world, player, request, answer));
        on.On<CGFriendChallengeEndRequest>((player, request) => FriendChallengeEnd(world, player, request));
        // Without a friendID the battles with all friends are listed. Names and pictures are
        // replaced by those of today, while level and line-ups stay as they were recorded.
        on.On<CGGetFriendChallengeRequest, GCGetFriendChallengeResult>((player, request, answer) =>
        {
            answer.lResults = [.. player.FriendBattles.All.Where(battle => string.IsNullOrEmpty(request.friendID) || battle.friendID == request.friendID)];
            foreach (var battle in answer.lResults)
                (battle.fname, battle.headImage, battle.headImageBorder) = world.Look(battle.friendID).Face;
        });
    }

    static void FriendList(GameWorld world, Player player, CGFriendListRequest request, GCFriendListResult answer)
    {
        answer.eType = request.eType;
        // Any type other than the black list is answered with the friends.
        var kind = request.eType == CGFriendListRequest.EType.EBlackList ? Link.Blocked : Link.Friend;
        answer.lInfo = Describe(world, player, world.Store.FindLinks(player.Id, kind));
        if (request.bIncludePendingFriends)
            answer.lPendingFriends = Recommend(world, player, []);
    }

    static void FriendOperation(GameWorld world, Player player, CGFriendOperationRequest request, GCFriendOperationResult answer)
    {
        (answer.eOp, answer.avatarID) = (request.eOp, request.avatarID);
        // Operation and target are already echoed, so a refusal carries them too. Operate returns
        // the result and itself fills lRequestList for the operations that list people.
        answer.eResult = Operate(world, player, request, answer);
    }

    // The client fights against the friend's line-up, for honour only.
    static void FriendChallenge(GameWorld world, Player player, CGFriendChallengeRequest request, GCFriendChallengeResult answer)
    {
        // Stands as the answer if the check below returns early.
        answer.eResult = GCFriendChallengeResult.EResult.NotFriend;
        if (world.Store.FindLink(player.Id, Link.Friend, request.friendID) == 0)
            return;
        var friend = world.Find(request.friendID);
        var queue = friend.LineUp(InitValueDefs.ArenaHeroQueueType);
        answer.lFriendHeroes = friend.DescribeTeam(queue, forBattle: true);
        answer.HeroesSkillsQueue = friend.Avatar.GetHeroesSkillsQueue(queue);
        answer.IsHeroesSkillsQueueEnabled = friend.Avatar.IsHeroesSkillsQueueEnabled(queue);
        answer.SuperSkillID = friend.Avatar.GetSuperSkillID(queue);
        answer.eResult = answer.lFriendHeroes.Count > 0 ? GCFriendChallengeResult.EResult.Success : GCFriendChallengeResult.EResult.FriendEmptyTeam;
        // FriendChallengeEnd accepts a result only for this friend. Another challenge replaces it,
        // so a player has one open at a time.
        player.ChallengedFriend = request.friendID;
    }

    static void FriendChallengeEnd(GameWorld world, Player player, CGFriendChallengeEndRequest request)
    {
        // The result must belong to the open challenge, and the two must still be friends: either
        // may have ended the friendship during the battle.
        if (request.friendID != player.ChallengedFriend || world.Store.FindLink(player.Id, Link.Friend, request.friendID) == 0)
            return;
        // Closes the challenge before anything is recorded, so the same result sent again stops at
        // the check above.
        player.ChallengedFriend = null;
        // The friend's own list is written too, so they are fetched with Touch, where
        // FriendChallenge, which only reads, uses Find.
        var friend = world.Touch(request.friendID);
        Remember(player, friend, request.bWin, world.Rules.Now);
        Remember(friend, player, !request.bWin, world.Rules.Now);
    }

    /// <summary>
    /// Records a battle as the first player sees it, so it is called twice with the roles and the
    /// result turned round. Both line-ups are those at the end of the battle, not at its start.
    /// </summary>
    static void Remember(Player player, Player friend, bool isWon, long time)
    {
        player.FriendBattles.Put(new()
        {
            friendID = friend.Id,
            fname = friend.Avatar.AvatarName,
            flevel = friend.Avatar.Level,
            headImage = friend.Avatar.HeadImage,
            headImageBorder = friend.Avatar.HeadImageBorder,
            myHeroes = player.DescribeTeam(player.LineUp(InitValueDefs.ArenaHeroQueueType)),
            fHeroes = friend.DescribeTeam(friend.LineUp(InitValueDefs.ArenaHeroQueueType)),
            bWin = isWon,
            startTime = time,
        }, BattlesKept);
    }

    /// <summary>
    /// Makes two avatars friends without checking limits or blocks and without telling anybody;
    /// Accept does that around it. For a and b, the first round drops a's request to b and links a
    /// to b, the second does the same from b to a.
    /// </summary>
    public static void Befriend(GameWorld world, string one, string other)
    {
        foreach (var (from, to) in new[] { (one, other), (other, one) })
        {
            // Either may have asked the other, or both. A request left behind would go on showing
            // somebody who is a friend already.
            world.Store.RemoveLink(from, Link.Request, to);
            world.Store.SaveLink(from, Link.Friend, to, world.Rules.Now);
        }
    }

    /// <summary>
    /// Works in two steps: the first switch handles what needs no target, the second what is done
    /// to one other avatar, which must exist and not be the player. An operation that neither knows
    /// ends as Refused.
    /// </summary>
    static EResult Operate(GameWorld world, Player player, CGFriendOperationRequest request, GCFriendOperationResult answer)
    {
        var store = world.Store;
        switch (request.eOp)
        {
            case EOp.RequestList:
                answer.lRequestList = DescribeAsking(world, player);
                return EResult.Success;
            case EOp.RequestMeList:
                // Goes through Asked, so merely looking at the list may drop a first request that
                // has waited for more than a day.
                answer.lRequestList = Describe(world, player, Asked(world, player, Link.Request, MostRequests));
                return EResult.Success;
            // A refusal only removes the request and leaves no trace, so there is nobody to list.
            case EOp.RefusedList:
                return EResult.Success;
            // Removes the requests that the player can see. If more people have asked than are
            // shown, the rest stay and move up into the list.
            case EOp.RefuseAll:
                foreach (var asking in Asking(world, player))
                    store.RemoveLink(asking, Link.Request, player.Id);
                return EResult.Success;
            case EOp.AddByName:
                answer.lRequestList = Search(world, player, request.avatarName);
                return answer.lRequestList.Count > 0 ? EResult.Success : EResult.InvalidNickName;
        }

        var other = request.avatarID;
        if (other == player.Id || !store.HasAvatar(other))
            return EResult.InvalidNickName;
        switch (request.eOp)
        {
            case EOp.Add:
                return Ask(world, player, other);
            // Only a request that exists can be accepted; otherwise naming an avatar would be
            // enough to become their friend. This case must stand before the plain Accept.
            case EOp.Accept when store.FindLink(other, Link.Request, player.Id) == 0:
                return EResult.Refused;
            case EOp.Accept:
                return Accept(world, player, other);
            // Succeeds even if there was no request. Whoever asked is not told.
            case EOp.Refuse:
                store.RemoveLink(other, Link.Request, player.Id);
                return EResult.Success;
            case EOp.CancelRequest:
                Withdraw(world, player, other);
                return EResult.Success;
            case EOp.Remove:
                return Part(world, player, other) ? EResult.Success : EResult.NotFriend;
            // A block goes one way, but it first cuts the ties in both directions: the friendship
            // and whatever request either has made. Part's result does not matter here, as one may
            // block a stranger.
            case EOp.ToBlackList:
                // Nobody looks through the list to make room in it.
                if (store.FindLinks(player.Id, Link.Blocked) is { Count: >= MostBlocked } blocked)
                    store.RemoveLink(player.Id, Link.Blocked, blocked[0]);
                Part(world, player, other);
                store.RemoveLink(other, Link.Request, player.Id);
                Withdraw(world, player, other);
                store.SaveLink(player.Id, Link.Blocked, other, world.Rules.Now);
                // The blocked avatar may have been among those asking, so the player's own list is
                // sent anew.
                TellAsked(world, player.Id);
                return EResult.Success;
            default:
                return EResult.Refused;
        }
    }

    /// <summary>Those who have asked last, as many as are shown. The others stand behind them, so that no crowd keeps anybody away.</summary>
    static List<string> Asking(GameWorld world, Player player) => world.Store.FindLinksTo(player.Id, Link.Request, InitValueDefs.ShownFriendRequests);

    /// <summary>Whose answer a player waits for. Of as many as there may be, the first makes room after a day: who never answers keeps nobody from asking others.</summary>
    public static List<string> Asked(GameWorld world, Player player, Link kind, int most)
    {
        // Reading may also write: at most one link is dropped in a call, and only when the list is
        // full. With most at 3, three links and a first one 25 hours old, two come back; at
        // exactly 24 hours all three do. GuildCommands uses this for applications to guilds as
        // well.
        var asked = world.Store.FindLinks(player.Id, kind);
        if (asked.Count >= most && world.Rules.Now - world.Store.FindLink(player.Id, kind, asked[0]) > InitValueDefs.OneDaySeconds)
        {
            world.Store.RemoveLink(player.Id, kind, asked[0]);
            // Keeps the list in step with the store, since callers count it to see whether there
            // is room.
            asked.RemoveAt(0);
        }

        return asked;
    }

    /// <summary>
    /// Sends a request, or makes the friendship at once where the other has asked already or is a
    /// neighbour. In that case Accept checks both limits, so the checks further down are for real
    /// requests only.
    /// </summary>
    static EResult Ask(GameWorld world, Player player, string other)
    {
        var store = world.Store;
        if (store.FindLink(player.Id, Link.Friend, other) > 0)
            return EResult.AlreadyFriend;
        if (store.FindLink(other, Link.Blocked, player.Id) > 0)
            return EResult.Refused;
        // Asking somebody lifts the player's own block on them, so that nobody is friend and
        // blocked at once. It comes after the check of the other's block: a refusal there leaves
        // the player's list as it was.
        store.RemoveLink(player.Id, Link.Blocked, other);

        // Who was asked by the other has an answer already, and neighbours like company.
        if (store.FindLink(other, Link.Request, player.Id) > 0 || Neighbours.Contains(world, other))
            return Accept(world, player, other);
        if (IsFull(world, player))
            return EResult.ListFull;
        if (Asked(world, player, Link.Request, MostRequests).Count >= MostRequests)
            return EResult.RequestListFull;
        // Must come before Knock, which sends the list as the store has it.
        store.SaveLink(player.Id, Link.Request, other, world.Rules.Now);
        Knock(world, player, other);
        return EResult.Success;
    }

    static void Withdraw(GameWorld world, Player player, string other)
    {
        // Without a request nothing changes, so the other is not told and none of the allowance in
        // Knock is used up.
        if (world.Store.FindLink(player.Id, Link.Request, other) == 0)
            return;
        world.Store.RemoveLink(player.Id, Link.Request, other);
        Knock(world, player, other);
    }

    static List<GCFriendInfo> DescribeAsking(GameWorld world, Player player)
    {
        var asking = Describe(world, player, Asking(world, player));
        // Describe knows nothing of requests, so the time of asking is added here, from the link
        // that leads from the other to the player.
        foreach (var other in asking)
            other.time = world.Store.FindLink(other.avatarID, Link.Request, player.Id);
        return asking;
    }

    /// <summary>Tells of a request that comes or goes. One may ask all who are recommended at once, but not go on knocking.</summary>
    static void Knock(GameWorld world, Player player, string other)
    {
        // If MayCall declines, only the push is left out. The request itself is already saved or
        // removed, and the other sees that when they next ask for their list.
        if (player.MayCall(Recommended))
            TellAsked(world, other);
    }

    /// <summary>Shows somebody who would like to be their friend now, as if they had asked.</summary>
    static void TellAsked(GameWorld world, string id)
    {
        // Sends the whole list rather than the one change, so a push that was skipped is made good
        // by the next.
        if (world.FindOnline(id) is { HasRoom: true, Player: { } player } session)
            session.Push(new GCFriendOperationResult { eOp = EOp.RequestList, lRequestList = DescribeAsking(world, player) });
    }

    /// <summary>
    /// Befriends after both limits have been checked, so a refusal leaves the store untouched. It
    /// relies on the caller to know that the other agrees: by a request, or as a neighbour.
    /// </summary>
    static EResult Accept(GameWorld world, Player player, string other)
    {
        if (IsFull(world, player))
            return EResult.ListFull;
        // Neighbours are exempt from the limit: they may have any number of friends.
        if (!Neighbours.Contains(world, other) && IsFull(world, world.Find(other)))
            return EResult.TargetListFull;
        Befriend(world, player.Id, other);
        // Each side gets the other described from its own view, and only after Befriend has
        // written the links. The request is gone by then, hence the fresh list for the player.
        Tell(world, player.Id, other, GCFriendUpdate.EType.Add);
        Tell(world, other, player.Id, GCFriendUpdate.EType.Add);
        TellAsked(world, player.Id);
        return EResult.Success;
    }

    /// <summary>
    /// Ends a friendship on both sides, or returns false if there was none. The gift links stay, so
    /// whoever parts and makes up on the same day cannot give a second gift.
    /// </summary>
    static bool Part(GameWorld world, Player player, string other)
    {
        if (world.Store.FindLink(player.Id, Link.Friend, other) == 0)
            return false;
        world.Store.RemoveLink(player.Id, Link.Friend, other);
        world.Store.RemoveLink(other, Link.Friend, player.Id);
        Tell(world, player.Id, other, GCFriendUpdate.EType.Remove);
        Tell(world, other, player.Id, GCFriendUpdate.EType.Remove);
        return true;
    }

    static bool IsFull(GameWorld world, Player player) =>
        world.Store.FindLinks(player.Id, Link.Friend).Count >= player.Avatar.vipData.friendCount;

    /// <summary>
    /// Tells id about friend, not the other way round: the description is made for the receiver,
    /// with their gifts. Whoever is offline gets nothing and reads the links later.
    /// </summary>
    static void Tell(GameWorld world, string id, string friend, GCFriendUpdate.EType type)
    {
        if (world.FindOnline(id) is { Player: { } player } session)
            session.Push(new GCFriendUpdate { eType = type, info = Describe(world, player, friend) });
    }

    /// <summary>
    /// Gives one entry or none. The player's own name counts as not found, and AddByName turns the
    /// empty list into InvalidNickName.
    /// </summary>
    static List<GCFriendInfo> Search(GameWorld world, Player player, string name) =>
        world.Store.FindAvatarByName(name.Trim()) is { } id && id != player.Id ? [Describe(world, player, id)] : [];

    /// <summary>Whom the player does not know yet, others than those shown before if there are any: first who is here, then neighbours. Whoever has blocked the player would only refuse.</summary>
    static List<GCFriendInfo> Recommend(GameWorld world, Player player, HashSet<string> shown)
    {
        // Blocks count in both directions here, unlike in the player's own black list.
        HashSet<string> known = [player.Id, .. world.Store.FindLinks(player.Id, Link.Friend), .. world.Store.FindLinks(player.Id, Link.Blocked), .. world.Store.FindLinksTo(player.Id, Link.Blocked)];
        // False sorts before true: new faces first, then those online, then by chance. With 12
        // candidates of whom 10 were shown before, the two new ones lead and eight of the others
        // follow.
        return Describe(world, player, world.Online.Select(other => other.Player!.Id).Concat(Neighbours.Ids(world)).Distinct().Where(id => !known.Contains(id))
            .OrderBy(id => shown.Contains(id)).ThenBy(id => world.FindOnline(id) is null).ThenBy(_ => world.Random.Next()).Take(Recommended));
    }

    static void Give(GameWorld world, Player player, CGFriendGiftRequest request, GCFriendGiftResult answer)
    {
        answer.avatarID = player.Id;
        var friends = world.Store.FindLinks(player.Id, Link.Friend);
        // An empty friendID means a gift for each friend who has had none today; otherwise the
        // list shrinks to that one friend, or to nobody if they are no friend.
        if (request.friendID.Length > 0)
            friends = friends.FindAll(id => id == request.friendID);
        var waiting = friends.FindAll(id => !IsGivenToday(world, player, id));
        // The first reason that fits is the answer, so a lack of gifts is reported only when
        // somebody could still receive one.
        answer.eResult = friends.Count == 0 ? GCFriendGiftResult.EResult.NotFriend
            : waiting.Count == 0 ? GCFriendGiftResult.EResult.TargetGiven
            : player.Avatar.LastFriendGiftCount < 1 ? GCFriendGiftResult.EResult.NotEnoughGift
            : GCFriendGiftResult.EResult.Success;
        if (answer.eResult != GCFriendGiftResult.EResult.Success)
            return;

        // Where there are more friends than hearts, everybody has their turn.
        foreach (var id in waiting.OrderBy(id => world.Store.FindLink(player.Id, Link.Gift, id)).Take(player.Avatar.LastFriendGiftCount).ToList())
        {
            // The new time marks today's gift and also sends this friend to the back of the queue.
            // A friend who never got one has time 0 and comes first: with three gifts left and
            // five waiting, the three served longest ago are chosen.
            world.Store.SaveLink(player.Id, Link.Gift, id, world.Rules.Now);
            player.Avatar.DailyFriendGiftCount++;
            answer.friendIDs.Add(id);

            // Neighbours return the favour.
            if (Neighbours.Contains(world, id))
                world.Store.SaveLink(id, Link.Gift, player.Id, world.Rules.Now);
            // Both sides are told, because the same link changes TodayIsGiven for the giver and
            // giftCanReceive for the receiver.
            Tell(world, player.Id, id, GCFriendUpdate.EType.Update);
            Tell(world, id, player.Id, GCFriendUpdate.EType.Update);
        }

        answer.count = answer.friendIDs.Count;
        player.Count(EDailyTaskType.GiveFriend, answer.count);
    }

    static void TakeGifts(GameWorld world, Player player, CGFriendGiftReceiveRequest request, GCFriendGiftReceiveResult answer)
    {
        answer.avatarID = player.Id;

        // Yesterday's and today's of as many friends as one may have: it does not pay to change them all day.
        var most = 2 * player.Avatar.vipData.friendCount;
        // Limit comes after the filter and is asked only for gifts that can really be taken; the
        // first refusal ends the list. With room for 30 friends, most is 60.
        answer.friendIDs =
        [
            .. world.Store.FindLinks(player.Id, Link.Friend).Where(id => (string.IsNullOrEmpty(request.friendID) || id == request.friendID) && HasGift(world, player, id))
                .TakeWhile(_ => player.Limit(ParamNameDefs.FriendGiftsTaken, most)),
        ];
        answer.giftCount = answer.friendIDs.Count;
        if (answer.giftCount == 0)
            answer.eResult = GCFriendGiftReceiveResult.EResult.NoGift;
        foreach (var id in answer.friendIDs)
        {
            // Notes the time of the gift, not the time of taking: HasGift compares the two, and
            // equal times mean taken.
            world.Store.SaveLink(player.Id, Link.GiftTaken, id, world.Store.FindLink(id, Link.Gift, player.Id));
            player.Grant(world.Rules.Tables.RewardConfig.GetElement(GiftRow)?.reward ?? []);
        }
    }

    /// <summary>
    /// Time 0 means never given. A day ends when the clock says so, not 24 hours after the gift.
    /// </summary>
    static bool IsGivenToday(GameWorld world, Player player, string friend) =>
        world.Store.FindLink(player.Id, Link.Gift, friend) is > 0 and var time && !world.Rules.Clock.IsNewDaySince(time);

    /// <summary>
    /// A gift waits as long as its time differs from the one last taken. Given at 1000 and taken,
    /// both are 1000 and nothing waits; a new gift at 90000 differs again. There is one link per
    /// giver, so a newer gift replaces one not taken.
    /// </summary>
    static bool HasGift(GameWorld world, Player player, string friend) =>
        world.Store.FindLink(friend, Link.Gift, player.Id) is > 0 and var given && given != world.Store.FindLink(player.Id, Link.GiftTaken, friend);

    static List<GCFriendInfo> Describe(GameWorld world, Player player, IEnumerable<string> others) =>
        [.. others.Select(other => Describe(world, player, other))];

    /// <summary>
    /// Shows an avatar as this player sees it, friend or not. An offlineTime of 0 means online now,
    /// and giftReceiveTime stays set after the gift has been taken.
    /// </summary>
    static GCFriendInfo Describe(GameWorld world, Player player, string id)
    {
        var other = world.Look(id);
        return new()
        {
            avatarID = id,
            avatarName = other.name,
            headImage = other.headImage,
            headImageBorder = other.headImageBorder,
            level = other.level,
            vipLevel = other.vipLevel,
            guildName = other.guildName,
            offlineTime = world.FindOnline(id) is null ? other.lastLogin : 0,
            lHeroInfos = other.Team(),
            TodayIsGiven = IsGivenToday(world, player, id),
            giftCanReceive = HasGift(world, player, id),
            giftReceiveTime = world.Store.FindLink(id, Link.Gift, player.Id),
        };
    }
}
