using System.Globalization;
using Client.Api;
using Engine.Assets;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.App;

/// <summary>
/// What this device remembers: plain values, values of the avatar that is logged in, and the saved formations. Without an
/// avatar its values cannot be written and read as their defaults.
/// </summary>
public static class PlayerPrefsManager
{
    const int TeamSize = 6;

    /// <summary>In memory until the game hands over its own.</summary>
    public static Settings Store { get; set; } = new();

    static string? Avatar => AClientApis.myAvatar?.AvatarID;

    public static bool HasKey(string key) => Store.Has(key);
    public static int GetInt(string key, int back) => Store.GetInt(key, back);
    public static float GetFloat(string key, float back) => Store.GetFloat(key, back);
    public static string GetString(string key, string back) => Store.GetText(key, back);
    public static void SetInt(string key, int value) => Store.Set(key, value);
    public static void SetFloat(string key, float value) => Store.Set(key, value);
    public static void SetString(string key, string value) => Store.Set(key, value);
    public static void DeleteKey(string key) => Store.Delete(key);

    public static bool HasAvatarKey(string key) => AvatarKey(key) is { } own && HasKey(own);
    public static int GetAvatarInt(string key, int back) => AvatarKey(key) is { } own ? GetInt(own, back) : back;
    public static float GetAvatarFloat(string key, float back) => AvatarKey(key) is { } own ? GetFloat(own, back) : back;
    public static string GetAvatarString(string key, string back) => AvatarKey(key) is { } own ? GetString(own, back) : back;
    public static void SetAvatarInt(string key, int value) => With(AvatarKey(key), own => SetInt(own, value));
    public static void SetAvatarFloat(string key, float value) => With(AvatarKey(key), own => SetFloat(own, value));
    public static void SetAvatarString(string key, string value) => With(AvatarKey(key), own => SetString(own, value));

    /// <summary>For what must not be read by others who use this device.</summary>
    public static string GetAvatarSecret(string key) => AvatarKey(key) is { } own ? Store.GetSecret(own) : "";
    public static void SetAvatarSecret(string key, string value) => With(AvatarKey(key), own => Store.SetSecret(own, value));

    public static void DeleteAvatarKey(string key) => With(AvatarKey(key), DeleteKey);

    /// <param name="type">The battle mode; each has formations of its own.</param>
    /// <param name="index">The team, from 1.</param>
    /// <returns>A hero for each place; 0 for nobody.</returns>
    public static List<int> OnGetHeroQueue(string type, int index) =>
        GetAvatarString($"{type}HeroQueue", index) is { Length: > 0 } text ? [.. text.Split('|').Select(hero => typeParser.intParse(hero, 0))] : [.. new int[TeamSize]];

    public static void OnSetHeroQueue(string type, int index, IReadOnlyList<int> heros) => With(TeamKey($"{type}HeroQueue", index), key => SetString(key, Join('|', heros)));

    public static List<HeroSkillQueue> OnGetHeroesSkillsQueue(string type, int index) =>
        AAvatarCommon.StringToSkillQueue(GetAvatarString($"{type}SkillsQueue", index));

    public static void OnSetHeroesSkillQueue(IEnumerable<HeroSkillQueue> skillqueue, string type, int index) =>
        With(TeamKey($"{type}SkillsQueue", index), key => SetString(key, AAvatarCommon.HeroSkillQueueToString(skillqueue)));

    public static bool IsHeroesSkillsQueueEnabled(string type, int index) => TeamKey($"{type}QueueEnabled", index) is { } key && GetInt(key, 0) == 1;

    public static void SetHeroesSkillsQueueEnabled(string type, int index, bool state) => With(TeamKey($"{type}QueueEnabled", index), key => SetInt(key, state ? 1 : 0));

    public static int OnGetSuperSkillID(string type, int preset) => GetAvatarInt($"{type}SuperSkill", preset);

    public static void OnSetSuperSkillID(string type, int skillid) => SetAvatarInt($"{type}SuperSkill", skillid);

    public static List<int> OnGetCodition(string type) =>
        GetAvatarString($"{type}Codition", "") is { Length: > 0 } text ? [.. text.Split(',').Select(condition => typeParser.intParse(condition))] : [];

    public static void OnSetCodition(string type, IReadOnlyList<int> coditions) => SetAvatarString($"{type}Codition", Join(',', coditions));

    static string? AvatarKey(string key) => Avatar is { } avatar ? $"{key}:{avatar}" : null;

    static string? TeamKey(string key, int index) => AvatarKey(key) is { } own ? string.Create(CultureInfo.InvariantCulture, $"{own}:{index}") : null;

    static string GetAvatarString(string key, int index) => TeamKey(key, index) is { } own ? GetString(own, "") : "";

    static string Join(char separator, IEnumerable<int> numbers) => string.Join(separator, numbers.Select(number => number.ToString(CultureInfo.InvariantCulture)));

    static void With(string? key, Action<string> write)
    {
        if (key is not null)
            write(key);
    }
}
