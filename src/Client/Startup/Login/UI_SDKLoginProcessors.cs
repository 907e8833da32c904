/*
 * Offers the ways to sign in that suit the build's channel and starts the one the player picks.
 * OnInit ties the account buttons to Login or OnTouristLogin, which both ask MayLogin first.
 * AutoLoginServer tries to sign in without a click, and ChangeLoginButtonState shows the channel's
 * buttons where that cannot start. Once the platform has signed the player in, RefreshLoginSuccess
 * swaps the account buttons for the enter button, which goes on to Game.SdkLogin.
 */
using Engine.Ui;
using Shared.Tables;

namespace Client.Startup.Login;

/// <summary>Signs the player in as at the last start, or offers the accounts that this build knows.</summary>
[Panel(UITYPE.UI_Login, "Game/UI/Login/UI_SDKLogin", Layer = UI_PRIORITY.MAIN, Back = 2)]
public sealed partial class UI_SDKLoginProcessors : LoginPanel
{
    protected override (Label Name, Image State) ServerBox => (serverName, serverStateImage);

    /// <summary>
    /// ShowOnly hides and shows just what is listed here, so a new account button must be added or
    /// it is passed by. The enter button is switched separately.
    /// </summary>
    Button[] AccountButtons => [facebooklogin, googlelogin, wechatlogin, qqlogin, appLogin, touristlogin, sdkLogin];

    public override void OnInit()
    {
        // Whoever is signed in by themselves never sees the choice.
        ShowOnly();
        choice.Active = false;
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
        // Set before the base shows the panel, so that whatever the base starts already finds the
        // channel's own login as the last one.
        if (Game.channel is Channel.AndroidTest or Channel.AppleUSA or Channel.AppleCHN or Channel.HuaWei or Channel.Qihoo360 or Channel.BiliBili or Channel.YiJie or Channel.XiaoMi or Channel.OPPO)
            SdkPlugins.lastLogin = SdkPlugins.ChannelLogin;
        base.OnShow();
    }

    /// <summary>The platform has signed the player in and leaves the last step to them.</summary>
    public void RefreshLoginSuccess()
    {
        ShowOnly();
        choice.Active = enterGameButton.Node.Active = true;
    }

    protected override void OnGateEvent() => Game.SdkLogin();

    protected override void AutoLoginServer()
    {
        // Checked from left to right: without accepted terms or an open server the platform is not
        // asked at all. A missing server counts as closed.
        if (!Game.GetUserProtocolState || curSelectServerInfo is not { IsOpen: true } || !(Game.channel == Channel.TencentYYB ? YingYongBaoSDK.AutoLogin() : SdkPlugins.AutoLogin()))
        {
            ChangeLoginButtonState();
            return;
        }

        ShowOnly(Game.channel == Channel.OPPO ? [sdkLogin] : []);
        choice.Active = Game.channel == Channel.OPPO;

        // A late answer still completes the login.
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, 5, new(mErrorEvent: _ => ShowLoginButtons()));
    }

    protected override void ChangeLoginButtonState()
    {
        choice.Active = true;
        if (curSelectServerInfo is not { } server)
            return;
        // On Google and Apple guests are always offered, while the other buttons depend on
        // IsIsInstal. On Apple, Facebook also needs a server outside China: installed but with a
        // server in China, it stays hidden. A channel not named here gets sdkLogin alone.
        ShowOnly(Game.channel switch
        {
            Channel.Google =>
            [
                touristlogin,
                .. SdkPlugins.IsIsInstal(LoginType.Google) ? [googlelogin] : Array.Empty<Button>(),
                .. SdkPlugins.IsIsInstal(LoginType.FaceBook) ? [facebooklogin] : Array.Empty<Button>(),
            ],
            Channel.TapTap or Channel.TencentYYB => [qqlogin, wechatlogin],
            Channel.AppleUSA or Channel.AppleCHN =>
            [
                touristlogin,
                .. !server.IsInChina && SdkPlugins.IsIsInstal(LoginType.FaceBook) ? [facebooklogin] : Array.Empty<Button>(),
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
        // ChangeLoginButtonState offers only QQ and WeChat on this channel, so false stands for
        // WeChat.
        if (Game.channel == Channel.TencentYYB)
            YingYongBaoSDK.Login(type == LoginType.YYBQQ);
        else
            SdkPlugins.Login(type, false);
    }

    /// <summary>
    /// Login stops after calling the platform; this goes straight on to Game.SdkLogin without
    /// waiting for RefreshLoginSuccess.
    /// </summary>
    void OnTouristLogin()
    {
        if (!MayLogin())
            return;
        SdkPlugins.isLoginBind = false;
        SdkPlugins.TouristLogin();
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, 10, new(mErrorEvent: _ => GiveUp()));
        Game.SdkLogin();
    }

    void OnEnterGameEvent()
    {
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt);
        Game.SdkLogin();
    }

    bool MayLogin()
    {
        // The server comes first: if it is closed and the terms are not accepted either, the
        // player hears only of the server. Null means nothing stands in the way.
        var refusal = curSelectServerInfo is not { IsOpen: true } ? "ServerClosed" : !Game.GetUserProtocolState ? "UserProtocolTip" : null;
        if (refusal is not null)
            GameCommon.Refuse(refusal);
        return refusal is null;
    }

    /// <summary>
    /// Takes language keys, not finished texts. Terms, privacy and credits share one window, so it
    /// is scrolled back to its start for each.
    /// </summary>
    void ShowText(string title, params string[] paragraphs)
    {
        protocolTitle.Text = LanguageManager.GetValue(title);
        protocolContent.Text = string.Join("\n\n", paragraphs.Select(LanguageManager.GetValue));
        userProtocolObject.Active = true;
        scrollRect.ToStart();
    }
}
