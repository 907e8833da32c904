using Engine.Scene;

namespace Client.Ui.Widgets;

/// <summary>A behaviour that comes to an end which others can wait for.</summary>
public abstract class ComponentBase : Behaviour
{
    public bool isInitialization { get; protected set; }
    public bool isComplete { get; protected set; }

    public bool IsComplete() => isComplete;

    public virtual void OnComplete() { }
}
