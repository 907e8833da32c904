using Xunit;

namespace Game.Tests.EngineTests;

public class TextTests
{
    // Letters with what applies to them: b, i, size and colour in front.
    [Theory]
    [InlineData("a<b>b<i>c</i></b>d", "a b:b bi:c d")]
    [InlineData("<size=20>a</size><color=#ff0000>b</color><color=#ff000080>c</color>", "20:a #FF0000FF:b #FF000080:c")]
    [InlineData("1<2 <x> <color=red>a</b>", "1 < 2 _ < x > _ < c o l o r = r e d > a < / b >")]
    [InlineData("<b>open", "b:o b:p b:e b:n")]
    [InlineData("a\r\nb\rc\n", "a \\n b \\n c \\n")]
    [InlineData("<", "<")]
    [InlineData("船𠀀", "船 𠀀")]
    public void Reads_tags(string text, string expected)
    {
        var letters = new List<Letter>();
        Markup.Read(text, tags: true, letters);
        Assert.Equal(expected, string.Join(' ', letters.Select(Show)));

        Markup.Read(text, tags: false, letters);
        Assert.Equal(text.Replace("\r\n", "\n").Replace('\r', '\n'), string.Concat(letters.Select(l => char.ConvertFromUtf32(l.Code))));
    }

    static string Show(Letter letter)
    {
        var style = letter.Style;
        var look = $"{(style.Bold ? "b" : "")}{(style.Italic ? "i" : "")}{style.Size}{(style.Color is { } c ? $"#{c.R:X2}{c.G:X2}{c.B:X2}{c.A:X2}" : "")}";
        var sign = letter.Code switch { '\n' => "\\n", ' ' => "_", _ => char.ConvertFromUtf32(letter.Code) };
        return look == "" ? sign : $"{look}:{sign}";
    }
}
