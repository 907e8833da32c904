/*
 * Builds a world file with 50,000 captains and 1,000 guilds in a temporary folder and measures how
 * long single requests occupy the world. Fill writes cards and guilds through the store and the
 * remaining rows by SQL, with the neighbours as templates. Measure opens the file again, lets a
 * different captain send each request from Requests, and takes the median over the rounds for each
 * name. Open sets up the world for both, and Asker stands for the player's connection. Captain ids
 * come from Name and must match those that the SQL forms.
 */
using System.Diagnostics;
using System.Globalization;
using Server;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Testing;

namespace Bench;

/// <summary>How long the request of one player holds up everybody else, in a world of 50,000 captains and 1,000 guilds.</summary>
static class CrowdBenchmark
{
    /// <summary>
    /// Guilds times mates makes 30,000 captains with a guild; the other 20,000 have none.
    /// </summary>
    const int Captains = 50_000, GuildCount = 1000, Mates = 30, Friends = 50, Listed = 100;
    const int Rounds = 5;

    // Of most captains only what boards and lists ask for.
    const int WholeOnes = 10;
    /// <summary>
    /// These limits only stand beside the measured times in the report; nothing here stops when
    /// they are passed.
    /// </summary>
    const double AllowedMilliseconds = 10, AllowedForGuilds = 5;

