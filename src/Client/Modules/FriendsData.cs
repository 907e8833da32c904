using Shared.Net.Packets;

namespace Client.Modules;

public sealed class FriendsData
{
    /// <summary>A private message has arrived that the player has not seen.</summary>
    public bool isNewChatInfo
    {
        get;
        set
        {
            field = value;
            RedTipsManager.Instance.RefreshChat();
        }
    }

    /// <summary>Whom the player has asked to become a friend.</summary>
    public List<GCFriendInfo> myRequestInfo { get; set; } = [];

    /// <summary>What lies in the player's mailbox.</summary>
    public List<MailItemInfo> mailInfo { get; set; } = [];

    public void RemoveMail(string id)
    {
        if (mailInfo.FindIndex(mail => mail.mailID == id) is >= 0 and var place)
            mailInfo.RemoveAt(place);
    }
}
