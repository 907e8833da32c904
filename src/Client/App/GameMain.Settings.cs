using Engine.Assets;

namespace Client.App;

public sealed partial class GameMain
{
    const string UserProtocolKey = "UserProtocolKey";

    /// <summary>What the system calls the languages that it numbers.</summary>
    static readonly Dictionary<int, string> Languages = new() { [6] = "Chinese", [10] = "English", [40] = "ChineseSimplified", [41] = "ChineseTraditional" };

    static Settings Store => PlayerPrefsManager.Store;

    /// <summary>The player has agreed to the terms, or was never asked.</summary>
    public bool GetUserProtocolState
    {
        get => Store.GetInt(UserProtocolKey, 1) == 1;
        set => Store.Set(UserProtocolKey, value ? 1 : 0);
    }

    public string LastLoginServer
    {
        get => Store.GetText("LastLoginServerIndexKey");
        set => Keep("LastLoginServerIndexKey", value);
    }

    /// <summary>Of the chosen server; nothing without one.</summary>
    public string LastLoginAvatarId
    {
        get => serverInfo is { id: var server } ? Store.GetText($"LastLoginAvatarIdKey{server}") : "";
        set
        {
            if (serverInfo is { id: var server })
                Keep($"LastLoginAvatarIdKey{server}", value);
        }
    }

    public string IsAutoLoginAvatar
    {
        get => serverInfo is { id: var server } ? Store.GetText($"IsAutoLoginKey{server}") : "";
        set
        {
            if (serverInfo is { id: var server })
                Store.Set($"IsAutoLoginKey{server}", value);
        }
    }

    /// <summary>The language's number; -1 until one was chosen that the game knows.</summary>
    public int SystemLanguage
    {
        get => Store.GetInt("SystemLanguage", -1) is var language && Languages.ContainsKey(language) ? language : -1;
        set
        {
            if (value >= 0)
                Store.Set("SystemLanguage", value);
        }
    }

    public string SystemLanguageName => Languages.GetValueOrDefault(SystemLanguage) ?? SystemLanguage.ToString(System.Globalization.CultureInfo.InvariantCulture);

    static void Keep(string key, string value)
    {
        if (value != "")
            Store.Set(key, value);
    }
}
