using Shared.Net.Packets;

namespace Client.Api;

public static partial class AClientApis
{
    // No answer tells whether it has arrived, so it goes out again over each new link until another fight begins. The server
    // takes it once.
    static CGFriendChallengeEndRequest? lastFriendlyFight;

    /// <summary>Asks for the friends, whatever the type: no screen lists whom the player has blocked.</summary>
    public static void OnFriendList(bool bIncludePendingFriends, CGFriendListRequest.EType eType) =>
        Send(new CGFriendListRequest { bIncludePendingFriends = bIncludePendingFriends }, FriendListCb);

    public static void OnWorldChat(string scontent) => OnChat(scontent, PktChat.EChannel.EWorld, "");

    public static void OnGuildChat(string scontent) => OnChat(scontent, PktChat.EChannel.EGuild, "");

    public static void OnChat(string scontent, PktChat.EChannel eChannel, string serverName) =>
        Send(new PktChat { channelID = eChannel, serverName = serverName, content = Masked(scontent) }, ChatCb);

    /// <summary>Reports the messages at once when they are known, else asks the server for them. Those of a guild change with the guild.</summary>
    public static void OnChatHistory(PktChat.EChannel eChannel)
    {
        if (eChannel != PktChat.EChannel.EGuild && myAvatar?.OnGetChatHistory(eChannel) is { } messages)
            Receiver?.resultCmdChatHistory(eChannel, messages);
        else
            Send(new CGChatHistoryRequest { channelID = eChannel }, ChatHistoryCb);
    }

    public static void OnPrivateChat(string targetID, string scontent) =>
        Send(new CGPrivateChatRequest { targetAvatarID = targetID, content = Masked(scontent) }, receivePrivateChatRequest);

    /// <summary>Asks for nothing: the server sends the private messages by itself.</summary>
    public static void OnPrivateChatHistory(string targetAvatarID)
    {
    }

    public static void OnFriendChallengeEnd(string friendID, bool bWin) =>
        Gateway.RemoteCall(lastFriendlyFight = new() { friendID = friendID, bWin = bWin });

    static void FriendChallengeCb(GCFriendChallengeResult answer)
    {
        lastFriendlyFight = null;
        Tell(answer);
    }

    static void FriendListCb(GCFriendListResult answer)
    {
        if (myAvatar is { } avatar)
            avatar.lFriends = answer.lInfo;
        Tell(answer);
    }

    // The list is replaced, never changed: screens may be reading it. Only this worker writes it.
    static void receiveFriendUpdate(GCFriendUpdate message)
    {
        if (myAvatar is { } avatar && message.info is { } info)
        {
            var friends = (avatar.lFriends ?? []).ToList();
            var index = friends.FindIndex(friend => friend.avatarID == info.avatarID);
            switch (message.eType)
            {
                case GCFriendUpdate.EType.Add: friends.Add(info); break;
                case GCFriendUpdate.EType.Update when index >= 0: friends[index] = info; break;
                case GCFriendUpdate.EType.Remove when index >= 0: friends.RemoveAt(index); break;
            }

            avatar.lFriends = friends;
        }

        Tell(message);
    }

    static void FriendGiftReceiveCb(GCFriendGiftReceiveResult answer)
    {
        if (answer.eResult == GCFriendGiftReceiveResult.EResult.Success && myAvatar is { lFriends: { } friends } avatar)
            avatar.lFriends = [.. friends.Select(
                friend => answer.friendIDs.Contains(friend.avatarID) ? friend.With(changed => changed.giftCanReceive = false) : friend)];
        Tell(answer);
    }

    static void ChatCb(PktChat message)
    {
        Mask(message);

        // Whoever says the same twice in a second waits for both answers.
        if (message is not { eResult: EPktChatResult.EResult.Success, channelID: not PktChat.EChannel.EGuild } || myAvatar?.OnAddChatHistory(message) != false || message.senderAvartarID == myAvatar.AvatarID)
            Tell(message);
    }

    static void ChatHistoryCb(GCChatHistoryResult answer)
    {
        answer.lChat.ForEach(Mask);
        if (answer.channelID != PktChat.EChannel.EGuild && myAvatar is { } avatar)
        {
            avatar.OnReceiveChatHistory(answer.lChat, answer.channelID);
            answer.lChat = avatar.OnGetChatHistory(answer.channelID)!;
        }

        Tell(answer);
    }

    static void receivePrivateChatRequest(CGPrivateChatRequest message)
    {
        message.content = Masked(message.content);
        message.senderName = Masked(message.senderName);
        Tell(message);
    }

    static void Mask(PktChat message)
    {
        message.content = Masked(message.content);
        message.senderName = Masked(message.senderName);
    }
}
