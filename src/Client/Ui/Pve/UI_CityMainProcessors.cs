using Client.Api;
using Client.Modules;
using Client.Modules.Chat;
using Client.Ui.Pve.Map;
using Client.Ui.Social;
using Client.Ui.Tasks;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve;

/// <summary>The screen over the city: the player, what is new, and the ways to everything that has no building.</summary>
[Panel(UITYPE.UI_CityMain, "Game/UI/MainUI/UI_CityMain", Layer = UI_PRIORITY.MAIN, Bar = PanelBar.Standard)]
public sealed partial class UI_CityMainProcessors : UIBase
{
    const float FoldedColumn = -150;
    const int Community = 21, CommunityAbroad = 22;

    Vector3 columnPlace;
    Tween? arrowMotion;
    float refreshTimeSpace = 1;
    DateTime today;

    /// <summary>The menu is folded; the next click on its arrow unfolds it.</summary>
    public bool isDisplay => menu.IsFolded;

    /// <summary>It folds or unfolds right now.</summary>
    public bool isTween => menu.IsMoving;

    static AAvatarClient? Avatar => AClientApis.myAvatar;

    /// <summary>Begins a little late, as the server's clock may be behind.</summary>
    static DateTime Today => ApiDateTime.Now.AddSeconds(-1).Date;
    static UIManager Windows => UIManager.Instance;

    public override void OnInit()
    {
        columnPlace = leftCenterObj.Node.Position;
        menu.Opening = isOpen => onlineGifObject.HasRoom = isOpen;
        menu.Moved = share =>
        {
            leftCenterObj.Node.Position = columnPlace + new Vector3(FoldedColumn * (1 - share), 0, 0);

            // The arrow points to where the menu goes next.
            groupArrow.Node.Scale = new(share < 0.5f ? -1 : 1, 1, 1);
            foldedNews.Active = share <= 0;
        };
        BindButtons();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<PlayerUpgradeEvent>(_ => UdpateOpenLevelFunction());
        AskServer();
        ListenToServer();
        var isAbroad = GameMain.Instance.channel is Channel.AppleUSA or Channel.Google;
        usaFunctionGuideButton.Node.Active = isAbroad && LinkOf(CommunityAbroad) != "";
        functionGuideButton.Node.Active = !isAbroad && LinkOf(Community) != "";
        UdpateOpenLevelFunction();
        onlineGifObject.Refresh();

        arrowMotion?.Kill();
        groupArrow.Node.Position = Vector3.Zero;
        arrowMotion = groupArrow.Node.MoveTo(new(0, 6, 0), 1.5f).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);

