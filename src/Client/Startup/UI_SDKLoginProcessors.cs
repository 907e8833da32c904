/*
 * Runs the login screen from the choice of a server to the answer of the login. OnShow attaches
 * the listeners and starts Begin, which loads the server list, selects a server and then either
 * signs in automatically or shows the buttons that fit the channel. The account buttons pass
 * through MayLogin before they reach the platform or the game's own login, and OnLoginEvent takes
 * the result. The steps share curSelectServerInfo and the prompt named LoginPrompt, which marks a
 * login that is waiting.
 */
using Client.App;
using Client.Ui.Core;
using Engine.Motion;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup;

/// <summary>
/// The login screen: picks a server, signs the player in as at the last start, or offers the accounts that this build knows.
/// The avatar list closes it.
/// </summary>
public sealed partial class UI_SDKLoginProcessors : UIBase
{
    const string LoginPrompt = "Login";
    const string serverChina = "china";

    /// <summary>
    /// Null until OnSelectServer has found a server in the list. MayLogin and AutoLoginServer treat
    /// null like a closed server.
    /// </summary>
    ServerInfo? curSelectServerInfo;

    static GameMain Game => GameMain.Instance;

    /// <summary>
    /// The buttons that ShowOnly switches. enterGameButton is not among them, so ShowOnly neither
    /// shows nor hides it.
    /// </summary>
    Button[] AccountButtons => [facebooklogin, googlelogin, wechatlogin, qqlogin, appLogin, touristlogin, sdkLogin];

    protected override IReadOnlyDictionary<string, EventCallback> ListenModuleEvents() =>
        new Dictionary<string, EventCallback> { [CommonEvent.SelectServerEvent] = OnSelectServerEvent };

    protected override void Created()
    {
        base.Created();

        // Not a frame later: whoever is signed in by themselves never sees the choice.
        ShowOnly();
        choice.Active = false;
    }

    public override void OnInit()
    {
        versionText.Text = $"v{RuntimeCommon.Version}";
        proToggle.IsOn = Game.GetUserProtocolState;
        proToggle.Changed = accepted => Game.GetUserProtocolState = accepted;
        termsofservice.Clicked = () => ShowText("Login_TermsTitle", "Login_TermsText");
        privacypolicy.Clicked = () => ShowText("Login_PrivacyTitle", "Login_PrivacyText");
        credits.Clicked = () => ShowText("Credits_Title", "Credits_Faces", "Credits_Symbols", "Credits_Fonts", "Credits_Rest");
        closeButton.Clicked = () => userProtocolObject.Active = false;
        changeServerButton.Clicked = () => UIManager.Instance.OpenUIWindow(UITYPE.UI_SelectServer);

        facebooklogin.Clicked = () => Login(LoginType.FaceBook);
        googlelogin.Clicked = () => Login(LoginType.Google);
        appLogin.Clicked = () => Login(LoginType.Apple);
        qqlogin.Clicked = () => Login(LoginType.YYBQQ);
        wechatlogin.Clicked = () => Login(LoginType.WeChatAndroid);
        sdkLogin.Clicked = () => Login(SdkPlugins.ChannelLogin);
        touristlogin.Clicked = OnTouristLogin;
        enterGameButton.Clicked = OnEnterGameEvent;
    }

    public override void OnShow()
    {
        // The listeners are in place before Begin runs, because the sign-in that it may start is
        // answered through them.
        base.OnShow();
        Listen(UEvents.GateEvent, _ => Game.SdkLogin());
        Listen(UEvents.ServerDisconnectedEvent, _ => OnNoConnection());
        // The first value must be the result, or the cast throws. The fourth is the token, and
        // anything but a string there counts as empty.
        Listen(UEvents.LoginEvent, data => OnLoginEvent((LCLoginResult.EResult)data.eventValues![0]!, data.eventValues[3] as string ?? ""));
        Listen(UEvents.receiveServerPushedInform, data =>
        {
            // The front end answered, but has no server to play on.
            if (data.eventValues is [GCServerPushedInform.EType.Normal, ..])
                OnNoConnection();
        });

        if (Game.channel is Channel.AndroidTest or Channel.AppleUSA or Channel.AppleCHN or Channel.HuaWei or Channel.Qihoo360 or Channel.BiliBili or Channel.YiJie or Channel.XiaoMi or Channel.OPPO)
            SdkPlugins.lastLogin = SdkPlugins.ChannelLogin;
        Run(Begin());
    }

