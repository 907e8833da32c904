using Engine.Scene;

namespace Client.Ui.Windows;

/// <summary>Marks a panel whose behaviour is written in a script.</summary>
public sealed class UIPropertyData : Behaviour
{
    /// <summary>The script's class, which hears when the panel opens and closes.</summary>
    public string luaClass { get; set; } = "";

    /// <summary>An element of the panel by its name; null when there is none.</summary>
    public Node? GetObj(string name) => Find(Node, name);

    static Node? Find(Node above, string name)
    {
        foreach (var child in above.Children)
            if ((child.Name == name ? child : Find(child, name)) is { } found)
                return found;
        return null;
    }
}
