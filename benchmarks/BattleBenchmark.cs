/*
 * Measures the battle simulator on 48 fights, where the index of a fight is the seed of both its
 * teams and its course. Run fights them all once to get their scripts, then times whole fights,
 * their spread over all cores, and the writing and reading of the scripts, and ends with a hash
 * over them. Steps plays the same requests in slices of time and gathers the time and garbage of
 * single steps. Request builds the teams and also serves the benchmark of the battle view.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;
using Testing;

namespace Bench;

/// <summary>Six heroes against six with all their skills, whole and step by step, with fixed seeds.</summary>
static class BattleBenchmark
{
    const int Battles = 48;

    public static void Run(Report report)
    {
        var tables = BuiltPackage.Tables;
        var requests = Enumerable.Range(0, Battles).Select(seed => Request(tables, seed)).ToArray();

        // Every call makes its own maker, so parallel calls have only the tables and the requests
        // in common.
        BEX_ScriptMaker Fight(int battle)
        {
            var maker = new BEX_ScriptMaker(tables, battle);
            maker.RunBattle(requests[battle], 1, BATTLE_TYPE.PVE);
            return maker;
        }

        var fought = Enumerable.Range(0, Battles).Select(Fight).ToArray();
        var scripts = fought.Select(maker => maker.currentList).ToArray();

        // Each side runs a round of 48, so the times are divided by Battles: 96 ms for a round is
        // 2 ms a battle, or 500 battles a second.
        var (whole, written) = Report.Compare(() => Each(battle => Fight(battle)), () => Each(battle => BattleScript.WriteUtf8(scripts[battle])));
        report.Add("battle.whole", whole / Battles, "ms a battle", "writing its script", written / Battles);
        report.Add("battle.rate", Battles / whole * 1000, "battles/s", "none", 0);

        // Long enough that starting the workers and the last battles of a round weigh little.
        const int many = Battles * 10;
        var cores = Environment.ProcessorCount;
        // The remainder maps 0 to 479 onto the 48 requests, so each is fought ten times. With 8
        // cores and 2 ms for a battle alone, the report sets the measured time against 0.25 ms.
        var (together, alone) = Report.CompareBest(() => Parallel.For(0, many, battle => Fight(battle % Battles)), () => Each(battle => Fight(battle)), rounds: 41);
        report.Add("battle.scale", together / many, "ms a battle", $"one {cores}th of the time on one core", alone / Battles / cores);

        // Work without memory or locks shows what all cores give at the moment: what other programs take from them slows both measures alike.
        var (shared, single) = Report.CompareBest(() => Parallel.For(0, many, _ => Calculate()), () => Each(_ => Calculate()), rounds: 41);
        report.Add("battle.cores", shared / many, "ms a calculation", $"one {cores}th of the time on one core", single / Battles / cores);

        var texts = scripts.Select(BattleScript.Write).ToArray();
        var (read, write) = Report.Compare(() => Each(battle => BattleScript.Read(texts[battle])), () => Each(battle => BattleScript.Write(scripts[battle])));
        report.Add("battle.read", read / Battles, "ms a script", "writing it", write / Battles);

        Steps(report, "battle.step", tables, requests, 1 / 60f);
        Steps(report, "battle.step.fast", tables, requests, 4 / 60f);

        // A faster simulator must still give the same fights.
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        // The scripts follow the order of their seeds; the same scripts in another order would
        // give another hash.
        foreach (var script in scripts)
            hash.AppendData(BattleScript.WriteUtf8(script).WrittenSpan);
        report.Note("battle.hash", Convert.ToHexStringLower(hash.GetHashAndReset())[..16]);
    }

    /// <summary>Battles on screen, at sixty frames a second; what a step may take at most is a frame.</summary>
    static void Steps(Report report, string name, GameTables tables, CGPVPBattleRequest[] requests, float deltaTime)
    {
        List<double> times = [];
        long quietSteps = 0, quietBytes = 0;
        for (var round = 0; round < 3; round++)
        {
            // Only the last of the three rounds is reported. Clear keeps the capacity of the list,
            // so in a later round of the same length adding a time allocates nothing that would
            // count as garbage of the step.
            times.Clear();
            (quietSteps, quietBytes) = (0, 0);
            for (var battle = 0; battle < Battles; battle++)
            {
                var maker = new BEX_ScriptMaker(tables, battle) { isAutoSkill = true };
                maker.StartManualInit(requests[battle], BATTLE_TYPE.PVE);
                bool isOver;
                do
                {
                    var bytes = GC.GetAllocatedBytesForCurrentThread();
                    var start = Stopwatch.GetTimestamp();
                    isOver = maker.ManualDoNext(out _, out _, deltaTime);
                    times.Add(Stopwatch.GetElapsedTime(start).TotalMicroseconds);
                    // In a do loop, continue goes on to the condition, so a step with records can
                    // still end the battle.
                    if (maker.currentList.Count > 1) // besides the clock
                        continue;
                    quietSteps++;
                    quietBytes += GC.GetAllocatedBytesForCurrentThread() - bytes;
                }
                while (!isOver);
            }
        }

        times.Sort();
        const double frame = 1e6 / 60;
        report.Add(name, times[times.Count / 2], "us, median", "a frame", frame);
        // Whole-number arithmetic on the sorted list: of 1,000 times this takes index 990.
        report.Add($"{name}.99", times[times.Count * 99 / 100], "us, 99th percentile", "a frame", frame);
        report.Add($"{name}.worst", times[^1], "us, worst", "a frame", frame);
        report.Add($"{name}.garbage", quietBytes / (double)quietSteps, "bytes a step without records", "none", 0);
    }

    /// <summary>About as long as a battle.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static double Calculate()
    {
        // Each root needs the one before it, so the loop runs strictly in order and touches no
        // memory that cores would share.
        var value = 1.0;
        for (var i = 0; i < 200_000; i++)
            value = Math.Sqrt(value + i);
        return value;
    }

    static void Each(Action<int> action)
    {
        for (var battle = 0; battle < Battles; battle++)
            action(battle);
    }

    public static CGPVPBattleRequest Request(GameTables tables, int seed)
    {
        var units = new BattleUnits(tables);
        var heroes = tables.HeroBase.Where(hero => hero.Enable == 1).Select(hero => hero.ID).ToArray();
        var random = new Random(seed);
        random.Shuffle(heroes);
        // Takes six neighbours from the shuffled heroes, 0 to 5 for one team and 6 to 11 for the
        // other. With only ten enabled heroes the remainder would wrap, and slot 4 of the second
        // team would get the first hero again.
        List<HeroInfo> Team(int first) => [.. Enumerable.Range(0, 6).Select(slot => units.Hero(heroes[(first + slot) % heroes.Length], slot, 60, 10, 5))];
        return new()
        {
            timeScale = 0.1f, levelA = 60, levelB = 60, teamAHeroList = Team(0), teamBHeroList = Team(6),
            superSkillA = 300301, superSkillB = 300302, superSkillALevel = 1, superSkillBLevel = 1,
        };
    }
}
