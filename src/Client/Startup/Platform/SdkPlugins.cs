using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using Client.Api;
using Engine.Assets;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>Signing in and paying through the platform that the game runs on.</summary>
public static partial class SdkPlugins
{
    const string LoginPrompt = "Login";
    const string LastLoginTypeKey = "LastLoginType";
    const string BindingKey = "AccountBinding";
    const string GuestKey = "ApplicationOpenIDKey";
    const string DeviceKey = "DeviceId";

    static readonly Dictionary<LoginType, SupportBase> loginSdkList = [];

    /// <summary>How the player signed in before this start.</summary>
    public static LoginType lastLogin { get; set; }

    public static LoginType currentLoginType { get; set; }
    public static LoginType currentBindType { get; set; }

    /// <summary>The next login binds an account instead of signing in.</summary>
    public static bool isLoginBind { get; set; }

    /// <summary>The player has asked to bind an account, which has not signed in yet.</summary>
    public static bool isBindWanted { get; set; }

    /// <summary>The player has asked to give the bound account up, and the server has not answered yet.</summary>
    public static bool isUnbinding { get; set; }

    /// <summary>The guest account of this device.</summary>
    public static string openUDID { get; private set; } = "";

    /// <summary>Names this device to the server, which lets a guest in from nowhere else.</summary>
    public static string deviceId { get; private set; } = "";

    /// <summary>Where the platform delivers messages to this device.</summary>
    public static string deviceToken { get; set; } = "";

    static Settings Store => PlayerPrefsManager.Store;

