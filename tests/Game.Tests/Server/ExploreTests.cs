/*
 * Plays out an isle of cells through server requests: a won fight opens a cell, heroes settle
 * there to gather or to hold a ranked place, and their yield is claimed after the clock has moved.
 * Open and Settle send the requests, while Conquer writes an opened cell and strong heroes
 * straight into the player. xUnit makes a new instance for each test, so no two tests share a
 * TestWorld.
 */
using Server.Commands;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EResult = Shared.Net.Packets.GCExploreSetHeroesResult.EResult;

namespace Game.Tests.Server;

public sealed class ExploreTests : IDisposable
{
    readonly TestWorld game = new();

    public ExploreTests()
    {
        Neighbours.Settle(game.World);
        game.World.Change(game.Session, static player => player.SetLevel(15));
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Sends all heroes and reports the fight as won. No answer is checked here, so a refusal shows
    /// only in what the player holds afterwards.
    /// </summary>
    void Open(ZOR_Data_ExploreData cell)
    {
        game.Session.Ask(new CGExploreEnterBattleRequest { exploreID = cell.ID, lHeroes = [.. game.Player.Heroes.Keys] });
        game.Session.Ask(new CGExploreEndBattleRequest { exploreID = cell.ID, bThrough = true });
    }

    /// <summary>
    /// Type 0 only gathers; type 1 takes a ranked place, and a rank above 0 names the place to
    /// fight for. Heroes 7 and 9 give the queue text "7:1:0:1,9:1:0:1". Without heroes, the team
    /// that is already settled attacks.
    /// </summary>
    EResult Settle(int cell, int type, int rank = 0, params int[] heroes)
    {
        game.Session.Ask(new CGExploreSetHeroesRequest
        {
            exploreID = cell, type = type, targetRank = rank, lHeroes = [.. heroes], heroesSkillsQueue = string.Join(',', heroes.Select(static hero => $"{hero}:1:0:1")), IsHeroesSkillsQueueEnabled = true,
        });
        return game.Session.Last<GCExploreSetHeroesResult>().eResult;
    }

    /// <summary>The isle is open to a player whom nobody there can beat.</summary>
    void Conquer(int cell) => game.World.Change(game.Session, player =>
    {
        player.SetLevel(75);
        // Takes the place of the fight that Open would play; without it Settle is answered with
        // NotThrough.
        player.Explored.Put(new() { dataID = cell, isThrough = 1 });
        foreach (var hero in player.Heroes.Values)
        {
            hero.OnSetLevel(75);
            hero.Star = 8;
        }
    });

    [Fact]
    public void Cells_open_from_one_to_the_next_and_are_gathered_from_once()
    {
        var start = game.Tables.ExploreData.First(cell => cell.start != 0);
        var (beside, far) = (game.Tables.ExploreData.GetElement(start.ID - 1)!, game.Tables.ExploreData.GetElement(start.ID + 20)!);
        var points = game.Avatar.ExplorePoint;
        Open(far);
        Open(beside);
        // Far has no open cell next to it, and beside gets one only once start is through.
        Assert.Empty(game.Player.Explored.All);

        // Who hears nothing of a fight that was to begin asks once more.
        game.Session.Ask(new CGExploreEnterBattleRequest { exploreID = start.ID, lHeroes = [.. game.Player.Heroes.Keys] });
        Open(start);
        Open(start);
        Open(beside);
        // Start was entered three times and beside once more, yet only two points are gone:
        // neither asking again nor fighting for an open cell costs another one.
        Assert.Equal((2, points - 2), (game.Player.Explored.All.Count, game.Avatar.ExplorePoint));

        var heroes = game.Player.Heroes.Keys.ToArray();
        var rich = new[] { start, beside }.First(cell => cell.resource1 > 0);
        var poor = new[] { start, beside }.First(cell => cell.resource1 <= 0);
        Assert.Equal((EResult.NoResources, EResult.NotThrough), (Settle(poor.ID, 0, 0, heroes), Settle(far.ID, 0, 0, heroes)));
        Assert.Equal((EResult.Success, EResult.Explored), (Settle(rich.ID, 0, 0, heroes), Settle(rich.ID, 0, 0, heroes)));
        game.GoTo(TestWorld.Start.AddHours(13));
        var before = game.Player.Owned(rich.resource1);
        for (var claims = 0; claims < 2; claims++)
            game.Session.Ask(new CGExploreGatherResourceRequest { exploreID = rich.ID });
        // At least the share of places that the heroes fill must arrive, at most a full store. Say
        // 3 heroes on 6 places with a maximum of 100: between 50 and 100.
        Assert.InRange(game.Player.Owned(rich.resource1) - before, rich.resourceMaxCount1 * heroes.Length / rich.minerMaxCount, rich.resourceMaxCount1);
        Assert.Empty(game.Session.Last<GCExploreGatherResourceResult>().lResources);
    }

    [Fact]
    public void Who_beats_a_holder_gets_the_better_place()
    {
        var rich = game.Tables.ExploreData.First(cell => cell.resource1 > 0);
        Conquer(rich.ID);
        // A ranked place is attacked from another one in the same cell, so whoever holds none is
        // refused.
        Assert.Equal(EResult.NotYours, Settle(rich.ID, 1, 1));
        Assert.Equal(EResult.Success, Settle(rich.ID, 1, 0, [.. game.Player.Heroes.Keys]));
        // Rank 0 names no place and leads to the one behind the three holders.
        Assert.Equal(4, game.Player.Explored[rich.ID]!.rank);
        game.GoTo(TestWorld.Start.AddHours(12));
        var before = game.Player.Owned(rich.resource1);
        // Their own place is no target, but the first one is, and the settled team fights for it.
        Assert.Equal((EResult.InvalidTargetRank, EResult.Success), (Settle(rich.ID, 1, 4), Settle(rich.ID, 1, 1)));
        Assert.Equal((1, 1), (game.Player.Explored[rich.ID]!.rank, game.Session.Last<GCTryInsertExploreResult>().rank));

        // What was found at the old place is seen after the fight, not before.
        Assert.Equal(game.Player.Owned(rich.resource1) - before, Assert.Single(game.Session.Last<GCTryInsertExploreResult>().lResources).num);
        Assert.Empty(game.Session.Sent.OfType<GCReceiveItemNotify>());
        Assert.Equal(game.Player.Heroes.Keys, game.Player.ExploreLogs.All.Single().battle!.teamAHeroSkillQueues.Select(static entry => entry.heroID));

        game.Session.Ask(new CGGetExploreRanksRequest { exploreID = rich.ID });
        Assert.Equal(game.Avatar.AvatarName, game.Session.Last<GCGetExploreRanksResult>().lResults[0].avatarName);

        // Nobody fights for a cell twice at a time, or without gathering there.
        var (hero, other) = (game.Player.Heroes.Keys.First(), game.Player.Heroes.Keys.Last());
        game.Session.Ask(new CGAbondonGatherRequest { exploreID = rich.ID });
        Assert.Equal(EResult.Success, Settle(rich.ID, 1, 0, hero, hero, hero));
        var queue = game.Player.Explored[rich.ID]!.HeroQueueType;
        // The general request for hero queues must not slip a second hero into a team that is
        // settled.
        game.Session.Ask(new CGSetHeroQueueRequest { queueType = queue, heroes = [hero, other] });
        Assert.Equal([hero, 0, 0, 0, 0, 0], game.Avatar.OnGetHeroQueue(queue));

        // When somebody before them leaves, the others move up.
        var cell = game.World.Ladder.Cell(rich.ID);
        Assert.Equal((4, 4), (cell.RankOf(game.Player.Id), game.Player.Explored[rich.ID]!.rank));
        game.Session.Ask(new CGGetExploreRanksRequest { exploreID = rich.ID });
        // Everybody moves up in the cell at once, but the player still goes by the list fetched
        // just before, in which rank 2 was somebody else.
        cell.Remove(cell.Members[0]);
        Assert.Equal(EResult.InvalidTargetRank, Settle(rich.ID, 1, 2)); // a stranger has come there since
        game.GoTo(TestWorld.Start.AddHours(18));
        before = game.Player.Owned(rich.resource1);
        game.Session.Ask(new CGExploreClickRequest { exploreID = rich.ID });
        var moved = game.Session.Last<GCExploreClickResult>().info!;
        // Moving from 4 to 3 starts the time anew, so the yield of the old place has to be paid
        // out with it.
        Assert.Equal((3, game.Avatar.Rules.Now), (moved.rank, moved.startTime));
        Assert.True(game.Player.Owned(rich.resource1) > before);
        cell.Remove(cell.Members[0]);
        game.GoTo(TestWorld.Start.AddHours(24));
        game.Session.Ask(new CGExploreGatherResourceRequest { exploreID = rich.ID });
        Assert.Equal(2, game.Session.Last<GCExploreGatherResourceResult>().info!.rank);

        game.Session.Ask(new CGExplorePvpLogsRequest());
        var log = Assert.Single(game.Session.Last<GCExplorePvpLogsResult>().lLogs);
        game.Session.Ask(new CGGetExplorePvpDetailRequest { logID = log.logID });
        Assert.Equal(game.Session.Last<GCTryInsertExploreResult>().pvpResult!.actions, game.Session.Last<GCGetExplorePvpDetailResult>().result!.pvpResult!.actions);
    }

    /// <summary>
    /// Two players take turns in one session, so game.Player is whoever is signed in. Conquer
    /// strengthens only the second one's heroes, which is what decides the fight between them.
    /// </summary>
    [Fact]
    public void Whoever_loses_a_place_while_away_finds_by_letter_what_was_gathered_there()
    {
        var rich = game.Tables.ExploreData.First(static cell => cell.resource1 > 0);
        var id = game.Player.Id;
        game.World.Change(game.Session, player => player.Explored.Put(new() { dataID = rich.ID, isThrough = 1 }));
        Assert.Equal(EResult.Success, Settle(rich.ID, 1, 0, [.. game.Player.Heroes.Keys]));
        game.World.Disconnected(game.Session);

        game.Session.SignIn("4712", "other");
        game.Session.MakeAvatar();
        Conquer(rich.ID);
        Assert.Equal(EResult.Success, Settle(rich.ID, 1, 0, [.. game.Player.Heroes.Keys]));
        game.GoTo(TestWorld.Start.AddHours(13));
        var loser = game.World.Find(id);
        var (before, found) = (loser.Owned(rich.resource1), rich.resourceMaxCount1 * loser.Explored[rich.ID]!.lHeroes.Count / rich.minerMaxCount);
        Assert.Equal(EResult.Success, Settle(rich.ID, 1, loser.Explored[rich.ID]!.rank));

        // The two have changed places: the loser stands at 5 and gathers from the time of the
        // fight on.
        Assert.Equal((5, game.World.Rules.Now), (loser.Explored[rich.ID]!.rank, loser.Explored[rich.ID]!.startTime));
        game.Session.SignIn("4711", "device");
        game.Session.Ask(new CGSelectAvatarRequest { avatarID = id });
        var letter = game.Player.Mails.All.Single(static mail => mail.subject == "Mail_Isle_Subject");
        game.Session.Ask(new CGExtractMailAttachmentRequest { mailID = letter.mailID });
        Assert.InRange(game.Player.Owned(rich.resource1) - before, found, 2 * rich.resourceMaxCount1);
    }
}
