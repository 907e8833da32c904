/*
 * Runs the friends window with its three tabs: the friend list, strangers to ask, and requests
 * received. Opening a tab sends a request through AClientApis; the answers come back as events,
 * which OnShow ties to the callbacks that redraw the rows. FriendOperationCb handles most answers
 * and often asks for a list again instead of changing it locally. The friends themselves live in
 * the avatar, while strangers and requests are kept in fields here. Rows of strangers are filled
 * first and then marked by Mark, which compares them with the friends and the requests already
 * sent.
 */
using Client.Api;
using Client.Battle.Modes;
using Client.Modules;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;
using EResult = Shared.Net.Packets.GCFriendOperationResult.EResult;

namespace Client.Ui.Social;

/// <summary>The player's friends, people who might become some, and those who have asked.</summary>
[Panel(UITYPE.UI_Friend, "Game/UI/DailyTask/UI_Friend", Bar = PanelBar.Standard)]
public sealed partial class UI_FriendsProcessors : UIBase
{
    const int LongestName = InitValueDefs.LongestNameLength;

    /// <summary>
    /// In this order: strangers recommended to the player, people the player has asked, and people
    /// who have asked the player. Answers replace the lists as a whole, and nothing here adds to
    /// them or removes from them.
    /// </summary>
    IReadOnlyList<GCFriendInfo> lPendingFriends = [], lRequestInfo = [], targetRequestInfo = [];

