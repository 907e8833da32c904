using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Everybody hears what is said in the world channel; latecomers read it up.</summary>
static class ChatCommands
{
    const int HistoryLength = 50;
    const int LongestMessage = 200;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.Add<PktChat>((session, message) =>
        {
            if (session.Player is not { } player || message.content is not { Length: > 0 })
                return;
            message.content = Cut(message.content);
            Sign(message, player, world);
            if (message.channelID == PktChat.EChannel.EWorld && player.Avatar.ChatPoint < InitValueDefs.ChatPointCost)
            {
                message.eResult = EPktChatResult.EResult.NotEnoughPoint;
                session.Answer(message);
                return;
            }

            if (message.channelID == PktChat.EChannel.EWorld)
                player.Avatar.ChatPoint -= InitValueDefs.ChatPointCost;
            world.Store.AddChat(message.DoWrite());
            session.Answer(message);
            player.Count(EDailyTaskType.Chat);
            foreach (var other in world.Online.Where(other => other != session))
                other.Push(message);
        });
        on.Add<CGPrivateChatRequest>((session, message) => Whisper(world, session, message));
        on.On<CGChatHistoryRequest, GCChatHistoryResult>((_, request, answer) =>
        {
            answer.channelID = request.channelID;
            answer.lChat = [.. world.Store.LoadChat(HistoryLength * 3).Select(Read).Where(m => m.channelID == request.channelID).TakeLast(HistoryLength)];
        });
    }

    /// <summary>Words for one friend, who has to be there to hear them. Neighbours always are, and like to talk.</summary>
    static void Whisper(GameWorld world, Session session, CGPrivateChatRequest message)
    {
        if (session.Player is not { } player || message.content is not { Length: > 0 })
            return;
        var isNeighbour = Neighbours.Contains(world, message.targetAvatarID);
        var other = world.FindOnline(message.targetAvatarID);
        if (isNeighbour || other is not null)
            message.targetAvatarName = world.Find(message.targetAvatarID).Avatar.AvatarName;
        else
            message.eResult = EPktChatResult.EResult.TargetOffline;
        message.content = Cut(message.content);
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

    static void Sign(PktChat message, Player player, GameWorld world)
    {
        message.eResult = EPktChatResult.EResult.Success;
        message.senderAvartarID = player.Id;
        message.senderName = player.Avatar.AvatarName;
        message.senderHeadImage = player.Avatar.HeadImage;
        message.level = player.Avatar.Level;
        message.sendTime = world.Rules.Now;
    }

    static PktChat Read(byte[] body)
    {
        var message = new PktChat();
        message.DoRead(body, 0, 0);
        return message;
    }
}
