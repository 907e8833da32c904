/*
 * Starts two game worlds with their web services on one data folder and runs them until the
 * console input ends. It goes from cheap checks to lasting effects: arguments, settings, built
 * content, tables and ports come first, then the lock file and the databases, then the worlds, and
 * only at the end the servers that let players in. Failures that are foreseen print one reason and
 * end with exit code 1. What was opened is held by using declarations, so their order also decides
 * the order of the shutdown.
 */
using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Microsoft.Data.Sqlite;
using Server;
using Server.Net;
using Server.Storage;
using Server.Web;
using Server.World;
using Shared.Model;
using Shared.Tables;
using Shared.Util;
using Shared.Util.LibUtils;

UnhandledExceptionCatcher.DoCatch();
// Refuses a first argument that starts with a dash, and more than one argument. None at all is
// fine and means out/server.
if (args is [['-', ..], ..] or [_, _, ..])
    return Fail("Usage: Server [data folder]. Its settings, the worlds and the files for clients lie there.");

var data = Path.GetFullPath(args.ElementAtOrDefault(0) ?? Path.Combine("out", "server"));
var settings = new AIniLoader();
settings.OnSetDefaultValue("package", Path.GetFullPath(Path.Combine("out", "package")));
settings.OnSetDefaultValue("version", "");
settings.OnSetDefaultValue("port", 7801);
settings.OnSetDefaultValue("webPort", 7802);
settings.OnSetDefaultValue("secondPort", 7803);
settings.OnSetDefaultValue("links", 8000);
settings.OnSetDefaultValue("linksPerAddress", 64);
settings.OnSetDefaultValue("captainsPerAddress", 30);
settings.OnSetDefaultValue("policy", "master-only");
settings.OnSetDefaultValue("policyAccess", "");
try
{
    // The defaults above have to be set before this. The version's real default has to wait until
    // afterwards, since the file may name another package folder.
    SettingsFile.Load(settings, Path.Combine(data, "server.ini"), Console.Error);
}
catch (Exception error) when (CannotStore(error))
{
    return Fail($"Nothing can be stored in {data}: {error.Message}");
}

var log = new AOutput();
var package = settings.OnGetValue("package");
var version = Path.Combine(package, "assets", "version.txt");
if (!File.Exists(version))
    return Fail($"There is no built content in {package}. Build it with scripts/build, or name its folder as package in server.ini.");

// Clients that were built with the package have its version, and only those of the server's own are let in.
settings.OnSetDefaultValue("version", File.ReadAllText(version).Trim());
var tables = new ADataTableManager(file => File.OpenRead(Path.Combine(package, "assets", file)), log);
if (!tables.OnInit())
    return 1;

var clock = new GameClock(new SteadyZone());
// Both worlds are built on this one object, so they share its clock and its items: a change to
// either reaches both.
var rules = new GameRules(new AItemDataManager(tables.Tables, clock), clock);
var (port, secondPort) = (settings.OnGetIntValue("port"), settings.OnGetIntValue("secondPort"));
var taken = IPGlobalProperties.GetIPGlobalProperties().GetActiveTcpListeners().Select(listener => listener.Port).ToHashSet();
int[] ports = [port, secondPort, settings.OnGetIntValue("webPort")];
// Add returns false for a port that is in use and also for one seen earlier in the array, so one
// test finds both. With 7801, 7801 and 7802 the second 7801 is reported. Port 0 is skipped, as it
// stands for any free port. Find gives 0 when nothing clashes, which the pattern then turns down.
if (Array.Find(ports, wanted => wanted > 0 && !taken.Add(wanted)) is > 0 and var other)
    return Fail($"Port {other.ToString(CultureInfo.InvariantCulture)} is taken. Is the game running already, or does server.ini name it twice?");

// Systems keep ports for themselves as well, Windows whole ranges for its virtual machines.
foreach (var wanted in ports)
    try
    {
        // The using frees the port again at the end of each round, before the real listeners need
        // it.
        using var trial = new TcpListener(IPAddress.Loopback, wanted);
        trial.Start();
    }
    catch (SocketException error)
    {
        return Fail($"Port {wanted.ToString(CultureInfo.InvariantCulture)} cannot be used: {error.Message}");
    }

