/*
 * Draws one cell of the explore grid according to its state and passes itself to Clicked when
 * pressed. SetData must come first, because GridId reads the cell that it stores. Clear is for a
 * cell that has just come within reach: it lays the mist back over it and shrinks it away.
 */
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>
/// None is what an item holds before SetData.
/// </summary>
public enum GridState { None = 0, HaveExplored = 1, CanExplored = 2, CanNotExplored = 3 }

/// <summary>A cell of the explore grid: won, within reach, or lost in the mist.</summary>
public sealed partial class UI_GridItem : LayoutScript
{
    const float ClearSeconds = 0.35f;
    const int Clouds = 3;

    public ZOR_Data_ExploreData exporeData { get; private set; } = null!;
    public GridState gridState { get; private set; }
    public int GridId => exporeData.ID;

    public Action<UI_GridItem>? Clicked { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Clicked?.Invoke(this);

    public void SetData(ZOR_Data_ExploreData cell, GridState state)
    {
        (exporeData, gridState) = (cell, state);
        var (isOpen, holds) = (state == GridState.HaveExplored, cell.mainlyResourceType.Length > 0);
        islandImage.Node.Active = state != GridState.CanNotExplored;
        // The picture follows from the ID and so stays the same on each visit: of the won cells, 7
        // gets the open islet, 8 and 9 the wild one.
        GameCommon.SetSprite(islandImage, state == GridState.CanExplored ? "ui/islet-next" : cell.ID % Clouds == 1 ? "ui/islet-open" : "ui/islet-wild");
        accessibleImage.Active = state == GridState.CanExplored;
        battleImage.Node.Active = !holds;
        notAccessImage.Node.Active = state == GridState.CanNotExplored;
        // Clear shrinks this node to 0, so it needs its full size back before it can hide a cell
        // again.
        notAccessImage.Node.Scale = new(1);
        GameCommon.SetSprite(notAccessImage, $"ui/islet-hidden-{1 + cell.ID % Clouds}");
        // What a cell holds stays hidden as long as it lies in the mist.
        assetsImage.Node.Active = holds && (isOpen || accessibleImage.Active);
        if (holds)
            GameCommon.SetSprite(assetsImage, "Game/UIAtlas/CommonImage", cell.mainlyResourceType);
        SetSelectState(false);
    }

    public void SetSelectState(bool on) => selectImage.Node.Active = on;

    /// <summary>The mist that lay here until now goes away.</summary>
    public void Clear(float delay)
    {
        var mist = notAccessImage.Node;
        // SetData has hidden the mist of a cell within reach; it must be visible during the delay
        // as well.
        mist.Active = true;
        mist.ScaleTo(0, ClearSeconds).Eased(Ease.InBack).Delayed(delay).Then(() => mist.Active = false);
    }
}
