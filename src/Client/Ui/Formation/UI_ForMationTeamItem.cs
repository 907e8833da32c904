/*
 * Keeps a team tab's tap, lock and marks in step: whether the team can be chosen decides both if a
 * tap is passed on and if the mark of a complete team may show.
 */
using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Ui.Formation;

/// <summary>Tab of one of several teams.</summary>
public sealed partial class UI_ForMationTeamItem : LayoutScript
{
    /// <summary>Number of the team, from 1.</summary>
    public int index { get; set; }

    public Action<int>? Clicked { get; set; }

    public bool isCanSelectin { get; private set; } = true;

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        // A tap on a locked tab, or on the one already selected, raises nothing.
        if (isCanSelectin && !selectionImage.Node.Active)
            Clicked?.Invoke(index);
    };

    public void SetIsCanSelectState(bool can)
    {
        isCanSelectin = can;
        canNotSelectImage.Node.Active = !can;
    }

    /// <param name="isComplete">The team has heroes.</param>
    public void SetState(bool isSelected, bool isComplete)
    {
        selectionImage.Node.Active = isSelected;
        // Reads isCanSelectin as it stands now, so SetIsCanSelectState has to run before this; a
        // later call leaves the mark as it was.
        completeImage.Node.Active = isComplete && isCanSelectin;
    }
}