Store store, secondStore;
FileStream claim;
byte[] policy;
// The lock comes first, before a database is touched. While another server holds it, opening it
// throws an IOException, which ends in the last catch.
try
{
    // A second server, on other ports, would undo what this one stores.
    claim = new(Path.Combine(data, "server.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
    policy = SocketPolicy.Create(settings.OnGetValue("policy"), settings.OnGetValue("policyAccess"));
    (store, secondStore) = (WorldFiles.Open(Path.Combine(data, "world.db"), log), WorldFiles.Open(Path.Combine(data, "world-2.db"), log));
}
catch (Exception error) when (error is InvalidDataException or FormatException)
{
    // These messages, such as that of a policyAccess entry without ports, already say what is
    // wrong, so the data folder is not blamed.
    return Fail(error.Message);
}
catch (Exception error) when (CannotStore(error))
{
    return Fail($"Nothing can be stored in {data}: {error.GetBaseException().Message}");
}

// Disposal runs backwards: web services, servers, stores, and the lock last. So nothing writes to
// a closed store, and no second server gets in before the databases are closed. Keep these lines
// above the servers.
using var claiming = claim;
using var closing = store;
using var secondClosing = secondStore;
GameWorld world, secondWorld;
try
{
    (world, secondWorld) = (Settle(store), Settle(secondStore));
}
catch (Exception error) when (CannotStore(error))
{
    return Fail($"Nothing can be stored in {data}: {error.GetBaseException().Message}");
}

// Two worlds and the web services.
var mostLinks = OpenFiles.Share(listeners: 3, settings.OnGetIntValue("links"));
// Where 1024 open files are allowed, Share gives (1024 - 300) / 3 = 241 links to each, even if
// 8000 are set.
var links = (mostLinks, settings.OnGetIntValue("linksPerAddress"));
using var server = new GameServer(world, log, port) { PolicyDocument = policy, Links = links };

// Every server of the list is a world of its own, with its own captains.
using var secondServer = new GameServer(secondWorld, log, secondPort) { PolicyDocument = policy, Links = links };
// Comes after both game servers because the list needs their ports. The keys "1" and "2" of the
// dictionary match the ids in the list.
await using var web = new WebServices(
    new(settings.OnGetIntValue("webPort"), settings.OnGetValue("version"), [new("Server_1", "1", Endpoint(server), "recommand"), new("Server_2", "2", Endpoint(secondServer), "new")])
    {
        Updates = Path.Combine(data, "updates"),
        Notices = Path.Combine(data, "notices"),
        Links = mostLinks,
    },
    new Dictionary<string, GameServer> { ["1"] = server, ["2"] = secondServer },
    log);
// Only warns; the start goes on. For updates/ui/main.assetbundle the path is ui/main, which covers
// ui/main.txt and ui/main/a.txt but not ui/mainmenu.txt, since a dot or a slash has to follow.
foreach (var update in Outdated(Path.Combine(data, "updates"), Path.Combine(package, "assets")))
    log.log($"{update} is older than the package, and yet players get it in its place. Bundle it anew, or delete it.", ELogLevel.Error);
Console.WriteLine("ready");

// Whoever started the server holds its input open; when that ends, so does the server.
ServerConsole.Create([server, secondServer], tables, Console.In, Console.Out).run();
Console.WriteLine("The input has ended, and so does the server.");
return 0;

static int Fail(string reason)
{
    Console.Error.WriteLine(reason);
    return 1;
}

// The disk is full, or the folder may not be written.
static bool CannotStore(Exception error) => error.GetBaseException() is SqliteException or IOException or UnauthorizedAccessException;

// Uses rules, log and settings from above, so it can only be called once those are set. It writes
// to the store, which is why its callers catch storage errors.
GameWorld Settle(Store store)
{
    var world = new GameWorld(rules, store, log) { Newcomers = { Most = settings.OnGetIntValue("captainsPerAddress") } };
    Neighbours.Settle(world);
    world.Prepare();
    return world;
}

// A bundle holds everything below the path that it is named by.
static IEnumerable<string> Outdated(string updates, string assets) =>
    from update in Directory.Exists(updates) ? Directory.EnumerateFiles(updates, "*.assetbundle", WebServices.Everything) : []
    let path = Path.ChangeExtension(Path.GetRelativePath(updates, update), null)
    where Directory.EnumerateFiles(assets, "*", SearchOption.AllDirectories).Any(file => File.GetLastWriteTimeUtc(file) > File.GetLastWriteTimeUtc(update)
        && Path.GetRelativePath(assets, file) is var name && name.StartsWith(path, StringComparison.OrdinalIgnoreCase) && name.AsSpan(path.Length) is ['.' or '/' or '\\', ..])
    select update;

static string Endpoint(GameServer server) => $"127.0.0.1:{server.Port.ToString(CultureInfo.InvariantCulture)}";