        // The menu comes out of its arrow each time the city is entered.
        menu.FoldAtOnce();
        onlineGifObject.HasRoom = false;
        After(0.1f, menu.Toggle);
    }

    public override void Refresh()
    {
        RefreshLeftCenterButtons();
        if (Avatar is not { } avatar)
            return;
        playerNameText.Text = avatar.AvatarName;
        playerLevelText.Text = GameCommon.Count(avatar.Level);
        RefreshExp();
        RefreshVip();
        UpdatePlayerHead(avatar.HeadImage);
        UpdatePlayerHeadFrame(avatar.HeadImageBorder);
        chapterText.Text = NextGoal();

        // Whoever has left a guild reads no more of its talk.
        ShowChat();
        foreach (var building in Enum.GetValues<BuildingType>())
            DataManager.Instance.buildData.GetBuildingScript((int)building)?.RefreshTexts();
    }

    /// <summary>Shows a portrait that the player has just chosen.</summary>
    public void UpdatePlayerHead(string name) => GameCommon.SetPlayerHead(playerHeroIcon, name);

    public void UpdatePlayerHeadFrame(string name) => GameCommon.SetPlayerHeadFrame(playerHeadFrame, name);

    /// <summary>Unfolds the menu for the guide, whatever moves there now.</summary>
    public void ForceOpenButtonGroup()
    {
        if (isDisplay)
            menu.Unfold();
    }

    void BindButtons()
    {
        onButtonGroup.Clicked = menu.Toggle;
        Opens(personalInfoImageButton, UITYPE.UI_PersonalInfo);
        settingsButton.Clicked = static () => Windows.Open<UI_PersonalInfoProcessors>(static panel => panel.optionsToggle.IsOn = true);
        Opens(heroTeamButton, UITYPE.UI_HeroTeam);
        Opens(backPackButton, UITYPE.UI_BackPack);
        Opens(friendButton, UITYPE.UI_DailyTask);
        Opens(tradeUnionButton, UITYPE.UI_TradeUnion, FunctionOpenType.Guild);
        Opens(forgingButton, UITYPE.UI_Forging, FunctionOpenType.Forging);
        Opens(codexButton, UITYPE.UI_HandBookButton);
        Opens(generalShopButton, UITYPE.UI_GeneralShop);
        Opens(leftFriendButton, UITYPE.UI_Friend, FunctionOpenType.Friends);
        Opens(mailButton, UITYPE.UI_Mail);
        towerButton.Clicked = static () => DataManager.Instance.buildData.GetBuildingScript((int)BuildingType.Tower)?.Visit();
        Opens(signInButton, UITYPE.UI_DailySignIn);
        Opens(activityButton, UITYPE.UI_Activity);
        Opens(loginAwardButton, UITYPE.UI_LoginAward);
        Opens(sevenLoginTaskButton, UITYPE.UI_SevenLoginTask);
        Opens(qualificationButton, UITYPE.UI_QualificationsSystem);
        chatSystemButton.Clicked = () =>
        {
            Windows.OpenUIWindow(UITYPE.UI_ChatSystem);
            FaceBookAnalyticsaManager.LogCustom_EventEvent("Chat");
        };
        vipButton.Clicked = GameCommon.CommonOpenVipLevels;
        adventureButton.Clicked = UI_BuildingItem.OpenAdventure;
        functionGuideButton.Clicked = () =>
        {
            AClientApis.OnTapQQ();
            WebPage.Open(LinkOf(Community));
        };
        usaFunctionGuideButton.Clicked = () =>
        {
            AClientApis.OnTapDiscord();
            WebPage.Open(LinkOf(CommunityAbroad));
        };
    }

    static void Opens(Button button, UITYPE panel, FunctionOpenType? needs = null) => button.Clicked = () =>
    {
        if (needs is not { } function || GameCommon.FunctionIsOpen(function, isShowTips: true))
            Windows.OpenUIWindow(panel);
    };

    static string LinkOf(int row) => GameTables.Current.GameConfig.GetElement(row)?.Value ?? "";

    void AskServer()
    {
        if (Avatar is null)
            return;
        AClientApis.OnRequestYuanZhengInfo();

        // A fight may lead back to a screen in front, which has begun its own music by now if it has any.
        if (!SoundManager.Instance.HasMusic)
            SoundManager.Instance.PlayCityMusic();
        if (Windows.IsOnlyOpenMain())
            After(1, GreetToday);

        if (Avatar.AllLevelInfo.Count == 0)
            AClientApis.OnRequestLevelList();
        After(1, static () => AClientApis.OnGetRank(ERankType.TotalRank, 1, 2, -1));
        AskForNews();
        AClientApis.OnChatHistory(PktChat.EChannel.EWorld);
    }

    void AskForNews()
    {
        today = Today;
        AClientApis.OnFriendList(false, CGFriendListRequest.EType.EFriend);
        AClientApis.OnFriendRequestList();
        AClientApis.OnViewJoinList();
        AClientApis.SelectMailList();
        AClientApis.OnMonthHero();
    }

    /// <summary>The evening's gift comes before all news, but the guide comes first. By now it has begun, if it has anything to say.</summary>
    static void GreetToday()
    {
        if (Avatar is not { CanSevenDayCheck: true } || NewPlayerGuideManager.Instance.isGuideOpen)
            GameCommon.OpenApplicationInNews();
        else if (Windows.IsOnlyOpenMain())
            Windows.OpenUIWindow(UITYPE.UI_LoginAward);
    }

    void ListenToServer()
    {
        // What friends have sent meanwhile, and what was taken just before, was told to nobody.
        Listen<NetReconnectEvent>(_ => AskForNews());
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Listen<SelectMailListEvent>(answer => ShowMails([.. answer.mails]));
        Listen<DeleteMailEvent>(OnMailDeleted);
        Listen<DeleteAllReadMailEvent>(_ => ShowMails([]));
        Listen<FriendListEvent>(_ => RefreshMailDot());
        Listen<FriendGiftReceiveEvent>(_ => RefreshMailDot());
        Listen<FriendOperationEvent>(OnFriendRequests);
        Listen<GetTriggerEvent>(news => ShowNews((int)news.eTrigger));
        Listen<ChatEvent>(_ => ShowChat());
        Listen<ChatHistoryEvent>(_ => ShowChat());
    }

    /// <summary>Whoever has begun to speak since the news were asked for speaks first.</summary>
    void ShowNews(int message)
    {
        if (message != 0 && (NewPlayerGuideManager.Instance.IsPlayerGuideing() || !Windows.IsOnlyOpenMain()))
            After(1, () => ShowNews(message));
        else
            GameCommon.CommonOpenApplicationInNews(message);
    }

    void ShowMails(List<MailItemInfo> mails)
    {
        DataManager.Instance.friendsData.mailInfo = mails;
        RefreshMailDot();
    }

    /// <summary>Gifts of friends lie among the letters.</summary>
    void RefreshMailDot()
    {
        var letters = DataManager.Instance.friendsData.mailInfo;
        var hasGift = letters.Exists(static letter => DailyTaskPrefab.Attached(letter).Count > 0) || Avatar?.lFriends?.Any(static friend => friend.giftCanReceive) == true;
        mailGiftTip.Node.Active = hasGift;
        mailTip.Node.Active = !hasGift && letters.Count > 0;
    }

    void OnMailDeleted(DeleteMailEvent answer)
    {
        if (answer is not { result: GCDeleteMailResult.EResult.DeleteSucc, mailID: var id })
            return;
        var friends = DataManager.Instance.friendsData;
        friends.RemoveMail(id);
        ShowMails(friends.mailInfo);
    }

    void OnFriendRequests(FriendOperationEvent answer)
    {
        if (answer is { eResult: GCFriendOperationResult.EResult.Success, eOp: CGFriendOperationRequest.EOp.RequestList, lRequestList: var requests })
            friendTips.Node.Active = requests.Count > 0 && GameCommon.FunctionIsOpen(FunctionOpenType.Friends);
        ShowChat();
    }

    /// <summary>The strip shows the last messages, one a line.</summary>
    void ShowChat()
    {
        var said = ChatSystemProcessor.worldChatInfo.Concat(ChatSystemProcessor.tradeChatInfo).OrderBy(static message => message.sendTime).TakeLast(chatText.Length).Select(static message =>
            $"[{LanguageManager.GetValue(message.channelID == PktChat.EChannel.EGuild ? "CommonGroupChat" : "CommonWordChat")}] {message.senderName}{LanguageManager.GetValue("Common_Colon")}{message.content.ReplaceLineEndings(" ")}")
            .DefaultIfEmpty(LanguageManager.GetValue("City_ChatHint")).ToList();
        foreach (var (place, line) in chatText.Index())
            (line.Node.Active, line.Text) = (place < said.Count, said.ElementAtOrDefault(place) ?? "");
    }

    /// <summary>Where the way into the adventure leads now, as the map tells it.</summary>
    static string NextGoal()
    {
        if (AdventureWorld.NextOf(StageMapType.PveStage) is not { } goal)
            return LanguageManager.GetValue("City_AllWon");
        return AdventureWorld.ClosedAt(goal) is { } closed ? GameCommon.Format("City_NextChapter", goal.ChapterI % 100 + 1, closed.OpenLevel)
            : GameCommon.Format(Avatar!.GetLevelInfo(goal.ID) is null ? "City_NextStage" : "City_NextStars", AdventureWorld.NameOf(goal));
    }

    void RefreshExp()
    {
        if (GameTables.Current.ExpData.GetElement(Avatar!.Level) is { AvatarMaxExp: > 0 } row)
            expSlider.FillAmount = Avatar.GetInt64ParamValue(ParamNameDefs.Exp) / (float)row.AvatarMaxExp;
    }

    void RefreshVip() =>
        playerVipText.Text = LanguageManager.GetValue("CommonVIP") + LanguageManager.GetValue(Avatar!.VipLevel < 1 ? "VIPNotOpenKey" : "VIPOpenKey");

    void RefreshLeftCenterButtons()
    {
        sevenLoginTaskButton.Node.Active = !GameCommon.SevenLoginTaskAllComplete();
        qualificationButton.Node.Active = GameCommon.SevenLoginTaskEnd() || GameMain.Instance.mAuditMode;
    }

    void UdpateOpenLevelFunction()
    {
        GameCommon.ShowOpening(tradeUnionButton, FunctionOpenType.Guild);
        GameCommon.ShowOpening(forgingButton, FunctionOpenType.Forging);
        GameCommon.ShowOpening(leftFriendButton, FunctionOpenType.Friends);
        GameCommon.ShowOpening(towerButton, FunctionOpenType.Tower);
    }

    void RefreshTempVipInfo()
    {
        var isOn = Avatar is { TempVIP: >= 1 };
        tempVip.Active = isOn;
        if (isOn)
            tempVipTimeText.Text = GameCommon.GetTimeDayString(Avatar!.TempVIPEndTime - ApiDateTime.SecondsFromBegin());
    }

    protected override void Update(Time time)
    {
        if ((refreshTimeSpace -= time.Delta) > 0)
            return;
        refreshTimeSpace = 1;
        RefreshTempVipInfo();

        // With the first question of a day the server tells all that is new.
        if (today != Today)
            AskForNews();
    }
}
