using Shared.Net.Packets;

namespace Client.Modules;

public sealed class FriendsData
{
    /// <summary>A private message has arrived that the player has not seen.</summary>
    public bool isNewChatInfo { get; set; }

    /// <summary>What lies in the player's mailbox.</summary>
    public List<MailItemInfo> mails { get; set; } = [];
}