    /// <summary>Offers the accounts again after a login that came to nothing.</summary>
    public void ShowLoginButtons()
    {
        NetPromptManager.Instance.RemoveConnectingPrompt(LoginPrompt);
        ChangeLoginButtonState();
    }

    /// <summary>The platform has signed the player in and leaves the last step to them.</summary>
    public void RefreshLoginSuccess()
    {
        ShowOnly();
        choice.Active = enterGameButton.Node.Active = true;
    }

    IEnumerator<Wait> Begin()
    {
        // The order matters: OnSelectServer searches the downloaded list, and AutoLoginServer
        // judges the server that was found. If none was found, the automatic sign-in is skipped
        // and ChangeLoginButtonState runs instead.
        yield return Wait.For(Run(ServerDirectory.DownLoadServerList()));
        yield return Wait.For(Run(ServerDirectory.ChooseServer()));
        OnSelectServer(Game.curSelectServerId);
        AutoLoginServer();
    }

    void OnSelectServerEvent(ModuleEvent data)
    {
        // A choice made by hand brings up the buttons and starts no automatic sign-in. They are
        // worked out anew because on Apple's channels they depend on the server's district.
        Game.curSelectServerId = (string)data.sender![0]!;
        OnSelectServer(Game.curSelectServerId);
        ChangeLoginButtonState();
    }

    void OnSelectServer(string id)
    {
        // An id that is not in the list, or a list that is not there, leaves the address, the name
        // and the selected server as they were.
        if (Game.serverList?.list.FirstOrDefault(server => server.id == id) is not { } server)
        {
            AOutput.Log($"找不到Server信息，  id:{id}");
            return;
        }

        if (server.Address is { } address)
            (Game.ip, Game.port) = address;
        else
            AOutput.LogError($"{server.endpoint} is no address of a server");
        (Game.serverName, Game.serverInfo, curSelectServerInfo) = (server.name, server, server);
        serverName.Text = LanguageManager.GetValue(server.name);
        GameCommon.SetServerStatus(serverStateImage, server.status);
    }

