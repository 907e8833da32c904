using System.Diagnostics;
using System.Globalization;
using Microsoft.Data.Sqlite;
using Server;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Bench;

/// <summary>How long one player's request may hold up everybody else in a world of 50,000 captains and 1,000 guilds.</summary>
static class CrowdBenchmark
{
    const int Captains = 50_000, GuildCount = 1000, Mates = 30, Friends = 50;
    const int Rounds = 8;

    public static void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("halyard-bench-").FullName;
        try
        {
            var start = Stopwatch.GetTimestamp();
            var file = Path.Combine(folder, "world.db");
            Fill(file);
            report.Note("crowd.made", $"{Stopwatch.GetElapsedTime(start).TotalSeconds:F1} s, {new FileInfo(file).Length >> 20} MiB");
            Measure(report, file);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Fill(string file)
    {
        var world = Open(file);
        using (var store = world.Store)
        {
            store.Save(() =>
            {
                var cards = Neighbours.Ids(world).Select(id => { var card = new CaptainCard(); card.DoRead(store.FindRecord(id, "card")!, 0, 0); return card; }).ToArray();
                for (var i = 0; i < Captains; i++)
                    store.SaveRecord(Name(i), new("card", 0, cards[i % cards.Length].With(card => card.avatarID = card.name = Name(i)).DoWrite()));
                for (var i = 0; i < GuildCount; i++)
                {
                    var (id, leader) = ($"guild{i}", Name(i * Mates));
                    var info = new GCGuildInfo { guildID = id, guildName = $"Fire {i}", guildSignID = 1, guildLevel = 1, guildFightPower = 1000 + i * 7919 % 5000 };
                    store.SaveGuild(id, info.guildName, new StoredGuild { info = info, leader = leader, order = [leader], week = 1 }.DoWrite());
                }
            });
        }

        using var database = new SqliteConnection($"Data Source={file};Pooling=False");
        database.Open();
        using var command = database.CreateCommand();
        command.CommandText = $"""
            PRAGMA synchronous = OFF;
            BEGIN;
            CREATE TEMP TABLE crowd AS WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < {Captains - 1}) SELECT i, printf('%032d', i) AS id, 'neighbour' || (i % 40) AS twin FROM n;
            INSERT INTO avatars (id, account, name, look) SELECT id, id, id, id FROM crowd;
            INSERT INTO params SELECT id, hero, name, value FROM crowd JOIN params ON avatar = twin WHERE name NOT IN ('{ParamNameDefs.CurGuildID}', '{ParamNameDefs.AvatarNickName}') ORDER BY id, hero, name;
            INSERT INTO params SELECT id, 0, '{ParamNameDefs.AvatarNickName}', id FROM crowd;
            INSERT INTO params SELECT id, 0, '{ParamNameDefs.CurGuildID}', 'guild' || (i / {Mates}) FROM crowd WHERE i < {GuildCount * Mates};
            INSERT INTO links SELECT id, {(int)Link.Member}, 'guild' || (i / {Mates}), 1 FROM crowd WHERE i < {GuildCount * Mates};
            INSERT INTO links SELECT a.id, {(int)Link.Friend}, b.id, 1 FROM crowd a JOIN crowd b ON b.i BETWEEN a.i * 911 % 49000 AND a.i * 911 % 49000 + {Friends - 1} WHERE a.i < 200;
            INSERT INTO standings SELECT 0, id, i + 100 FROM crowd;
            INSERT INTO standings SELECT 10, id, i + 100 FROM crowd;
            COMMIT;
            """;
        command.ExecuteNonQuery();
    }

    static string Name(int number) => string.Create(CultureInfo.InvariantCulture, $"{number:D32}");

    static GameWorld Open(string file)
    {
        var log = new AOutput();
        var tables = new ADataTableManager(name => File.OpenRead(Path.Combine(Package.Folder, "assets", name)), log);
        tables.OnInit();
        log.RegistOutputDel((line, _) => Console.Error.WriteLine(line));
        var clock = new GameClock(TimeProvider.System);
        var world = new GameWorld(new GameRules(new AItemDataManager(tables.Tables, clock), clock), new Store(file), log, new Random(5));
        Neighbours.Settle(world);
        world.Prepare();
        return world;
    }

    static void Measure(Report report, string file)
    {
        var world = Open(file);
        using var store = world.Store;
        store.IsGrouping = true;
        var (session, finish) = (new Asker(), (Action?)null);

        // What is worked out beside the world holds nobody up.
        world.Workers = work => finish = work();
        var times = new Dictionary<string, List<double>>();
        var captain = 0;
        for (var round = 0; round < Rounds; round++)
        {
            // The first requests of a day have the most to do, and nobody whom they look at is in memory.
            world.Rules.Clock.SetTime((int)world.Rules.Now + 24 * 3600);
            Time("a new day", new CGHeartBeat());
            foreach (var request in Requests())
            {
                world.Enter(session, Name(captain++ * 37 % Captains));
                Time("the first command", new CGHeartBeat());
                Time(request.GetType().Name + (request is CGGetRankRequest rank ? $" {(ERankType)rank.rankType}" : ""), request);
            }
        }

        // The first rounds belong to the compiler.
        var typical = times.Select(entry => (entry.Key, Time: Report.Median([.. entry.Value.Skip(entry.Value.Count / 4)]))).OrderByDescending(entry => entry.Time).ToList();
        report.Note("days", string.Join(" ", times["a new day"].Select(t => $"{t:F1}")));
        foreach (var t in typical) report.Note(t.Key, $"{t.Time:F2}");

        void Time(string name, PacketBase request)
        {
            var start = Stopwatch.GetTimestamp();
            world.Handle(session, request);
            var time = Stopwatch.GetElapsedTime(start);
            if (finish is not null)
            {
                start = Stopwatch.GetTimestamp();
                finish();
                time = TimeSpan.FromTicks(Math.Max(time.Ticks, Stopwatch.GetElapsedTime(start).Ticks));
                finish = null;
            }

            if (!times.TryGetValue(name, out var known))
                times.Add(name, known = []);
            known.Add(time.TotalMilliseconds);
            world.Sync();
        }
    }

    /// <summary>All there are, and those that list others as long as they can be.</summary>
    static IEnumerable<PacketBase> Requests() =>
    [
        .. PacketCatalog.All.Where(static packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.StartsWith("CG", StringComparison.Ordinal)
            && packet.Type != typeof(CGEnterGameRequest) && packet.Type != typeof(CGSelectAvatarRequest)).Select(static packet => packet.Create()),
        new CGGuildSearchRequest { guildName = "Fire" },
        new CGGuildInfoRequest { guildID = "guild7" },
        new CGGuildMateListRequest { countPerPage = 100, pageNum = 1 },
        new CGSelectArenaListRequest { targetRank = 30_000, rankCount = 100 },
        new CGRealtimeRankRequest { rankType = (int)ERankType.RealtimeBattle, targetRank = 1, count = 100 },
        new CGFriendListRequest { bIncludePendingFriends = true },
        new PktChat { content = "Ahoy", channelID = PktChat.EChannel.EWorld },
        new PktChat { content = "Ahoy", channelID = PktChat.EChannel.EGuild },
        .. Enum.GetValues<ERankType>().Select(static type => new CGGetRankRequest { rankType = (int)type, targetRank = 1, count = 100 }),
    ];

    sealed class Asker : Session
    {
        public override string Name => "asker";

        public override void Close()
        {
        }

        // Encoding is part of the work.
        protected override void Send(PacketBase packet, bool isAnswer) => packet.DoWrite();
    }
}
