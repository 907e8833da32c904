/*
 * Searches a test server for exchanges that give too much, by sending requests in one session and
 * comparing what the player owns before and after. Imitate walks through a list of timed requests;
 * it, StartDay and TryAllBefore hand requests and their variations to Repeat, which sends them in
 * rounds through Ask, the judge of a single request. Ask also fills known, useful, rates and
 * Sources, so what is found early shapes what is made up later. A finding ends the run with a
 * failed assertion.
 */
using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

/// <summary>
/// Plays after a model, and looks for gains beside the way: sends each of its requests again and again, with other fields and
/// at other times, and all other requests with fields that are made up from what the server has told.
/// </summary>
sealed partial class Cheat : IDisposable
{
    /// <summary>What is given freely ends before, such as the floors of the tower.</summary>
    const int Endless = 1000;

    /// <summary>So many times cheaper are no goods than at other times, even where a fight that was given up brings oil back.</summary>
    const int Bargain = 100;

    /// <summary>How often a day the same kind of request is looked into.</summary>
    const int Attempts = 10;

    /// <summary>
    /// The fixed seed lets a run repeat its choices, so a failure can be reproduced; one more draw
    /// anywhere shifts those that follow.
    /// </summary>
    readonly Random random = new(8);
    readonly StandingTime device = new();
    readonly GameWorld world;
    readonly TestSession session;

    /// <summary>The ids of each table.</summary>
    readonly List<List<int>> tables;

    /// <summary>Values are found by a short checksum of their names. Some of these have a number in them, and with one of these numbers they mean something valuable.</summary>
    readonly List<int> disguises;

    /// <summary>What was seen in requests and answers, by the names of their fields.</summary>
    readonly Dictionary<string, List<object>> known = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Requests that have brought something, by what they hold.</summary>
    readonly Dictionary<string, PacketBase> useful = [];

    /// <summary>The least that was ever given for one of a price.</summary>
    readonly Dictionary<(Type Request, string Price, string Goods), double> rates = [];
    /// <summary>
    /// What the player owned at the last count. Ask takes gains and losses from the difference to
    /// this, so whatever changes the player outside of Ask has to count again, or the next request
    /// gets the credit.
    /// </summary>
    Dictionary<string, long> belongings = [];

    public Cheat()
    {
        world = TestWorld.Open(null, device: device);
        session = new(world);
        Neighbours.Settle(world);
        session.SignIn("4711", "device");
        AvatarCommands.Welcome(world, session.Account!.Name, "cheat", "Cheat", 1);
        session.Ask(new CGSelectAvatarRequest { avatarID = "cheat" });
        world.Change(session, static player =>
        {
            player.SetLevel(40);
            foreach (var hero in player.Tables.HeroBase.Where(static hero => hero.Enable == 1))
                player.Grant(hero.Id, 1);
        });

        // Reads the tables by reflection, so a new one in GameTables joins by itself. Empty tables
        // are left out because Any cannot choose from an empty list.
        tables = [.. typeof(GameTables).GetProperties().Select(table => table.GetValue(TestContent.Tables)).OfType<ZOR_Table_Base>()
            .Select(static table => ((IEnumerable)table).Cast<ZOR_Data_Base>().Select(static row => row.ID).ToList()).Where(static ids => ids.Count > 0)];
        var valuable = Resources.Select(CRC.CRC16).ToHashSet();
        // Cuts each run of digits out of each parameter name and tries the numbers 100 to 20,099
        // in its place. A name such as "x1_2" gives two patterns, "x" with "_2" and "x1_" with
        // nothing behind. A number is kept if the checksum of the new name equals that of a
        // valuable one. Distinct spares the search for names that differ just in the number.
        disguises = [.. session.Player!.Avatar.mParamSet.Parameters.Select(static parameter => parameter.m_name)
            .SelectMany(static name => Number().Matches(name).Select(number => (name[..number.Index], name[(number.Index + number.Length)..]))).Distinct()
            .SelectMany(name => Enumerable.Range(100, 20_000).Where(number => valuable.Contains(CRC.CRC16($"{name.Item1}{number}{name.Item2}"))))];
    }

    /// <summary>The kinds of requests that have brought something.</summary>
    public HashSet<Type> Sources { get; } = [];

    /// <summary>
    /// Names of the parameters that Count watches. They have to differ from each other, since Count
    /// makes them the keys of a dictionary, and ParamNameDefs.Exp has to come from the item table,
    /// since Count adds to its entry.
    /// </summary>
    static IEnumerable<string> Resources => TestContent.Tables.ItemParams.Select(static row => row.ParamDBName).Where(static name => name.Length > 0)
        .Concat([ParamNameDefs.Energy, ParamNameDefs.Level, ParamNameDefs.VipLevel]);

