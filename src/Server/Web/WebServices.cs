using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Serialization;
using Microsoft.AspNetCore.Connections;
using Shared.Util;

namespace Server.Web;

/// <summary>
/// What a client asks before it plays: which version is current, which files have changed, which servers there are and what
/// is new. Files to be brought up to date lie in one folder and may change while the server runs. Players ask for the talk
/// about heroes here as well.
/// </summary>
public sealed class WebServices : IAsyncDisposable
{
    /// <summary>What clients fetch while people play lies there, and is no part of the update before the start.</summary>
    const string Later = "ReserveRes/";

    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(5);

    /// <summary>What cannot be looked into is left out: without a list nobody could play.</summary>
    internal static readonly EnumerationOptions Everything = new() { RecurseSubdirectories = true, AttributesToSkip = 0, IgnoreInaccessible = true };

    readonly WebApplication web;
    readonly LinkedList<ConnectionContext> links = [];
    readonly SemaphoreSlim listing = new(1);
    readonly Dictionary<string, ((long Length, DateTime Written) State, string Checksum)> checksums = [];
    readonly HashSet<string> unread = [];
    readonly AOutput log;

    /// <param name="worlds">The servers behind the list, by their ids.</param>
    public WebServices(WebSettings settings, IReadOnlyDictionary<string, GameServer> worlds, AOutput log)
    {
        this.log = log;

        // All other builders look for settings in the folder around, and watch it with everything below.
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.Services.AddRoutingCore();
        builder.WebHost.UseKestrelCore().ConfigureKestrel(server =>
        {
            server.ListenLocalhost(settings.Port, port => port.Use(next => link => Admit(link, next, settings.Links)));
            (server.Limits.KeepAliveTimeout, server.Limits.RequestHeadersTimeout) = (LongestSilence, LongestSilence);
        });
        builder.Services.AddSingleton<IHostLifetime, PartOfProcess>();
        web = builder.Build();

        var address = $"http://127.0.0.1:{settings.Port.ToString(CultureInfo.InvariantCulture)}";
        web.MapGet("/config", () => Results.Json(new VersionConfig(
            new(settings.Version, $"{address}/files", $"{address}/notice"),
            [new(settings.Version, $"{address}/servers")])));
        web.MapGet("/files/files.txt", () => FileList(settings.Updates));
        web.MapGet("/files/{**path}", (string path) => Find(settings.Updates, path) is { } file ? Results.File(file, "application/octet-stream") : Results.NotFound());
        web.MapGet("/servers", () => Results.Json(new ServerList("0", settings.Servers)));
        web.MapGet("/notice", (string? language) => Notice(settings.Notices, language ?? ""));
        HeroPages.Map(web, worlds);
        web.Start();
        log.log($"Web services on {address}");
    }

    public ValueTask DisposeAsync() => web.DisposeAsync();

    /// <summary>Clients ask as soon as they are there. So in a full house whoever came first makes room, and silent links keep nobody out.</summary>
    async Task Admit(ConnectionContext link, ConnectionDelegate serve, int most)
    {
        LinkedListNode<ConnectionContext> own;
        ConnectionContext? first = null;
        lock (links)
        {
            own = links.AddLast(link);
            if (links.Count > most)
            {
                first = links.First!.Value;
                links.RemoveFirst();
            }
        }

        first?.Abort();
        try
        {
            await serve(link);
        }
        finally
        {
            lock (links)
                if (own.List is not null)
                    links.Remove(own);
        }
    }

    /// <summary>By itself the host would take Ctrl+C as meant for the web services alone, and the server would live on.</summary>
    sealed class PartOfProcess : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }

    /// <summary>Files are read once for their checksum, and again only when they have changed.</summary>
    async Task<string> FileList(string folder)
    {
        if (!Directory.Exists(folder))
            return "";
        var list = new StringBuilder();

        // Whoever waits here holds no thread: the players' links need them as well.
        await listing.WaitAsync();
        try
        {
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", Everything).OrderBy(file => file.FullName, StringComparer.Ordinal))
            {
                var path = Path.GetRelativePath(folder, file.FullName).Replace('\\', '/');
                if (path.StartsWith(Later, StringComparison.Ordinal))
                    continue;
                try
                {
                    var state = (file.Length, file.LastWriteTimeUtc);
                    if (!checksums.TryGetValue(file.FullName, out var known) || known.State != state)
                    {
                        using var content = file.OpenRead();
                        checksums[file.FullName] = known = (state, Convert.ToHexStringLower(MD5.HashData(content)));
                    }

                    list.Append(CultureInfo.InvariantCulture, $"{path}={known.Checksum}={file.Length / 1024.0:0.###}\n");
                }
                catch (Exception error) when (error is IOException or UnauthorizedAccessException)
                {
                    if (unread.Add(path))
                        log.log($"Players do not get {path}: {error.Message}", ELogLevel.Error);
                }
            }
        }
        finally
        {
            listing.Release();
        }

        return list.ToString();
    }

    /// <summary>None for a path that leads out of the folder.</summary>
    static string? Find(string folder, string path)
    {
        var root = Path.GetFullPath(folder) + Path.DirectorySeparatorChar;
        var file = Path.GetFullPath(Path.Combine(root, path));
        return file.StartsWith(root, StringComparison.Ordinal) && File.Exists(file) ? file : null;
    }

    /// <summary>An announcement travels as Base64 of its text, whatever mark its editor has put before it. An empty answer means that there is none.</summary>
    static string Notice(string folder, string language)
    {
        var file = Path.Combine(folder, language.StartsWith("Chinese", StringComparison.Ordinal) ? "notice.zh.txt" : "notice.en.txt");
        return File.Exists(file) ? Convert.ToBase64String(Encoding.UTF8.GetBytes(File.ReadAllText(file).Trim())) : "";
    }

    sealed record VersionConfig([property: JsonPropertyName("commonCinfig")] CommonConfig Common, [property: JsonPropertyName("configs")] ClientConfig[] Clients);

    sealed record CommonConfig([property: JsonPropertyName("VersionCode")] string Version, [property: JsonPropertyName("HttpPath")] string Files, [property: JsonPropertyName("NoticeUrl")] string Notice);

    sealed record ClientConfig([property: JsonPropertyName("VersionCode")] string Version, [property: JsonPropertyName("ServerList")] string Servers);

    sealed record ServerList([property: JsonPropertyName("err")] string Error, [property: JsonPropertyName("list")] IReadOnlyList<ServerEntry> Servers);
}

/// <summary>A server that players can choose. All values are texts; the endpoint is an address, a colon and a port.</summary>
public sealed record ServerEntry(
    [property: JsonPropertyName("name")] string Name,
    [property: JsonPropertyName("id")] string Id,
    [property: JsonPropertyName("endpoint")] string Endpoint,
    [property: JsonPropertyName("tag")] string Tag = "",
    [property: JsonPropertyName("district")] string District = "Server_District_1",
    [property: JsonPropertyName("status")] string Status = "2");

public sealed record WebSettings(int Port, string Version, IReadOnlyList<ServerEntry> Servers)
{
    /// <summary>Files that clients bring up to date.</summary>
    public string Updates { get; init; } = "updates";

    /// <summary>Where the announcement of each language lies.</summary>
    public string Notices { get; init; } = "notices";

    /// <summary>The most links at a time.</summary>
    public int Links { get; init; } = 1000;
}
