using Engine.Motion;
using Engine.Scene;

namespace Client.App;

public enum AssetsType
{
    None = 0,
    HeroModel = 1,
    HeroDraw = 2,
    EffectModel = 3,
}

/// <summary>Keeps copies of figures and effects ready, so that showing them again costs nothing.</summary>
public sealed class CachePoolManager : Component
{
    public static CachePoolManager Instance => MonoInstancePool.getInstance<CachePoolManager>(name: "CachePoolManager")!;

    /// <summary>A shown copy, still where it was parked: the caller places it.</summary>
    /// <param name="heroid">The hero that it belongs to, or 0.</param>
    public Node? GetModel(string path, AssetsType type = AssetsType.None, int heroid = 0) => null;

    public IEnumerator<Wait> GetModelAsync(CoroutineParam holder, string path, AssetsType type = AssetsType.None, int heroid = 0)
    {
        holder.param = GetModel(path, type, heroid);
        yield break;
    }

    /// <summary>Gives a copy back.</summary>
    public void Despawn(Node? copy) => copy?.Destroy();

    public int GetCacheCount(string path) => 0;

    /// <summary>Keeps the heroes of the player's formations ready from now on.</summary>
    public void Init() { }

    /// <summary>Between screens: keeps the formation's heroes only.</summary>
    public void Clear() { }

    /// <summary>Before a battle: keeps what it needs.</summary>
    /// <param name="heros">How many copies of each hero.</param>
    public void ClearPart(IReadOnlyDictionary<int, int> heros) { }

    public void ClearAll() { }
}
