/*
 * Checks how WordFilter finds banned words, also when other characters are put between their
 * letters, and what it returns in their place.
 */
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class WordFilterTests
{
    /// <summary>
    /// The gap is how many characters may stand between two letters: with 1, b.a.d is found, but
    /// b--ad is not. The characters between are masked too, so b.a.d becomes five stars.
    /// </summary>
    [Theory]
    [InlineData("this is b.a.d!", 1, "this is *****!")]
    [InlineData("Bad BAD", 1, "*** ***")]
    [InlineData("b.a.d", 0, "b.a.d")]
    [InlineData("xbadx", 0, "x***x")]
    [InlineData("坏a蛋 坏蛋，坏 蛋，坏鸡蛋", 1, "*** **，***，坏鸡蛋")]
    [InlineData("but b--ad is too bad", 1, "but b--ad is too ***")]
    [InlineData("a crab adds, a b addles, both are b a d", 1, "a crab adds, a b addles, both are *****")]
    [InlineData("two sad days", 1, "two *******s")]
    public void Masks_banned_words(string text, int gap, string masked)
    {
        // "***" is itself a banned word and equals the mask of "bad", so replaced text must not be
        // replaced endlessly.
        Assert.Equal(text != masked, WordFilter.filter(text, out var result, gap, false, false, "*", ["***", "bad", "坏蛋", "sadday"]));
        Assert.Equal(masked, result);
    }

    [Fact]
    public void Only_checks_when_asked()
    {
        Assert.True(WordFilter.filter(" so bad ", out var result, 1, true, true, "*", ["bad"]));
        // With both flags set, the text is trimmed but not masked.
        Assert.Equal("so bad", result);
    }

    [Fact]
    public void A_long_mask_that_holds_the_word_comes_to_an_end()
    {
        Assert.True(WordFilter.filter("a bad day", out var result, 0, false, false, "<bad>", ["bad"]));
        // The mask is written once for each of the three characters, and the word inside it is not
        // searched again.
        Assert.Equal("a <bad><bad><bad> day", result);
    }
}
