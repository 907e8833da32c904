using Shared.Net.Packets;

namespace Client.Modules;

public sealed class FriendsData
{
    const string CallersKey = "Callers";

    /// <summary>Whose private messages the player has not seen, up to whoever has written last. They wait on the device as well, as the game may end before.</summary>
    public IReadOnlyList<string> Callers
    {
        get;
        private set
        {
            field = value;
            PlayerPrefsManager.SetAvatarString(CallersKey, string.Join('|', value));
            RedTipsManager.Instance.RefreshChat();
        }
    } = [];

    public bool isNewChatInfo => Callers.Count > 0;

    /// <summary>After a login.</summary>
    /// <param name="isKnown">There still is something to read.</param>
    public void RecallCallers(Func<string, bool> isKnown) => Callers = [.. PlayerPrefsManager.GetAvatarString(CallersKey, "").Split('|').Where(isKnown)];

    public void AddCaller(string id) => Callers = [.. Callers.Where(caller => caller != id), id];

    public void RemoveCaller(string id) => Callers = [.. Callers.Where(caller => caller != id)];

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
