using System.Reflection;

namespace Client.Ui.Windows;

/// <summary>
/// Makes a class a panel of the game. Its number is for tables, scripts and the guide; whoever opens it by its class needs none,
/// so a new panel only takes the next free one.
/// </summary>
/// <param name="layout">Path of the layout, whose root names the class in turn.</param>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class PanelAttribute(UITYPE type, string layout) : Attribute
{
    public UITYPE Type { get; } = type;

    public UI_PRIORITY Layer { get; init; } = UI_PRIORITY.FUNCTION;

    /// <summary>When it closes, it is only hidden, ready for the next time; others are destroyed.</summary>
    public bool IsKept { get; init; }

    /// <summary>In the function layer: 0 for no dark veil behind the panel, anything else for one.</summary>
    public int Back { get; init; } = 1;

    /// <summary>What the resource bar shows with it.</summary>
    public PanelBar Bar { get; init; }

    public static PanelAttribute Of<T>() where T : UIBase =>
        typeof(T).GetCustomAttribute<PanelAttribute>() ?? throw new InvalidOperationException($"{typeof(T).Name} is no panel of its own");

    internal UIData NewRecord() => new(Type, Layer, layout, IsKept, Back, UIResources.Bars.GetValueOrDefault(Bar));
}

public enum PanelBar
{
    None,
    Standard,
    Diamonds,
    Draw,
    Shop,
}
