namespace Client.Startup.Platform;

/// <summary>The store that signs players in by itself, through one of two platforms.</summary>
public static class YingYongBaoSDK
{
    const string Prompt = "YYB_LOGIN_RES";

    static string Platform => RuntimePlugin.CallFunctionReturnString("getPlatforms");

    public static void Receive(string message, string text)
    {
        if (message is not ("LoginSuccess" or "LoginFailed") && (message != "onActivityResult" || Platform != ""))
            return;
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        if (message == "LoginSuccess")
            PluginNotify.OnLoginSuccess(text);
    }

    public static void Login(bool isQQ)
    {
        if (isQQ)
            NetPromptManager.Instance.AddConnectingPrompt(Prompt);
        SdkPlugins.currentLoginType = isQQ ? LoginType.YingyongbaoQQ : LoginType.YYBWeChatAndroid;
        RuntimePlugin.CallFunctionNoReturn("login", isQQ ? "loginqq" : "loginwx");
    }

    /// <summary>Takes up the login that the store remembers. False if there is none.</summary>
    public static bool AutoLogin()
    {
        if (Platform is not { Length: > 0 } platform)
            return false;
        SdkPlugins.currentLoginType = platform == "QQ" ? LoginType.YingyongbaoQQ : LoginType.YYBWeChatAndroid;
        RuntimePlugin.CallFunctionNoReturn("letUserLogin");
        return true;
    }
}
