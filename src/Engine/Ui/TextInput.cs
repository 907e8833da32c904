/*
 * Joins pointer, keys and typed text to a TextEdit, which holds text, caret and selection, and
 * draws the outcome on a label. Pointer events and arrow keys move the caret directly, while
 * whatever alters the text goes through Change, which compares before and after and raises
 * Changed. Show then rebuilds the label from the edit and places the marks for selection and
 * caret. An edit begins with Select and ends in Leave, reached through Deselect or deactivation;
 * the editing flag between them decides whether the marks are seen.
 */
using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;

namespace Engine.Ui;

public enum TextKind { Any, Digits, Password }

/// <summary>A field to type in. Enter or leaving it ends the edit, escape takes it back.</summary>
public sealed class TextInput : Widget, IKeyHandler
{
    const float BlinkSeconds = 0.5f;
    const float CaretWidth = 2;

    readonly TextEdit edit = new();
    Node? caret;
    Highlight? highlight;
    /// <summary>
    /// What escape restores: the text at Select, or what code has set since then outside a Changed
    /// handler.
    /// </summary>
    string before = "";
    string composed = "";
    bool editing;
    bool changing;
    float blink;

    /// <summary>Raised with every change. The handler may set another text, which is then taken without a further event.</summary>
    public Action<string>? Changed { get; set; }

    /// <summary>The player is done, by enter or by going elsewhere.</summary>
    public Action<string>? Ended { get; set; }

    /// <summary>Enter was pressed; comes after <see cref="Ended"/>.</summary>
    public Action<string>? Submitted { get; set; }

    /// <summary>Shows the text; its parent is the window through which a long one is seen.</summary>
    public Label? Label { get; set { field = value; Show(); } }

    /// <summary>Shown while there is no text.</summary>
    public Node? Hint { get; set { field = value; Show(); } }

    public TextKind Kind { get; set { field = value; Show(); } }
    public bool Multiline { get; set; }

    /// <summary>Most chars that can be typed; 0 for any number.</summary>
    public int MaxLength { get; set; }

    public Color SelectionColor { get; set; } = new(80, 150, 255, 110);

    public string Text
    {
        get => edit.Text;
        set
        {
            // What the game puts in is no edit to take back, unless it corrects what was typed.
            if (!changing)
                before = value ?? "";
            // Inside a Changed handler the caret stays in front of what follows it: with "1234"
            // and the caret at 2, setting "12-34" puts it at 3. Otherwise it goes to the end.
            // Neither way filters by Kind or cuts to MaxLength; Type does that.
            if (value != Text)
                Change(changing ? () => edit.Correct(value ?? "") : () => edit.Reset(value ?? ""));
        }
    }

    public TextEdit Edit => edit;

    protected override PointerEvents Hears =>
        PointerEvents.Select | PointerEvents.Deselect | PointerEvents.Down | PointerEvents.Click | PointerEvents.AnyDrag;

    public void Focus() => Stage.Keyboard.Focus = Node;

    protected override void Hear(PointerEvents what, Pointer pointer)
    {
        switch (what)
        {
            case PointerEvents.Select:
                editing = true;
                before = Text;
                break;
            case PointerEvents.Deselect:
                End();
                break;
            // The first press has already placed the caret, so this takes the word there without
            // asking for an index.
            case PointerEvents.Down when pointer.PressCount == 2:
                edit.SelectWord();
                break;
            case PointerEvents.Down when pointer.PressCount > 2:
                edit.SelectAll();
                break;
            case PointerEvents.Down:
                edit.Place(IndexAt(pointer), Stage.Keyboard.Shift);
                break;
            case PointerEvents.BeginDrag:
                var way = pointer.Position - pointer.PressPosition;
                if (!Multiline && MathF.Abs(way.Y) > MathF.Abs(way.X))
                    pointer.PassOn();
                return;
            case PointerEvents.Drag:
                edit.Place(IndexAt(pointer), extend: true);
                break;
        }

        Show();
    }

