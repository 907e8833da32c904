using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Widgets;

/// <summary>A button that a <see cref="DataSecondButton"/> describes.</summary>
public sealed partial class UI_Button : LayoutScript
{
    /// <summary>What a click does, one after the other; each <see cref="SetData"/> adds to it.</summary>
    public Action? callback { get; set; }

    /// <summary>Whoever goes on clicking where a question has come up has not read it.</summary>
    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        if (!Stage.Pointer.GoesOn)
            OnClick();
    };

    public void SetData(DataSecondButton data)
    {
        buttonName.Text = LanguageManager.GetValue(data.buttonName);
        SetResoucesData(data.resource);
        callback += data.callback;
    }

    /// <summary>Item and count that it costs.</summary>
    public void SetResoucesData(Int2? cost)
    {
        var isPaid = cost is { } pair && !TABLE.IsInvalid(pair);
        resource.Node.Active = resoucesNumText.Node.Active = isPaid;
        if (!isPaid)
            return;
        var item = new ItemBase(cost!.Value.field1);
        GameCommon.SetSprite(resource, item.atlasPath, item.iconName);
        resoucesNumText.Text = $"×{cost.Value.field2}";
    }

    public void ClearEvent() => callback = null;

    public void OnClick() => callback?.Invoke();
}
