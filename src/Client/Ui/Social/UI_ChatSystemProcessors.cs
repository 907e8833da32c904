/*
 * Shows the messages of one channel at a time and sends what the player types. curType names the
 * channel and partner the other side of a private talk; Messages picks the matching list and
 * showAllInfo draws it. OnInit wires the controls, and OnShow subscribes to events, asks for
 * histories and shows the tabs. A message goes from speech through SendButton, which checks it, to
 * Say, which sends it. The answer returns as an event, and speech.Hear decides whether the line is
 * free again.
 */
using System.Text;
using Client.Api;
using Client.Modules;
using Client.Modules.Chat;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>Talk with everybody, with the guild and with one friend at a time.</summary>
[Panel(UITYPE.UI_ChatSystem, "Game/UI/ChatSystem/UI_ChatSystem", Bar = PanelBar.Standard)]
public sealed partial class UI_ChatSystemProcessors : UIBase
{
    enum Channel { World, Guild, Private }

    /// <summary>In bytes.</summary>
    const int LongestMessage = 140;

    /// <summary>From here on nobody counts any more.</summary>
    const int Unlimited = 999;

    /// <summary>
    /// Holds IDs only, in the same order as toWhoField.Options, so that one index serves both.
    /// FriendListCb has to fill the two together.
    /// </summary>
    readonly List<string> avatarNameOrID = [];
    Speech speech = null!;
    Channel curType;
    /// <summary>
    /// Null while the player may switch between channels; otherwise the one channel whose tab is
    /// shown.
    /// </summary>
    Channel? only;
    /// <summary>
    /// partner is an avatar ID and avatarName the name shown for it. An empty partner means that
    /// nobody is chosen yet.
    /// </summary>
    string partner = "", avatarName = "";

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static FriendsData Friends => DataManager.Instance.friendsData;

    /// <summary>Opens the talk with one friend, and nothing else.</summary>
    public void SetPrivateChat(string name, string avatarId) => Restrict(Channel.Private, name, avatarId);

    /// <summary>Opens the guild's channel, and nothing else.</summary>
    public void SetTradeChat() => Restrict(Channel.Guild, "", "");

    /// <summary>
    /// May come before the panel is set up. Then the choice is only stored, and OnShow applies it
    /// through ShowTabs.
    /// </summary>
    void Restrict(Channel channel, string name, string id)
    {
        (only, curType, avatarName, partner) = (channel, channel, name, id);
        if (IsInitialization)
            ShowTabs();
    }

    public override void OnInit()
    {
        speech = new(ChatContentField, sendButton, SendButton);
        outside.Clicked = closeButton.Clicked = CloseUI;
        refreshButton.Clicked = RefreshChatCDTime;
        foreach (var (tab, channel) in new[] { (worldToggle, Channel.World), (tradeToggle, Channel.Guild), (personalToggle, Channel.Private) })
            tab.Changed = isOn =>
            {
                // ShowTabs turns a tab on as well, but curType already names that channel then, so
                // the words being typed are not wiped.
                if (!isOn || curType == channel)
                    return;

                // What was meant for one circle is not said in another by mistake.
                ChatContentField.Text = "";
                Choose(channel);
            };
        personalToggle.Repeated = ShowNextCaller;
        toWhoField.Prompt = LanguageManager.GetValue("Chat_ToWhom");
        toWhoField.Changed = OnChangeField;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ChatEvent>(OnSaid);
        Listen<PrivateChatEvent>(OnWhispered);
        Listen<ChatHistoryEvent>(_ => showAllInfo(isNew: false));
        Listen<PrivateChatHistoryEvent>(_ => showAllInfo(isNew: false));
        Listen<FriendListEvent>(_ => FriendListCb());
        Listen<FriendOperationEvent>(OnBlocked);
        // Redraws when membership and display disagree: in a guild while the empty text stands
        // there (true, true), or out of it while messages are still shown (false, false).
        Listen<GuildInfoReceivedEvent>(_ =>
        {
            // News of the same guild would only pull readers away from older messages.
            if (curType == Channel.Guild && Avatar.IsInGuild == emptyText.Node.Active)
                showAllInfo(isNew: false);
        });
        Listen<ExchangeChatPointEvent>(_ => Refresh());
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Listen<SelectAvatarEvent>(_ => AskForHistories());

        AskForHistories();
        if (Avatar.lFriends is null)
            AClientApis.OnFriendList(false, CGFriendListRequest.EType.EFriend);
        ShowTabs();
        FriendListCb();
    }

    /// <summary>Over a new link as well: others have talked on, and no answer comes any more to what was said before.</summary>
    void AskForHistories()
    {
        speech.End();
        AClientApis.OnChatHistory(PktChat.EChannel.EWorld);
        if (Avatar.IsInGuild)
            AClientApis.OnChatHistory(PktChat.EChannel.EGuild);
    }

