using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Ui.Widgets;

/// <summary>One choice below a heading of a <see cref="UIDropDownGroup"/>.</summary>
/// <param name="name">Text key.</param>
/// <param name="parameter">What the owner is told.</param>
public sealed record DropDownBTEvent(string name, string parameter);

/// <summary>Headings that open to choices, of which one at most is chosen in all.</summary>
public sealed partial class UIDropDownGroup : LayoutScript
{
    IReadOnlyList<(string Name, IReadOnlyList<DropDownBTEvent> Choices)> headings = [];
    readonly HashSet<int> open = [];

    /// <summary>Told the parameter of every choice that is clicked, also when that takes it back.</summary>
    public Action<string>? callback { get; set; }

    /// <summary>Heading and place below it; -1 for none.</summary>
    public int selectIndex { get; private set; } = -1;
    public int selectChildIndex { get; private set; } = -1;

    public void SetData(IReadOnlyList<(string Name, IReadOnlyList<DropDownBTEvent> Choices)> headings)
    {
        this.headings = headings;
        open.Clear();
        (selectIndex, selectChildIndex) = (-1, -1);
        Refresh();
    }

    /// <summary>Opens or closes a heading; the others stay as they are.</summary>
    public void SelectDropDownButton(int heading)
    {
        if (!open.Remove(heading))
            open.Add(heading);
        Refresh();
    }

    /// <summary>Chooses, or takes the choice back.</summary>
    public void SelectDropDownItem(int heading, int choice)
    {
        (selectIndex, selectChildIndex) = (selectIndex, selectChildIndex) == (heading, choice) ? (-1, -1) : (heading, choice);
        Refresh();
    }

    /// <summary>Shows what was chosen elsewhere; nothing if it is none of the choices.</summary>
    public void Mark(string parameter)
    {
        (selectIndex, selectChildIndex) = (-1, -1);
        for (var i = 0; i < headings.Count; i++)
            for (var k = 0; k < headings[i].Choices.Count; k++)
                if (headings[i].Choices[k].parameter == parameter)
                    (selectIndex, selectChildIndex) = (i, k);
        Refresh();
    }

    /// <summary>Takes the choice back, unless its heading is closed.</summary>
    public void ClearAllState()
    {
        if (open.Contains(selectIndex))
            Click(selectIndex, selectChildIndex);
    }

    void Click(int heading, int choice)
    {
        SelectDropDownItem(heading, choice);
        callback?.Invoke(headings[heading].Choices[choice].parameter);
    }

    void Refresh()
    {
        var rows = new List<(string Name, Action Click, bool IsHeading, bool IsMarked)>();
        for (var i = 0; i < headings.Count; i++)
        {
            var heading = i;
            rows.Add((headings[i].Name, () => SelectDropDownButton(heading), true, open.Contains(i)));
            for (var k = 0; open.Contains(i) && k < headings[i].Choices.Count; k++)
            {
                var choice = k;
                rows.Add((headings[i].Choices[k].name, () => Click(heading, choice), false, (selectIndex, selectChildIndex) == (i, k)));
            }
        }

        dropDownButton.Fill(rows, static (row, data) => row.SetData(data.Name, data.Click, data.IsHeading, data.IsMarked));
    }
}

/// <summary>A heading or a choice.</summary>
public sealed partial class UIDropDownButton : LayoutScript
{
    internal void SetData(string name, Action clicked, bool isHeading, bool isMarked)
    {
        buttonName.Text = choiceName.Text = LanguageManager.GetValue(name);
        heading.Node.Active = isHeading;
        choice.Active = !isHeading;
        arrow.Node.Rotation = new(0, 0, isMarked ? 180 : 0);
        selectObject.Node.Active = isMarked;
        Node.Get<Button>()!.Clicked = clicked;
    }
}
