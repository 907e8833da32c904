using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>A skill with what it does, for choosing one.</summary>
public sealed partial class UI_SkillGroupItem : LayoutScript
{
    Action<int>? callBack;

    public int skillId { get; private set; } = -1;
    public ZOR_Data_SkillBase? skillbasedata { get; private set; }
    public bool isSelecting { get; private set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        if (skillbasedata is not null && !isSelecting)
            callBack?.Invoke(skillId);
    };

    public void SetCallBack(Action<int>? chosen) => callBack = chosen;

    public void SetSelectState(bool on)
    {
        isSelecting = on;
        selectImage.Node.Active = on;
    }

    public void SetData(int skill)
    {
        skillId = skill;
        skillbasedata = GameTables.Current.SkillBase.GetElement(skill);
        if (skillbasedata is not { } row)
            return;
        GameCommon.SetSprite(skillIconImage, row._Iconway, row.SkillIcon);
        SetSelectState(false);
        skillDesText.Text = SkillText.Describe(row);
    }
}
