using Engine.Scene;

namespace Client.App.Assets;

/// <summary>Components of which there is one, each on a node of its own beside the scenes.</summary>
public static class MonoInstancePool
{
    static readonly Dictionary<string, Component> sInstancePool = [];

    /// <param name="bDontDestroy">Outlives the present scene.</param>
    /// <param name="name">Of the node; the name of the class unless given.</param>
    public static T? getInstance<T>(bool bDontDestroy = true, string? name = null) where T : Component, new()
    {
        var key = name ?? typeof(T).FullName!;
        if (!sInstancePool.TryGetValue(key, out var known) || !known.Exists())
            sInstancePool[key] = known = CreateNewInstance<T>(bDontDestroy, name);
        return known as T;
    }

    public static T CreateNewInstance<T>(bool bDontDestroy = true, string? name = null) where T : Component, new()
    {
        var stage = CoroutineManagerMonoBehaviour.Stage;
        var parent = bDontDestroy ? stage.Root : SceneManager.Instance.SceneRoot ?? stage.Root;
        return new Node(name ?? typeof(T).FullName!, parent).Add<T>();
    }

    internal static void Clear()
    {
        foreach (var component in sInstancePool.Values)
            if (component.Exists())
                component.Node.DestroyNow();
        sInstancePool.Clear();
    }
}