    /// <summary>
    /// Taken as present without a check, so the window may only be used while there is an avatar.
    /// </summary>
    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>Nobody else fits into the player's list.</summary>
    internal static bool IsFull => Avatar.lFriends?.Count >= Avatar.vipData.friendCount;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        // Ties a tab to its page and to the request that fills it. The handler runs only when a
        // toggle changes, which is why OnShow sets the pages and sends the first requests itself.
        foreach (var (tab, page, shown) in new (Toggle, Engine.Scene.Node, Action)[]
                 { (seeToggle, seePanelObject, AskForFriends), (sendToggle, sendPanelObject, AskForStrangers), (receiveToggle, receivePanelObject, AClientApis.OnFriendRequestList) })
            tab.Changed = isOn =>
            {
                page.Active = isOn;
                if (isOn)
                    shown();
            };
        sendButton.Clicked = OnFindAvatar;
        sendInputField.Submitted = _ => OnFindAvatar();
        // Emptying the field ends a search and brings the recommended strangers back. Other
        // changes do nothing until the name is submitted.
        sendInputField.Changed = text =>
        {
            if (text.Length == 0)
                ShowRecommended();
        };
        oneClickAddButton.Clicked = AddAll;
        // Sends the ids of the strangers held now along with the wish for others. The answer
        // arrives as RefreshPendingFriends and replaces them.
        changetheBatchButton.Clicked = () => AClientApis.OnRefreshPendingFriends(lPendingFriends.Select(static player => player.avatarID));
        oneClickRefuseButton.Clicked = () =>
        {
            if (targetRequestInfo.Count > 0)
                AClientApis.OnFriendRefuseAll();
        };
        useAllGifts.Clicked = GiveAll;
        friendShopButton.Clicked = static () => GameCommon.OpenShop(ERandomShopType.FriendShop);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<FriendListEvent>(FriendListCb);
        Listen<FriendOperationEvent>(FriendOperationCb);
        Listen<FriendChallengeEvent>(FriendChallengeCb);
        Listen<FriendGiftEvent>(FriendGiftCb);
        Listen<FriendGiftReceiveEvent>(FriendGiftReceiveCb);
        Listen<RefreshPendingFriends>(answer =>
        {
            lPendingFriends = answer.lInfo;
            ShowRecommended();
        });
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        (seePanelObject.Active, sendPanelObject.Active, receivePanelObject.Active) = (seeToggle.IsOn, sendToggle.IsOn, receiveToggle.IsOn);
        // Draws the friends the avatar already holds, so that the page is filled before the answer
        // to the next request arrives.
        ShowFriends();
        AskForFriends();
        AClientApis.OnFriendRequestList();
        AClientApis.OnFriendGiftReceive("");
    }

    /// <summary>
    /// Redraws only the two counters. The lists have methods of their own, so this can run on each
    /// change of resources without touching a row.
    /// </summary>
    public override void Refresh()
    {
        giftInfoLabel.Text = GameCommon.Format("Friend_DailyGiftMaxCount", Avatar.DailyFriendGiftCount, Avatar.vipData.friendGiftCount);
        friendMaxCountText.Text = GameCommon.Format("FriendMaxCount", Avatar.lFriends?.Count ?? 0, Avatar.vipData.friendCount);
    }

    static void AskForFriends() => AClientApis.OnFriendList(true, CGFriendListRequest.EType.EFriend);

    /// <summary>
    /// The player's own requests are asked for first: their answer only fills lRequestInfo, while
    /// the answer to the friend list marks the rows from it. The other way round, the marks could
    /// rest on older requests.
    /// </summary>
    static void AskForStrangers()
    {
        AClientApis.OnFriendMyRequestList();
        AskForFriends();
    }

    /// <summary>Strangers come only to those who ask for them. News of a friend bring none, nor does the city's question after a lost link and at midnight.</summary>
    void FriendListCb(FriendListEvent answer)
    {
        // Null means that the answer says nothing of strangers. An empty list counts only if none
        // are held: with 5 strangers held and 0 in the answer, the 5 stay.
        var areNew = answer.lPendingFriends is { } strangers && (strangers.Count > 0 || lPendingFriends.Count == 0);
        if (areNew)
            lPendingFriends = answer.lPendingFriends!;
        ShowFriends();
        // With a name in the search field, the rows may be found players. They stay as they are
        // and only get fresh marks.
        if (areNew && sendPanelObject.Active && sendInputField.Text.Length == 0)
            ShowRecommended();
        else
            Mark(friendsSendItem.Shown);
    }

    void ShowFriends()
    {
        var friends = Avatar.lFriends ?? [];
        // False sorts before true, so friends with an offlineTime of 0 come first. The sort is
        // stable and leaves both groups in the order they had.
        seeGrid.Fill(friendsSeeItem, [.. friends.OrderBy(static friend => friend.offlineTime > 0)], static (row, friend) => row.SetData(friend));
        noFriendsText.Node.Active = friends.Count == 0;
        Refresh();
    }

    /// <summary>
    /// A full friend list turns this page into a notice: another text, no oneClickGroup and no
    /// rows. The strangers stay in lPendingFriends and show up again at a later call, once there is
    /// room.
    /// </summary>
    void ShowRecommended()
    {
        searchTargetText.Text = LanguageManager.GetValue(IsFull ? "FriendListFull" : "Friend_Maybe");
        oneClickGroup.Node.Active = !IsFull;
        RefreshMyReceivePanel(IsFull ? [] : lPendingFriends);
    }

    /// <summary>
    /// Serves recommended strangers and found players alike. The player is left out, since a search
    /// can hit their own name, and the smallest offlineTime comes first. Mark has to follow Fill,
    /// because it works on the rows that are shown.
    /// </summary>
    void RefreshMyReceivePanel(IEnumerable<GCFriendInfo> players)
    {
        friendsSendItem.Fill([.. players.Where(static player => player.avatarID != Avatar.AvatarID).OrderBy(static player => player.offlineTime)], static (row, player) => row.SetRecommendData(player));
        Mark(friendsSendItem.Shown);
    }

    /// <summary>Says who was asked already, and who has accepted.</summary>
    void Mark(IEnumerable<UI_FriendRequestItem> rows)
    {
        // Friends are tested before requests below, so somebody found in both sets is marked as a
        // friend. Somebody in neither keeps the look that SetRecommendData gave the row.
        var asked = lRequestInfo.Select(static player => player.avatarID).ToHashSet();
        var friends = (Avatar.lFriends ?? []).Select(static player => player.avatarID).ToHashSet();
        foreach (var row in rows)
            if (friends.Contains(row.friendInfo!.avatarID))
                row.AlreadyFriend();
            else if (asked.Contains(row.friendInfo.avatarID))
                row.AddedFriend();
    }

    void OnFindAvatar()
    {
        var name = sendInputField.Text;
        // Spaces don't count towards the limit here, but the name is sent with them.
        if (name.Length == 0 || GameCommon.GetStringLength(name.Replace(" ", "")) > LongestName)
        {
            GameCommon.Refuse("PlayerNameFormatError");
            return;
        }

        // The answer comes as EOp.AddByName and fills the rows. Until then the old rows stay below
        // the new heading.
        AClientApis.OnAddFriendByAvatarName(name);
        searchTargetText.Text = GameCommon.Format("FroendSearchResult", GameCommon.Plain(name));
        // Hidden while found players are listed. ShowRecommended brings it back if the friend list
        // has room.
        oneClickGroup.Node.Active = false;
    }

    /// <summary>As many of those shown as the player has room for.</summary>
    void AddAll()
    {
        if (IsFull)
        {
            GameCommon.Refuse("FriendListFull");
            return;
        }

        var friends = (Avatar.lFriends ?? []).Select(static player => player.avatarID).ToHashSet();
        var asked = lRequestInfo.Select(static player => player.avatarID).ToHashSet();
        // Take stands before the last filter, so strangers already asked use up room as well,
        // because they may still accept. With 48 friends of 50 there is room for 2: if the first
        // two strangers are one already asked and one new, only the new one gets a request.
        foreach (var player in lPendingFriends.Where(player => !friends.Contains(player.avatarID)).Take(Math.Max(Avatar.vipData.friendCount - friends.Count, 0)).Where(player => !asked.Contains(player.avatarID)))
            AClientApis.OnAddFriendByAvatarID(player.avatarID);
    }

    /// <summary>
    /// Checks the gifts left for today first, then whether a friend is still without one. Both are
    /// settled here without a request. A missing or empty friend list ends in the same message as
    /// one where everybody has a gift.
    /// </summary>
    static void GiveAll()
    {
        if (Avatar.LastFriendGiftCount < 1)
            GameCommon.Refuse("FriendGift_ NotEnough");
        else if (Avatar.lFriends?.Any(static friend => !friend.TodayIsGiven) == true)
            AClientApis.OnFriendGift("");
        else
            GameCommon.Tell("FriendGift_ AllGifted", TipsType.Reward);
    }

    void FriendOperationCb(FriendOperationEvent answer)
    {
        var isDone = answer.eResult == EResult.Success;
        // The whole chain of or belongs to the one is pattern, so isDone guards all five
        // operations and not just Add.
        if (isDone && answer.eOp is EOp.Add or EOp.Accept or EOp.Refuse or EOp.RefuseAll or EOp.Remove)
            FaceBookAnalyticsaManager.LogFriend_ManagementEvent(answer.eOp == EOp.Add, answer.eOp == EOp.Accept, answer.eOp is EOp.Refuse or EOp.RefuseAll, answer.eOp == EOp.Remove);
        // Where a case carries when isDone, a failed operation matches nothing and passes in
        // silence. Add, Accept and AddByName have no such guard, as they also do something on
        // failure.
        switch (answer.eOp)
        {
            case EOp.Add:
                FriendAnswers.Tell(answer);
                if (!isDone)
                    break;
                AClientApis.OnFriendMyRequestList();
                // Marked directly, because lRequestInfo learns of this request only from the
                // answer to the call above. If the row is gone by now, nothing happens.
                friendsSendItem.Shown.FirstOrDefault(row => row.friendInfo?.avatarID == answer.avatarID)?.AddedFriend();

                // Some accept at once.
                Mark(friendsSendItem.Shown);
                break;
            case EOp.Remove or EOp.ToBlackList when isDone:
                AskForFriends();
                break;
            case EOp.Accept:
                if (!isDone)
                    FriendAnswers.Tell(answer);
                // Asked for after a failure, too, so that a request which no longer stands leaves
                // the list.
                AClientApis.OnFriendRequestList();
                break;
            case EOp.Refuse or EOp.RefuseAll when isDone:
                // The dot in the city follows the list, too.
                AClientApis.OnFriendRequestList();
                break;
            case EOp.RequestMeList when isDone:
                // Stored in both places at once, so that readers of friendsData see the same
                // requests as Mark does. No row is redrawn here.
                lRequestInfo = DataManager.Instance.friendsData.myRequestInfo = answer.lRequestList;
                break;
            case EOp.RequestList when isDone:
                RefreshReceivePanel(answer.lRequestList);
                break;
            case EOp.CancelRequest when isDone:
                AskForStrangers();
                break;
            case EOp.AddByName:
                // A failed search empties the rows, whatever the reason. Only an invalid name gets
                // a message as well.
                RefreshMyReceivePanel(isDone ? answer.lRequestList : []);
                if (answer.eResult == EResult.InvalidNickName)
                    GameCommon.Refuse("PlayerNameError");
                break;
        }
    }

    /// <summary>
    /// Keeps the full list in targetRequestInfo but draws no more than ShownFriendRequests rows.
    /// The button that refuses all goes by the full list.
    /// </summary>
    void RefreshReceivePanel(IReadOnlyList<GCFriendInfo> players)
    {
        targetRequestInfo = players;
        receiveTipsPoint.Node.Active = players.Count > 0;
        noRequestsText.Node.Active = players.Count == 0;
        oneClickRefuseButton.Interactable = players.Count > 0;
        friendsreceiveItem.Fill([.. players.Take(InitValueDefs.ShownFriendRequests)], static (row, player) => row.SetData(player));
    }

    void FriendGiftCb(FriendGiftEvent answer)
    {
        // A missing or empty list of ids counts like a failure: no row changes and nothing is
        // told, only the counters below are redrawn.
        if (answer is { eResult: GCFriendGiftResult.EResult.Success, friendIDs: { Count: > 0 } given })
        {
            // Changes the rows concerned in place instead of filling the list again. The ids come
            // from the answer, so a gift to all marks just those who got one.
            foreach (var row in seeGrid.Node.AllBelow<UI_FriendItem>().Where(row => given.Contains(row.friendInfo!.avatarID)))
                row.Give();
            FaceBookAnalyticsaManager.LogFriend_GiftEvent(given.Count);
            GameCommon.Tell("GiveSuccessTitle", TipsType.Reward, given.Count);
        }

        Refresh();
    }

    static void FriendGiftReceiveCb(FriendGiftReceiveEvent answer)
    {
        if (answer.eResult == GCFriendGiftReceiveResult.EResult.Success)
            GameCommon.Tell("Friend_HeartsCame", TipsType.Reward);
    }

    static void FriendChallengeCb(FriendChallengeEvent answer)
    {
        if (answer.eResult != GCFriendChallengeResult.EResult.Success)
        {
            // Results without a text of their own end in UnknownError, so a new one still gets a
            // message.
            GameCommon.Refuse(answer.eResult switch
            {
                GCFriendChallengeResult.EResult.YouNotInBracket => "YouNotInBracket",
                GCFriendChallengeResult.EResult.FriendNotInBracket => "FriendNotInBracket",
                GCFriendChallengeResult.EResult.FriendEmptyTeam => "Friend_EmptyTeam",
                GCFriendChallengeResult.EResult.NotFriend => "FriendTargetRefused",
                _ => "UnknownError",
            });
            return;
        }

        // The quest that has led here waits until the player is back.
        if (UIManager.Instance.IsOpen(UITYPE.UI_DailyTask))
            UIManager.Instance.CloseUI(UITYPE.UI_DailyTask);
        // The with expression makes a copy of the battle that carries the opponents and the team
        // skill from the answer. The battle handed in stays unchanged.
        SceneManager.Instance.Admit<FriendBattle>(battle => battle with
        {
            Opponents = new(answer.lFriendHeroes, answer.HeroesSkillsQueue, answer.IsHeroesSkillsQueueEnabled), TeamSkill = answer.SuperSkillID,
        });
    }
}
