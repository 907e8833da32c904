/*
 * Shows the player's profile and leads to everything that changes the account. OnInit attaches the
 * handlers once, also those for sound and language in the other half of this class. OnShow
 * subscribes to the events, draws what is known and then asks for fresh guild data, whose answer
 * comes back through SetGuideName. Most buttons only open another window, while logging out,
 * changing server and leaving a guild are handled here. Avatar may be null, so the methods that
 * read it test it first.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>Who the player is, and everything about the account: name, portrait, server, captain, sound and language.</summary>
[Panel(UITYPE.UI_PersonalInfo, "Game/UI/PersonalInfo/UI_PersonalInfo", Bar = PanelBar.Standard)]
public sealed partial class UI_PersonalInfoProcessors : UIBase
{
    /// <summary>
    /// The CurGuildPriority that QuitGuild holds back while others are still in the guild.
    /// </summary>
    const int Leader = 1;
    /// <summary>
    /// Rows of GameConfig whose values are web addresses, read through LinkOf.
    /// </summary>
    const int CommunityRow = 4, IntroductionRow = 21;

    static AAvatarClient? Avatar => AClientApis.myAvatar;
    static GameMain Game => GameMain.Instance;
    static UIManager Windows => UIManager.Instance;

    public override void OnInit()
    {
        exitButton.Clicked = Pop;
        BindTabs();
        BindAccount();
        BindSound();
        BindLanguages();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<SelectServerEvent>(choice => OnSelectServerEvent(choice.id, choice.name));
        Listen<ResourcesUpdateEvent>(_ => GetMyInfo());
        Listen<GuildInfoReceivedEvent>(_ => SetGuideName());
        Listen<QuitGuildEvent>(answer => QuitGuildResultCb(answer.bSuccess));
        Listen<AccountBindEvent>(_ => UpdateBindingUI());
        Listen<AccountUnbindEvent>(_ => UpdateBindingUI());
        // The events only tell of later changes, so binding state and profile are drawn once from
        // what is there already.
        UpdateBindingUI();
        GetMyInfo();
        EverySecond(RefreshBoosts);

        // Whether a leader may leave depends on who else is there by now.
        if (Avatar is { IsInGuild: true } avatar)
            AClientApis.OnGuildInfo(avatar.CurGuildID);
    }

    void BindTabs()
    {
        // Whoever opens the panel may have chosen the tab.
        foreach (var (tab, panel) in new[] { (profileToggle, profilePanel), (optionsToggle, optionsPanel), (dropdownButton, languagePanel) })
        {
            // The panel takes over the state of its tab here, as the handler below only hears of
            // later changes.
            panel.Active = tab.IsOn;
            tab.Changed = isOn => panel.Active = isOn;
        }
    }

    void BindAccount()
    {
        changeHeadButton.Clicked = changeIconButton.Clicked = Opens(UITYPE.UI_ChangeHeadIconPanel);
        changeNameButton.Clicked = Opens(UITYPE.UI_ChangeNamePanel);
        changeServerButton.Clicked = Opens(UITYPE.UI_SelectServer);
        linkAccountButton.Clicked = Opens(UITYPE.UI_LinkAccountPanel);
        changeAvatarButton.Clicked = Opens(UITYPE.UI_SelectAvatar);
        newAvatarButton.Clicked = Opens(UITYPE.UI_CreateAvatar);
        exchangeButton.Clicked = Opens(UITYPE.UI_ExchangeBagCode);
        noticeButton.Clicked = Opens(UITYPE.UI_Notice);
        gameIntroduce.Clicked = Introduce;
        discordButton.Clicked = () => WebPage.Open(LinkOf(CommunityRow));
        copyInfoButton.Clicked = Copy;
        quitGuildButton.Clicked = QuitGuild;
        sdkloginOut.Clicked = LogOut;
        loginOutButton.Clicked = SdkPlugins.DeviceLoginOut;

        // One of the two buttons is shown at a time: with no or one avatar the one that creates,
        // from two on the one that chooses.
        var isAlone = Game.mAvatarsList.Count < 2;
        (newAvatarButton.Node.Active, changeAvatarButton.Node.Active) = (isAlone, !isAlone);
        loginOutButton.Node.Active = Main.TestVersion;
        // Needs a link in the table and a server that is not known to be in China. A missing
        // serverInfo does not hide the button.
        discordButton.Node.Active = LinkOf(CommunityRow) != "" && Game.serverInfo is not { IsInChina: true };

        // Stores that have their own accounts offer no others, and those of one country no other language.
        linkAccountButton.Node.Active = Game.channel is Channel.Google or Channel.AppleUSA or Channel.AppleCHN && (UI_LinkAccountProcessors.IsOffered || SdkPlugins.IsAccountBinding());
        dropdownButton.Node.Active = Game.channel is Channel.Google or Channel.AndroidTest or Channel.AppleUSA;
        sdkloginOut.Node.Active = Game.channel is not (Channel.Qihoo360 or Channel.HuaWei or Channel.OPPO);

        // Returns a handler instead of opening the window, so that one line per button is enough
        // in the list above.
        static Action Opens(UITYPE panel) => () => Windows.OpenUIWindow(panel);
    }

    /// <summary>
    /// A missing row or value becomes an empty text, so callers test for that and not for null.
    /// </summary>
    static string LinkOf(int row) => GameTables.Current.GameConfig.GetElement(row)?.Value ?? "";

    void GetMyInfo()
    {
        if (Avatar is not { } avatar)
            return;
        nameText.Text = avatar.AvatarName;
        GameCommon.SetPlayerHead(heroHeadIconImage, avatar.HeadImage);
        GameCommon.SetPlayerHeadFrame(heroHeadFrameIconImage, avatar.HeadImageBorder);
        playerLevelNum.Text = playerLevelLimitNum.Text = GameCommon.Count(avatar.Level);

        // Whoever has come to the last level gathers more than a next one would need.
        var needed = avatar.expData?.AvatarMaxExp ?? 0;
        // Progress is shown only below the limit: 300 of 1200 gives both numbers and a bar at
        // 0.25, while 1500 of 1200 gives one number and a full bar. Without expData the limit is
        // 0, which takes the second way too, so the division never meets a zero.
        playerExpNum.Text = avatar.Exp < needed ? $"{GameCommon.Count(avatar.Exp)}/{GameCommon.Count(needed)}" : GameCommon.Count(avatar.Exp);
        playerExpSolider.Value = avatar.Exp < needed ? avatar.Exp / (float)needed : 1;
        playerIDNum.Text = avatar.AvatarID;
        serverNameText.Text = LanguageManager.GetValue(Game.serverName);
        SetGuideName();
    }

    void SetGuideName()
    {
        // Being in a guild is not enough, as its data may not have come yet. Until
        // GuildInfoReceivedEvent brings it, the panel shows no guild and the button to leave stays
        // locked.
        var guild = Avatar is { IsInGuild: true } avatar ? avatar.myGuildInfo : null;
        playerGroupName.Text = guild?.guildName ?? "";
        noGuild.Node.Active = guild is null;
        quitGuildButton.Interactable = guild is not null;
    }

    void UpdateBindingUI()
    {
        // Any login other than as a guest counts as bound, even when the plugin reports no
        // binding.
        var isBound = SdkPlugins.IsAccountBinding() || SdkPlugins.currentLoginType != LoginType.Tourist;
        GameCommon.SetSprite(bindingImage, "Game/UIAtlas/LinkAccount", isBound ? "BindingSuccess" : "NotBinding");
        bindingText.Text = LanguageManager.GetValue(isBound ? "Login_BindingPrompt02" : "LinkAccount_NotBinding");
    }

    static void Copy()
    {
        if (Avatar is not { } avatar)
            return;
        SdkPlugins.CopyTextToClipboard($"{avatar.AvatarName}|{avatar.AvatarID}");
        GameCommon.Tell("CopyTextToClipboard_Success", TipsType.Reward);
    }

    static void Introduce()
    {
        // Open may give no panel, and then there is nothing to fill.
        if (Windows.Open<UI_FunctionIntroduce>() is not { } panel)
            return;
        panel.SetContent(LanguageManager.GetValue("FunctionDescriptionContent"), LanguageManager.GetValue("FunctionDescriptionTitle"));
        // The button gets its text and action only if the table has an address for it.
        if (LinkOf(IntroductionRow) is { Length: > 0 } page)
            panel.SetButtonContent("ObjLanguageKey_-344718", () => WebPage.Open(page));
    }

    /// <summary>The list of servers tells what was chosen there, and once more when it closes.</summary>
    static void OnSelectServerEvent(string server, string name)
    {
        // The server in use is passed over without a question. For another one, LastLoginServer is
        // written only after the player agrees, and before ChangeServer runs.
        if (server != Game.curSelectServerId)
            GameCommon.Confirm(GameCommon.Format("ChangeServer_Tips", LanguageManager.GetValue(name)), () =>
            {
                Game.LastLoginServer = server;
                SdkPlugins.ChangeServer();
            }, "CommonPrompt");
    }

    static void LogOut()
    {
        // Guests are told where their captain is to be found again.
        if (SdkPlugins.currentLoginType == LoginType.Tourist)
            GameCommon.Confirm(LanguageManager.GetValue("GuestLogoutTitle"), Leave);
        else
            Leave();

        static void Leave()
        {
            RuntimePlugin.CallFunctionNoReturn("Logout");
            SdkPlugins.AccountLoginOut();
        }
    }

    /// <summary>
    /// Only asks or refuses; the outcome arrives later in QuitGuildResultCb.
    /// </summary>
    static void QuitGuild()
    {
        if (Avatar is not { IsInGuild: true } avatar)
            return;
        // A leader with 5 mates counted is refused, a leader with 1 is asked with the text for the
        // last member, and a plain member of 5 gets the usual question. If the guild data has not
        // come, the count matches neither case and the usual question is asked.
        if (avatar is { CurGuildPriority: Leader, myGuildInfo.mateCount: > 1 })
            GameCommon.Refuse("Guild_QuitPrompt");
        else
            GameCommon.Confirm(LanguageManager.GetValue(avatar.myGuildInfo?.mateCount == 1 ? "QuitGuildLast" : "QuitGuild"), AClientApis.OnQuitGuild, destroys: true);
    }

    void QuitGuildResultCb(bool succeeded)
    {
        if (succeeded)
        {
            GameCommon.Tell("Guild_QuitSuccess", TipsType.Reward);
            FaceBookAnalyticsaManager.LogGuild_LeaveEvent();
        }
        else
            GameCommon.Refuse("Guild_QuitPrompt");

        // Name and button are set again after either answer, from what the avatar holds by then.
        SetGuideName();
    }
}
