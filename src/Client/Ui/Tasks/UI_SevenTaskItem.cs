/*
 * Two kinds of cell for the first week: a row for a day's task, and a gift that is reached by
 * points. Both keep the avatar's state for their table row in mytaskState, which decides what is
 * drawn and what can be taken, and both leave the request itself to the claim callback they are
 * given. The task row is filled afresh by SetData, while a gift is set up once and then follows
 * the avatar through RefreshScoreInfo.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>A task of the first week.</summary>
public sealed partial class UI_SevenTaskItem : LayoutScript
{
    /// <summary>
    /// A snapshot from the last SetData. The panel reads it to see whether anything on the list can
    /// be taken.
    /// </summary>
    public TaskState mytaskState { get; private set; }

    /// <param name="claim">Asks for the reward.</param>
    public void SetData(ZOR_Data_LoginTasks task, UIBase home, Action<ZOR_Data_LoginTasks> claim)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // Must come before ShowState, which draws from this field.
        mytaskState = avatar.GetTaskState(task);
        taskNameText.Text = GameCommon.Format(task.Desc, task.CompleteCount);
        // Points are listed among the rewards under an ID of their own, so they are picked out
        // here and left out of the item cell below.
        provideIntegralText.Text = $"+{GameCommon.Count(task.Rewards.FirstOrDefault(static reward => reward.field1 == InitValueDefs.ID_LoginTaskScore).field2)}";
        var gift = task.Rewards.FirstOrDefault(static reward => reward.field1 != InitValueDefs.ID_LoginTaskScore);
        // A task that brings only points leaves the gift at its default, with ID 0, and the cell
        // is hidden.
        itemCommon.Node.Active = gift.field1 > 0;
        if (gift.field1 > 0)
            itemCommon.SetData(new ItemBase(gift.field1) { size = gift.field2 });
        receiveButton.Clicked = () => claim(task);
        var place = TABLE.IsInvalid(task.UIType) ? UITYPE.NONE : (UITYPE)task.UIType;
        goButton.Clicked = () => GameCommon.GoTo(home, place, task.UITypeParameter);
        GameCommon.ShowOpen(goButton, GameCommon.FunctionuiIsOpen(place));
        // A finished task shows the full count whatever its progress says. Otherwise progress is
        // capped: 7 of 5 is drawn as 5/5.
        ShowState(mytaskState == TaskState.Finish ? task.CompleteCount : Math.Min(avatar.GetProgress(task), task.CompleteCount), task.CompleteCount);
    }

    void ShowState(int done, int needed)
    {
        (progressText.Text, progressSlider.Value) = ($"{GameCommon.Count(done)}/{GameCommon.Count(needed)}", done / (float)Math.Max(needed, 1));
        // Each part is switched both on and off, so a row filled with another task keeps nothing
        // of the last one.
        canReceiveImage.Node.Active = mytaskState == TaskState.Clam;
        normalReceiveImage.Node.Active = mytaskState != TaskState.Clam;
        receiveButton.Node.Active = mytaskState == TaskState.Clam;
        goButton.Node.Active = mytaskState == TaskState.Go;
        completeImage.Node.Active = mytaskState == TaskState.Finish;
        lockImage.Node.Active = mytaskState == TaskState.Lock;
        itemCommon.Node.IsGrey = mytaskState == TaskState.Finish;
    }
}

/// <summary>What so many points of the first week bring.</summary>
public sealed partial class UI_SevenIntegralItem : LayoutScript
{
    /// <summary>
    /// Null until SetData; till then the state stays at Go and nothing can be claimed.
    /// </summary>
    ZOR_Data_LoginTasks? loginTaskData;
    Action<ZOR_Data_LoginTasks> claim = static _ => { };

    public TaskState mytaskState { get; private set; }

    /// <summary>The hero whom the player has chosen.</summary>
    public bool islastReward { get; private set; }

    /// <summary>
    /// A row without rewards stands for the chosen hero. Its cell gets no item here, but through
    /// SetLastReward.
    /// </summary>
    public void SetData(ZOR_Data_LoginTasks row, Action<ZOR_Data_LoginTasks> claim)
    {
        (loginTaskData, this.claim, islastReward) = (row, claim, row.Rewards.Length == 0);
        targetScoreText.Text = GameCommon.Count(row.NeedScore);
        if (row.Rewards is [var gift, ..])
            itemCommon.SetData(new ItemBase(gift.field1) { size = gift.field2 });
        itemCommon.SetEvent(Tap);
        RefreshScoreInfo();
    }

    /// <summary>
    /// The hero's ID serves as an item ID. The question in ReceiveEvent takes the hero's name from
    /// this item.
    /// </summary>
    public void SetLastReward(int hero) => itemCommon.SetData(new ItemBase(hero) { size = 1 });

    public void RefreshScoreInfo()
    {
        // Without a row or an avatar it falls back to Go, which offers no claim.
        mytaskState = loginTaskData is { } row ? AClientApis.myAvatar?.GetTaskState(row) ?? TaskState.Go : TaskState.Go;
        (completeImage.Node.Active, canReceiveImage.Node.Active) = (mytaskState == TaskState.Finish, mytaskState == TaskState.Clam);
        itemCommon.Node.IsGrey = mytaskState == TaskState.Finish;
    }

    /// <summary>
    /// Reached by a tap and also from the panel, which claims gifts by itself.
    /// </summary>
    public void ReceiveEvent()
    {
        // The panel may wait before it calls, so the state is tested again here.
        if (loginTaskData is not { } row || mytaskState != TaskState.Clam)
            return;
        // The hero is claimed only after a yes; other gifts at once.
        if (islastReward)
            GameCommon.OpenSecondUI(GameCommon.Format("ReceiveSevenDayHero_Tips01", LanguageManager.GetValue(itemCommon.item?.itemName)), "",
                [new("ObjLanguageKey_80060", () => claim(row)), new("CommonCancel")], onTop: true);
        else
            claim(row);
    }

    void Tap(ItemCommon cell)
    {
        // A gift that can't be taken explains itself instead: the hero by name and a hint, others
        // by their item tips.
        if (mytaskState == TaskState.Clam)
            ReceiveEvent();
        else if (islastReward)
            GameCommon.PushTips(LanguageManager.GetValue(cell.item?.itemName), LanguageManager.GetValue("SevenLoginRewad_ClickInfo"), cell.Node.WorldPosition, cell.Node.Rect?.Size ?? default);
        else
            GameCommon.PushItemTips(cell.tableId, cell.Node);
    }
}
