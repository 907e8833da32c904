/*
 * Times 20,000 evaluations of a cached formula against the same arithmetic in a compiled method,
 * then measures what the formula loop allocates. Both loops use the same attack values and add to
 * one captured sum, which is kept alive to the end so that the results count as used.
 */
using System.Runtime.CompilerServices;
using Shared.Util;

namespace Bench;

/// <summary>A cached formula against the same expression in C#, both with variables that change each time.</summary>
public static class FormulaBenchmark
{
    const int Evaluations = 20_000;

    public static void Run(Report report)
    {
        var formula = FormulaStringFx.Get("(PhyAtk*1.35+hero_lv*12)*(1+hero_skill_lv*0.15)");
        var variables = new FormulaVariables { ["hero_lv"] = 60, ["hero_skill_lv"] = 7 };
        var attack = FormulaVariables.PlaceOf("PhyAtk");
        var sum = 0f;

        void Evaluate()
        {
            for (var i = 0; i < Evaluations; i++)
            {
                variables[attack] = 100.5f + i;
                sum += formula.GetData(variables);
            }
        }

        var (evaluated, plain) = Report.Compare(Evaluate, () =>
        {
            for (var i = 0; i < Evaluations; i++)
                sum += Plain(100.5f + i, 60, 7);
        });

        // Compare gives milliseconds for a whole run, so a run of 1 ms becomes 1e6 / 20,000 = 50
        // ns an evaluation.
        const double toNanoseconds = 1e6 / Evaluations;
        report.Add("core.formula", evaluated * toNanoseconds, "ns", "expression in C#", plain * toNanoseconds);
        report.Add("core.formula.garbage", Report.AllocatedBytes(Evaluate), "B", "none", 0);
        GC.KeepAlive(sum);
    }

    /// <summary>
    /// Inlined, the constant level and skill level could be folded into the loop, and the reference
    /// would do less work than the formula.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static float Plain(float attack, float level, float skillLevel) => (attack * 1.35f + level * 12) * (1 + skillLevel * 0.15f);
}