    /// <summary>Runs with every start of the game, also after the player signed out.</summary>
    public static void InitSdk()
    {
        RuntimePlugin.CallFunctionNoReturn("InitPlatform", "1", "1");
        lastLogin = currentLoginType = (LoginType)Store.GetInt(LastLoginTypeKey);
        isLoginBind = isBindWanted = isUnbinding = false;

        loginSdkList.Clear();
        loginSdkList[LoginType.FaceBook] = new StoreOnlySupport(LoginType.FaceBook);
        loginSdkList[LoginType.WeChatAndroid] = new TencentWXSupport();
        loginSdkList[LoginType.YYBQQ] = new TencentQQSupport();
        if (ChannelLogin is var own and not LoginType.AndroidBaseLogin)
            loginSdkList[own] = own == LoginType.Google ? new StoreOnlySupport(own) : new AndroidSupport(own);
        loginSdkList[LoginType.AndroidBaseLogin] = new AndroidSupport(LoginType.AndroidBaseLogin);

        Store.Found(static () =>
        {
            deviceId = Secret(DeviceKey, static () => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(24)));
            openUDID = Secret(GuestKey, static () =>
            {
                Store.Delete(BindingKey);
                return BitConverter.ToInt64(RandomNumberGenerator.GetBytes(8)).ToString(CultureInfo.InvariantCulture);
            });
        });
        GameMain.Instance.userName = openUDID;
    }

    /// <summary>The account of the store that this build is for.</summary>
    internal static LoginType ChannelLogin => GameMain.Instance.channel switch
    {
        Channel.Qihoo360 => LoginType.Qihoo360,
        Channel.BiliBili => LoginType.BiliBili,
        Channel.YiJie => LoginType.YiJie,
        Channel.XiaoMi => LoginType.XiaoMi,
        Channel.OPPO => LoginType.OPPO,
        Channel.Google => LoginType.Google,
        _ => LoginType.AndroidBaseLogin,
    };

    /// <summary>Starts the platform's sign-in. Its result arrives as a message, and never before this returns.</summary>
    public static void Login(LoginType _type, bool isBind)
    {
        Wait(10);
        if (loginSdkList.TryGetValue(_type, out var support))
            support.Login();
        isLoginBind = isBindWanted = isBind;
        if (isBind)
            currentBindType = _type;
        else
            currentLoginType = _type;
    }

    /// <summary>Makes the guest the one who signs in next.</summary>
    public static void TouristLogin()
    {
        currentLoginType = LoginType.Tourist;
        Wait(10);
        Remember(LoginType.Tourist);
    }

    /// <summary>Signs in as at the last start. False if the player has to choose.</summary>
    public static bool AutoLogin()
    {
        isLoginBind = false;
        if (lastLogin == LoginType.None)
            return false;
        currentLoginType = lastLogin;
        if (lastLogin == LoginType.Tourist)
        {
            TouristLogin();
            GameMain.Instance.SdkLogin();
            return true;
        }

        if (GetCurLoginType() is not { IsInitialize: true, IsLogin: true } support)
            return false;
        support.AutoLoginReadInfo();
        return true;
    }

    /// <summary>The platform knows the player; now the game's own server has to.</summary>
    public static void LoginSuccess(string id, string token, string parameter, string parameter2)
    {
        if (isLoginBind && !isBindWanted)
            return;
        Remember(currentLoginType);
        GameMain.Instance.SetData(id, token, parameter, parameter2);
        Wait(0);
        GameMain.Instance.SdkLogin();
    }

    /// <param name="message">For the player, if it is the key of a text.</param>
    public static void LoginFail(string message)
    {
        isBindWanted = false;
        NetPromptManager.Instance.RemoveConnectingPrompt(LoginPrompt);
        AOutput.LogError("The platform did not sign the player in");
        if (LanguageManager.isHasKey(message))
            GameCommon.Refuse(message);
        UIManager.Instance.GetUIScript<LoginPanel>()?.ShowLoginButtons();
    }

    public static void LoginOut()
    {
        ClearLoginState();
        (isLoginBind, currentBindType, lastLogin) = (false, LoginType.None, LoginType.None);
        GameMain.Instance.LoginOut();
    }

    /// <summary>Back to the choice of servers; the next start signs the same account in.</summary>
    public static void ChangeServer()
    {
        LeaveAccount();
        GameMain.Instance.LoginOut();
    }

    /// <summary>Leaves the account. A guest's stays known on this device, as nobody else could find it again.</summary>
    public static void AccountLoginOut()
    {
        LeaveAccount();
        LoginOut();
    }

    /// <summary>Gives up the guest account of this device: the next start makes a new one.</summary>
    public static void DeviceLoginOut()
    {
        Store.Delete(GuestKey);
        AccountLoginOut();
    }

    /// <summary>The next start does not sign in by itself.</summary>
    public static void ClearLoginState()
    {
        Store.Delete(LastLoginTypeKey);
        currentLoginType = LoginType.None;
    }

    public static bool IsIsInstal(LoginType type) => loginSdkList.TryGetValue(type, out var support) && support.IsInstal;

    public static bool IsInitialize() => GetCurLoginType() is { IsInitialize: true };

    public static bool IsLogin() => GetCurLoginType() is { IsLogin: true };

    public static LoginType CurrentLoaginType() => currentLoginType;

    public static SupportBase? GetCurLoginType() => loginSdkList.GetValueOrDefault(currentLoginType);

    /// <summary>The guest plays under a platform's account from now on.</summary>
    public static void BindingAccountSuccess(string clientToken)
    {
        Store.Set(BindingKey, (int)currentBindType);
        TakeBoundAccount(clientToken);
    }

    public static bool IsAccountBinding() => Store.Has(BindingKey);

    /// <summary>The bound account's <see cref="LoginType"/>, or -1.</summary>
    public static int GetAccountBinding() => Store.GetInt(BindingKey, -1);

    /// <summary>Asks the server to give the bound account up.</summary>
    public static void Unbind()
    {
        isUnbinding = true;
        AClientApis.OnAccountUnbind();
    }

    /// <summary>This device plays as a guest again.</summary>
    public static void CancelAccountBind(string guest)
    {
        LeaveAccount();
        Remember(LoginType.Tourist);
        Store.Delete(BindingKey);
        Store.SetSecret(GuestKey, guest);
        (isLoginBind, currentLoginType) = (false, LoginType.None);
        GameMain.Instance.LoginOut();
    }

    /// <summary>The account that was to be bound plays already: goes on with that one.</summary>
    public static void ChangeLoginInfo(string clientToken)
    {
        TakeBoundAccount(clientToken);
        GameMain.Instance.LoginOut();
    }

    public static void CopyTextToClipboard(string text) => RuntimePlugin.CallFunctionNoReturn("AddToClipBoard", text);

    static void TakeBoundAccount(string clientToken)
    {
        currentLoginType = currentBindType;
        Remember(currentBindType);
        if (currentBindType is LoginType.WeChatiOS or LoginType.WeChatAndroid or LoginType.WeChatiOS_F)
            Store.SetSecret(TencentWXSupport.RefreshTokenKey, clientToken);
    }

    static void LeaveAccount()
    {
        GetCurLoginType()?.LoginOut();
        loginSdkList.Clear();
        currentBindType = LoginType.None;
    }

    static void Remember(LoginType type) => Store.Set(LastLoginTypeKey, (int)type);

    static void Wait(float limit) => NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, limit);

    /// <summary>Whoever knows these names can play as the guest, so they are kept like passwords.</summary>
    static string Secret(string key, Func<string> create)
    {
        if (Store.GetSecret(key) is { Length: > 0 } known)
            return known;
        var created = create();
        Store.SetSecret(key, created);
        return created;
    }
}
