using Engine.Scene;

namespace Engine.Ui;

/// <summary>Keeps at most one of the toggles below switched on.</summary>
public sealed class ToggleGroup : Behaviour
{
    readonly List<Toggle> toggles = [];

    /// <summary>Players may switch the last one off by clicking it again. Code always may.</summary>
    public bool AllowNone { get; set; }

    internal void Add(Toggle toggle)
    {
        toggles.Add(toggle);
        if (toggle.IsOn)
            TurnOffOthers(toggle);
    }

    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal void TurnOffOthers(Toggle chosen)
    {
        foreach (var toggle in toggles.ToArray())
            if (toggle != chosen)
                toggle.IsOn = false;
    }
}
