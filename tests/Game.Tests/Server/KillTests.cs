/*
 * Checks that whatever the server has told a player survives a sudden end of its process. Twenty
 * Fighters play against a real server, which is killed in the middle and started again on the same
 * folder. Each Fighter notes the amounts that are pushed to it during Fight and compares them with
 * what Return is told after the next start, so Return has to finish before Fight begins.
 */
using System.Globalization;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Testing;
using Xunit;

namespace Game.Tests.Server;

/// <summary>Ends a busy server without warning, again and again.</summary>
public sealed class KillTests : IDisposable
{
    /// <summary>
    /// The loop counts from 0 to 4, so there are five runs, each ending in a kill, and four returns
    /// that have something to compare.
    /// </summary>
    const int Kills = 4;

    readonly string folder = Directory.CreateTempSubdirectory("kills").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public async Task Everything_that_players_were_told_is_there_after_a_kill()
    {
        // The list is made once, because the Fighters carry their memory from one server to the
        // next.
        var players = Enumerable.Range(0, 20).Select(number => new Fighter($"sailor{number}")).ToList();
        for (var kill = 0; kill <= Kills; kill++)
        {
            using var server = new ServerProcess(folder, BuiltPackage.Folder);
            await Task.WhenAll(players.Select(player => player.Return(server.Port)));
            server.Type("push Energy 10000");
            var fights = players.Select(player => player.Fight()).ToList();
            // The wait grows from 300 to 1300 milliseconds, so the kills hit different moments of
            // the work.
            await Task.Delay(300 + 250 * kill, TestContext.Current.CancellationToken);
            server.Kill();
            // The broken links end the fights, and no Fighter still writes its notes when the next
            // Return reads them.
            await Task.WhenAll(fights);
        }

        // Without a win there would have been nothing to lose, and the test would have proved
        // nothing.
        Assert.All(players, player => Assert.True(player.Wins > 0));
    }

    /// <summary>Earns gold and things, and remembers how much of each the server has last told.</summary>
    sealed class Fighter(string name)
    {
        const int Stage = 100100;
        const string Gold = "Gold";

        /// <summary>
        /// Keys are item ids, and "Gold" for the gold; values are the latest totals told.
        /// </summary>
        readonly Dictionary<string, long> owned = [];
        LightClient? link;

        public int Wins { get; private set; }

        public async Task Return(int port)
        {
            // The notes are copied and emptied first, so that only what the new server says can
            // count.
            var before = new Dictionary<string, long>(owned);
            owned.Clear();
            link = new() { Pushed = Note };
            await link.Connect(port);
            await link.SignIn(name);

            // What a player has is pushed after the selection's answer and so before this one.
            await link.Ask(new CGHeartBeat());
            // More than before is allowed: the server may have saved a win and been killed before
            // it could tell of it.
            Assert.All(before, thing => Assert.True(owned.GetValueOrDefault(thing.Key) >= thing.Value, $"{name} had {thing.Value} of {thing.Key}"));
        }

        public async Task Fight()
        {
            try
            {
                while (true)
                {
                    await link!.Ask(new CGEnterLevelRequest { levelID = Stage });
                    var gold = owned[Gold];
                    await link.Ask(new CGLevelEndRequest { levelID = Stage, star = 3 });
                    // A win counts only when the gold has risen by the time of the answer.
                    Wins += owned[Gold] > gold ? 1 : 0;
                }
            }
            catch (IOException)
            {
                link!.Dispose();
            }
        }

        /// <summary>
        /// The server sends totals, not differences, so the old value is replaced.
        /// </summary>
        void Note(PacketBase packet)
        {
            if (packet is GCBagUpdateNotify bag)
                foreach (var item in bag.bags)
                    owned[item.itemID] = item.itemCount;
            if (packet is GCParamUpdateList list && list.lParamList.Find(value => ParamNameDefs.GetDef(value.paramHash) == Gold) is { } gold)
                owned[Gold] = long.Parse(gold.paramValue, CultureInfo.InvariantCulture);
        }
    }
}
