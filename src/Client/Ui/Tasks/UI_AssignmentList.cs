using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The present achievement of a chain and all that follow it.</summary>
[Panel(UITYPE.UI_AssignmentList, "Game/UI/DailyTask/UI_AssignmentList")]
public sealed partial class UI_AssignmentList : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    /// <param name="id">Any achievement of the chain.</param>
    public void SetData(int type, int id)
    {
        if (GameTables.Current.Assignment.GetElement(id) is { } first)
            assignmentItem.Fill([.. GameCommon.Unclaimed(type).Where(row => row.AssignmentType == first.AssignmentType)], static (item, row) => item.SetData(row));
    }
}

public sealed partial class UI_AssignmentItem : LayoutScript
{
    public void SetData(ZOR_Data_Assignment row)
    {
        (taskName.Text, taskDes.Text) = (LanguageManager.GetValue(row.Name), LanguageManager.GetValue(row.desc));
        reward.Fill(DailyTaskPrefab.RewardsOf(row));
    }
}
