using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class LanguageTests : IDisposable
{
    readonly GameTables before = GameTables.Current;
    readonly PanelScreen screen = new();

    public void Dispose()
    {
        screen.Dispose();
        GameTables.Publish(before);
        LanguageManager.ChangeLanguage(LanguageManager.English);
    }

    [Fact]
    public void An_open_panel_and_the_banned_words_follow_the_language()
    {
        GameTables.Publish(new()
        {
            Language =
            [
                new() { ID = 1, Key = "Greeting", English = @"Ahoy\nthere", Chinese = "你好" },
                new() { ID = 2, Key = "Sign", English = "ui/window", Chinese = "ui/card" },
            ],
            // A blank word is nothing to ban; an empty cell ends the list.
            ShieldLanguage =
            [
                new() { ID = 1, English = "a b", Chinese = "甲" },
                new() { ID = 2, English = " ", Chinese = "" },
                new() { ID = 3, English = "c", Chinese = "乙" },
                new() { ID = 4, English = "", Chinese = "丙" },
                new() { ID = 5, English = "d", Chinese = "丁" },
            ],
        });
        screen.Save("""<Node class="Recorder"><Image name="Sign" sprite="@Sign"><Label name="Greeting" text="@Greeting" /></Image></Node>""");
        LanguageManager.ChangeLanguage(LanguageManager.English);
        screen.Record(UITYPE.UI_Mail);
        screen.Windows.OpenUIWindow(UITYPE.UI_Mail);
        Assert.Equal(("Ahoy\nthere", "window", "ab c"), Shown());

        LanguageManager.ChangeLanguage(LanguageManager.Chinese);
        Assert.Equal(("你好", "card", "甲"), Shown());
    }

    [Fact]
    public void A_change_of_language_leaves_what_a_panel_has_written_and_where_its_list_stands()
    {
        screen.Save("""<Node class="Recorder"><Label text="@CommonConfirm" /><Scroll size="100,100"><Node size="100,500" /></Scroll></Node>""");
        screen.Record(UITYPE.UI_Mail);
        screen.Windows.OpenUIWindow(UITYPE.UI_Mail);
        var panel = (Recorder)screen.Windows.GetUIData(UITYPE.UI_Mail)!.uibase!;
        var (label, list) = (panel.Node.GetBelow<Label>()!, panel.Node.GetBelow<Scroll>()!);
        panel.Filling = () => (label.Text, list.Position) = ("Ada", Vector2.One);
        screen.Step(2);
        list.Position = new(0, 0.25f);

        LanguageManager.ChangeLanguage(LanguageManager.Chinese);
        screen.Step(2);
        Assert.Equal(("Ada", 0.25f), (label.Text, list.Position.Y));
    }

    [Theory]
    [InlineData(99_999, "99,999", "99,999")]
    [InlineData(303_990, "303K", "30.3万")]
    [InlineData(2_279_999, "2.27M", "227万")]
    [InlineData(1_289_000_000, "1289M", "12.89亿")]
    public void Large_numbers_are_short_in_the_way_of_the_language(long number, string english, string chinese)
    {
        GameTables.Publish(new()
        {
            Language = [new() { ID = 1, Key = "Count_Short", English = "{0}K", Chinese = "{0}万" }, new() { ID = 2, Key = "Count_Long", English = "{0}M", Chinese = "{0}亿" }],
        });
        LanguageManager.ChangeLanguage(LanguageManager.English);
        Assert.Equal(english, GameCommon.Count(number));
        LanguageManager.ChangeLanguage(LanguageManager.Chinese);
        Assert.Equal(chinese, GameCommon.Count(number));
    }

    (string Greeting, string Sign, string Banned) Shown()
    {
        screen.Step(2);
        var panel = screen.Windows.GetUIData(UITYPE.UI_Mail)!.uiObejct!;
        return (panel.GetBelow<Label>()!.Text, panel.GetBelow<Image>()!.Sprite!.Name, string.Join(' ', WordFilter.s_filters!));
    }
}
