using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Bag;

/// <summary>Lets the player choose a count beside a place on the screen, and tells its owner every step. A press beside it ends it.</summary>
[Panel(UITYPE.UI_CommonSelectItem, "Game/UI/SystemPrompt/UI_CommonSelectItem", Layer = UI_PRIORITY.SYSTEMPROMPT)]
public sealed partial class UI_CommonSelectItem : UIBase
{
    int maxNumber;
    int canSelectMaxNumber;
    int curSelectNumber;
    int groupCount = 1;
    int getItemId = -1;
    Action<int>? selectCallback;
    Action<int>? getCallBack;

    public int curSelectTotalNumber => curSelectNumber * groupCount;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        addOneButton.Clicked = () => Step(1);
        addTenButton.Clicked = AddTen;
        reduceOneButton.Clicked = () => Step(-1);
        reduceTenButton.Clicked = () => Step(-10);
        getButton.Clicked = Get;
    }

    public void SetData(int max, int canSelectMax, int selected, int group, Vector3 position, Action<int>? callback, int item, Action<int>? get)
    {
        (maxNumber, canSelectMaxNumber, curSelectNumber, groupCount) = (max, canSelectMax, selected, Math.Max(group, 1));
        (selectCallback, getItemId, getCallBack) = (callback, item, get);
        getButton.Node.Active = item != -1;
        PutBeside(position);
        Refresh();
    }

    public override void Refresh()
    {
        numberText.Text = $"{GameCommon.Count(curSelectTotalNumber)}/{GameCommon.Count(maxNumber)}";
        addOneButton.Interactable = addTenButton.Interactable = curSelectNumber < canSelectMaxNumber && curSelectTotalNumber + groupCount <= maxNumber;
        reduceOneButton.Interactable = reduceTenButton.Interactable = curSelectNumber > 0;
    }

    // What it counts for may go with the next click, such as the hero or the whole screen.
    protected override void Update(Time time)
    {
        if (Stage.Pointer.WentDown && !selectPanel.Rect!.Holds(Stage.Pointer.In(selectPanel)))
            CloseUI();
    }

    /// <summary>As near as the edges of the screen allow.</summary>
    void PutBeside(Vector3 position)
    {
        selectPanel.WorldPosition = position;
        var room = (UIManager.Instance.SizeDelta - selectPanel.Rect!.Size) / 2 - new Vector2(14);
        var place = selectPanel.Position;
        selectPanel.Position = new(Math.Clamp(place.X, -room.X, room.X), Math.Clamp(place.Y, -room.Y, room.Y), 0);
    }

    /// <summary>Ten, or as many as still fit.</summary>
    void AddTen() => Step(Math.Min(10, (maxNumber - curSelectTotalNumber) / groupCount));

    // The owner hears the wish, also where it goes beyond the limit.
    void Step(int step)
    {
        curSelectNumber = Math.Max(Math.Min(curSelectNumber + step, canSelectMaxNumber), 0);
        Refresh();
        selectCallback?.Invoke(step);
    }

    void Get()
    {
        getCallBack?.Invoke(getItemId);
        GameCommon.OpenItemDetails(getItemId);
        CloseUI();
    }
}