    void ShowTabs()
    {
        worldToggle.Node.Active = only is null;
        // && binds before ||, so a talk opened on purpose shows its tab even where FunctionIsOpen
        // would say no.
        tradeToggle.Node.Active = only is Channel.Guild || only is null && GameCommon.FunctionIsOpen(FunctionOpenType.Guild);
        personalToggle.Node.Active = only is Channel.Private || only is null && GameCommon.FunctionIsOpen(FunctionOpenType.Friends);
        (curType switch { Channel.Guild => tradeToggle, Channel.Private => personalToggle, _ => worldToggle }).IsOn = true;
        // Called outright, since the tab's own handler ignores the channel that is already
        // current.
        Choose(curType);
    }

    void Choose(Channel channel)
    {
        curType = channel;
        toWhoObject.Active = channel == Channel.Private;
        if (channel == Channel.Private)
        {
            // Picks somebody if nobody is chosen, or if no channel was fixed and a new message
            // waits. A partner set by SetPrivateChat is kept here.
            if (partner.Length == 0 || only is null && Friends.isNewChatInfo)
            {
                partner = Friends.Callers.LastOrDefault() ?? ChatSystemProcessor.LastPartner;
                // Messages looks up the partner set just above, so this order matters. The name
                // comes from their latest message, or is empty if they wrote none.
                avatarName = Messages().LastOrDefault(said => said.senderAvartarID == partner)?.senderName ?? "";
            }

            ShowPartner();
        }

        showAllInfo(isNew: false);
        Refresh();
    }

    /// <summary>The dot stays until the player has seen what each of them has written.</summary>
    void ShowNextCaller()
    {
        if (!Friends.isNewChatInfo)
            return;
        // An empty partner makes Choose look for the next caller, even when the panel is bound to
        // private talk. The words go too, as they were meant for somebody else.
        ChatContentField.Text = partner = "";
        Choose(Channel.Private);
    }

    void FriendListCb()
    {
        var friends = Avatar.lFriends ?? [];
        avatarNameOrID.Clear();
        avatarNameOrID.AddRange(friends.Select(static friend => friend.avatarID));
        toWhoField.Options = [.. friends.Select(static friend => friend.avatarName)];
        ShowPartner();
    }

    void ShowPartner()
    {
        // Gives -1 for somebody who is not among the friends; their name, if known, then appears
        // as the prompt instead.
        toWhoField.Value = avatarNameOrID.IndexOf(partner);
        if (toWhoField.Value >= 0)
            avatarName = toWhoField.Options[toWhoField.Value];
        else if (avatarName.Length > 0)
            toWhoField.Prompt = avatarName;
    }

    void OnChangeField(int index)
    {
        if (index < 0 || index >= avatarNameOrID.Count || avatarNameOrID[index] == partner)
            return;
        (partner, avatarName) = (avatarNameOrID[index], toWhoField.Options[index]);
        showAllInfo(isNew: false);
    }

    /// <summary>
    /// Out of a guild the list is empty even if guild messages are still stored, and so it is for a
    /// partner without any talk.
    /// </summary>
    IReadOnlyList<PktChat> Messages() => curType switch
    {
        Channel.World => ChatSystemProcessor.worldChatInfo,
        Channel.Guild => Avatar.IsInGuild ? ChatSystemProcessor.tradeChatInfo : [],
        _ => ChatSystemProcessor.privateChatInfo.GetValueOrDefault(partner) ?? [],
    };

    /// <param name="isNew">The last message was said just now.</param>
    void showAllInfo(bool isNew)
    {
        var messages = Messages();
        // Whoever is shown counts as read, which lets ShowNextCaller go on to somebody else.
        if (curType == Channel.Private)
            Friends.RemoveCaller(partner);

        // Whoever reads up older ones is not pulled away from them.
        var follows = !isNew || ScrollView.Position.Y < 0.05f || messages is [.., { senderAvartarID: var sender }] && sender == Avatar.AvatarID;
        chatItem.Fill(messages, static (row, message) => row.SetChatInfo(message));
        emptyText.Node.Active = messages.Count == 0;
        emptyText.Text = LanguageManager.GetValue(curType == Channel.Guild && !Avatar.IsInGuild ? "CommonDontJoinGuide" : "Chat_Nothing");
        if (isNew)
            chatItem.Shown.LastOrDefault()?.Appear();
        if (follows)
            ScrollView.Position = new(0, 0);
    }

