using Client.Modules;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Dialogs;

/// <summary>A bubble beside what it explains; the next press anywhere ends it, and so does the wheel, which moves things away below it. Opened through <see cref="GameCommon.PushTips"/>.</summary>
[Panel(UITYPE.UI_CommonTips, "Game/UI/SystemPrompt/UI_CommonTip", Layer = UI_PRIORITY.SYSTEMPROMPT)]
public sealed partial class UI_CommonTip : UIBase
{
    const float pointHeight = 18;
    const float Margin = 10;

    ResourceType resourcesType;
    float refreshTime = 1;
    Vector3 target;
    Vector2 targetSize;
    float placedHeight;

    /// <param name="position">Middle of what is explained, in world units.</param>
    public void SetData(ItemBase item, Vector3 position, Vector2 size, ResourceType type = ResourceType.None) =>
        SetData(LanguageManager.GetValue(item.itemName), LanguageManager.GetValue(item.descripe), position, size, type: type);

    public void SetData(string title, string content, Vector3 position, Vector2 size, string? content2 = null, ResourceType type = ResourceType.None)
    {
        resourcesType = type;
        labelTitle.Text = title;
        labelTitle.Node.Active = title != "";
        labelContent.Text = content;
        labelContent.Node.Active = content != "";
        labelContent2.Text = content2 ?? "";
        labelContent2.Node.Active = lineImage.Node.Active = !string.IsNullOrEmpty(content2);
        (target, targetSize) = (position, size);
        SetPosition();
    }

    /// <summary>A key ends it as a press does.</summary>
    public override bool GoBack()
    {
        Node.Active = false;
        return true;
    }

    protected override void Update(Time time)
    {
        if (Stage.Pointer is { WentDown: true } or { WasTurned: true })
            Node.Active = false;

        // The bubble's height follows from its texts.
        if (tipForm.Node.Rect!.Height != placedHeight)
            SetPosition();
        refreshTime -= time.Unscaled;
        if (refreshTime > 0)
            return;
        refreshTime = 1;
        if (resourcesType == ResourceType.Stamina)
            labelContent.Text = GameCommon.StaminaTip();
    }

    /// <summary>Above the target, or below it where the bubble would leave the screen.</summary>
    void SetPosition()
    {
        Stage.Layout.Run();
        var bubble = tipForm.Node;
        var (width, height) = (bubble.Rect!.Width, bubble.Rect.Height);
        placedHeight = height;
        var middle = Node.Rect!.ToLocal(new(target.X, target.Y));
        var reach = targetSize.Y / 2 + pointHeight + height / 2;
        var isBelow = middle.Y > 0 && middle.Y + reach + height / 2 > Screen.Height / 2;
        var widest = (Screen.Width - width) / 2 - Margin;
        var x = Math.Clamp(middle.X, -widest, widest);
        var highest = (Screen.Height - height) / 2 - Margin;
        bubble.Position = new(x, Math.Clamp(middle.Y + (isBelow ? -reach : reach), -highest, highest), 0);

        var tail = tipPoint.Node;
        var edge = height / 2 + tail.Rect!.Height / 2 - 5;
        var corner = width / 2 - 34;
        tail.Rotation = new(0, 0, isBelow ? 180 : 0);
        tail.Position = new(Math.Clamp(middle.X - x, -corner, corner), isBelow ? edge : -edge, 0);
    }
}
