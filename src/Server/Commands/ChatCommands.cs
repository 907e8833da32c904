using Server.Storage;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.EPktChatResult.EResult;

namespace Server.Commands;

/// <summary>Everybody hears what is said in the world channel; latecomers read it up.</summary>
static class ChatCommands
{
    const int HistoryLength = 50;
    const int LongestMessage = 200;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.Add<PktChat>((session, request) => Say(world, session, request));
        on.Add<CGPrivateChatRequest>((session, message) => Whisper(world, session, message));
        on.On<CGChatHistoryRequest, GCChatHistoryResult>((player, request, answer) => ChatHistory(world, player, request, answer));
    }

    static void Say(GameWorld world, Session session, PktChat request)
    {
        if (session.Player is not { } player || request.content.Length == 0)
            return;

        // Who speaks is not for the client to say.
        var message = new PktChat
        {
            eResult = Speak(player, request.channelID),
            channelID = request.channelID,
            content = Cut(request.content),
            serverName = Cut(request.serverName),
            senderAvartarID = player.Id,
            senderName = player.Avatar.AvatarName,
            senderHeadImage = player.Avatar.HeadImage,
            senderHeadImageBorder = player.Avatar.HeadImageBorder,
            level = player.Avatar.Level,
            sendTime = world.Rules.Now,
        };
        session.Answer(message);
        if (message.eResult != EResult.Success)
            return;
        var isGuild = message.channelID == PktChat.EChannel.EGuild;
        world.Store.AddChat(message.DoWrite(), Room(player, message.channelID));
        player.Count(EDailyTaskType.Chat);
        var deaf = world.Store.FindLinksTo(player.Id, Link.Blocked).ToHashSet();
        foreach (var other in world.Online.Where(other => other != session && !deaf.Contains(other.Player!.Id)))
            if (!isGuild || other.Player!.Avatar.CurGuildID == player.Avatar.CurGuildID)
                other.Push(message);
        if (isGuild && world.Guilds.Reply(player) is { } reply)
            session.Push(reply);
    }

    static void ChatHistory(GameWorld world, Player player, CGChatHistoryRequest request, GCChatHistoryResult answer)
    {
        answer.channelID = request.channelID;
        var blocked = world.Store.FindLinks(player.Id, Link.Blocked);
        answer.lChat = [.. world.Store.LoadChat(Room(player, request.channelID)).Select(Read).Where(m => m.channelID == request.channelID && !blocked.Contains(m.senderAvartarID)).TakeLast(HistoryLength)];
    }

    /// <summary>Lets a player say something in a channel, for its price.</summary>
    static EResult Speak(Player player, PktChat.EChannel channel)
    {
        var (avatar, now) = (player.Avatar, player.Avatar.Rules.Now);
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
                player.LobbyOpens = now + avatar.vipData.realtimeChatColdSeconds;
                return EResult.Success;
            case PktChat.EChannel.EGuild when avatar.CurGuildID.Length == 0:
                return EResult.NotInGuild;
            case PktChat.EChannel.EGuild:
                return player.MayCall() ? EResult.Success : EResult.ColdTime;
            default:
                return EResult.Fobidden;
        }
    }

    static string Room(Player player, PktChat.EChannel channel) => channel == PktChat.EChannel.EGuild ? player.Avatar.CurGuildID : "";

    /// <summary>Words for one friend, who has to be there to hear them. Neighbours always are, and like to talk.</summary>
    static void Whisper(GameWorld world, Session session, CGPrivateChatRequest request)
    {
        if (session.Player is not { } player || request.content.Length == 0)
            return;
        var message = new CGPrivateChatRequest { content = Cut(request.content), targetAvatarID = request.targetAvatarID };
        if (!player.MayCall())
        {
            message.eResult = EResult.ColdTime;
            Sign(message, player);
            session.Answer(message);
            return;
        }

        var isNeighbour = Neighbours.Contains(world, message.targetAvatarID);

        // Whoever has blocked the speaker is never there for them.
        var isBlocked = world.Store.FindLink(message.targetAvatarID, Link.Blocked, player.Id) > 0;
        var other = isBlocked ? null : world.FindOnline(message.targetAvatarID);
        if (isNeighbour || other is not null)
            message.targetAvatarName = world.Look(message.targetAvatarID).name;
        else
            message.eResult = EResult.TargetOffline;
        Sign(message, player);
        session.Answer(message);
        other?.Push(message);
        if (!isNeighbour)
            return;
        var reply = new CGPrivateChatRequest { content = Neighbours.Chatter(world), targetAvatarID = player.Id, targetAvatarName = player.Avatar.AvatarName };
        Sign(reply, world.Find(message.targetAvatarID));
        session.Push(reply);
    }

    static void Sign(CGPrivateChatRequest message, Player player) =>
        (message.senderAvartarID, message.senderName, message.senderHeadImage, message.senderHeadImageBorder, message.bFromServer) =
            (player.Id, player.Avatar.AvatarName, player.Avatar.HeadImage, player.Avatar.HeadImageBorder, true);

    static string Cut(string text) => text.Length > LongestMessage ? text[..LongestMessage] : text;

    static PktChat Read(byte[] body)
    {
        var message = new PktChat();
        message.DoRead(body, 0, 0);
        return message;
    }
}