    void OnSaid(ChatEvent said)
    {
        if (!speech.Hear(said.senderAvartarID, said.eResult))
            return;
        if (curType == (said.channelID switch { PktChat.EChannel.EWorld => Channel.World, PktChat.EChannel.EGuild => Channel.Guild, _ => (Channel?)null }))
            showAllInfo(isNew: true);
        Refresh();
    }

    void OnWhispered(PrivateChatEvent said)
    {
        if (!speech.Hear(said.senderAvartarID, said.eResult))
            return;
        // A talk is known by its other side: for the player's own words that is the target, for a
        // friend's words the sender.
        if (curType == Channel.Private && partner == (said.senderAvartarID == Avatar.AvatarID ? said.targetAvatarID : said.senderAvartarID))
            showAllInfo(isNew: true);
    }

    void OnBlocked(FriendOperationEvent answer)
    {
        if (answer is { eOp: CGFriendOperationRequest.EOp.ToBlackList, eResult: GCFriendOperationResult.EResult.Success, avatarID: var blocked })
        {
            GameCommon.Tell("Chat_Blocked", TipsType.Reward);
            // The partner is forgotten, so SendButton asks for a new one instead of writing to
            // somebody just blocked.
            if (partner == blocked)
                (partner, avatarName, toWhoField.Prompt) = ("", "", LanguageManager.GetValue("Chat_ToWhom"));
            showAllInfo(isNew: false);
        }
        else if (answer.eOp == CGFriendOperationRequest.EOp.Add)
            FriendAnswers.Tell(answer);
    }

    public void ClearContentField() => speech.Clear();

    /// <summary>What it costs to speak to everybody.</summary>
    public override void Refresh()
    {
        // Points count only in the world channel and below 999: a maximum of 5 shows the counter,
        // one of 999 hides it.
        var counts = curType == Channel.World && Avatar.MaxChatPoint < Unlimited;
        var isOut = counts && Avatar.ChatPoint < 1;
        chatPointText.Node.Parent!.Active = counts;
        chatPointText.Text = $"{GameCommon.Count(Avatar.ChatPoint)}/{GameCommon.Count(Avatar.MaxChatPoint)}";
        refreshButton.Node.Active = cdTime.Active = isOut;
        if (isOut)
            Countdown.Start(cdTimeText, static () => Avatar.ChatPointRestoreTime);
    }

    void RefreshChatCDTime()
    {
        if (Avatar.ChatPoint < Avatar.MaxChatPoint)
            OfferPoints();
        else
            GameCommon.Refuse("CommonDontNeedResetChatTime");
    }

    static void OfferPoints()
    {
        // The row is that of the next purchase: after 2 today, row 3. The offer is refused when
        // the privilege's limit is reached or the table has no such row.
        if (Avatar.DailyBuyChatPointCount >= Avatar.vipData.buyChatPoints || GameTables.Current.ExchangeCost.GetElement(Avatar.DailyBuyChatPointCount + 1) is not { } row)
            GameCommon.Refuse("CommonBuyTimeLimited");
        else
            GameCommon.AskToPay(GameCommon.Format("CommonBuyChatPoint", row.ChatPoint, row.MoneyCostExchangeChatPoint), ResourceType.Diamonds, row.MoneyCostExchangeChatPoint, AClientApis.OnExchangeChatPoint);
    }

    void SendButton()
    {
        // The first check that fails ends the try, and the words stay in the field. Length is
        // counted in UTF-8 bytes: 46 characters of three bytes make 138 and pass, 47 make 141 and
        // do not.
        var text = ChatContentField.Text;
        if (curType == Channel.World && Avatar.ChatPoint < 1)
        {
            FaceBookAnalyticsaManager.LogUser_ErrorEvent("Chat_Limit", -1);
            FaceBookAnalyticsaManager.LogCustom_EventEvent("Chat_Complete");
            OfferPoints();
        }
        else if (string.IsNullOrWhiteSpace(text))
            GameCommon.Refuse("CommonChatMessageIsNull");
        else if (Encoding.UTF8.GetByteCount(text) > LongestMessage)
            GameCommon.Refuse("CommonChatTextTooLong");
        else if (curType == Channel.Private && partner.Length == 0)
            GameCommon.Refuse("CommonInputPriChatName");
        else if (curType == Channel.Guild && !Avatar.IsInGuild)
            GameCommon.Refuse("CommonDontJoinGuide");
        else
            Say(text);
    }

    void Say(string text)
    {
        // Comes before sending, so that the words are remembered for Clear and a second tap is
        // held back until the answer.
        speech.Begin();
        if (curType == Channel.World)
            AClientApis.OnWorldChat(text);
        else if (curType == Channel.Private)
            AClientApis.OnPrivateChat(partner, text);
        else
            AClientApis.OnGuildChat(text);
    }
}
