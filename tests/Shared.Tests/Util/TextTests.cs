/*
 * Checks the helpers that read, measure, clean and encode text, and the Property class for
 * settings. Bad input is treated differently from helper to helper: some return a default, some
 * skip or keep the bad part, and some throw, and callers may rely on which. Tests of numbers set a
 * German culture first, to show that the decimal point is always read and written as a point.
 */
using System.Globalization;
using System.Text;
using Shared.Util;
using Shared.Util.LibUtils;

namespace Shared.Tests.Util;

public sealed class TextTests
{
    /// <summary>
    /// Spaces in front are accepted, but trailing letters, overflow, empty text and null give -1.
    /// </summary>
    [Theory]
    [InlineData(" 42", 42)]
    [InlineData("12x", -1)]
    [InlineData("2147483648", -1)]
    [InlineData("", -1)]
    [InlineData(null, -1)]
    public void Reads_integers_or_the_default(string? text, int value) => Assert.Equal(value, typeParser.intParse(text));

    [Fact]
    public void Reads_real_numbers_under_any_culture()
    {
        CultureInfo.CurrentCulture = new("de-DE");
        Assert.Equal(1.5f, typeParser.floatParse("1.5"));
        Assert.Equal(-1250, typeParser.doubleParse("-1.25e3"));
        Assert.Equal(7, typeParser.floatParse("seven", 7));

        var position = new Vector3();
        // Quotes are dropped, and a bar separates numbers as a comma does.
        position.FromString("\"1.5\"|2,3,4");
        // Two numbers are too few, so the earlier position stays.
        position.FromString("8,9");
        Assert.Equal("1.50,2.00,3.00", position.ToString());
        Assert.Equal(1.5, position.Distance(0, 2, 3));
    }

    [Fact]
    public void Measures_Chinese_text()
    {
        // A Chinese character counts as two here, 3 + 2 * 2 = 7, but as three in GetStringLength:
        // 3 + 2 * 3 = 9.
        Assert.Equal(7, StringUtils.GetRealLength("abc英雄"));
        Assert.Equal(9, CommonUtil.GetStringLength("abc英雄"));
        // The code page has no such letter and shows one "?".
        Assert.Equal(1, StringUtils.GetRealLength("ก"));
        Assert.True(CheckCn.isHasChzn_C("英雄"));
        Assert.False(CheckCn.isHasChzn_C("Ab"));
    }

    /// <summary>
    /// The limit is 16, with three for each Chinese character: five make 15 and pass, six make 18
    /// and fail. Two letters are too few. Spaces around the name and separators inside it are
    /// removed before measuring.
    /// </summary>
    [Theory]
    [InlineData("  ab ", "ab", false)]
    [InlineData(" a.b|c:d,e ", "abcde", true)]
    [InlineData("abcdefghijklmnop", "abcdefghijklmnop", true)]
    [InlineData("abcdefghijklmnopq", "abcdefghijklmnopq", false)]
    [InlineData("一二三四五", "一二三四五", true)]
    [InlineData("一二三四五六", "一二三四五六", false)]
    public void Checks_names(string name, string trimmed, bool valid)
    {
        Assert.Equal(valid, CommonUtil.IsNameValid(ref name));
        // The caller's variable is changed even when the name is refused.
        Assert.Equal(trimmed, name);
    }

    /// <summary>
    /// Broken escapes such as %zz, or a percent sign near the end, stay as they are. Neighbouring
    /// escapes are decoded together as UTF-8, since one character may need three of them.
    /// </summary>
    [Theory]
    [InlineData("a%2Bb%zz+c", "a+b%zz c")]
    [InlineData("%u4E2D%u", "中%u")]
    [InlineData("%E4%B8%AD é😀", "中 é😀")]
    [InlineData("50%", "50%")]
    public void Decodes_addresses(string encoded, string text) => Assert.Equal(text, StringUtils.UrlDecode(encoded));

    [Fact]
    public void Encodes_text_for_addresses()
    {
        // The Chinese character is written as its four-digit code after a plain percent sign,
        // without the u that UrlDecode knows.
        Assert.Equal("a%20b%2B%4E2D", StringUtils.UrlEncode("a b+中"));
        Assert.Equal("英雄 + é?", StringUtils.Base64ToString(StringUtils.StringToBase64("英雄 + é?")));
    }

    [Fact]
    public void Reads_dates_with_chosen_separators()
    {
        Assert.Equal(new(2020, 1, 2, 3, 4, 0), StringUtils.StringToDateTime("2020-01-02 03:04"));
        Assert.Equal(new(2020, 1, 2), StringUtils.StringToDateTime("2020/1/2", '/'));
        Assert.Equal("invalid formate string", Assert.Throws<FormatException>(() => StringUtils.StringToDateTime("2020-1")).Message);
        // The text has enough parts, so the failure comes from the month 13 and has another type
        // than above.
        Assert.Throws<ArgumentOutOfRangeException>(() => StringUtils.StringToDateTime("2020-13-1"));
    }

    [Fact]
    public void Reads_and_writes_maps_and_lists()
    {
        // Values of a repeated key are added, 2 + 3 = 5, and the part without a colon is skipped.
        Assert.Equal("1:5,3:4", CommonUtil.dInt2ToString(CommonUtil.StringTodInt2("1:2,1:3,broken,3:4")));
        // The empty part keeps its place as -1, so later items do not move.
        Assert.Equal([1, -1, 3], CommonUtil.StringToArray("1,,3", ','));
        // Removes real line breaks and tabs, and also those spelled with a backslash and a letter.
        Assert.Equal("ab", StringUtils.ReplaceAllSpaceCharacters("a\r\n\t\\n\\tb"));
    }

    /// <summary>
    /// Braces are refused, and so is a line break at the end, which a pattern ending in $ would let
    /// through.
    /// </summary>
    [Theory]
    [InlineData("0123abcd-0123-ABCD-0123-0123456789ab", true)]
    [InlineData("{0123abcd-0123-ABCD-0123-0123456789ab}", false)]
    [InlineData("0123abcd-0123-ABCD-0123-0123456789ab\n", false)]
    [InlineData(null, false)]
    public void Checks_identifiers(string? text, bool valid) => Assert.Equal(valid, CommonUtil.IsGuidValid(text));

    [Fact]
    public void Reads_settings()
    {
        const string text = "# comment\r\n\r\n my name = a b=c \r\nlines=one\\ntwo\r\nlines = 1\\n2\r\n";
        // From a stream, the spaces around names and values are cut but those inside stay. Only
        // the first equals sign divides a line, a later line replaces an earlier one with the same
        // name, and a written \n becomes a line break.
        var fromFile = new Property(new MemoryStream(Encoding.UTF8.GetBytes(text)));
        Assert.Equal("a b=c", fromFile.GetString("my name", "none"));
        Assert.Equal("1\n2", fromFile.GetString("lines", "none"));

        var fromText = new Property(text);
        // From a string, spaces inside names and values are removed too, so "my name" is known as
        // "myname".
        Assert.Equal("ab=c", fromText.GetString("myname", "none"));
        Assert.False(fromText.HasString("my name"));
        // A line without an equals sign is an error here.
        Assert.Throws<ArgumentOutOfRangeException>(() => new Property("a=1\nbroken"));
    }
}