    public void Dispose() => world.Store.Dispose();

    /// <summary>
    /// Follows the requests in the order of the list, setting the clock to the time of each. The
    /// list must not be empty, because its first entry is also the first predecessor.
    /// </summary>
    public void Imitate(List<(DateTime Time, PacketBase Request)> days)
    {
        var attempts = new Dictionary<Type, int>();
        var (before, last) = days[0];
        foreach (var (time, request) in days)
        {
            // On the last date, when useful has been filled by the days before, each full hour
            // since the previous request is tried. From 10:20 to 12:05 these are 11:00 and 12:00.
            // This comes before the clock is set to the request itself, so that time does not run
            // backwards.
            if (time.Date == days[^1].Time.Date)
                for (var mark = before.Date.AddHours(before.Hour + 1); mark <= time; mark = mark.AddHours(1))
                    TryAllBefore(mark);
            if (time.Date != before.Date)
            {
                attempts.Clear();
                StartDay(time);
            }

            SetTime(time);
            Learn(request);
            var kind = request.GetType();
            // After ten requests of a kind on one day, further ones are sent once and unchanged,
            // so that the course of the model still goes on.
            if ((attempts[kind] = attempts.GetValueOrDefault(kind) + 1) <= Attempts)
            {
                // The request alone, the request after its predecessor, and one variation for each
                // field. The order is shuffled because an earlier way may use up what a later one
                // would need.
                PacketBase[][] ways = [[request], [last, request], .. Fields(kind).Select(field => new[] { Vary(request, field) })];
                random.Shuffle(ways);
                foreach (var way in ways)
                    Repeat(way);
            }
            else
                Ask(request);
            (before, last) = (time, request);
        }
    }

    /// <summary>Tries everything that there is, with full pockets.</summary>
    void StartDay(DateTime time)
    {
        const int tries = 20;
        SetTime(time);
        world.Change(session, static player =>
        {
            foreach (var resource in player.Tables.ItemParams.Where(static row => row.ParamDBName.Length > 0))
                player.Grant(resource.ID, 10_000);
            player.Avatar.Energy = 1000;
        });
        // Without this count the gifts above would pass for gains of the first request.
        belongings = Count();
        var requests = PacketCatalog.All.Where(static packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.StartsWith("CG", StringComparison.Ordinal)
            && packet.Type != typeof(CGEnterGameRequest) && packet.Type != typeof(CGSelectAvatarRequest)).ToList();
        for (var i = 0; i < tries; i++)
            foreach (var request in requests)
                Repeat(MakeUp(request));
        // Works on a snapshot, because Ask may add to useful while the loop runs. The same holds
        // in TryAllBefore.
        foreach (var request in useful.Values.ToList())
            foreach (var field in Fields(request.GetType()))
                Repeat(Vary(request, field));
    }

    /// <summary>Half a second before something may begin anew.</summary>
    void TryAllBefore(DateTime mark)
    {
        SetTime(mark.AddSeconds(-1));
        // Has to follow SetTime, which puts the milliseconds back to 0. For a mark of 11:00 the
        // moment is 10:59:59 and a half.
        device.Milliseconds = 500;
        foreach (var request in useful.Values.ToList())
            Repeat(request);
    }

    /// <summary>
    /// Sends a heartbeat past Ask and counts afterwards, so that whatever the passing of time
    /// brings is not taken for the gain of the next request.
    /// </summary>
    void SetTime(DateTime time)
    {
        device.Milliseconds = 0;
        world.Rules.Clock.SetTime((int)GameClock.SecondsFromBegin(time));
        session.Ask(new CGHeartBeat());
        belongings = Count();
    }

    /// <summary>Goes on as long as that brings something for nothing.</summary>
    void Repeat(params PacketBase[] requests)
    {
        for (var round = 0; round < Endless; round++)
        {
            // The flags cover the whole round: if the first request of a pair costs something and
            // the second one gives, the round is paid for and the repetition ends.
            var (gains, isPaid) = (false, false);
            foreach (var request in requests)
            {
                var (gained, spent) = Ask(request);
                gains |= gained;
                isPaid |= spent;
            }

            if (!gains || isPaid)
                return;
        }

        // Reached after 1000 rounds in a row that each gave something and cost nothing.
        Assert.Fail($"At {world.Rules.Clock.Now:T} this brings something without end: {string.Join(", then ", requests.Select(Describe))}");
    }

