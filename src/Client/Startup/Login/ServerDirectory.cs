using System.Diagnostics;
using System.Net.Sockets;
using Engine.Motion;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>Learns which servers there are, and which of them suits this player best.</summary>
static class ServerDirectory
{
    const string ServerRecommand = "recommand";
    const string ListPrompt = "LoadServerList";
    const string PingPrompt = "CheckRecommendServer";
    const float LongestPause = 16;
    const int MostPings = 50;

    static readonly TimeSpan PingLimit = TimeSpan.FromSeconds(2.1);

    static GameMain Game => GameMain.Instance;

    /// <summary>Asks until there is a list, with longer and longer pauses. Ends when whoever runs it is closed.</summary>
    public static IEnumerator<Wait> DownLoadServerList()
    {
        for (var pause = 1f; ; pause = Math.Min(pause * 2, LongestPause))
        {
            ServerList? received = null;
            var answered = false;
            NetPromptManager.Instance.AddConnectingPrompt(ListPrompt, 10);
            var download = new Download(Game.serverListUrl, (succeeded, body, _) => (received, answered) = (succeeded ? ServerList.Parse(body!) : null, true), Question(TimeZoneInfo.Local.GetUtcOffset(DateTimeOffset.UtcNow)));
            try
            {
                yield return Wait.Until(() => answered);
            }
            finally
            {
                download.Destroy();
                NetPromptManager.Instance.RemoveConnectingPrompt(ListPrompt);
            }

            if (received is not null)
            {
                Game.serverList = received;
                yield break;
            }

            GameCommon.Refuse("Login_ListFailed");
            yield return Wait.RealSeconds(pause);
        }
    }

    /// <summary>Puts the player's last server into <see cref="GameMain.curSelectServerId"/>, or else the one that is recommended or the nearest.</summary>
    public static IEnumerator<Wait> ChooseServer()
    {
        var servers = Game.serverList!.list;
        if (Game is { testVersion: true, channel: Channel.TencentYYB })
        {
            // That store's test builds never touch the servers of players.
            Game.curSelectServerId = servers.FirstOrDefault(static server => server.tag == "test")?.id ?? "";
            yield break;
        }

        if (servers.Any(server => server.id == Game.LastLoginServer))
        {
            Game.curSelectServerId = Game.LastLoginServer;
            yield break;
        }

        ServerInfo[] candidates = [.. servers.Where(server => server.tag == ServerRecommand)];
        if (candidates is [var only])
        {
            Game.curSelectServerId = only.id;
            yield break;
        }

        NetPromptManager.Instance.AddConnectingPrompt(PingPrompt);
        try
        {
            var pings = (candidates.Length > 0 ? candidates : servers).Where(static server => server.Address is not null).Take(MostPings)
                .Select(static server => (server.id, Time: Ping(server.Address!.Value.Host, typeParser.intParse(server.Address.Value.Port)))).ToList();
            yield return Wait.For(Task.WhenAll(pings.Select(static ping => ping.Time)));

            // Of equals the later one: with no answer at all there still is a choice.
            if (pings.Count > 0)
                Game.curSelectServerId = Enumerable.Reverse(pings).MinBy(static ping => ping.Time.Result).id;
        }
        finally
        {
            NetPromptManager.Instance.RemoveConnectingPrompt(PingPrompt);
        }
    }

    internal static Dictionary<string, string> Question(TimeSpan offset) => new()
    {
        ["type"] = Game.serverChannel,
        ["timezone"] = FormattableString.Invariant($"utc{offset.Hours:+0;-0;+0}"),
        ["language"] = Game.SystemLanguageName,
    };

    /// <summary>Milliseconds until the server lets somebody in; the largest number if it does not.</summary>
    static async Task<int> Ping(string host, int port)
    {
        using var limit = new CancellationTokenSource(PingLimit);
        using var client = new TcpClient();
        var start = Stopwatch.GetTimestamp();
        try
        {
            await client.ConnectAsync(host, port, limit.Token).ConfigureAwait(false);
            return (int)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        catch (Exception error) when (error is SocketException or OperationCanceledException or ArgumentException)
        {
            return int.MaxValue;
        }
    }
}