    bool IKeyHandler.Press(Keys key)
    {
        var keyboard = Stage.Keyboard;
        bool word = keyboard.Control, extend = keyboard.Shift;
        // Keys belong to the composition until it ends, or they would move the caret at which its
        // text is drawn.
        if (composed != "")
            return true;
        switch (key)
        {
            case Keys.Left: edit.Step(-1, word, extend); break;
            case Keys.Right: edit.Step(1, word, extend); break;
            case Keys.Up when Multiline: StepLine(1, extend); break;
            case Keys.Down when Multiline: StepLine(-1, extend); break;
            case Keys.Home: edit.ToEdge(-1, extend); break;
            case Keys.End: edit.ToEdge(1, extend); break;
            case Keys.Back: Change(() => edit.Erase(-1, word)); break;
            case Keys.Delete: Change(() => edit.Erase(1, word)); break;
            case Keys.Enter when Multiline && !keyboard.Control: Type("\n"); break;
            case Keys.Enter: Submit(); break;
            case Keys.Escape:
                // Restored before the focus goes, so that an Ended raised by leaving reports the
                // old text.
                Text = before;
                keyboard.Focus = null;
                break;
            case Keys.A when keyboard.Control: edit.SelectAll(); break;
            case Keys.V when keyboard.Control: Type(keyboard.Clipboard.Text); break;
            case Keys.C or Keys.X when keyboard.Control:
                if (Kind == TextKind.Password || edit.First == edit.Last)
                    break;
                keyboard.Clipboard.Text = edit.Selected;
                // The selection is not empty here, so Erase removes just that and the direction
                // does not count.
                if (key == Keys.X)
                    Change(() => edit.Erase(1, false));
                break;

            // Letters arrive as typed text; other shortcuts and function keys are not ours.
            default: return !keyboard.Control && key is >= Keys.Space and < Keys.F1 or >= Keys.OemSemicolon;
        }

        Show();
        return true;
    }

    public void Type(string text)
    {
        // What was copied often brings the end of its line along, and a name or password with a blank there would be another one.
        text = Multiline ? text.ReplaceLineEndings("\n") : text.Trim('\r', '\n').ReplaceLineEndings(" ");
        // Filtered before Insert, so refused chars take no room, and if none are left the
        // selection stays. Room is counted without the selection: at MaxLength 5, with two of four
        // chars selected, three fit.
        var allowed = string.Concat(text.Where(Allows));
        if (allowed != "")
            Change(() => edit.Insert(allowed, MaxLength > 0 ? MaxLength : int.MaxValue));
    }

    void IKeyHandler.Compose(string text)
    {
        composed = text;
        Show();
    }

    protected override void Update(Time time)
    {
        if (!editing || !caret.Exists())
            return;
        blink += time.Unscaled;
        // Visible in the first half of each second: a blink of 1.2 leaves 0.2 and shows, 0.7 does
        // not. Show sets blink to zero, so the caret is seen right after it moves.
        caret.Get<Image>()!.Color = blink % (BlinkSeconds * 2) < BlinkSeconds ? Label!.Color : Color.Transparent;
    }

    protected override void Deactivated()
    {
        Stage.Keyboard.Forget(Node);
        // Leave rather than End, as End would raise Ended.
        Leave();
    }

    /// <summary>Nobody would find out why a code or a name with an invisible sign is refused.</summary>
    bool Allows(char c) => Kind == TextKind.Digits ? char.IsAsciiDigit(c) : c == '\n' || !char.IsControl(c) && !Markup.IsInvisible(c);

    /// <summary>
    /// A handler that sets Text comes back here with changing set, so its text is shown but raises
    /// no second event.
    /// </summary>
    void Change(Action change)
    {
        var old = Text;
        change();
        Show();
        if (changing || old == Text)
            return;
        changing = true;
        try
        {
            Changed?.Invoke(Text);
        }
        finally
        {
            // Cleared even if the handler throws, or later changes would go unreported.
            changing = false;
        }
    }

    void Submit()
    {
        Stage.Keyboard.Focus = null;
        Submitted?.Invoke(Text);
    }

    void End()
    {
        if (Leave())
            Ended?.Invoke(Text);
    }

    /// <summary>
    /// True only for the call that ends a running edit, so that End raises Ended once for each.
    /// </summary>
    bool Leave()
    {
        if (!editing)
            return false;
        (editing, composed) = (false, "");
        Stage.Keyboard.TypingAt?.Invoke(null);
        return true;
    }

    /// <summary>
    /// A password gets one sign per char, so an index in the label is also one in the text.
    /// </summary>
    string Shown => Kind == TextKind.Password ? new('•', Text.Length) : composed == "" ? Text : Text.Insert(edit.Caret, composed);

