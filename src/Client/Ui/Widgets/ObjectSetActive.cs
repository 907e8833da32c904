using Engine.Scene;

namespace Client.Ui.Widgets;

/// <summary>Shows some nodes while its own is shown, and others while it is not.</summary>
public sealed class ObjectSetActive : Behaviour
{
    public IReadOnlyList<Node> active { get; set; } = [];
    public IReadOnlyList<Node> notActive { get; set; } = [];

    protected override void Activated() => Show(true);

    protected override void Deactivated() => Show(false);

    void Show(bool isOn)
    {
        foreach (var node in active)
            if (node.Exists())
                node.Active = isOn;
        foreach (var node in notActive)
            if (node.Exists())
                node.Active = !isOn;
    }
}