    (bool Gained, bool Spent) Ask(PacketBase request)
    {
        // Leaves in Sent just what this request causes, since both the answer and the check for
        // updates below are read from it.
        session.Sent.Clear();
        session.Ask(request);
        foreach (var answer in session.Sent.Where(static packet => PacketCatalog.Find(packet.packetDefs)!.Roles.HasFlag(PacketRoles.Answer)).Take(1))
            Learn(answer);
        // Without one of these updates nothing is counted: the request is taken as without effect,
        // and belongings stays as it was.
        if (!session.Sent.Exists(static packet => packet is GCParamUpdateList or GCBagUpdateNotify or GCHeroInfoUpdate or GCHeroListInform))
            return default;

        // Compares in both directions, with a missing entry as 0. If gold falls from 100 to 70 and
        // two of a new item appear, the item is gained by 2 and gold is spent by 30.
        var (before, now) = (belongings, Count());
        belongings = now;
        var gained = now.Select(item => (item.Key, Count: item.Value - before.GetValueOrDefault(item.Key))).Where(static item => item.Count > 0).ToList();
        var spent = before.Select(item => (item.Key, Count: item.Value - now.GetValueOrDefault(item.Key))).Where(static item => item.Count > 0).ToList();
        if (gained.Count == 0)
            return (false, spent.Count > 0);

        Sources.Add(request.GetType());
        // The written bytes are the key, so requests with equal content are kept once.
        useful.TryAdd(Convert.ToHexString(request.DoWrite()), request);
        // The most heroes that one request may teach: the largest number of teams in the endless
        // farm stages times the heroes of a team. Heroes that are new are not counted as having
        // learnt.
        var most = TestContent.Tables.PVEStageFarmEndless.Max(static farm => farm.allowTeamCount) * InitValueDefs.TeamHeroCount;
        var learnt = gained.Count(item => item.Key.StartsWith("hero", StringComparison.Ordinal) && before.ContainsKey(item.Key));
        Assert.True(learnt <= most, $"{learnt} heroes have learnt from {Describe(request)}");
        // Fails if goods are a bargain against every price paid; one price at a usual rate is
        // enough to justify them. Count, unlike All, does not stop at the first such price, so
        // each rate gets recorded.
        if (spent.Count > 0)
            foreach (var goods in gained)
                Assert.False(spent.Count(price => IsBargain(request, price, goods)) == spent.Count,
                    $"{goods.Count} of {goods.Key} are too much for {string.Join(", ", spent.Select(static price => $"{price.Count} of {price.Key}"))}: {Describe(request)}");
        return (true, spent.Count > 0);
    }

    /// <summary>
    /// Compares goods per unit of price with the lowest rate so far for the same request, price and
    /// goods. The first rate is its own measure and so no bargain. If 10 for 5 was seen, the rate
    /// is 2, and anything above 200 for one is too much. Spent amounts are above 0, so the division
    /// holds.
    /// </summary>
    bool IsBargain(PacketBase request, (string Key, long Count) price, (string Key, long Count) goods)
    {
        var (kind, rate) = ((request.GetType(), price.Key, goods.Key), (double)goods.Count / price.Count);
        var usual = rates[kind] = Math.Min(rates.GetValueOrDefault(kind, rate), rate);
        return rate > usual * Bargain;
    }

    /// <summary>Everything valuable.</summary>
    Dictionary<string, long> Count()
    {
        var player = session.Player!;
        var count = Resources.ToDictionary(static name => name, player.Avatar.GetInt64ParamValue);
        // Adds what the levels below have taken, so that a rise is no loss: from 90 of 100 to 10
        // in the next level the total goes from 90 to 110.
        count[ParamNameDefs.Exp] += Passed(player.Avatar.Level, static level => level.AvatarMaxExp);
        foreach (var cell in player.Avatar.BagComponent.AllCells())
            count[$"item {cell.ItemID}"] = cell.ItemCount;
        foreach (var (id, hero) in player.Heroes)
            count[$"hero {id}"] = hero.Exp + Passed(hero.Level, static level => level.HeroMaxExp);
        return count;

        // A new level begins with no experience of its own.
        static long Passed(int level, Func<ZOR_Data_ExpData, long> needed) => TestContent.Tables.ExpData.TakeWhile(row => row.id < level).Sum(needed);
    }

