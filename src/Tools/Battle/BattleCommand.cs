/*
 * Sets up a battle from hero lists and steps a BEX_ScriptMaker until it is decided. Run reads the
 * arguments, builds both sides with BattleUnits and has the fight told on the output. The Fight
 * that takes hero lists wraps them in a request and reduces the outcome to seconds or null, which
 * BalanceCommand uses to measure stages. The other Fight holds the loop over waves and steps, with
 * one maker for all waves.
 */
using System.Globalization;
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Tools.Battle;

/// <summary>Fights a battle out in the console.</summary>
public static class BattleCommand
{
    /// <summary>
    /// Their order is their place: LineUp hands on the index as the slot, so 10106 stands at 0 and
    /// 10104 at 4.
    /// </summary>
    static readonly int[] Starters = [10106, 10119, 10026, 10139, 10104];

    public static int Run(GameTables tables, string[] args, TextWriter output)
    {
        // Finds the name anywhere in the arguments and parses what follows, so "--seed 7" gives 7.
        // An absent option gives null and leaves the default to the caller; one without a number
        // after it throws.
        int? Option(string name) => Array.IndexOf(args, name) is >= 0 and var i ? int.Parse(args.ElementAtOrDefault(i + 1) ?? "", CultureInfo.InvariantCulture) : null;

        var units = new BattleUnits(tables);
        // Names end at the first option, so stage or heroes have to come before it.
        var names = args.TakeWhile(arg => !arg.StartsWith("--", StringComparison.Ordinal)).ToList();
        var seed = Option("--seed") ?? 1;
        List<List<HeroInfo>> waves;
        List<HeroInfo> heroes;
        switch (names)
        {
            // A number without a stage fails the guard and ends in the default case; text that is
            // no number throws.
            case [var id] when tables.PVEStage.GetElement(int.Parse(id, CultureInfo.InvariantCulture)) is { } stage:
                waves = units.Waves(stage);
                // Without a level of their own, the heroes get that of the first enemy in the
                // first wave.
                heroes = LineUp(units, Starters, Option("--level") ?? waves[0][0].level, Option("--star") ?? 1);
                break;
            case [var own, var others]:
                heroes = LineUp(units, Ids(own), Option("--level") ?? 20, Option("--star") ?? 5);
                waves = [LineUp(units, Ids(others), Option("--level") ?? 20, Option("--star") ?? 5)];
                break;
            default:
                output.WriteLine($"No such stage. There are: {string.Join(", ", tables.PVEStage.Select(stage => stage.ID))}");
                return 2;
        }

        // The outcome is dropped: a lost battle returns 0 as well.
        Fight(tables, heroes, waves, seed, output: output);
        return 0;
    }

    /// <param name="begin">A skill that the team begins with; 0 for none.</param>
    /// <returns>The seconds that the win took; null for a loss.</returns>
    public static float? Fight(GameTables tables, List<HeroInfo> heroes, List<List<HeroInfo>> waves, int seed, int begin = 0, TextWriter? output = null) =>
        Fight(tables, new CGPVPBattleRequest
        {
            teamAHeroList = heroes, levelA = heroes[0].level, superSkillA = InitValueDefs.DefaultSuperSkillID, superSkillALevel = 1, teamAStartSkills = begin > 0 ? [begin] : [],
        }, waves, seed, output) is { IsWon: true } won ? won.Seconds : null;

    /// <param name="request">With the heroes of side A; the waves become side B.</param>
    /// <param name="output">Where the fight is told; nobody hears of it without.</param>
    /// <returns>The outcome, not yet graded.</returns>
    public static Outcome Fight(GameTables tables, CGPVPBattleRequest request, List<List<HeroInfo>> waves, int seed, TextWriter? output = null)
    {
        var maker = new BEX_ScriptMaker(tables, seed);
        var teller = output is null ? null : new BattleTeller(tables, maker, output);
        (request.timeScale, request.teamBHeroList, request.levelB) = (0.1f, waves[0], waves[0][0].level);
        maker.StartManualInit(request, BATTLE_TYPE.PVE);
        maker.isAutoSkill = true;
        for (var wave = 0; ; wave++)
        {
            // The first wave came in with the request, so only later ones are handed over here.
            if (wave > 0)
                maker.InitiaLizeEnemyData(waves[wave], BATTLE_SIDE.B, false);
            teller?.BeginWave(wave + 1, waves.Count);
            while (!maker.ManualDoNext(out _, out _, maker.TimeScale))
                teller?.Tell(maker.currentList);
            // The step that ends the wave makes ManualDoNext return true and skips the loop's
            // body, so its records are told here.
            teller?.Tell(maker.currentList);
            teller?.EndWave();
            // Only a win of side A leads on to the next wave; a loss or no winner ends the battle
            // at once. The outcome counts waves from 0: a win over three waves carries 2.
            if (maker.lastWinSide != BATTLE_SIDE.A || wave == waves.Count - 1)
                return new(maker.lastWinSide, 0, maker.CountFallen(), maker.recordTime, wave, maker.GetManualFinalData());
        }
    }

    static int[] Ids(string text) => [.. text.Split(',').Select(id => int.Parse(id, CultureInfo.InvariantCulture))];

    /// <summary>
    /// The star is passed twice: as the star and as the next argument, where BalanceCommand passes
    /// the class.
    /// </summary>
    static List<HeroInfo> LineUp(BattleUnits units, int[] ids, int level, int star) =>
        [.. ids.Select((id, slot) => units.Hero(id, slot, level, star, star))];
}
