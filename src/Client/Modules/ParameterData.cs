using Engine.Scene;

namespace Client.Modules;

/// <summary>Values that scripts keep on a node.</summary>
public sealed class ParameterData : Behaviour
{
    public Dictionary<int, object?> parmentData { get; } = [];

    public void SetParament(int id, object? value) => parmentData[id] = value;

    public object? GetParament(int id) => parmentData.GetValueOrDefault(id);
}