    public static void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("halyard-bench-").FullName;
        try
        {
            var file = Path.Combine(folder, "world.db");
            var start = Stopwatch.GetTimestamp();
            Fill(file);
            report.Note("server.crowd", $"{Captains} captains made in {Stopwatch.GetElapsedTime(start).TotalSeconds:F1} s");
            var times = Measure(file);
            // The name of the slowest request goes into a note, since the figure itself doesn't
            // tell which one it was.
            var longest = times.MaxBy(static entry => entry.Value);
            // The lookup throws if no request of this type was measured, so it relies on the
            // catalogue holding one.
            report.Add("server.guilds", times[nameof(CGGuildListRequest)], "ms", "allowed", AllowedForGuilds);
            report.Add("server.longest", longest.Value, "ms", "allowed", AllowedMilliseconds);
            report.Note("server.longest", longest.Key);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Straight into the file: everybody is the twin of a neighbour.</summary>
    static void Fill(string file)
    {
        // The store is closed at the end of this statement, before the same file is opened again
        // for the SQL below.
        using (var store = Open(file).Store)
            store.Save(() =>
            {
                // The neighbours' cards are read once and then dealt out in turn, each under the
                // captain's own id and name.
                var cards = store.FindAvatars(Neighbours.Account).Select(neighbour => Read(store.FindRecord(neighbour.Id, Player.CardKind)!)).ToArray();
                for (var i = 0; i < Captains; i++)
                    store.SaveRecord(Name(i), new(Player.CardKind, 0, cards[i % cards.Length].With(card => card.avatarID = card.name = Name(i)).DoWrite()));
                for (var i = 0; i < GuildCount; i++)
                {
                    // The product with its remainder scatters the fight power, so it doesn't
                    // follow the guild number: guild 1 gets 2919, guild 2 gets 838. The leader is
                    // the first of the guild's 30 captains, so guild 7 is led by captain 210, as
                    // the division in the SQL demands.
                    var info = new GCGuildInfo { guildID = $"guild{i}", guildName = $"Fire {i}", guildSignID = 1, guildLevel = 1, guildFightPower = i * 7919 % 5000 };
                    store.SaveGuild(info.guildID, info.guildName, new StoredGuild { info = info, leader = Name(i * Mates), order = [Name(i * Mates)] }.DoWrite());
                }
            });

        using var database = Store.Connect(file);
        using var command = database.CreateCommand();
        // The temporary table gives each number its id, twin and guild: captain 65 is the twin of
        // neighbour25 and belongs to guild2. Every tenth captain gets all parameters of the twin,
        // the others only three. Name and guild are left out of the copy and written separately,
        // because they must be the captain's own. Every hundredth captain gets the next 50 as
        // friends. A single transaction spares a commit for each statement.
        command.CommandText = $"""
            PRAGMA synchronous = OFF;
            BEGIN;
            CREATE TEMP TABLE crowd AS WITH RECURSIVE numbers(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM numbers WHERE i < {Captains - 1})
                SELECT i, printf('%032d', i) AS id, 'neighbour' || (i % 40) AS twin, 'guild' || (i / {Mates}) AS guild FROM numbers;
            INSERT INTO avatars (id, account, name, look) SELECT id, id, id, id FROM crowd;
            INSERT INTO params SELECT id, hero, name, value FROM crowd JOIN params ON avatar = twin WHERE name NOT IN ('{ParamNameDefs.CurGuildID}', '{ParamNameDefs.AvatarNickName}')
                AND (i % {WholeOnes} = 0 OR hero = 0 AND name IN ('{ParamNameDefs.Level}', '{ParamNameDefs.TotalStar}', '{ParamNameDefs.TowerFloorScore}')) ORDER BY id, hero, name;
            INSERT INTO params SELECT id, 0, '{ParamNameDefs.AvatarNickName}', id FROM crowd;
            INSERT INTO params SELECT id, 0, '{ParamNameDefs.CurGuildID}', guild FROM crowd WHERE i < {GuildCount * Mates};
            INSERT INTO links SELECT id, {(int)Link.Member}, guild, 1 FROM crowd WHERE i < {GuildCount * Mates};
            INSERT INTO links SELECT one.id, {(int)Link.Friend}, other.id, 1 FROM crowd one JOIN crowd other ON other.i BETWEEN one.i + 1 AND one.i + {Friends} WHERE one.i % {10 * WholeOnes} = 0;
            INSERT INTO standings SELECT {(int)EBracket.Novel}, id, i + 100 FROM crowd;
            INSERT INTO standings SELECT 10, id, i + 100 FROM crowd;
            COMMIT;
            """;
        command.ExecuteNonQuery();
    }

    /// <summary>The typical time of each kind of request.</summary>
    static Dictionary<string, double> Measure(string file)
    {
        var world = Open(file);
        using var store = world.Store;
        store.IsGrouping = true;
        // Holds what a worker hands back to be run on the world afterwards; null means that the
        // last request left nothing to finish.
        var (session, finish, captain) = (new Asker(), (Action?)null, 0);
        var times = new Dictionary<string, List<double>>();

        // What is worked out beside the world holds nobody up.
        world.Workers = work => finish = work();
        for (var round = 0; round < Rounds; round++)
        {
            // The first requests of a day have the most to do.
            world.Rules.Clock.SetTime((int)world.Rules.Now + InitValueDefs.OneDaySeconds);
            foreach (var request in Requests())
            {
                // Steps of ten meet only captains with all their parameters: 0, 10, 20 and so on,
                // starting over after 5,000 requests.
                world.Enter(session, Name(captain++ * WholeOnes % Captains));
                // The first command after entering is timed under its own name, so that its extra
                // work doesn't count for the request that follows.
                Time("first command", new CGHeartBeat());
                // Rank requests are told apart by their rank type. Others go by class, so two
                // requests of one class share a list of times.
                Time(request is CGGetRankRequest rank ? $"{nameof(CGGetRankRequest)} {(ERankType)rank.rankType}" : request.GetType().Name, request);
            }

            // Lies outside the timed part, so its duration appears in no figure.
            world.Sync();
        }

        return times.ToDictionary(static entry => entry.Key, static entry => Report.Median([.. entry.Value]));

        void Time(string name, PacketBase request)
        {
            var start = Stopwatch.GetTimestamp();
            world.Handle(session, request);
            var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (finish is not null)
            {
                start = Stopwatch.GetTimestamp();
                finish();
                // The request and its finish occupy the world at separate moments, so the longer
                // one counts and not the sum: 3 ms and 5 ms give 5. Clearing finish keeps it from
                // running again after the next request.
                time = Math.Max(time, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                finish = null;
            }

            if (!times.TryGetValue(name, out var known))
                times.Add(name, known = []);
            known.Add(time);
        }
    }

    /// <summary>All that the server knows, and those that list others as long as they can be.</summary>
    static IEnumerable<PacketBase> Requests() =>
    [
        .. PacketCatalog.All.Where(static packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.StartsWith("CG", StringComparison.Ordinal)
            && packet.Type != typeof(CGEnterGameRequest) && packet.Type != typeof(CGSelectAvatarRequest)).Select(static packet => packet.Create()),
        new CGGuildSearchRequest { guildName = "Fire" },
        new CGGuildInfoRequest { guildID = "guild7" },
        new CGGuildMateListRequest { countPerPage = Listed, pageNum = 1 },
        new CGSelectArenaListRequest { targetRank = Captains / 2, rankCount = Listed },
        new CGRealtimeRankRequest { rankType = (int)ERankType.RealtimeBattle, targetRank = 1, count = Listed },
        new CGFriendListRequest { bIncludePendingFriends = true },
        new PktChat { content = "Ahoy", channelID = PktChat.EChannel.EWorld },
        .. Enum.GetValues<ERankType>().Select(static type => new CGGetRankRequest { rankType = (int)type, targetRank = 1, count = Listed }),
    ];

    static GameWorld Open(string file)
    {
        // The log gets a receiver that drops each message.
        var log = new AOutput();
        log.RegistOutputDel(static (_, _) => { });
        var tables = new ADataTableManager(BuiltPackage.Open, log);
        tables.OnInit();
        var clock = new GameClock(TimeProvider.System);
        var world = new GameWorld(new GameRules(new AItemDataManager(tables.Tables, clock), clock), new Store(file), log, new Random(5));
        Neighbours.Settle(world);
        world.Prepare();
        return world;
    }

    /// <summary>
    /// Pads with zeros to 32 digits, exactly as printf('%032d') does in the SQL; a difference would
    /// part the cards from their parameters and links.
    /// </summary>
    static string Name(int captain) => captain.ToString("D32", CultureInfo.InvariantCulture);

    static CaptainCard Read(byte[] body)
    {
        var card = new CaptainCard();
        card.DoRead(body, 0, 0);
        return card;
    }

    /// <summary>
    /// Takes the place of a connected player: answers are encoded and then dropped, and closing
    /// does nothing.
    /// </summary>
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
