/*
 * Runs the benchmark groups named as arguments, or all groups if none is named, in the order of
 * the list below. An unknown name ends the program with 1 before anything is measured.
 */
using System.Globalization;
using Bench;

// Prints one line a benchmark: name, value, unit, reference, ratio to the reference (smaller is better).
(string Group, Action<Report> Run)[] benchmarks =
[
    ("core", CodecBenchmark.Run),
    ("core", FormulaBenchmark.Run),
    ("core", TableBenchmark.Run),
    ("battle", BattleBenchmark.Run),
    ("battle", BattleViewBenchmark.Run),
    ("server", report => ServerBenchmark.Run(report, Option("clients", 500), Option("seconds", 20))),
    ("server", report => DuelBenchmark.Run(report, Option("duels", 500), Option("seconds", 20))),
    ("server", CrowdBenchmark.Run),
    ("ui", DrawBenchmark.Run),
    ("heroes", HeroListBenchmark.Run),
    ("city", CityBenchmark.Run),
    ("map", MapBenchmark.Run),
];

var wanted = args.Where(arg => !arg.Contains('=')).ToList();
if (wanted.Count == 0)
    wanted = [.. benchmarks.Select(b => b.Group).Distinct()];
if (wanted.Except(benchmarks.Select(b => b.Group)).ToList() is { Count: > 0 } unknown)
{
    Console.Error.WriteLine($"No benchmarks for: {string.Join(", ", unknown)}");
    return 1;
}

// The second run gets the same arguments and a DISPLAY from xvfb-run, so it passes this test and
// does the measuring.
if (wanted.Intersect(["ui", "heroes", "city", "map", "battle"]).Any() && VirtualScreen.IsNeeded)
    return VirtualScreen.Rerun(args);

var report = new Report(Console.Out);
foreach (var (group, run) in benchmarks.Where(b => wanted.Contains(b.Group)))
    run(report);
return 0;

// With clients=100 the result is 100; without such an argument the default holds. The first of
// several counts, and text that is no integer throws.
int Option(string name, int otherwise) =>
    args.FirstOrDefault(arg => arg.StartsWith($"{name}=", StringComparison.Ordinal)) is { } option ? int.Parse(option[(name.Length + 1)..], CultureInfo.InvariantCulture) : otherwise;
