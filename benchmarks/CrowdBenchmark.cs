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
    const int Allowed = 10;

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
            CREATE TEMP TABLE crowd AS WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < {Captains - 1}) SELECT i, printf('captain%05d', i) AS id, 'neighbour' || (i % 40) AS twin FROM n;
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

    static string Name(int number) => string.Create(CultureInfo.InvariantCulture, $"captain{number:D5}");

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
        var session = new Asker();
        (PacketBase, string)[] requests = [
            (new CGHeartBeat(), ""),
            (new CGGuildListRequest(), ""),
            (new CGGuildSearchRequest { guildName = "Fire" }, ""),
            (new CGGuildInfoRequest { guildID = "guild7" }, ""),
            (new CGGuildMateListRequest { countPerPage = 100, pageNum = 1 }, ""),
            (new CGGuildBattleListRequest(), ""),
            (new CGGetRankRequest { rankType = (int)ERankType.Guild, targetRank = 0, count = 100 }, "g0"),
            (new CGGetRankRequest { rankType = (int)ERankType.Guild, targetRank = 1, count = 100 }, "g1"),
            (new CGGetRankRequest { rankType = (int)ERankType.Guild, targetRank = 2, count = 100 }, "g2"),
            (new CGGetRankRequest { rankType = (int)ERankType.TotalRank, targetRank = 1, count = 100 }, "total"),
            (new CGGetRankRequest { rankType = (int)ERankType.PVE, targetRank = 1, count = 100 }, "pve"),
            (new CGGetRankRequest { rankType = (int)ERankType.Tower, targetRank = 1, count = 100 }, "tower"),
            (new CGGetRankRequest { rankType = (int)ERankType.Arena, targetRank = 20000, count = 100 }, "arena"),
            (new CGRealtimeRankRequest { rankType = (int)ERankType.RealtimeBattle, targetRank = 1, count = 100 }, ""),
            (new CGSelectArenaListRequest(), ""),
            (new CGSelectArenaListRequest { targetRank = 30000, rankCount = 100 }, "100"),
            (new CGGet3v3ForChallengeRequest(), ""),
            (new CGGet3v3RankRequest(), ""),
            (new CGFriendListRequest { bIncludePendingFriends = true }, ""),
            (new CGRefreshPendingFriendsRequest(), ""),
            (new CGSearchAvatarRequest { name = "captain" }, ""),
            (new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.RequestList }, ""),
            (new CGGetExploreRanksRequest { exploreID = 1 }, ""),
        ];
        for (var run = 0; run < 3; run++)
        {
            foreach (var (i, (request, note)) in requests.Index())
            {
                var start = Stopwatch.GetTimestamp();
                world.Enter(session, Name(run * 11 + i));
                var enter = Stopwatch.GetElapsedTime(start);
                world.Handle(session, new CGHeartBeat());
                world.Sync();
                start = Stopwatch.GetTimestamp();
                world.Handle(session, request);
                report.Note($"{run} {request.GetType().Name}{note}", $"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F2} ms  enter {enter.TotalMilliseconds:F2}");
            }
        }
    }

    sealed class Asker : Session
    {
        public override string Name => "asker";
        public override void Close() { }
        protected override void Send(PacketBase packet, bool isAnswer) => packet.DoWrite();
    }
}
