using Engine.Assets;
using Engine.Motion;

namespace Engine.Scene;

/// <summary>One scene at a time below the root, by name. What has to outlive scenes stands beside them.</summary>
public sealed class Scenes(Stage stage, AssetStore assets)
{
    readonly Dictionary<string, (string[] Needs, Action<Node> Build)> known = [];
    Routine? running;

    public Node? Current { get; private set; }

    public void Add(string name, string[] needs, Action<Node> build) => known.Add(name, (needs, build));

    /// <summary>Loads what the scene needs while the old one goes on, then replaces it. Gives up a change that still runs.</summary>
    public SceneChange Change(string name)
    {
        if (!known.TryGetValue(name, out var scene))
            throw new ArgumentException($"There is no scene {name}", nameof(name));
        running?.Stop();
        var change = new SceneChange(assets.Load(scene.Needs));
        running = stage.Routines.Start(Steps());
        return change;

        IEnumerator<Wait> Steps()
        {
            try
            {
                yield return Wait.For(change.Loading.Task);
                Current?.DestroyNow();
                Current = new Node(name, stage.Root) { SiblingIndex = 0 };
                scene.Build(Current);
                change.IsDone = true;
            }
            finally
            {
                change.HasFailed = !change.IsDone;
            }
        }
    }
}

public sealed class SceneChange(Loading loading)
{
    internal Loading Loading => loading;

    /// <summary>From 0 to 1; the last tenth is the building of the scene.</summary>
    public float Progress => IsDone ? 1 : loading.Progress * 0.9f;
    public bool IsDone { get; internal set; }

    /// <summary>It will not be done any more: something in the scene is broken, or another change came first.</summary>
    public bool HasFailed { get; internal set; }
}
