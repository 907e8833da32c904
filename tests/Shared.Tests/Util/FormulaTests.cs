/*
 * Checks FormulaStringFx, which turns text into a formula and computes it from named variables.
 * Fixed examples settle precedence, rounding and incomplete input, and random formulas are
 * compared with whole-number arithmetic. Further random tests demand that odd text causes neither
 * an exception nor NaN, and that FormulaVariables rounds as text with seven digits does. Names are
 * matched without regard to case throughout.
 */
using System.Globalization;
using CsCheck;
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class FormulaTests
{
    /// <summary>
    /// Equal operators work from left to right, powers included: 2^3^2 is 8^2 = 64. A missing
    /// operand counts as 0, so 3+4* is 3+4*0 = 3 and -2*3 is 0-2*3 = -6. Commas are skipped, so 1,5
    /// is 15. Each step is rounded: 1/3 becomes 0.3333333, and times 3 gives 0.9999999. A failed
    /// step becomes 0 and the rest continues: (0-8)^0.5 is 0, plus 1 is 1.
    /// </summary>
    [Theory]
    [InlineData("hero_lv*2+10", 20)]
    [InlineData(" HERO_LV ", 5)]
    [InlineData("2*(3+4)^2", 98)]
    [InlineData("10-2-3", 5)]
    [InlineData("2^3^2", 64)]
    [InlineData("((1+2)*(3+4)-1)/(2*5)", 2)]
    [InlineData("1.5e1*2", 30)]
    [InlineData("1,5", 15)]
    // Signs
    [InlineData("-2*3", -6)]
    [InlineData("(-2)*3", -6)]
    [InlineData("loss+1", -2)]
    [InlineData("2*-3", -3)]
    // Intermediate results have seven digits
    [InlineData("1/3", 0.3333333f)]
    [InlineData("1/3*3", 0.9999999f)]
    [InlineData("1234567*10+4", 12345670)]
    // What cannot be computed is 0
    [InlineData("", 0)]
    [InlineData(null, 0)]
    [InlineData("unknown+1", 0)]
    [InlineData("unknown", 0)]
    [InlineData("unknown^0", 0)]
    [InlineData("nan+1", 0)]
    [InlineData("4/0", 0)]
    [InlineData("(0-8)^0.5+1", 1)]
    // Missing operands and brackets
    [InlineData("3+", 3)]
    [InlineData("*3", 0)]
    [InlineData("3+4*", 3)]
    [InlineData("*3+4", 4)]
    [InlineData("2*(3+4", 14)]
    [InlineData("()", 0)]
    public void Evaluates(string? text, float value)
    {
        // German uses a comma as its decimal separator, so 1.5e1 would be misread if parsing
        // followed the current culture.
        CultureInfo.CurrentCulture = new("de-DE");
        var variables = new Dictionary<string, float> { ["Hero_lv"] = 5, ["loss"] = -3 };
        Assert.Equal(value, FormulaStringFx.Get(text).GetData(variables));
    }

    [Fact]
    public void Agrees_with_plain_arithmetic()
    {
        // Whole numbers stay exact, so any difference would be a wrong order of operations.
        var number = Gen.Int[0, 9].Select(n => (Text: n.ToString(CultureInfo.InvariantCulture), Value: (long)n));
        // Joins smaller formulas in brackets and computes the expected value alongside the text.
        // The depth limit ends the recursion at single digits.
        var formula = Gen.Recursive<(string Text, long Value)>((depth, part) => depth > 3
            ? number
            : Gen.Select(part, Gen.Char["+-*"], part, (a, operation, b) => ($"({a.Text}{operation}{b.Text})", operation switch
            {
                '+' => a.Value + b.Value,
                '-' => a.Value - b.Value,
                _ => a.Value * b.Value,
            })));
        // Larger results are left out because they may need more than seven digits and would be
        // rounded.
        formula.Where(f => Math.Abs(f.Value) < 1_000_000)
            .Sample(f => Assert.Equal(f.Value, new FormulaStringFx(f.Text).GetData(new FormulaVariables())));
    }

    /// <summary>
    /// The characters allow unbalanced brackets, stray operators and the names a and b, which have
    /// no values here.
    /// </summary>
    [Fact]
    public void Never_fails_on_any_text() =>
        Gen.Char["+-*/^()ab19. "].Array[0, 12].Sample(text =>
            Assert.False(float.IsNaN(new FormulaStringFx(new(text)).GetData(new FormulaVariables()))));

    /// <summary>
    /// Random bit patterns cover tiny and huge floats as well as ordinary ones. The value is stored
    /// under "x" and read at the place of "X", which must be the same.
    /// </summary>
    [Fact]
    public void Rounds_like_text_with_seven_digits() =>
        Gen.Int.Select(BitConverter.Int32BitsToSingle).Where(float.IsFinite).Sample(value =>
        {
            var text = value.ToString("G7", CultureInfo.InvariantCulture);
            Assert.Equal(float.Parse(text, CultureInfo.InvariantCulture), new FormulaVariables { ["x"] = value }[FormulaVariables.PlaceOf("X")]);
        }, iter: 100_000);

    [Fact]
    public void Variables_are_unique_and_may_be_missing()
    {
        var formula = FormulaStringFx.Get("a+b");
        // Since a is missing, the whole result is 0 although b is 9. Once "A" is 5 the same
        // formula gives 14.
        var other = new FormulaVariables { ["b"] = 9, ["a_name_that_comes_later"] = 9 };
        Assert.Equal(0, formula.GetData(other));
        other["A"] = 5;
        Assert.Equal(14, formula.GetData(other));
        // The source dictionary tells x from X, but here they are one name, so the second is
        // refused.
        Assert.Throws<ArgumentException>(() => new FormulaVariables(new Dictionary<string, float> { ["x"] = 1, ["X"] = 2 }));
    }
}
