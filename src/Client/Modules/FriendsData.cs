namespace Client.Modules;

public sealed class FriendsData
{
    /// <summary>A private message has arrived that the player has not seen.</summary>
    public bool isNewChatInfo { get; set; }
}
