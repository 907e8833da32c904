using Client.Api;

namespace Client.Ui.Social;

/// <summary>What one may do about somebody met in a chat.</summary>
static class StrangerMenu
{
    public static void Open(string id, string name)
    {
        var isFriend = AClientApis.myAvatar?.lFriends?.Any(friend => friend.avatarID == id) == true;
        GameCommon.OpenSecondUI(GameCommon.Format("Chat_Stranger", GameCommon.Plain(name)), "",
        [
            isFriend ? null : new("Friend_Add", () => AClientApis.OnAddFriendByAvatarID(id)),
            new("Chat_Block", Block, destroys: true),
        ], showClose: true);

        // A friendship ends with it, and there is no list of the blocked to take anybody back from.
        void Block() => GameCommon.Confirm(GameCommon.Format(isFriend ? "Chat_BlockFriend" : "Chat_BlockStranger", GameCommon.Plain(name)), () => AClientApis.OnMoveFriendToBlackListByAvatarID(id), destroys: true);
    }
}
