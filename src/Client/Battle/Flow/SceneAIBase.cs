using Engine.Scene;

namespace Client.Battle.Flow;

/// <summary>Runs the scene it was added to.</summary>
public abstract class SceneAIBase : Component
{
    /// <summary>Everything is in its place, and the loading screen may go.</summary>
    public bool preLoadOver { get; protected set; }

    /// <param name="args">What the mode needs, in the order of its row in <see cref="App.BattleScenes"/>.</param>
    /// <returns>False when the battle cannot be held with this.</returns>
    public abstract bool PreInitialize(object?[] args);

    /// <summary>Follows right after a successful <see cref="PreInitialize"/>.</summary>
    public virtual void OnStart() { }
}
