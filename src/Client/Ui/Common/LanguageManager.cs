using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Visible texts by key, in the language of the player.</summary>
public static class LanguageManager
{
    public const int Chinese = 6;
    public const int English = 10;
    public const int TraditionalChinese = 41;

    // Built by the thread that loads the tables and replaced as a whole.
    static volatile Dictionary<string, string> languageList = [];

    /// <summary>Raised by the thread that changed the texts.</summary>
    public static event Action? Changed;

    public static int systemLanguage { get; set; } = English;

    /// <summary>Builds the texts and the banned words of the present language.</summary>
    public static void Initialize(GameTables tables)
    {
        var texts = new Dictionary<string, string>();
        foreach (var row in tables.Language)
        {
            if (string.IsNullOrEmpty(row.Key))
                continue;
            if (texts.ContainsKey(row.Key))
                AOutput.LogError($"Text {row.Key} exists twice");
            texts[row.Key] = Choose(row.Chinese, row.English, row.TraditionalChinese);
        }

        // An empty cell ends the list of banned words.
        WordFilter.s_filters =
        [
            .. tables.ShieldLanguage.Select(row => Choose(row.Chinese, row.English, row.Chinese))
                .TakeWhile(word => word != "")
                .Select(word => word.Replace(" ", ""))
                .Where(word => word != ""),
        ];
        languageList = texts;
        Changed?.Invoke();
    }

    /// <summary>Shows the running game in another language.</summary>
    public static void ChangeLanguage(int language)
    {
        systemLanguage = language;
        Initialize(GameTables.Current);
    }

    /// <summary>The text of a key; a missing key shows itself.</summary>
    public static string GetValue(string? key)
    {
        var texts = languageList;
        if (texts.Count == 0)
            return key ?? "";
        return string.IsNullOrEmpty(key) ? "" : texts.GetValueOrDefault(key, key).Replace("\\n", "\n");
    }

    public static bool isHasKey(string key) => languageList.ContainsKey(key);

    public static void ClearAll() => languageList = [];

    static string Choose(string? chinese, string? english, string? traditional) => systemLanguage switch
    {
        Chinese => chinese,
        English => english,
        TraditionalChinese => traditional,
        _ => "",
    } ?? "";
}
