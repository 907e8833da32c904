/*
 * Carries public and private chat, keeps it in the store and plays it back later. Say serves the
 * channels: Speak decides and charges, the speaker gets the message back, and on success it is
 * stored under its Room and pushed to others online. Whisper keeps private words in two rooms per
 * avatar, heard and missed, and RecallWhispers delivers the missed ones at login and moves them
 * over. Sender names and portraits are taken from the server's own data, and replaced by the
 * present ones when old messages are read.
 */
using Server.Storage;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.EPktChatResult.EResult;

namespace Server.Commands;

/// <summary>Everybody hears what is said in the world channel; latecomers read it up.</summary>
static class ChatCommands
{
    /// <summary>
    /// Counted after blocked speakers are filtered out, so they do not use up places in the
    /// history.
    /// </summary>
    const int HistoryLength = 50;
    /// <summary>
    /// Longer text is cut to this length, not refused.
    /// </summary>
    const int LongestMessage = 200;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.Add<PktChat>((session, request) => Say(world, session, request));
        on.Add<CGPrivateChatRequest>((session, message) => Whisper(world, session, message));
        on.On<CGChatHistoryRequest, GCChatHistoryResult>((player, request, answer) => ChatHistory(world, player, request, answer));
    }

    static void Say(GameWorld world, Session session, PktChat request)
    {
        // Cleaned before the test for blank text, so a message of nothing but control characters
        // is dropped too, without an answer and before Speak could charge for it.
        var content = Line(request.content);
        if (session.Player is not { } player || string.IsNullOrWhiteSpace(content))
            return;

        // Who speaks is not for the client to say.
        var message = new PktChat
        {
            eResult = Speak(player, request.channelID),
            channelID = request.channelID,
            content = content,
            serverName = Line(request.serverName),
            senderAvartarID = player.Id,
            senderName = player.Avatar.AvatarName,
            senderHeadImage = player.Avatar.HeadImage,
            senderHeadImageBorder = player.Avatar.HeadImageBorder,
            level = player.Avatar.Level,
            sendTime = world.Rules.Now,
        };
        // The speaker sees the message with its result either way; after a refusal nobody else
        // does, and it is not stored.
        session.Answer(message);
        if (message.eResult != EResult.Success)
            return;
        var isGuild = message.channelID == PktChat.EChannel.EGuild;
        world.Store.AddChat(message.DoWrite(), Room(player, message.channelID));
        player.Count(EDailyTaskType.Chat);
        // These are the avatars that have blocked the speaker, not those the speaker has blocked.
        var deaf = world.Store.FindLinksTo(player.Id, Link.Blocked).ToHashSet();
        // Holds everyone in reach, even those who will not get the message because they blocked
        // the speaker or have no room; the test for a neighbour's reply below depends on this
        // wider list.
        var others = world.Online.Where(other => other != session && (!isGuild || other.Player!.Avatar.CurGuildID == player.Avatar.CurGuildID)).ToList();
        foreach (var other in others.Where(other => other.HasRoom && !deaf.Contains(other.Player!.Id)))
            other.Push(message);
        // Neighbours speak up only when no other player is in reach. That is also why pushing the
        // reply to this one session is enough.
        if (others.Count > 0 || Neighbours.Reply(world, player, message.channelID) is not { } reply)
            return;
        world.Store.AddChat(reply.DoWrite(), Room(player, message.channelID));
        session.Push(reply);
    }

    static void ChatHistory(GameWorld world, Player player, CGChatHistoryRequest request, GCChatHistoryResult answer)
    {
        answer.channelID = request.channelID;
        // Comes before the history is loaded, so that anything it stores is already part of this
        // answer.
        if (request.channelID == PktChat.EChannel.EWorld)
            Neighbours.BreakSilence(world);
        var blocked = world.Store.FindLinks(player.Id, Link.Blocked);
        // Rooms can hold more than one channel, hence the test of the channel as well. The cut to
        // the last messages comes at the end, after both filters.
        answer.lChat = [.. world.Store.LoadChat(Room(player, request.channelID)).Select(PktChat.Decode).Where(m => m.channelID == request.channelID && !blocked.Contains(m.senderAvartarID)).TakeLast(HistoryLength)];
        var faces = Faces(world, answer.lChat.Select(static message => message.senderAvartarID));
        // Walks from newest to oldest and lets no time exceed the one after it. If it is 125 now,
        // stored times of 100, 130 and 120 become 100, 120 and 120.
        var next = world.Rules.Now;
        foreach (var message in Enumerable.Reverse(answer.lChat))
        {
            (message.senderName, message.senderHeadImage, message.senderHeadImageBorder) = faces[message.senderAvartarID];

            // What was said while the clock was ahead came before all that followed.
            message.sendTime = next = Math.Min(message.sendTime, next);
        }
    }

    /// <summary>What those who spoke back then are known by today.</summary>
    static Dictionary<string, (string Name, string Portrait, string Frame)> Faces(GameWorld world, IEnumerable<string> speakers) =>
        speakers.Distinct().ToDictionary(static id => id, id => world.Look(id).Face);

    /// <summary>Lets a player say something in a channel, for its price.</summary>
    static EResult Speak(Player player, PktChat.EChannel channel)
    {
        var (avatar, now) = (player.Avatar, player.Avatar.Rules.Now);
        // The first matching case wins, so each refusal with its condition stands before the plain
        // case of the same channel. Points or waiting time are charged only in the plain cases.
        switch (channel)
        {
            case PktChat.EChannel.EWorld when avatar.ChatPoint < InitValueDefs.ChatPointCost:
                return EResult.NotEnoughPoint;
            case PktChat.EChannel.EWorld:
                avatar.ChatPoint -= InitValueDefs.ChatPointCost;
                return EResult.Success;
            case PktChat.EChannel.ERealtime when now < player.LobbyOpens:
                return EResult.ColdTime;
            case PktChat.EChannel.ERealtime:
                // The wait comes from the VIP data, so it can differ between players; trying again
                // too early does not prolong it.
                player.LobbyOpens = now + avatar.vipData.realtimeChatColdSeconds;
                return EResult.Success;
            case PktChat.EChannel.EGuild when avatar.CurGuildID.Length == 0:
                return EResult.NotInGuild;
            case PktChat.EChannel.EGuild:
                // Whisper asks the same MayCall, so guild talk and whispers fall under one common
                // limit.
                return player.MayCall() ? EResult.Success : EResult.ColdTime;
            default:
                return EResult.Fobidden;
        }
    }

    /// <summary>
    /// Names the place in the store: one for each guild, one for the lobby, and a common one for
    /// whatever channel has no case here. Say and ChatHistory must both use it, or messages would
    /// not be found again.
    /// </summary>
    static string Room(Player player, PktChat.EChannel channel) => channel switch
    {
        PktChat.EChannel.EGuild => player.Avatar.CurGuildID,
        PktChat.EChannel.ERealtime => "lobby",
        _ => "",
    };

    /// <summary>
    /// What an avatar has said and heard in private, then what was said to it while it was away. Those new words come one by
    /// one, like any others.
    /// </summary>
    public static void RecallWhispers(GameWorld world, Session session, Player player)
    {
        var blocked = world.Store.FindLinks(player.Id, Link.Blocked);
        // Both rooms are read before the missed messages are moved; read afterwards, the same
        // words would arrive as history and again as new.
        var (heard, missed) = (Load(Heard(player.Id)), Load(Missed(player.Id)));
        if (heard.Count > 0)
            session.Push(new GCPrivateChatHistoryResult { lPrivateChats = heard });
        missed.ForEach(session.Push);
        // Once moved, they come as part of the history at the next login instead of as new
        // messages.
        if (missed.Count > 0)
            world.Store.MoveChat(Missed(player.Id), Heard(player.Id));

        List<CGPrivateChatRequest> Load(string room)
        {
            // The heard room also holds the player's own words, so a conversation is hidden when
            // either its sender or its target is blocked.
            List<CGPrivateChatRequest> messages = [.. world.Store.LoadChat(room).Select(CGPrivateChatRequest.Decode)
                .Where(message => !blocked.Contains(message.senderAvartarID) && !blocked.Contains(message.targetAvatarID))];
            var faces = Faces(world, messages.Select(static message => message.senderAvartarID));
            foreach (var message in messages)
                (message.senderName, message.senderHeadImage, message.senderHeadImageBorder) = faces[message.senderAvartarID];
            return messages;
        }
    }

    /// <summary>Words for one other, who hears them on coming back if need be. Neighbours are always there, and like to talk.</summary>
    static void Whisper(GameWorld world, Session session, CGPrivateChatRequest request)
    {
        var content = Line(request.content);
        if (session.Player is not { } player || string.IsNullOrWhiteSpace(content))
            return;
        var target = request.targetAvatarID;
        // Only text and target are taken from the request; Sign fills in the sender from the
        // server's own player.
        var message = new CGPrivateChatRequest { content = content, targetAvatarID = target };
        Sign(message, player);
        // TargetOffline here means that no such avatar exists. One that is merely away counts as
        // success, and its message waits in the missed room.
        message.eResult = !player.MayCall() ? EResult.ColdTime : world.Store.HasAvatar(target) ? EResult.Success : EResult.TargetOffline;
        if (message.eResult != EResult.Success)
        {
            session.Answer(message);
            return;
        }

        message.targetAvatarName = world.Look(target).name;
        session.Answer(message);
        // The speaker's copy is kept before it is known whether the words reach anyone.
        world.Store.AddChat(message.DoWrite(), Heard(player.Id), target);
        if (Neighbours.Contains(world, target))
        {
            // The reply is stored after the player's own words and in the same room, so the
            // history shows them in order.
            var reply = new CGPrivateChatRequest { content = Neighbours.Chatter(world), targetAvatarID = player.Id, targetAvatarName = player.Avatar.AvatarName };
            Sign(reply, world.Find(target));
            session.Push(reply);
            world.Store.AddChat(reply.DoWrite(), Heard(player.Id), target);
        }
        // Whoever was blocked speaks to nobody and does not learn of it.
        else if (target != player.Id && world.Store.FindLink(target, Link.Blocked, player.Id) == 0)
        {
            // An avatar that is online but has no room for more is treated like one that is away:
            // its message is stored as missed and comes at a later login. Whispers to oneself do
            // not get here, as the copy above already covers them.
            var other = world.FindOnline(target) is { HasRoom: true } near ? near : null;
            other?.Push(message);
            world.Store.AddChat(message.DoWrite(), other is null ? Missed(target) : Heard(target), player.Id);
        }
    }

    /// <summary>
    /// Whisper writes under these two names and RecallWhispers reads them; if the wording changes,
    /// messages stored before are no longer found.
    /// </summary>
    static string Heard(string avatar) => $"heard {avatar}";
    static string Missed(string avatar) => $"missed {avatar}";

    /// <summary>
    /// Overwrites all sender fields at once, so nothing a client claims about the sender is passed
    /// on.
    /// </summary>
    static void Sign(CGPrivateChatRequest message, Player player) =>
        (message.senderAvartarID, message.senderName, message.senderHeadImage, message.senderHeadImageBorder, message.bFromServer) =
            (player.Id, player.Avatar.AvatarName, player.Avatar.HeadImage, player.Avatar.HeadImageBorder, true);

    /// <summary>What can be typed in one line; a message of many would push all others out of sight.</summary>
    static string Line(string text) => new([.. text.Where(static letter => !char.IsControl(letter)).Take(LongestMessage)]);
}
