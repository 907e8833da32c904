namespace Client.Startup.Login;

/// <summary>How one kind of account signs in. Kinds that the platform has nothing for keep what is here.</summary>
public abstract class SupportBase(LoginType loginType)
{
    public LoginType loginType { get; } = loginType;

    public virtual bool IsInitialize => true;

    /// <summary>The app that the account belongs to is on this device.</summary>
    public virtual bool IsInstal => true;

    /// <summary>An earlier login can be taken up again.</summary>
    public virtual bool IsLogin => false;

    public virtual void Login() { }

    public virtual void LoginOut() { }

    /// <summary>Takes up the earlier login.</summary>
    public virtual void AutoLoginReadInfo() { }

    /// <summary>The server accepted the login.</summary>
    /// <param name="token">With which the account can sign in again.</param>
    public virtual void LoginSuccess(string token) { }

    /// <summary>The server refused the login.</summary>
    public virtual void LoginFail() { }
}

/// <summary>The store's own account, for every store that has one.</summary>
public sealed class AndroidSupport(LoginType loginType) : SupportBase(loginType)
{
    public override bool IsLogin => IsInstal;

    public override void Login() => RuntimePlugin.CallFunctionNoReturn("Login");

    public override void AutoLoginReadInfo() => Login();

    public override void LoginFail() => Login();
}

public sealed class TencentQQSupport() : SupportBase(LoginType.TencentQQ)
{
    public override bool IsLogin => IsInstal && RuntimePlugin.CallFunctionReturnBool("IsCanAutoLogin", "qq");

    public override void Login() => RuntimePlugin.CallFunctionNoReturn("Login", "qq");

    public override void AutoLoginReadInfo() =>
        SdkPlugins.LoginSuccess("", RuntimePlugin.CallFunctionReturnString("GetCacheOpenID"), RuntimePlugin.CallFunctionReturnString("GetCacheToken"), "");

    public override void LoginFail() => Login();
}

public sealed class TencentWXSupport() : SupportBase(LoginType.WeChatAndroid)
{
    /// <summary>What signs the account in again. Kept like a password.</summary>
    public const string RefreshTokenKey = "RefreshTokenKey";

    static string Token => PlayerPrefsManager.Store.GetSecret(RefreshTokenKey);

    public override bool IsInstal => RuntimePlugin.CallFunctionReturnBool("IsInstalled");

    public override bool IsLogin => IsInstal && Token != "";

    public override void Login()
    {
        if (IsInstal)
        {
            RuntimePlugin.CallFunctionNoReturn("ReqLogin");
            return;
        }

        WebPage.Open(LanguageManager.GetValue("OpenURL_WeChat"));
        SdkPlugins.LoginFail("");
    }

    public override void LoginOut() => PlayerPrefsManager.DeleteKey(RefreshTokenKey);

    public override void AutoLoginReadInfo()
    {
        if (Token is { Length: > 0 } token)
            SdkPlugins.LoginSuccess("", token, "", "");
    }

    public override void LoginSuccess(string token)
    {
        if (token != "")
            PlayerPrefsManager.Store.SetSecret(RefreshTokenKey, token);
    }

    public override void LoginFail()
    {
        LoginOut();
        Login();
    }
}

/// <summary>Accounts that only stores of phones can open. A platform without them says so, and nobody is offered any.</summary>
public sealed class StoreOnlySupport(LoginType loginType) : SupportBase(loginType)
{
    public override bool IsInstal => RuntimePlugin.CallFunctionReturnBool("IsInstalled", loginType.ToString());

    public override void Login() => RuntimePlugin.CallFunctionNoReturn("Login");
}
