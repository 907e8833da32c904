/*
 * Fills three kinds of rows, for a friend, for somebody who might become one and for somebody who
 * has asked. Created wires the buttons, and SetData or SetRecommendData stores the person in
 * friendInfo and draws them. The handlers read friendInfo only when clicked, so a row that is
 * filled again acts for whoever stands in it then, and it must be filled before a button is used.
 * Requests go out through AClientApis; methods such as Give and AddedFriend show the outcome
 * afterwards.
 */
using System.Globalization;
using Client.Api;
using Client.Battle.Modes;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Social;

/// <summary>A friend, with all that friends do: talk, tease, fight and send hearts.</summary>
public sealed partial class UI_FriendItem : LayoutScript
{
    /// <summary>
    /// Font numbers for ShowTime: a time below 1 means here now, anything from 1 on means away.
    /// </summary>
    const int OnlineFont = 93, AwayFont = 94;

    public GCFriendInfo? friendInfo { get; private set; }

    protected override void Created()
    {
        whisperButton.Clicked = () => UIManager.Instance.Open<UI_ChatSystemProcessors>(chat => chat.SetPrivateChat(friendInfo!.avatarName, friendInfo.avatarID));
        battleButton.Clicked = () =>
        {
            // Announced before the challenge is sent, so that the battle is already expected when
            // the answer comes.
            SceneManager.Instance.Expect(new FriendBattle(friendInfo!.avatarID, friendInfo.level));
            AClientApis.OnFriendChallenge(friendInfo.avatarID);
        };
        battleLogButton.Clicked = () => UIManager.Instance.Open<UI_FriendsBattleLogPanel>(log => log.SetData(friendInfo!.avatarID));
        giftButton.Clicked = () =>
        {
            // With no gifts left the request is not sent at all.
            if (AClientApis.myAvatar!.LastFriendGiftCount > 0)
                AClientApis.OnFriendGift(friendInfo!.avatarID);
            else
                GameCommon.Refuse("FriendGift_ NotEnough");
        };
        deleteButton.Clicked = () =>
        {
            // By the time of the answer somebody else may stand in this row.
            var friend = friendInfo!;
            GameCommon.Confirm(GameCommon.Format("RemoveFriendTitle", GameCommon.Plain(friend.avatarName)), () => AClientApis.OnRemoveFriendByAvatarID(friend.avatarID), "CommonPrompt", destroys: true);
        };
    }

    public void SetData(GCFriendInfo info)
    {
        friendInfo = info;
        playerItem.SetData(info.headImage, 1, info.level, info.avatarName, 1, info.headImageBorder);
        playerName.Text = info.avatarName;
        ShowTime(playerGenerateTime, info.offlineTime);
        SetFriendGiftState(info.TodayIsGiven);
        // A time below 1 means that there is no gift to date, and the text stays empty. The
        // invariant culture keeps digits and separators the same whatever the player's language.
        giftTime.Text = info.giftReceiveTime < 1 ? ""
            : GameCommon.Format("FriendGiftReceiveTime", ApiDateTime.TimeFromSeconds(info.giftReceiveTime).ToString("MM-dd HH:mm", CultureInfo.InvariantCulture));
    }

    /// <summary>When somebody was last seen, or that they are here now.</summary>
    internal static void ShowTime(Engine.Drawing.Lettering.Label label, long time)
    {
        label.Text = GameCommon.GetTimeFormatSeconds(time);
        GameCommon.SetFontData(label, time < 1 ? OnlineFont : AwayFont);
    }

    public void SetFriendGiftState(bool isGiven) => giftButton.Interactable = !isGiven;

    /// <summary>The heart has left.</summary>
    public void Give()
    {
        // Sends nothing itself, as the request goes out on the click. Closing the button here
        // keeps a second gift from following.
        SetFriendGiftState(true);
        giftButton.Node.Punch(0.15f, 0.35f);
    }
}

/// <summary>Somebody who might become a friend.</summary>
public sealed partial class UI_FriendRequestItem : LayoutScript
{
    const int MostRequests = InitValueDefs.MaxFriendRequest;

    public GCFriendInfo? friendInfo { get; private set; }

    protected override void Created()
    {
        cancelButton.Clicked = () => AClientApis.OnFriendCancelRequest(friendInfo!.avatarID);
        requestButton.Clicked = () =>
        {
            // The player's own list is checked first, then the number of requests still open; at
            // exactly MostRequests the next one is refused.
            if (UI_FriendsProcessors.IsFull)
                GameCommon.Refuse("FriendListFull");
            else if (Modules.DataManager.Instance.friendsData.myRequestInfo.Count >= MostRequests)
                GameCommon.Refuse("FriendRequestListFull");
            else
                AClientApis.OnAddFriendByAvatarID(friendInfo!.avatarID);
        };
    }

    public void SetRecommendData(GCFriendInfo info)
    {
        friendInfo = info;
        playerItem.SetData(info.headImage, 1, info.level, info.avatarName, 1, info.headImageBorder);
        (strangerName.Text, LabourUnionName.Text) = (info.avatarName, info.guildName);
        UI_FriendItem.ShowTime(playerSendTime, info.offlineTime);
        heroPlace.Fill(info.lHeroInfos, static (place, hero) => place.heroItem.SetData(hero));
        // The row may have served somebody else before, so that person's marks have to go.
        Mark(canAsk: true);
    }

    /// <summary>Asked, but not yet a friend.</summary>
    public void AddedFriend() => Mark(isAsked: true);

    public void AlreadyFriend() => Mark(isFriend: true);

    /// <summary>
    /// Sets them all on each call, so at most one of request button, sent text and friend text
    /// shows. A parameter left out means hidden.
    /// </summary>
    void Mark(bool canAsk = false, bool isAsked = false, bool isFriend = false) =>
        (requestButton.Node.Active, requestSentText.Node.Active, addedText.Node.Active, cancelButton.Node.Active) = (canAsk, isAsked, isFriend, false);
}

/// <summary>Somebody who has asked to be a friend.</summary>
public sealed partial class UI_FriendReceiveItem : LayoutScript
{
    public GCFriendInfo? friendInfo { get; private set; }

    protected override void Created()
    {
        receiveButton.Clicked = () =>
        {
            // A full list blocks only accepting; refusing needs no room and is not checked.
            if (UI_FriendsProcessors.IsFull)
                GameCommon.Refuse("FriendListFull");
            else
                AClientApis.OnAcceptFriendByAvatarID(friendInfo!.avatarID);
        };
        refuseButton.Clicked = () => AClientApis.OnRefuseFriendByAvatarID(friendInfo!.avatarID);
    }

    public void SetData(GCFriendInfo info)
    {
        friendInfo = info;
        playerItem.SetData(info.headImage, 1, info.level, info.avatarName, 1, info.headImageBorder);
        (askerName.Text, guildName.Text) = (info.avatarName, info.guildName);
        // Uses info.time, whereas the other two kinds of rows show offlineTime.
        UI_FriendItem.ShowTime(playerSendTime, info.time);
        heroPlace.Fill(info.lHeroInfos, static (place, hero) => place.heroItem.SetData(hero));
    }
}
