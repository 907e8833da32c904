using Server;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

// server [package folder] [data folder] [port]
var package = args.ElementAtOrDefault(0) ?? Path.Combine("out", "package");
var data = args.ElementAtOrDefault(1) ?? Path.Combine("out", "server");
var port = int.Parse(args.ElementAtOrDefault(2) ?? "7801", System.Globalization.CultureInfo.InvariantCulture);

var log = new AOutput();
var tables = new TableManager(file => File.OpenRead(Path.Combine(package, "assets", file)));
tables.Initialize(systemLanguage: 10);
foreach (var fault in tables.Faults)
    log.log($"{fault.Table}: {fault.Message}", ELogLevel.Error);
if (tables.State == TableLoadState.Failed)
    return 1;

var clock = new GameClock(TimeProvider.System);
using var store = new Store(Path.Combine(data, "world.db"));
using var server = new GameServer(new GameWorld(new GameRules(new AItemDataManager(GameTables.Current, clock), clock), store, log), log, port);
var ended = new ManualResetEventSlim();
Console.CancelKeyPress += (_, e) =>
{
    e.Cancel = true;
    ended.Set();
};
AppDomain.CurrentDomain.ProcessExit += (_, _) => ended.Set();
ended.Wait();
return 0;
