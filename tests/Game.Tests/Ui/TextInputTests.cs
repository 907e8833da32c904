/*
 * Tests the text field: editing by whole characters, the order of its events, corrections by
 * handlers, text being composed and shortcuts. Fields are built from a small layout on a
 * TestScreen, and the Type helper turns a short notation into keyboard input and then steps a
 * frame. Input waits in the stage's keyboard and pointer until a step, so results are read only
 * after one.
 */
using Engine.Ui;
using Microsoft.Xna.Framework.Input;
using Xunit;

namespace Game.Tests.Ui;

public class TextInputTests
{
    /// <summary>
    /// Name takes 12 UTF-16 units at most and Count takes digits only; both limits are used by the
    /// cases below.
    /// </summary>
    const string Form = """<Node><TextInput name="Name" size="200,40" maxLength="12"><Image/></TextInput><TextInput name="Count" top="0" size="200,40" kind="Digits"><Image/></TextInput></Node>""";

    // | is the caret, [ the selection's other end. Keys in braces, with ^ for control and + for shift.
    [Theory]
    [InlineData("ab|", "你好{Left}c", "ab你c|好")]
    [InlineData("a👍🏽b|", "{Left}{Back}", "a|b")]
    [InlineData("a|👍🏽b", "{Delete}{+Right}", "a[b|")]
    [InlineData("|one two three", "{^Right}{+^Right}{Back}", "one |three")]
    [InlineData("one two|", "{^A}x", "x|")]
    [InlineData("one [two|", "{^C}{Home}{^V}", "two|one two")]
    [InlineData("one [two|", "{^X}{^V}{^V}", "one twotwo|")]
    [InlineData("0123456789a|", "👍b", "0123456789a|")]
    [InlineData("0123456789|", "👍b", "0123456789👍|")]
    [InlineData("|", "\uFEFFLANT\u200BERN\r\n", "LANTERN|")]
    [InlineData("a|d", "\nb\r\nc", "ab c|d")]
    public void Edits_whole_characters(string start, string typed, string expected)
    {
        var screen = new TestScreen(Form);
        var input = screen.Get<TextInput>("Name");
        input.Focus();
        input.Text = start.Replace("|", "").Replace("[", "");
        var anchor = start.IndexOf('[');
        // The marks are not part of the text, so the caret's index is one less when a [ stands
        // before it. In "one [two|" the anchor is 4 and the | stands at 8, which makes the caret
        // 7.
        input.Edit.Place(anchor < 0 ? start.IndexOf('|') : anchor);
        if (anchor >= 0)
            input.Edit.Place(start.IndexOf('|') - 1, extend: true);

        Type(screen, typed);

        var shown = input.Text.Insert(input.Edit.Caret, "|");
        // The caret's mark goes in first, so an anchor before it still has its right index.
        if (input.Edit.Anchor != input.Edit.Caret)
            shown = shown.Insert(input.Edit.Anchor, "[");
        Assert.Equal(expected, shown);
    }

    [Fact]
    public void Edits_end_with_enter_or_by_leaving_and_are_taken_back_with_escape()
    {
        var screen = new TestScreen(Form);
        TextInput name = screen.Get<TextInput>("Name"), count = screen.Get<TextInput>("Count");
        var log = new List<string>();
        name.Ended = text => log.Add($"ended {text}");
        name.Submitted = text => log.Add($"submitted {text}");
        count.Changed = text =>
        {
            log.Add(text);
            // The correction sets Text from inside the field's own Changed handler, the case that
            // the last part of this test is about.
            if (text.Length > 2)
                count.Text = "99";
        };
        screen.Stage.Keyboard.Back += () => log.Add("back");

        screen.Click("Name");
        // The x is no digit and is dropped, so Count reports "10" once. The second Tab leads back
        // to Name with the caret behind "Ann", and Enter reports the end before the submission.
        Type(screen, "Ann{Tab}1x0{Tab}a{Enter}");
        Assert.Equal(["ended Ann", "10", "ended Anna", "submitted Anna"], log);

        log.Clear();
        screen.Click("Name");
        // The first Escape restores "Anna" and ends the edit; only the second, with no edit left,
        // reaches Back.
        Type(screen, "xyz{Escape}{Escape}");
        Assert.Equal(["ended Anna", "back"], log);

        // A sent message was cleared while the player already types on: it does not come back.
        name.Focus();
        name.Text = "";
        Type(screen, "b{Escape}");
        Assert.Equal("", name.Text);

        // A handler that corrects the text is not called for its own correction.
        log.Clear();
        screen.Click("Count");
        // Count still holds "10", so the 5 makes "105", which is longer than two and becomes "99".
        Type(screen, "5");
        Assert.Equal(["105"], log);
        Assert.Equal("99", count.Text);
    }

