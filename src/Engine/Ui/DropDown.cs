using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework.Input;

namespace Engine.Ui;

/// <summary>One of several options, chosen from a list that opens on a click.</summary>
public sealed class DropDown : Widget, IKeyHandler
{
    readonly List<Node> rows = [];

    public Action<int>? Changed { get; set; }

    public IReadOnlyList<string> Options
    {
        get;
        set
        {
            // The rows of an open list stand for the old ones.
            if (!field.SequenceEqual(value))
                Close();
            field = value;
            Show();
        }
    } = [];

    /// <summary>Index of the chosen option; -1 for none.</summary>
    public int Value
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Show();
            Changed?.Invoke(value);
        }
    } = -1;

    /// <summary>Shows the chosen option.</summary>
    public Label? Caption { get; set { field = value; Show(); } }

    /// <summary>Stands there while nothing is chosen.</summary>
    public string Prompt { get; set { field = value; Show(); } } = "";

    /// <summary>What opens, below this node.</summary>
    public Node? List { get; set { field = value; Close(); } }

    /// <summary>Copied for each option: a toggle with a label.</summary>
    public Toggle? Row { get; set { field = value; value?.Node.Active = false; } }

    public bool IsOpen => List is { Active: true };

    protected override PointerEvents Hears => PointerEvents.Click | PointerEvents.Select | PointerEvents.Deselect;

    public void Open()
    {
        if (!List.Exists() || !Row.Exists())
            return;
        foreach (var row in rows)
            row.Destroy();
        rows.Clear();
        for (var i = 0; i < Options.Count; i++)
            rows.Add(AddRow(Row.Node, i));

        // Above whatever stands around it, but still part of its panel.
        List.GetOrAdd<Canvas>().Offset = 50;
        List.Active = true;
        Stage.Keyboard.Focus = Node;
    }

    public void Close()
    {
        if (List.Exists())
            List.Active = false;
    }

    protected override void Hear(PointerEvents what, Pointer pointer)
    {
        // A double click counts once, or it would take back what it does.
        if (what == PointerEvents.Click && pointer.IsRepeated)
            return;
        if (what == PointerEvents.Click)
            Stage.PlaySound("click");
        if (what == PointerEvents.Deselect || what == PointerEvents.Click && IsOpen)
            Close();
        else if (what == PointerEvents.Click)
            Open();
    }

    bool IKeyHandler.Press(Keys key)
    {
        switch (key)
        {
            case Keys.Escape when IsOpen: Close(); return true;
            case Keys.Up when Value > 0: Value--; return true;
            case Keys.Down when Value < Options.Count - 1: Value++; return true;
            default: return false;
        }
    }

    void IKeyHandler.Type(string text) { }

    protected override void Deactivated()
    {
        Stage.Keyboard.Forget(Node);
        Close();
    }

    Node AddRow(Node template, int index)
    {
        var row = template.Copy(template.Parent);
        row.Active = true;
        row.GetBelow<Label>()?.Text = Options[index];
        var toggle = row.Get<Toggle>()!;
        toggle.IsOn = index == Value;
        toggle.Changed = _ =>
        {
            Close();
            Value = index;
        };
        return row;
    }

    void Show() => Caption?.Text = Value >= 0 && Value < Options.Count ? Options[Value] : Prompt;
}
