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
            ("give 100001 5", "Players online: 1"),
            ("give 100001", "Word 3 is missing"),
            ("give 999999 1", "No item 999999"),
            ("level 12", "Players online: 1"),
            ("level high", "Word 2 has to be a number"),
            ("level 999", "There is no level 999"),
            ("push Energy 77", "Players online: 1"),
            ("push Nothing 1", "No value is called Nothing"),
            ("say The market opens", "Players online: 1"),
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
            ("status", "Players online: 1"),
            ("times", "times on"),
            ("times", "times off"),
            ("server 3", "There is no server 3"),
            ("server 2", "Server 2 from now on"),
            ("give 100001 5", "Players online: 0"),
            ("server 1", "Server 1 from now on"),
            ("Dance now", "There is no command Dance"),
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
