using System.Text;
using Server.World;
using Shared.Tables;
using Shared.Util;

namespace Server.Commands;

/// <summary>What may stand on a guild's door.</summary>
static class GuildTexts
{
    /// <summary>In narrow letters; Chinese ones count twice.</summary>
    public const int ShortestName = InitValueDefs.ShortestGuildName, LongestName = InitValueDefs.LongestGuildName;

    /// <summary>In bytes.</summary>
    public const int LongestWelcome = InitValueDefs.GuildWelcomeLength, LongestNotice = InitValueDefs.GuildAnnounceLength;

    public static bool IsTooLong(string text, int bytes) => Encoding.UTF8.GetByteCount(text) > bytes;

    /// <summary>Without banned words of any language.</summary>
    /// <param name="gap">How many other characters may stand between two letters of a word.</param>
    public static bool IsClean(GameWorld world, string text, int gap = 1) => !WordFilter.filter(text, out _, gap, check_only: true, bTrim: false, "*", Banned(world));

    /// <summary>With stars in place of banned words.</summary>
    public static string Masked(GameWorld world, string text)
    {
        WordFilter.filter(text, out var masked, 1, check_only: false, bTrim: true, "*", Banned(world));
        return masked;
    }

    static string[] Banned(GameWorld world) =>
        [.. world.Rules.Tables.ShieldLanguage.SelectMany(static row => new[] { row.Chinese, row.English }).Select(static word => word.Replace(" ", "")).Where(static word => word.Length > 0)];
}
