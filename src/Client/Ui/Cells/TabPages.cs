using Engine.Scene;
using Engine.Ui;

namespace Client.Ui.Cells;

/// <summary>Pages of which one is seen, and the tabs that change them.</summary>
public sealed class TabPages
{
    readonly List<(Node? Mark, Node Page, Func<bool>? MayOpen, Action? Shown)> pages = [];

    /// <summary>-1 before the first was shown.</summary>
    public int Current { get; private set; } = -1;

    /// <param name="mark">Seen while the page is.</param>
    /// <param name="mayOpen">Asked at the tap; whoever refuses says why.</param>
    /// <param name="shown">Fills the page.</param>
    public TabPages Add(Button tab, Node? mark, Node page, Action? shown = null, Func<bool>? mayOpen = null)
    {
        var index = pages.Count;
        pages.Add((mark, page, mayOpen, shown));
        tab.Clicked = () =>
        {
            if (index != Current && pages[index].MayOpen?.Invoke() != false)
                Show(index);
        };
        return this;
    }

    public void Show(int index)
    {
        Current = index;
        for (var i = 0; i < pages.Count; i++)
        {
            pages[i].Page.Active = i == index;
            pages[i].Mark?.Active = i == index;
        }

        pages[index].Shown?.Invoke();
    }
}
