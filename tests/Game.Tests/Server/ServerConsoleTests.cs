/*
 * Starts the built server as a ServerProcess on a temporary world folder and checks it from
 * outside: by the lines it says to typed commands, over HTTP, and through a LightClient on its
 * game port. The using declarations stop server and client at the end of a test, before Dispose
 * deletes the folder beneath them. The long command test is a script in a fixed order, in which
 * later rows rely on what earlier ones switched.
 */
using System.Collections.Concurrent;
using Game.Tests.App;
using Shared.Net.Packets;
using Testing;
using Tools;
using Xunit;

namespace Game.Tests.Server;

public sealed class ServerConsoleTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so no test finds the world of another here.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("console").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_second_server_does_not_touch_the_same_worlds()
    {
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        Assert.Throws<InvalidOperationException>(() => new ServerProcess(folder, BuiltPackage.Folder));
    }

    [Fact]
    public void The_local_game_finds_a_server_on_ports_of_its_own()
    {
        // Nothing may be found before the start, or the match below would not prove that the
        // address comes from the running server.
        Assert.Null(LocalGame.FindAddress(folder));
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        Assert.Equal(server.Config, LocalGame.FindAddress(folder));
    }

    [Fact]
    public async Task Clients_are_told_the_version_of_the_package_and_all_updates_that_can_be_read()
    {
        var assets = Directory.CreateDirectory(Path.Combine(folder, "package", "assets")).FullName;
        // The package has the built tables but a version file of its own, so 1.2.3 can only come
        // from there. The line break after it must not reach the answer.
        Directory.CreateSymbolicLink(Path.Combine(assets, "tables"), Path.Combine(BuiltPackage.Folder, "assets", "tables"));
        await File.WriteAllTextAsync(Path.Combine(assets, "version.txt"), "1.2.3\n", TestContext.Current.CancellationToken);
        var updates = Directory.CreateDirectory(Path.Combine(folder, "updates")).FullName;
        // A link to nothing shows up in the folder but cannot be read. The list has to start with
        // there.txt, so an entry for gone.txt ahead of it fails the test.
        File.CreateSymbolicLink(Path.Combine(updates, "gone.txt"), Path.Combine(updates, "nothing"));
        await File.WriteAllTextAsync(Path.Combine(updates, "there.txt"), "", TestContext.Current.CancellationToken);
        using var server = new ServerProcess(folder, Path.Combine(folder, "package"));
        using var web = new HttpClient();
        Assert.Contains("\"VersionCode\":\"1.2.3\"", await web.GetStringAsync(server.Config, TestContext.Current.CancellationToken), StringComparison.Ordinal);
        Assert.StartsWith("there.txt=", await web.GetStringAsync(server.Config.Replace("config", "files/files.txt"), TestContext.Current.CancellationToken), StringComparison.Ordinal);
    }

    [Fact]
    public async Task Every_command_works_on_the_running_server()
    {
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        using var client = new LightClient();
        await client.Connect(server.Port);
        await client.SignIn("sailor");
        var times = new ConcurrentBag<long>();
        // Dividing by 86400, the seconds of a day, turns times of one day into the same number.
        // Other packets add 0, which is filtered out below.
        client.Pushed = packet => times.Add(packet is GCEnterGameResult news ? news.serverTime / 86400 : 0);
        // The order matters: the second "fail" undoes the first, "sizes" must be on before "say
        // Hello" reports a size, and after "server 2" the same gift reaches 0 players.
        foreach (var (command, answer) in new[]
        {
            ("HELP", "give\tID COUNT"),
            ("?", "reload\tTABLE"),
            ("give 100001 5", "Done for 1 players"),
            ("give 100001", "Word 3 is missing"),
            ("give 999999 1", "No item 999999"),
            ("give 100001 -5", "Word 3 has to be 1 or more"),
            ("level 12", "Done for 1 players"),
            ("level high", "Word 2 has to be a number"),
            ("level 999", "There is no level 999"),
            ("level 101", "There is no level 101"),
            ("deed 99 1", "There is no deed 99"),
            ("push Energy 77", "Done for 1 players"),
            ("push Nothing 1", "No value is called Nothing"),
            ("push Level 5", "No value is called Level"), // has the key of another one
            ("push Energy full", "Word 3 has to be a number"),
            ("say", "Word 2 is missing"),
            ("say The market opens", "Done for 1 players"),
            ("clock 24", ":"),
            ("clock 999999999", "The game's time does not go that far"),
            ("lag 0", ""),
            ("fail cgsellitemrequest", "CGSellItemRequest fails"),
            ("fail CGSellItemRequest", "CGSellItemRequest works"),
            ("fail Everything", "No command is called Everything"),
            ("reload HeroBase", "HeroBase reload success."),
            ("ipport", $"127.0.0.1:{server.Port}"),
            ("clr", ""),
            ("sizes", "sizes on"),
            ("say Hello", "MGMasterOperationInform packet size"),
            ("status", "1 players"),
            ("times", "times on"),
            ("times", "times off"),
            ("server 3", "There are 2 servers"),
            ("server 2", "Server 2 from now on"),
            ("give 100001 5", "Done for 0 players"),
            ("give 100001", "Word 3 is missing"),
            ("clock 24", ":"),
            ("server 1", "Server 1 from now on"),
            ("Dance now", "Not registed cmd:dance"),
        })
        {
            server.Type(command);
            // Lines are taken until one contains the answer, so other output in between does no
            // harm. An empty answer waits for nothing, and whatever that command says is skipped
            // by the next row.
            while (answer.Length > 0)
            {
                Assert.True(server.Said.TryTake(out var line, 10_000, TestContext.Current.CancellationToken), $"{command} does not say {answer}");
                if (line.Contains(answer, StringComparison.Ordinal))
                    break;
            }
        }

        // The player has gone on playing all the while, and goes by the clock that was set from the other server.
        Assert.True((await client.Ask(new CGSellItemRequest { contentID = 100001, count = 15 })).gold > 0);
        // Two different days must have been pushed, as "clock 24" was typed once for each server.
        // Heartbeats go on until then, for ten seconds at most.
        for (var end = Environment.TickCount64 + 10_000; times.Where(static time => time > 0).Distinct().Count() < 2; await client.Ask(new CGHeartBeat()))
            Assert.True(Environment.TickCount64 < end, "The clock was not told");
        server.Type("drop");
        // Some heartbeats may still be answered before the connection closes, so the loop asks
        // until one fails.
        await Assert.ThrowsAsync<IOException>(async () =>
        {
            while (true)
                await client.Ask(new CGHeartBeat());
        });
    }
}
