using Engine.Scene;
using Microsoft.Xna.Framework;
using Testing;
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

    /// <summary>Texts that were copied from pages are full of them, and fonts have nothing but a box to show.</summary>
    [Fact]
    public void Signs_that_nobody_should_see_are_no_letters()
    {
        var letters = new List<Letter>();
        Markup.Read("\uFEFFa\u200B♥\uFE0F\u200Db", tags: false, letters);
        Assert.Equal([('a', 1), ('♥', 3), ('b', 6)], letters.Select(static letter => ((char)letter.Code, letter.Index)));
    }

    /// <summary>Chinese characters are as wide as they are high, so four fit in each line.</summary>
    [Theory]
    [InlineData("赢得三场战斗", "赢得三场|战斗")]
    [InlineData("赢得两场战。", "赢得两|场战。")]
    [InlineData("赢得两场战\n再来一次吧", "赢得两|场战|再来一|次吧")]
    [InlineData("赢\n得", "赢|得")]
    [InlineData("one two a", "one two|a")]
    public void No_character_stands_alone_in_the_last_line(string text, string lines)
    {
        using var file = BuiltPackage.Open("fonts/NotoSansSC-Medium.ttf");
        var letters = new List<Letter>();
        Markup.Read(text, tags: false, letters);
        var layout = new TextLayout();
        layout.Arrange(letters, new("Noto", file), size: 20, spacing: 1, blank: 1, room: 80);
        Assert.Equal(lines, string.Join('|', layout.Lines.Select(line => string.Concat(layout.Letters.Skip(line.First).Take(line.Count).Select(static letter => (char)letter.Letter.Code)).Trim())));
        Assert.All(layout.Lines, static line => Assert.InRange(line.Width, 1, 80.1f));
    }

    /// <summary>Letters at four times their size would fill more than a page on a large screen, and take seconds to paint.</summary>
    [Fact]
    public void A_great_word_that_stamps_down_is_painted_once_on_any_screen()
    {
        var stage = new Stage { Failed = static (error, where) => Assert.Fail($"{where}: {error}") };
        stage.Screen.Resize(3840, 2160);
        using var file = BuiltPackage.Open("fonts/LilitaOne.ttf");
        stage.Screen.Font = new("Lilita", file);
        var canvas = new Node("Canvas", stage.Root).Add<Canvas>();
        var word = new Node("Word", canvas.Node);
        word.AddRect().Size = new(500, 220);
        word.Add(new Label { Text = "VS", Size = 170, Edge = Color.Black, EdgeWidth = 34 });
        Vector2[][] looks = [.. new[] { 4f, 2.5f, 1.2f, 1 }.Select(scale =>
        {
            word.Scale = new(scale);
            canvas.Prepare(2);
            return canvas.Vertices.Take(canvas.QuadCount * 4).Select(static corner => corner.Uv).ToArray();
        })];
        Assert.Equal(16, looks[0].Length);
        Assert.All(looks, look => Assert.Equal(looks[0], look));
    }

    static string Show(Letter letter)
    {
        var style = letter.Style;
        var look = $"{(style.Bold ? "b" : "")}{(style.Italic ? "i" : "")}{style.Size}{(style.Color is { } c ? $"#{c.R:X2}{c.G:X2}{c.B:X2}{c.A:X2}" : "")}";
        var sign = letter.Code switch { '\n' => "\\n", ' ' => "_", _ => char.ConvertFromUtf32(letter.Code) };
        return look == "" ? sign : $"{look}:{sign}";
    }
}
