using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>
/// A script that a layout names with class="...". The layout's named elements become its members,
/// generated at build time, and are in place before Created runs.
/// </summary>
public abstract class LayoutScript : Component
{
    protected virtual void Bind(LayoutNames names) { }

    internal void Attach(Node node, LayoutNames names)
    {
        Node = node;
        Bind(names);
    }
}
