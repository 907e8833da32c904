using Client.App;

namespace Client.Startup;

/// <summary>Signing in and paying through the platform that the game runs on.</summary>
public static partial class SdkPlugins
{
    const string GuestKey = "openUDID";

    /// <summary>Names this device to the server.</summary>
    public static string deviceId { get; set; } = "";

    /// <summary>The guest account of this device.</summary>
    public static string openUDID { get; set; } = "";

    public static string lastPaymentOrder { get; set; } = "";

    /// <summary>The next login binds an account instead of signing in.</summary>
    public static bool isLoginBind { get; set; }

    public static LoginType currentLoginType { get; set; }
    public static LoginType currentBindType { get; set; }

    /// <summary>Whoever knows a guest's name can play as that guest, so it is kept like a password.</summary>
    public static void InitSdk()
    {
        openUDID = PlayerPrefsManager.Store.GetSecret(GuestKey);
        if (openUDID == "")
            PlayerPrefsManager.Store.SetSecret(GuestKey, openUDID = Guid.NewGuid().ToString("N"));
        deviceId = openUDID;
        GameMain.Instance.userName = openUDID;
    }

    /// <summary>Starts the platform's sign-in; its result arrives through <see cref="GameMain.SetData"/>.</summary>
    public static void Login(LoginType _type, bool isBind) => (currentLoginType, isLoginBind) = (_type, isBind);

    /// <summary>Has the platform finish purchases that were interrupted.</summary>
    public static void SupplementOrder() => RuntimePlugin.CallFunctionNoReturn(nameof(SupplementOrder));

    public static void QueryRecharge() => RuntimePlugin.CallFunctionNoReturn(nameof(QueryRecharge));

    /// <summary>Tells the platform who plays.</summary>
    public static void SetRoleData() => RuntimePlugin.CallFunctionNoReturn(nameof(SetRoleData));
}
