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
            message.content = message.content.Length > LongestMessage ? message.content[..LongestMessage] : message.content;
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
        on.On<CGChatHistoryRequest, GCChatHistoryResult>((_, request, answer) =>
        {
            answer.channelID = request.channelID;
            answer.lChat = [.. world.Store.LoadChat(HistoryLength * 3).Select(Read).Where(m => m.channelID == request.channelID).TakeLast(HistoryLength)];
        });
    }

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
