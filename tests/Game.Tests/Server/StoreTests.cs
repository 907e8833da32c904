/*
 * Harms, ages or blocks a world's database and checks what is left of it. The storage tests go in
 * rounds: open a store, write, dispose it, change the file behind its back, open it again and
 * compare both the records and the lines logged. The file must not be touched before the store is
 * disposed, or bytes on their way to disk could be missed. The last two tests run a whole
 * TestWorld with sessions instead, while a trigger refuses one kind of record.
 */
using Microsoft.Data.Sqlite;
using Server.Commands;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What happens to worlds when machines and disks fail.</summary>
public sealed class StoreTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("store").FullName;
    /// <summary>
    /// Collects the log lines of every Open in a test, so an assertion of a single line covers all
    /// openings since the last Clear.
    /// </summary>
    readonly List<string> said = [];

    string World => Path.Combine(folder, "world.db");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// The caller owns the store and has to dispose it before it reads or changes the file. Throws
    /// InvalidDataException if the world cannot be used.
    /// </summary>
    Store Open()
    {
        var log = new AOutput();
        log.RegistOutputDel((line, _) => said.Add(line));
        return WorldFiles.Open(World, log);
    }

    // Bytes that have changed leave most files readable. Whoever lost something goes back as a whole, and nobody else.
    [Fact]
    public void Changed_bytes_cost_only_those_whom_they_hit_what_came_after_the_last_good_start()
    {
        const int captains = 60, damages = 25;
        // The first opening leaves a world that says "early" everywhere. The second start finds it
        // whole, and "later" is written after that, so whoever is hit by damage has to fall back
        // to "early".
        using (var store = Open())
            store.Save(() =>
            {
                for (var captain = 0; captain < captains; captain++)
                    store.AddAvatar($"{captain}", "account", $"Captain {captain}");
                SetAll(store, "early");
            });
        using (var store = Open())
            store.Save(() => SetAll(store, "later"));
        // Every file is kept, not only the world, because opening a damaged world changes the
        // folder. Each round thus begins from the same state.
        var saved = Directory.GetFiles(folder).ToDictionary(static file => file, File.ReadAllBytes);
        // The fixed seed brings the same damage in every run, so a failure can be repeated.
        var random = new Random(4);
        var (noticed, kept) = (0, 0);
        for (var damage = 0; damage < damages; damage++)
        {
            foreach (var file in Directory.GetFiles(folder))
                File.Delete(file);
            foreach (var (file, bytes) in saved)
                File.WriteAllBytes(file, bytes);
            var world = (byte[])saved[World].Clone();
            // The first 100 bytes are the header of an SQLite file and stay whole. XOR with 1 to
            // 255 never leaves a byte as it was.
            for (var wrong = 0; wrong < 3; wrong++)
                world[random.Next(100, world.Length)] ^= (byte)random.Next(1, 256);
            File.WriteAllBytes(World, world);
            said.Clear();
            using var store = Open();
            noticed += said.Count;
            for (var captain = 0; captain < captains; captain++)
            {
                // Single after Distinct demands that all values of a captain come from the same
                // time. The bag must then match them, so nobody ends up with early params and
                // later items.
                var value = Assert.Single(store.LoadParams($"{captain}").Select(static param => param.Value).Distinct());
                Assert.Equal((20, 10), (store.LoadParams($"{captain}").Count, store.LoadBag($"{captain}").Count(item => item.Item.StartsWith(value, StringComparison.Ordinal) && item.Count == 1)));
                kept += value.StartsWith("later", StringComparison.Ordinal) ? 1 : 0;
            }
        }

        // Some damage hits bytes that nobody needs, so only 8 of the 25 rounds have to be noticed,
        // and no more than one line a round is expected on average. Of the 1500 looks at a
        // captain, at least 1200 must still find "later".
        Assert.InRange(noticed, damages / 3, damages);
        Assert.InRange(kept, captains * damages * 4 / 5, captains * damages);

        static void SetAll(Store store, string value)
        {
            for (var captain = 0; captain < captains; captain++)
            {
                // The 20 names are all different and spread over heroes 0 to 3, so no row
                // overwrites another and the count of 20 above holds.
                for (var param = 0; param < 20; param++)
                    store.SaveParam($"{captain}", new(param % 4, $"param{param}", $"{value} {new string('x', 30)}"));
                for (var item = 0; item < 10; item++)
                    store.SaveItem($"{captain}", $"{value} {new string('x', 30)} {item}", 1, 0);
            }
        }
    }

    [Fact]
    public void A_damaged_world_goes_on_as_it_was_at_the_last_good_start_and_says_so()
    {
        // The very first start was broken off.
        File.WriteAllText(World, "");
        // Ada is there when the second start comes, Basil only after it. Going back to that start
        // therefore keeps Ada and loses Basil.
        using (var store = Open())
            store.AddAvatar("1", "account", "Ada");
        using (var store = Open())
            store.AddAvatar("2", "account", "Basil");
        // An empty file with no copies beside it counts as a new world, not as a damaged one.
        Assert.Empty(said);

        var bytes = File.ReadAllBytes(World);
        // Everything behind the header becomes noise, so no single record can be saved and the
        // whole world has to come from the copy.
        Random.Shared.NextBytes(bytes.AsSpan(100));
        File.WriteAllBytes(World, bytes);
        using (var store = Open())
            Assert.Equal("Ada", Assert.Single(store.FindAvatars("account")).Name);
        Assert.Contains("damaged", Assert.Single(said), StringComparison.Ordinal);
        // The damaged file is not thrown away but kept under another name.
        Assert.Single(Directory.GetFiles(folder, "*.damaged-*"));

        // Now the copies are empty as well. Unlike the lone empty file above, this must not
        // quietly become a new world.
        foreach (var file in new[] { World, $"{World}.good", $"{World}.good-before" })
            File.WriteAllText(file, "");
        Assert.Contains("no good copy", Assert.Throws<InvalidDataException>(Open).Message, StringComparison.Ordinal);
    }

    /// <summary>A server that has run for weeks often begins anew only to become a newer one.</summary>
    [Fact]
    public void A_damaged_world_of_an_older_version_gives_what_is_whole_as_well()
    {
        const int older = 11;
        // The second argument makes a world of that version, which Open below has to bring up to
        // date as well as mend.
        using (var store = new Store(World, older))
        {
            store.AddAvatar("1", "account", "Ada");
            store.SaveParam("1", new(10106, "emp_0", "20"));
            // This copy knows neither Basil nor the value 1120. If either turns up after the
            // damage, it was read from the damaged world itself.
            store.CopyTo($"{World}.good");
            store.AddAvatar("2", "account", "Basil");
            store.SaveParam("1", new(10106, "emp_0", "1120"));
            store.AddChat("Nobody minds if this is lost"u8.ToArray());
        }

        var bytes = File.ReadAllBytes(World);
        // One byte within the chat text is changed, the N of Nobody, so the damage touches no
        // avatar and no param.
        bytes[bytes.AsSpan().IndexOf("Nobody minds"u8)]++;
        File.WriteAllBytes(World, bytes);
        using (var store = Open())
        {
            Assert.Equal(["Ada", "Basil"], store.FindAvatars("account").Select(static avatar => avatar.Name));
            // 1120 becomes 112 on the way to the present version, which shows that the rescued
            // records went through the upgrade too. The copy held only 20.
            Assert.Equal("112", Assert.Single(store.LoadParams("1")).Value);
        }

        Assert.Contains("Nothing of it is lost", Assert.Single(said), StringComparison.Ordinal);
    }

    [Fact]
    public void No_other_user_of_the_machine_reads_a_world_or_its_copies()
    {
        // Windows has no Unix file modes, and asking for them there throws.
        if (OperatingSystem.IsWindows())
            return;
        // Two whole starts come first, so that copies of the world exist before it is damaged.
        for (var start = 0; start < 2; start++)
            Open().Dispose();
        File.WriteAllBytes(World, [.. Enumerable.Repeat((byte)1, 5000)]);
        using var store = Open();
        Assert.Contains("damaged", Assert.Single(said), StringComparison.Ordinal);
        // The store is still open, so files that SQLite keeps beside an open database are checked
        // too. The name stands in both tuples only so that a failure tells which file it was.
        foreach (var file in Directory.GetFiles(folder))
            Assert.Equal((file, UnixFileMode.UserRead | UnixFileMode.UserWrite), (file, File.GetUnixFileMode(file)));
    }

    [Fact]
    public void A_world_of_the_first_version_is_brought_up_to_date()
    {
        // Without pooling, disposing the connection really closes the file, and the store can open
        // it afterwards.
        using (var old = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = World, Pooling = false }.ToString()))
        {
            old.Open();
            using var command = old.CreateCommand();
            command.CommandText = $"""
                CREATE TABLE avatars (id TEXT PRIMARY KEY, account TEXT NOT NULL, name TEXT NOT NULL UNIQUE COLLATE NOCASE);
                CREATE TABLE params (avatar TEXT, hero INTEGER, name TEXT, value TEXT NOT NULL, PRIMARY KEY (avatar, hero, name)) WITHOUT ROWID;
                INSERT INTO avatars VALUES ('1', 'account', 'Ada');
                INSERT INTO params VALUES ('1', 0, 'brak', '3'), ('1', 0, 'bracket', '2');
                INSERT INTO params VALUES ('1', 0, 'tfl', '80'), ('1', 0, 'Zrt', '{GameClock.SecondsFromBegin(new(2026, 1, 31, 23, 59, 59))}'), ('neighbour1', 0, 'tfl', '7');
                INSERT INTO params VALUES ('1', 10106, 'emp_0', '1120'), ('1', 10106, 'emp_5', '0');
                """;
            command.ExecuteNonQuery();
        }

        using (var store = Open())
        {
            // The old world has two rows, 'brak' with 3 and 'bracket' with 2. A single place is
            // left, and it is the 3.
            Assert.Equal(("1", 3), Assert.Single(store.LoadPlaces(2)));
            // The first letter is a Cyrillic one that looks like the Latin A, so a search by look
            // must still find Ada.
            Assert.Equal("1", store.FindAvatarByLook("\u0410da"));
            // The score 80 gets the month of the time stored beside it in front: 202601 and 080
            // make 202601080. The other avatar has no such time and keeps its 7. The highest comes
            // first.
            Assert.Equal([("1", 202601080), ("neighbour1", 7)], store.FindHighest(ParamNameDefs.TowerFloorScore, 3));
            Assert.Equal([("emp_0", "112"), ("emp_5", "0")], store.LoadParams("1").Where(static row => row.Hero == 10106).Select(static row => (row.Name, row.Value)).Order());
        }

        using (var newer = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = World, Pooling = false }.ToString()))
        {
            newer.Open();
            using var command = newer.CreateCommand();
            // A version far above the store's own must be refused, not opened as if it were known.
            command.CommandText = "PRAGMA user_version = 1000";
            command.ExecuteNonQuery();
        }

        Assert.Contains("newer version", Assert.Throws<InvalidDataException>(Open).Message, StringComparison.Ordinal);
    }

    [Fact]
    public void A_command_that_fails_takes_nothing_of_those_before_it_along()
    {
        using (var store = Open())
        {
            // Grouped commands reach the disk together, so the failing one must undo its own work
            // without taking Ada, who is waiting in the same group. Cora shows that the store can
            // still be used afterwards.
            store.IsGrouping = true;
            store.Save(() => store.AddAvatar("1", "account", "Ada"));
            Assert.Throws<InvalidDataException>(() => store.Save(() =>
            {
                store.AddAvatar("2", "account", "Basil");
                throw new InvalidDataException();
            }));
            store.Save(() => store.AddAvatar("3", "account", "Cora"));
        }

        using (var store = Open())
            Assert.Equal(["Ada", "Cora"], store.FindAvatars("account").Select(avatar => avatar.Name));
    }

    /// <summary>From now on there is no room for records of a kind.</summary>
    void FillDisk(string kind, string failure)
    {
        // The trigger lets inserts of this kind fail as on a full disk. In SQLite, ABORT undoes
        // only the failing statement and leaves the transaction open, while ROLLBACK ends the
        // whole transaction. Only one connection can write at a time, so call this while the store
        // has no write under way.
        using var disk = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = World, Pooling = false }.ToString());
        disk.Open();
        using var command = disk.CreateCommand();
        command.CommandText = $"CREATE TRIGGER full BEFORE INSERT ON records WHEN NEW.kind = '{kind}' BEGIN SELECT RAISE({failure}, 'database or disk is full'); END";
        command.ExecuteNonQuery();
    }

    [Fact]
    public void A_match_that_cannot_be_stored_is_over_for_both_and_leaves_nothing_behind()
    {
        var world = TestWorld.Open(World);
        using var closing = world.Store;
        // ToList runs the sign-ins now and once. Left as a query, they would run again at every
        // enumeration.
        var sessions = new[] { "host", "guest" }.Select(name =>
        {
            var session = new TestSession(world);
            session.SignIn(name, name);
            session.MakeAvatar();
            session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. session.Player!.Heroes.Keys] });
            return session;
        }).ToList();
        var (host, guest) = (sessions[0].Player!.Id, sessions[1].Player!.Id);
        sessions[0].Ask(new CGRealTimeInviteRequest { eType = CGRealTimeInviteRequest.EType.Invite, target = guest });
        sessions[1].Ask(new CGRealTimeInviteRequest { eType = CGRealTimeInviteRequest.EType.Accept, target = host });
        Assert.Equal(1, world.Hall.Matches);

        // Only now, with the match under way, does the disk refuse its records, so the start
        // succeeds and the end cannot be stored.
        FillDisk("liveBout", "ABORT");
        world.Disconnected(sessions[0]);
        world.Hall.Quit(host);
        world.Hall.Advance(100);
        // The guest must be told of the end although nothing could be stored. Afterwards the hall
        // knows neither player, and neither has a bout on record.
        Assert.Equal(RealtimeSessionInform.ESession.End, sessions[1].Last<RealtimeSessionInform>().eSession);
        Assert.Equal((0, null, null), (world.Hall.Matches, world.Hall.Find(host), world.Hall.Find(guest)));
        Assert.All([host, guest], id => Assert.Empty(world.Find(id).LiveBouts.All));
    }

    [Theory]
    [InlineData("ABORT")]
    [InlineData("ROLLBACK")]
    public void A_fight_that_cannot_be_stored_costs_nobody_a_rank(string failure)
    {
        var world = TestWorld.Open(World);
        using var closing = world.Store;
        // The order of the names sets the ranks: guard 1, defender 2, attacker 3.
        var sessions = new[] { "guard", "defender", "attacker" }.Select(name =>
        {
            var session = new TestSession(world);
            session.SignIn(name, name);
            session.MakeAvatar();
            session.Ask(new CGSelectArenaListRequest());
            return session;
        }).ToList();
        var (defender, attacker) = (sessions[1], sessions[2]);
        attacker.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.ArenaHeroQueueType, heroes = [.. attacker.Player!.Heroes.Keys] });
        // The attacker is made strong enough to win, since only a win would change ranks that the
        // failure then has to leave alone.
        world.Change(attacker, player =>
        {
            player.SetLevel(10);
            foreach (var hero in player.Heroes.Values)
                hero.OnSetLevel(60);
        });
        FillDisk("arenaLog", failure);

        // Of commands that reach the disk together, those before may be lost as well.
        world.Store.IsGrouping = true;
        var gold = attacker.Player.Avatar.Gold;
        world.Change(attacker, player => player.Grant(InitValueDefs.ID_GOLD, 5));
        var (winner, loser) = (attacker.Player.Id, defender.Player!.Id);
        attacker.Ask(new CGArenaChallengeRequest { rank = 2, sceneID = world.Rules.Tables.SceneList.First().ID });
        world.Sync();
        // With ABORT only the fight is lost, and the 5 gold granted before it stay. With ROLLBACK
        // the grant goes too, and both sessions are closed, as what their clients were told no
        // longer holds.
        var isAllLost = failure == "ROLLBACK";
        Assert.Equal((isAllLost, isAllLost), (attacker.IsClosed, defender.IsClosed));
        Assert.Equal((2, 3, isAllLost ? gold : gold + 5), (world.Find(loser).Avatar.BracketRank, world.Find(winner).Avatar.BracketRank, world.Find(winner).Avatar.Gold));
        // Not even a passing message may have told the defender another rank: any BracketRank sent
        // to it has to be 2.
        Assert.All(defender.Sent.OfType<GCParamUpdateList>().SelectMany(update => update.lParamList).Where(value => ParamNameDefs.GetDef(value.paramHash) == ParamNameDefs.BracketRank),
            value => Assert.Equal("2", value.paramValue));
    }
}
