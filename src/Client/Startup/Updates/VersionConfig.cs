using System.Text.Json;

namespace Client.Startup.Updates;

/// <summary>What the game's makers tell every client before it plays.</summary>
/// <param name="commonCinfig">For all clients.</param>
/// <param name="configs">For one version each.</param>
public sealed record VersionConfig(CommonConifg? commonCinfig, IReadOnlyList<Config>? configs)
{
    /// <summary>Null for anything that is not a whole configuration, such as the page of a network that wants a login first.</summary>
    public static VersionConfig? Parse(byte[] text)
    {
        try
        {
            return JsonSerializer.Deserialize<VersionConfig>(text) is { commonCinfig: not null, configs: { } own } config && !own.Contains(null) ? config : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}

/// <param name="VersionCode">The newest client; older ones have to be replaced.</param>
/// <param name="DownLoadUrl">Where players get it.</param>
/// <param name="HttpPath">The resource server.</param>
public sealed record CommonConifg(string? VersionCode, string? DownLoadUrl, string? NoticeUrl, string? HttpPath);

/// <param name="NoticeUrl">Instead of the common one, as is <paramref name="HttpPath"/>.</param>
/// <param name="TestVersion">1 for builds that are not for players.</param>
public sealed record Config(string? VersionCode, string? NoticeUrl, string? HttpPath, string? ServerList, int TestVersion, string? ServerChannel);
