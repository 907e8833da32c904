using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>Something that weakens the guards of a floor; one of two may be chosen.</summary>
public sealed partial class UI_TowerSkillItem : LayoutScript
{
    public int skillid { get; private set; }

    public Action<int>? Chosen { get; set; }

    protected override void Created() => selectButton.Clicked = () => Chosen?.Invoke(skillid);

    public void SetSkillData(int id)
    {
        skillid = id;
        if (GameTables.Current.SkillBase.GetElement(skillid) is not { } row)
            return;
        GameCommon.SetSprite(skillImage, row._Iconway, row.SkillIcon);
        skillNanmeText.Text = LanguageManager.GetValue(row.NameKey);
        skillDesText.Text = SkillText.Describe(row);
    }

    public void SetSelectState(bool isChosen) => skillSelectImage.Node.Active = isChosen;
}
