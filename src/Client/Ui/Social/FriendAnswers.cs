/*
 * Turns the server's answer to a friend request into one tip, told as a reward on Success and as
 * an error otherwise.
 */
using Client.Api;
using EResult = Shared.Net.Packets.GCFriendOperationResult.EResult;

namespace Client.Ui.Social;

/// <summary>Tells the player what became of a wish for friendship.</summary>
static class FriendAnswers
{
    public static void Tell(FriendOperationEvent answer)
    {
        // The guarded Success arm has to stand before the plain one, which would otherwise take
        // both cases. Without an avatar or a friend list the guard is false, so a success then
        // reads "FriendApplySuccess".
        var key = answer.eResult switch
        {
            EResult.Success when AClientApis.myAvatar?.lFriends?.Any(friend => friend.avatarID == answer.avatarID) == true => "Friend_Made", // some accept at once
            EResult.Success => "FriendApplySuccess",
            EResult.ListFull => "FriendListFull",
            EResult.TargetListFull => "FriendTargetListFull",
            EResult.AlreadyFriend => "FriendAlreadyFriend",
            EResult.InvalidNickName => "PlayerNameError",
            EResult.RequestListFull => "FriendRequestListFull",
            _ => "FriendTargetRefused",
        };
        GameCommon.Tell(key, answer.eResult == EResult.Success ? TipsType.Reward : TipsType.Error);
    }
}
