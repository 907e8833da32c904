using Engine.Scene;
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

    (string Greeting, string Sign, string Banned) Shown()
    {
        screen.Step(2);
        var panel = screen.Windows.GetUIData(UITYPE.UI_Mail)!.uiObejct!;
        return (panel.GetBelow<Label>()!.Text, panel.GetBelow<Image>()!.Sprite!.Name, string.Join(' ', WordFilter.s_filters!));
    }
}