    int IndexAt(Pointer pointer) => Label is null ? Text.Length : Label.GetIndex(pointer.In(Label.Node));

    void StepLine(int up, bool extend)
    {
        if (Label is null)
            return;
        var (bottom, top) = Label.GetCaret(edit.Caret);
        // Aims one line height from the middle of the caret: with bottom 10 and top 30, going up
        // asks for the index at height 40.
        edit.Place(Label.GetIndex((bottom + top) / 2 + new Vector2(0, (top.Y - bottom.Y) * up)), extend);
    }

    /// <summary>
    /// Until the widget is live, only hint and label are set. The marks are made when an edit first
    /// shows, both together, so an existing caret means there is a highlight too.
    /// </summary>
    void Show()
    {
        if (Hint.Exists())
            Hint.Active = Shown == "";
        if (!Label.Exists())
            return;
        Label.Tags = false;
        Label.Text = Shown;
        if (!Live)
            return;
        if (editing && !caret.Exists())
            AddMarks(Label.Node);
        if (!caret.Exists())
            return;

        caret.Active = editing;
        if (!editing)
        {
            highlight!.Show(Label, 0, 0);
            // PlaceCaret may have moved a long text; at rest it returns to its start position.
            Label.Node.Rect!.AnchoredPosition = Vector2.Zero;
            return;
        }

        blink = 0;
        if (composed != "")
            highlight!.Show(Label, edit.Caret, edit.Caret + composed.Length);
        else
            highlight!.Show(Label, edit.First, edit.Last);
        PlaceCaret(Label);
    }

    void AddMarks(Node text)
    {
        var marks = new Node("Selection", text);
        marks.AddRect().Stretch();
        marks.Rect!.Pivot = text.Rect!.Pivot;
        highlight = marks.Add(new Highlight { TakesHits = false, Color = SelectionColor });
        caret = new Node("Caret", text);
        // The pivot is the lower left corner because PlaceCaret positions the node by the caret's
        // bottom point.
        caret.AddRect().Pivot = Vector2.Zero;
        caret.Add(new Image { TakesHits = false });
    }

    void PlaceCaret(Label label)
    {
        // The caret stands behind the composed text, which the edit's own index does not count.
        var (bottom, top) = label.GetCaret(edit.Caret + composed.Length);
        var rect = caret!.Rect!;
        rect.Size = new(CaretWidth, top.Y - bottom.Y);
        caret.Position = new(bottom, 0);

        // A text larger than its window follows the caret.
        if (label.Node is { Rect: { } text, Parent.Rect: { } window })
        {
            // The ends of the whole text, from the top of its first caret place to the bottom of
            // its last. The caret's width is added below so that it also fits behind the last
            // char.
            Vector2 first = label.GetCaret(0).Top, last = label.GetCaret(label.Text.Length).Bottom;
            text.AnchoredPosition += new Vector2(
                label.Wraps ? 0 : WayIntoView(Axis.Horizontal, text, window, first.X, last.X + CaretWidth, bottom.X, bottom.X + CaretWidth),
                WayIntoView(Axis.Vertical, text, window, last.Y, first.Y, bottom.Y, top.Y));
        }

        Stage.Keyboard.TypingAt?.Invoke(Stage.Screen.CameraOf(Node).WorldToScreen(caret.WorldPosition));
    }

    /// <summary>How far to move a text so that the caret shows and no gap opens at its ends.</summary>
    static float WayIntoView(Axis axis, Rect text, Rect window, float low, float high, float caretLow, float caretHigh)
    {
        var place = text.Node.Position;
        var offset = axis == Axis.Horizontal ? place.X : place.Y;
        float min = window.Min.Along(axis) - offset, max = window.Max.Along(axis) - offset;
        // A text that fits goes back to zero. Otherwise it moves just as far as the caret sticks
        // out: with a window from 0 to 100, a text from 0 to 250 and a caret from 180 to 182, that
        // is -82, within the allowed -150 to 0. Testing the fit first also keeps the lower bound
        // of Clamp below the upper one, without which it would throw.
        return high - low <= max - min
            ? -text.AnchoredPosition.Along(axis)
            : Math.Clamp(MathF.Min(max - caretHigh, 0) + MathF.Max(min - caretLow, 0), max - high, min - low);
    }
}
