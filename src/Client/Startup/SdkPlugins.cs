namespace Client.Startup;

/// <summary>Signing in and paying through the platform that the game runs on.</summary>
public static partial class SdkPlugins
{
    /// <summary>Names this device to the server.</summary>
    public static string deviceId { get; set; } = "";

    /// <summary>The guest account of this device.</summary>
    public static string openUDID { get; set; } = "";

    public static string lastPaymentOrder { get; set; } = "";

    /// <summary>The next login binds an account instead of signing in.</summary>
    public static bool isLoginBind { get; set; }

    public static LoginType currentLoginType { get; set; }
    public static LoginType currentBindType { get; set; }
}