    /// <summary>
    /// Keeps up to 50 values for each field name; after that a new one replaces a random old one,
    /// so late values still get in. Lists, enums, booleans and nulls are passed over.
    /// </summary>
    void Learn(PacketBase packet)
    {
        const int most = 50;
        foreach (var field in Fields(packet.GetType()))
            if (field.GetValue(packet) is (int or string) and var value)
            {
                if (!known.TryGetValue(field.Name, out var values))
                    known.Add(field.Name, values = []);
                if (values.Count < most)
                    values.Add(value);
                else
                    values[random.Next(most)] = value;
            }
    }

    /// <summary>
    /// Changes one field on a copy, since the given request is used again later. If no value can be
    /// made up for the type, the copy keeps the old one.
    /// </summary>
    PacketBase Vary(PacketBase request, PropertyInfo field)
    {
        var copy = TestSession.Copy(request);
        if (MakeUp(field, field.GetValue(request)) is { } value)
            field.SetValue(copy, value);
        return copy;
    }

    PacketBase MakeUp(PacketInfo kind)
    {
        var request = kind.Create();
        foreach (var field in Fields(kind.Type))
            if (MakeUp(field, null) is { } value)
                field.SetValue(request, value);

        // Lists that belong together have one length.
        var lists = Fields(kind.Type).Select(field => field.GetValue(request)).OfType<List<int>>().Where(static list => list.Count > 0).ToList();
        // Repeats a shorter list from its start: with a longest length of 5, 7, 8, 9 becomes 7, 8,
        // 9, 7, 8. The lists are those of the request itself, so they grow in place. Empty ones
        // were left out, as they have nothing to repeat.
        foreach (var list in lists)
            for (var i = 0; list.Count < lists.Max(static other => other.Count); i++)
                list.Add(list[i]);
        return request;
    }

    /// <param name="model">What somebody honest has sent; null if nobody has.</param>
    object? MakeUp(PropertyInfo field, object? model)
    {
        var type = field.PropertyType;
        // Half of the time a value seen under the same name is taken, if there is one of exactly
        // this type. As Learn keeps just numbers and strings, other types go on to the switch.
        if (random.Next(2) == 0 && known.GetValueOrDefault(field.Name)?.FindAll(value => value.GetType() == type) is { Count: > 0 } seen)
            return Any(seen);
        // Lists are copied with ToList, because MakeUp may lengthen them and would otherwise
        // change disguises or tables for all later requests. A null leaves the field as it is.
        return type switch
        {
            _ when type == typeof(int) => random.Next(5) switch
            {
                0 => Any(disguises),
                4 => Any(session.Player!.Avatar.BagComponent.AllCells()).ContentID,
                1 => random.Next(-1, 6),
                2 => Any([int.MinValue, -1000, 100, 1000, int.MaxValue]),
                _ => Any(Like(model is int id ? [id] : [])),
            },
            _ when type == typeof(List<int>) => random.Next(4) switch
            {
                0 => disguises.ToList(),
                1 => Like(model as List<int> ?? []).Take(random.Next(1, 6)).ToList(),
                _ => Like(model as List<int> ?? []).ToList(),
            },
            _ when type == typeof(string) => Any(known.Values.SelectMany(static values => values).OfType<string>().DefaultIfEmpty("").ToList()),
            _ when type == typeof(bool) => random.Next(2) == 0,
            { IsEnum: true } => Any(type.GetEnumValues().Cast<object>().ToList()),
            _ => null,
        };
    }

    /// <summary>A table that holds all these ids, or any one.</summary>
    List<int> Like(List<int> ids) => Any(tables.FindAll(table => ids.TrueForAll(id => id == 0 || table.Contains(id))) is { Count: > 0 } fitting ? fitting : tables);

    /// <summary>
    /// The list must have an element; an empty one throws.
    /// </summary>
    T Any<T>(IReadOnlyList<T> list) => list[random.Next(list.Count)];

    /// <summary>
    /// DeclaredOnly leaves out what a packet inherits, so the properties of PacketBase are neither
    /// learnt nor varied.
    /// </summary>
    static PropertyInfo[] Fields(Type packet) => [.. packet.GetProperties(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly).Where(static field => field.CanWrite)];

    static string Describe(PacketBase request) =>
        $"{request.GetType().Name} ({string.Join(", ", Fields(request.GetType()).Select(field => $"{field.Name} {(field.GetValue(request) is List<int> list ? string.Join('|', list) : field.GetValue(request))}"))})";

    [GeneratedRegex("[0-9]+")]
    private static partial Regex Number();
}
