using Engine.Ui;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Startup.Login;

/// <summary>Lets a guest tie their progress to an account of a platform, and untie it again.</summary>
[Panel(UITYPE.UI_LinkAccountPanel, "Game/UI/LinkAccount/UI_LinkAccount", Layer = UI_PRIORITY.SYSTEMPROMPT, Back = 2)]
public sealed partial class UI_LinkAccountProcessors : UIBase
{
    /// <summary>A platform's button, what it says, how it signs in and the kinds of login that are the same account.</summary>
    sealed record Platform(Button Button, Label Name, string Tie, string Untie, LoginType Type, params LoginType[] Kinds);

    Platform[] platforms = [];

    static bool IsGoogle => GameMain.Instance.channel == Channel.Google;

    static bool IsChina => GameMain.Instance.serverInfo is { IsInChina: true };

    /// <summary>There is an account here that a guest can tie their progress to.</summary>
    public static bool IsOffered => IsOfferedFor(LoginType.FaceBook) || IsOfferedFor(LoginType.Google) || IsOfferedFor(LoginType.WeChatAndroid) || IsOfferedFor(LoginType.YYBQQ);

    /// <summary>The account that is tied already; None for a guest.</summary>
    LoginType bindType;

    /// <summary>The play-time limit sent the player here.</summary>
    public bool completeActive { get; set; }

    public override void OnInit()
    {
        platforms =
        [
            new(facebookButton, facebookLogin, "Login_FacebookLogin", "Login_CancelFaceBook", LoginType.FaceBook, LoginType.FaceBook),
            new(googleButton, googleLogin, "Login_GoogleLogin", "Login_CancelGoogle", LoginType.Google, LoginType.Google),
            new(wechatButton, wechatLogin, "Login_WeChatLogin", "Login_CancelWeChat", LoginType.WeChatAndroid, LoginType.WeChatAndroid, LoginType.WeChatiOS, LoginType.WeChatiOS_F),
            new(qqButton, qqLogin, "Login_QQLogin", "Login_CancelQQ", LoginType.YYBQQ, LoginType.YYBQQ, LoginType.TencentQQ, LoginType.YingyongbaoQQ),
        ];
        foreach (var platform in platforms)
            platform.Button.Clicked = () => Choose(platform);
        closeButton.Clicked = Leave;
        serviceButton.Clicked = () => ShowService(true);
        serviceCloseButton.Clicked = () => ShowService(false);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<AccountBindEvent>(answer => OnAccountBindEvent(answer.eResult));

        foreach (var platform in platforms)
            platform.Button.Node.Active = IsOfferedFor(platform.Type);
        UpdateLoginButtonState();
    }

    static bool IsOfferedFor(LoginType type) => SdkPlugins.IsIsInstal(type) && type switch
    {
        LoginType.FaceBook => IsGoogle && !IsChina,
        LoginType.Google => IsGoogle,
        LoginType.YYBQQ => !IsGoogle && IsChina,
        _ => true,
    };

    /// <summary>A guest may choose any account. Whoever has one can only give that one up.</summary>
    void UpdateLoginButtonState()
    {
        bindType = SdkPlugins.IsAccountBinding() ? (LoginType)SdkPlugins.GetAccountBinding()
            : SdkPlugins.currentLoginType == LoginType.Tourist ? LoginType.None : SdkPlugins.currentLoginType;
        foreach (var platform in platforms)
        {
            var isTied = platform.Kinds.Contains(bindType);
            platform.Name.Text = LanguageManager.GetValue(isTied ? platform.Untie : platform.Tie);
            if (isTied || bindType == LoginType.None)
                GameCommon.SetImageNormalChild(platform.Button.Node, on: true);
            else
                GameCommon.SetImageGrayChild(platform.Button.Node, off: true);
        }
    }

    void Choose(Platform platform)
    {
        if (platform.Kinds.Contains(bindType))
            GameCommon.Confirm(LanguageManager.GetValue("Loing_CancelSignOutGame"), SdkPlugins.Unbind, destroys: true, onTop: true);
        else
            SdkPlugins.Login(platform.Type, isBind: true);
    }

    /// <summary>The login processor has told the player and stored the account already.</summary>
    void OnAccountBindEvent(GCBindResult.EResult result)
    {
        if (result != GCBindResult.EResult.Success)
            return;
        if (completeActive || !PreventionIndulgeManager.Instance.IsPreventionIndulge())
            Leave();
        else
            UpdateLoginButtonState();
    }

    /// <summary>The way that brought the player here goes on. It does not where the game takes the panel down.</summary>
    void Leave()
    {
        CloseUI();
        if (SdkPlugins.currentLoginType == LoginType.Tourist || PreventionIndulgeManager.Instance.IsPreventionIndulge())
        {
            if (GameMain.Instance.isNewAccount)
                GameMain.Instance.StartCartoon();
        }
        else if (completeActive)
        {
            PreventionIndulgeManager.Instance.StartPreventionIndulge(isLock: false);
        }
    }

    void ShowService(bool isShown)
    {
        (linkAccountPanel.Node.Active, serviceTextPanel.Active) = (!isShown, isShown);
        if (!isShown)
            agreeToggle.IsOn = false;
    }
}