    [Fact]
    public void Whoever_types_in_the_middle_stays_there_when_a_handler_corrects_the_text()
    {
        var screen = new TestScreen(Form);
        var name = screen.Get<TextInput>("Name");
        // The handler can change both letters and length: the space in "a n" is removed again, and
        // the caret has to stay behind the A for the N to land before TERN.
        name.Changed = text => name.Text = text.Replace(" ", "").ToUpperInvariant();
        name.Focus();
        Type(screen, "ltern{Home}{Right}");
        foreach (var letter in "a n")
            Type(screen, $"{letter}");
        Assert.Equal("LANTERN", name.Text);
    }

    [Fact]
    public void Keys_and_clicks_of_one_slow_frame_keep_their_order()
    {
        var screen = new TestScreen(Form);
        var (keyboard, pointer) = (screen.Stage.Keyboard, screen.Stage.Pointer);
        screen.Click("Name");
        // Nothing is stepped until both clicks and all letters are queued. If keys were handled
        // apart from clicks, the letters would end up in the wrong field.
        keyboard.Type("a");
        foreach (var (field, typed) in new[] { ("Count", "1"), ("Name", "b") })
        {
            pointer.Move(screen.MiddleOf(field));
            pointer.Press();
            pointer.Release();
            keyboard.Type(typed);
        }

        // Each click takes two frames.
        screen.Step(4);
        Assert.Equal(("ab", "1"), (screen.Get<TextInput>("Name").Text, screen.Get<TextInput>("Count").Text));
    }

    [Fact]
    public void Text_still_being_composed_shows_at_the_caret_and_changes_nothing()
    {
        var screen = new TestScreen("""<TextInput name="Name" label="Shown" text="a城"><Image/><Label name="Shown"/></TextInput>""");
        var input = screen.Get<TextInput>("Name");
        input.Focus();
        Type(screen, "{Left}");
        screen.Stage.Keyboard.Compose("bei");
        // The Back belongs to the composition, so the "a" before the caret survives.
        Type(screen, "{Back}");
        Assert.Equal(("abei城", "a城"), (screen.Get<Engine.Drawing.Lettering.Label>("Shown").Text, input.Text));

        screen.Stage.Keyboard.Compose("");
        Type(screen, "北");
        Assert.Equal("a北城", screen.Get<Engine.Drawing.Lettering.Label>("Shown").Text);
    }

    [Fact]
    public void A_shortcut_types_nothing_although_its_key_makes_a_letter()
    {
        var screen = new TestScreen(Form);
        var (keyboard, input) = (screen.Stage.Keyboard, screen.Get<TextInput>("Name"));
        input.Focus();
        keyboard.Type("мир");
        keyboard.Press(Keys.LeftControl);
        keyboard.Press(Keys.A);
        // A Russian layout yields ф for the A key. The shortcut has to select all and the letter
        // must not replace the selection.
        keyboard.Type("ф");
        keyboard.Release(Keys.A);
        keyboard.Release(Keys.LeftControl);
        screen.Step();
        Assert.Equal(("мир", "мир"), (input.Text, input.Edit.Selected));
    }

    /// <summary>
    /// Cuts the notation into runs of text and keys in braces: "{^X}" presses LeftControl and X,
    /// then releases them. The modifiers come first in the list, so they are down when the key is
    /// pressed. The single step at the end puts the whole input into one frame.
    /// </summary>
    static void Type(TestScreen screen, string typed)
    {
        var keyboard = screen.Stage.Keyboard;
        while (typed != "")
        {
            var end = typed.IndexOf('}') + 1;
            if (typed[0] != '{')
            {
                end = typed.IndexOf('{') is > 0 and var next ? next : typed.Length;
                keyboard.Type(typed[..end]);
            }
            else
            {
                var name = typed[1..(end - 1)];
                List<Keys> keys = [.. name.Contains('+') ? [Keys.LeftShift] : Array.Empty<Keys>(), .. name.Contains('^') ? [Keys.LeftControl] : Array.Empty<Keys>(), Enum.Parse<Keys>(name.Trim('+', '^'))];
                keys.ForEach(keyboard.Press);
                keys.ForEach(keyboard.Release);
            }

            typed = typed[end..];
        }

        screen.Step();
    }
}
