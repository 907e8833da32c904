using Game.Tests.App;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Server;

public sealed class ServerConsoleTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("console").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public async Task Every_command_works_on_the_running_server()
    {
        using var server = new ServerProcess(folder, TestGame.Package);
        using var client = new LightClient();
        await client.Connect(server.Port);
        await client.SignIn("sailor");
        foreach (var (command, answer) in new[]
        {
            ("HELP", "give\tID COUNT"),
            ("?", "reload\tTABLE"),
            ("give 100001 5", "Done for 1 players"),
            ("give 100001", "Word 3 is missing"),
            ("give 999999 1", "No item 999999"),
            ("level 12", "Done for 1 players"),
            ("level high", "Word 2 has to be a number"),
            ("level 999", "There is no level 999"),
            ("push Energy 77", "Done for 1 players"),
            ("push Nothing 1", "No value is called Nothing"),
            ("say The market opens", "Done for 1 players"),
            ("clock 24", ":"),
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
            ("server 1", "Server 1 from now on"),
            ("Dance now", "Not registed cmd:dance"),
        })
        {
            server.Type(command);
            while (answer.Length > 0)
            {
                Assert.True(server.Said.TryTake(out var line, 10_000, TestContext.Current.CancellationToken), $"{command} does not say {answer}");
                if (line.Contains(answer, StringComparison.Ordinal))
                    break;
            }
        }

        // The player has gone on playing all the while.
        Assert.True((await client.Ask(new CGSellItemRequest { contentID = 100001, count = 15 })).gold > 0);
        server.Type("drop");
        await Assert.ThrowsAsync<IOException>(async () =>
        {
            while (true)
                await client.Ask(new CGHeartBeat());
        });
    }
}
