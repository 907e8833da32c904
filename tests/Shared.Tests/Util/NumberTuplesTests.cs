/*
 * Checks the small number tuples such as Int2 and Float3: reading and writing text with colons,
 * arithmetic, equality and access by index. Tuples of different sizes are used as samples, so a
 * change to one type may need a test of its own.
 */
using System.Globalization;
using CsCheck;
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class NumberTuplesTests
{
    /// <summary>
    /// A failed read also resets the result to zeros, even when the first part was valid, as in
    /// 3:x. 2147483648 is one more than an int can hold.
    /// </summary>
    [Theory]
    [InlineData("3:4", true, 3, 4)]
    [InlineData(" +3:-4 ", true, 3, -4)]
    [InlineData("3", false, 0, 0)]
    [InlineData("3:4:5", false, 0, 0)]
    [InlineData("3:x", false, 0, 0)]
    [InlineData("3:", false, 0, 0)]
    [InlineData("3:2147483648", false, 0, 0)]
    [InlineData(null, false, 0, 0)]
    public void Demands_exactly_the_right_parts(string? text, bool read, int first, int second)
    {
        Assert.Equal(read, Int2.TryParse(text, out var pair));
        Assert.Equal(new Int2(first, second), pair);
    }

    [Fact]
    public void Reads_and_writes_floats_under_any_culture()
    {
        CultureInfo.CurrentCulture = new("de-DE");
        Assert.Equal(new Float3(1.5f, -0.25f, 1e10f), Float3.Parse("1.5:-0.25:1E+10"));
        Assert.Equal("1.5:-0.25:1E+10", new Float3(1.5f, -0.25f, 1e10f).ToString());
        // Floats are written with seven digits, so 16777216 does not come back exactly.
        Assert.Equal("0.3333333:1.677722E+07", new Float2(1 / 3f, 16777216).ToString());
        Assert.Equal("01:-20", new Int2(1, -20).ToString("00"));
    }

    [Fact]
    public void Comes_back_from_its_text() =>
        Gen.Int.Array[7].Sample(n =>
        {
            // Checks the index as well as the text, so swapped fields would show.
            var tuple = new Int7(n[0], n[1], n[2], n[3], n[4], n[5], n[6]);
            return Int7.Parse(tuple.ToString()) == tuple && Enumerable.Range(0, 7).All(i => tuple[i] == n[i]);
        });

    [Fact]
    public void Integers_wrap_and_divide_without_failing()
    {
        // Division by zero gives zero for each part.
        Assert.Equal(Int4.Zero, new Int4(7, -7, 8, 9) / 0);
        // The positive result does not fit in an int, so it wraps back to int.MinValue instead of
        // throwing.
        Assert.Equal(new Int2(int.MinValue, -3), new Int2(int.MinValue, 3) / -1);
        Assert.Equal(new Int3(int.MinValue, 0, -3), new Int3(int.MaxValue, -1, -4) + new Int3(1, 1, 1));
    }

    [Fact]
    public void SqrMagnitude_is_the_length()
    {
        // The value is the root, not the square: 36 + 64 = 100 gives 10.
        Assert.Equal(10, new Int2(6, 8).sqrMagnitude);
        Assert.Equal(10, Float2.GetDistance(new(1, 1), new(7, 9)));
    }

    [Fact]
    public void Not_a_number_is_equal_only_by_equals()
    {
        var pair = new Float2(float.NaN, 1);
        // The operator follows the rule for floats that NaN equals nothing, while Equals accepts
        // it, so such a tuple can be found in a dictionary.
        Assert.False(pair == new Float2(float.NaN, 1));
        Assert.True(pair.Equals(new Float2(float.NaN, 1)));
        // 0 and -0 are equal, so their hash codes must agree.
        Assert.Equal(new Float2(0f, 1).GetHashCode(), new Float2(-0f, 1).GetHashCode());
    }

    [Fact]
    public void Refuses_an_index_outside()
    {
        var pair = new Int2(1, 2);
        Assert.Equal("Invalid Int2 index!", Assert.Throws<IndexOutOfRangeException>(() => pair[2]).Message);
        // The setter checks its index just as the getter does.
        Assert.Throws<IndexOutOfRangeException>(() => pair[-1] = 3);
    }
}