    void AutoLoginServer()
    {
        // The order of the tests matters: AutoLogin already starts a sign-in at the platform, so
        // it is called only once the terms are accepted and the server is open. If it returns
        // false, the player chooses by hand.
        if (!Game.GetUserProtocolState || curSelectServerInfo is not { IsOpen: true } || !(Game.channel == Channel.TencentYYB ? YingYongBaoSDK.AutoLogin() : SdkPlugins.AutoLogin()))
        {
            ChangeLoginButtonState();
            return;
        }

        // OPPO keeps its button in reach while the automatic sign-in runs; on other channels the
        // whole choice stays hidden meanwhile.
        ShowOnly(Game.channel == Channel.OPPO ? [sdkLogin] : []);
        choice.Active = Game.channel == Channel.OPPO;

        // A late answer still completes the login.
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, 5, new(mErrorEvent: _ => ShowLoginButtons()));
    }

    void ChangeLoginButtonState()
    {
        choice.Active = true;
        // Without a server there is no district to decide by, so the buttons stay as they are,
        // which is hidden since Created.
        if (curSelectServerInfo is not { } server)
            return;
        // Apple's list is put together from parts. For a server of the district "China", with
        // WeChat reported as installed and Apple's login not, it holds touristlogin and
        // wechatlogin; another district adds facebooklogin between them.
        ShowOnly(Game.channel switch
        {
            Channel.Google => [touristlogin, googlelogin, facebooklogin],
            Channel.TapTap or Channel.TencentYYB => [qqlogin, wechatlogin],
            Channel.AppleUSA or Channel.AppleCHN =>
            [
                touristlogin,
                .. server.district.Equals(serverChina, StringComparison.OrdinalIgnoreCase) ? Array.Empty<Button>() : [facebooklogin],
                .. SdkPlugins.IsIsInstal(LoginType.WeChatAndroid) ? [wechatlogin] : Array.Empty<Button>(),
                .. SdkPlugins.IsIsInstal(LoginType.Apple) ? [appLogin] : Array.Empty<Button>(),
            ],
            _ => [sdkLogin],
        });
    }

    void ShowOnly(params Button[] shown)
    {
        foreach (var button in AccountButtons)
            button.Node.Active = shown.Contains(button);
    }

    void Login(LoginType type)
    {
        if (!MayLogin())
            return;
        // This store is told only whether QQ was chosen; its channel offers just the QQ and WeChat
        // buttons, so false means WeChat.
        if (Game.channel == Channel.TencentYYB)
            YingYongBaoSDK.Login(type == LoginType.YYBQQ);
        else
            SdkPlugins.Login(type, false);
    }

    void OnTouristLogin()
    {
        if (!MayLogin())
            return;
        // An earlier call may have left this true, and the guest login would then bind an account
        // instead of signing in.
        SdkPlugins.isLoginBind = false;
        SdkPlugins.TouristLogin();
        // Added before SdkLogin, so that a failure reported at once finds the prompt: while the
        // gateway is connected, OnNoConnection reacts only if it is there.
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, 10, new(mErrorEvent: _ => OnNoConnection()));
        Game.SdkLogin();
    }

    void OnEnterGameEvent()
    {
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt);
        Game.SdkLogin();
    }

    bool MayLogin()
    {
        // The server is tested first and only one reason is shown: a closed server with the terms
        // not accepted gives "ServerClosed".
        var refusal = curSelectServerInfo is not { IsOpen: true } ? "ServerClosed" : !Game.GetUserProtocolState ? "UserProtocolTip" : null;
        if (refusal is not null)
            UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(refusal), TipsType.Error);
        return refusal is null;
    }

    /// <summary>Platforms may sign in anew with fresh credentials; everybody else chooses again.</summary>
    void OnLoginEvent(LCLoginResult.EResult result, string token)
    {
        // Fetched before ClearLoginState, so that LoginFail below goes to the same login that was
        // just refused.
        var support = SdkPlugins.GetCurLoginType();
        if (result == LCLoginResult.EResult.Success)
            support?.LoginSuccess(token);
        // A login from another device ends here like a success, without the tip, the clearing and
        // the buttons of a refusal.
        if (result is LCLoginResult.EResult.Success or LCLoginResult.EResult.OtherDeviceLogined)
            return;
        UIManager.Instance.PushFunctionTip(LanguageManager.GetValue("Login_Refused"), TipsType.Error);
        SdkPlugins.ClearLoginState();
        ShowLoginButtons();
        // Stands last, since it may sign in anew: the clearing and the buttons above then cannot
        // undo what it starts.
        support?.LoginFail();
    }

    void OnNoConnection()
    {
        // Connected and with no login waiting, the event does not concern this screen. A lost
        // connection is reported even without a prompt, and a waiting login even while connected.
        if (AConnections.Instance.Gateway.connected && !NetPromptManager.Instance.HasConnectingPrompt(LoginPrompt))
            return;
        UIManager.Instance.PushFunctionTip(LanguageManager.GetValue("CommonConnectServerFail"), TipsType.Error);
        ShowLoginButtons();
    }

    /// <summary>
    /// The title and paragraphs are keys of translated texts. The four keys of the credits become
    /// four paragraphs with an empty line between them.
    /// </summary>
    void ShowText(string title, params string[] paragraphs)
    {
        protocolTitle.Text = LanguageManager.GetValue(title);
        protocolContent.Text = string.Join("\n\n", paragraphs.Select(LanguageManager.GetValue));
        userProtocolObject.Active = true;
        scrollRect.Position = Vector2.One;
    }
}
