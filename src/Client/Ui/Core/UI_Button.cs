using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Ui.Core;

/// <summary>A button that a <see cref="DataSecondButton"/> describes.</summary>
public sealed partial class UI_Button : LayoutScript
{
    public void SetData(DataSecondButton data, Action clicked)
    {
        buttonName.Text = LanguageManager.GetValue(data.buttonName);
        resource.Node.Active = resoucesNumText.Node.Active = data.resource is not null;
        if (data.resource is { } cost)
        {
            var item = new ItemBase(cost.field1);
            GameCommon.SetSprite(resource, item.atlasPath, item.iconName);
            resoucesNumText.Text = $"×{cost.field2}";
        }

        Node.Get<Button>()!.Clicked = clicked;
    }
}
