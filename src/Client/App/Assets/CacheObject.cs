using Engine.Scene;

namespace Client.App.Assets;

public enum AssetsType
{
    None = 0,
    HeroModel = 1,
    HeroDraw = 2,
    EffectModel = 3,
}

/// <summary>Remembers where a copy belongs, and makes it look new whenever it is shown.</summary>
public sealed class CacheObject : Component
{
    public string GetPath { get; private set; } = "";
    public AssetsType assetsType { get; private set; }

    /// <summary>0 for none.</summary>
    public int heroid { get; private set; }

    public void SetCachePath(string path) => GetPath = path;

    public void SetCacheAssetType(AssetsType type, int id) => (assetsType, heroid) = (type, id);

    // Particles begin anew by themselves.
    protected override void Activated() => Restart(Node);

    /// <summary>Without an enumerator: in a fight, effects are shown all the time.</summary>
    static void Restart(Node node)
    {
        for (var i = 0; i < node.Components.Count; i++)
            (node.Components[i] as Figure)?.Restart();
        for (var i = 0; i < node.Children.Count; i++)
            Restart(node.Children[i]);
    }
}
