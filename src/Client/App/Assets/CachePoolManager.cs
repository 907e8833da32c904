using Client.Api;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.App.Assets;

/// <summary>
/// Keeps copies of figures and effects ready, so that showing them again costs nothing. Whoever takes one gives it back or
/// destroys it.
/// </summary>
public sealed class CachePoolManager : Component
{
    static readonly Vector3 Parked = new(1000, 1000, 1000);

    sealed record Pool(AssetsType Type, int Hero)
    {
        /// <summary>The one given back first is taken first.</summary>
        public List<Node> Copies { get; } = new(16);
    }

    readonly Dictionary<string, Pool> mPools = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Heroes of the player's formations, whose figures are always at hand.</summary>
    readonly List<int> cacheherolist = [];
    Routine? warming;

    public static CachePoolManager Instance => MonoInstancePool.getInstance<CachePoolManager>(name: nameof(CachePoolManager))!;

    /// <summary>A shown copy, still where it was parked: the caller places it. Null when there is no such figure or effect.</summary>
    /// <param name="heroid">The hero that it belongs to, or 0.</param>
    public Node? GetModel(string path, AssetsType type = AssetsType.None, int heroid = 0)
    {
        if (GetCacheCount(path) == 0)
            InCache(path, 1, type, heroid);
        return Take(path);
    }

    /// <summary>Loads pictures while frames are drawn; the copy is then in the holder's param.</summary>
    public IEnumerator<Wait> GetModelAsync(CoroutineParam holder, string path, AssetsType type = AssetsType.None, int heroid = 0)
    {
        yield return Wait.For(CoroutineManagerMonoBehaviour.DoCoroutine(AsyncInCache(path, 1, type, heroid)));
        holder.param = Take(path);
    }

    /// <summary>Gives a copy back. One that never came from here is destroyed.</summary>
    public void Despawn(Node? copy)
    {
        if (!copy.Exists())
            return;
        if (copy.Get<CacheObject>() is { } tag)
            Despawn(copy, tag.GetPath, tag.assetsType, tag.heroid);
        else
            copy.Destroy();
    }

    /// <summary>Takes in a copy under a path.</summary>
    public void Despawn(Node? copy, string path, AssetsType type, int id)
    {
        if (!copy.Exists())
            return;
        if (!mPools.TryGetValue(path, out var pool))
            mPools.Add(path, pool = new(type, id));
        if (!pool.Copies.Contains(copy))
            pool.Copies.Add(copy);

        if (copy.Get<CacheObject>() is null)
        {
            var tag = new CacheObject();
            tag.SetCachePath(path);
            tag.SetCacheAssetType(type, id);
            copy.Add(tag);
        }

        copy.Active = false;
        copy.Name = path;
        copy.Parent = Node;
        copy.Position = Parked;
        copy.Rotation = Vector3.Zero;
    }

    /// <summary>Makes copies until there are so many.</summary>
    public void InCache(string path, int count, AssetsType type, int heroid)
    {
        if (GetCacheCount(path) >= count || ResourcesManager.Instance.GetResources(path) is not ObjectTemplate template)
            return;
        while (GetCacheCount(path) < count)
            Add(template, path, type, heroid);
    }

    /// <summary>As <see cref="InCache"/>, one copy a frame and without holding up any.</summary>
    public IEnumerator<Wait> AsyncInCache(string path, int count, AssetsType type, int heroid)
    {
        for (var missing = count - GetCacheCount(path); missing > 0; missing--)
        {
            var loaded = new CoroutineParam();
            yield return Wait.For(CoroutineManagerMonoBehaviour.DoCoroutine(ResourcesManager.Instance.GetResourcesAsync(loaded, path)));
            if (loaded.param is not ObjectTemplate template)
                yield break;
            Add(template, path, type, heroid);
        }
    }

    public int GetCacheCount(string path) => mPools.TryGetValue(path, out var pool) ? pool.Copies.Count : 0;

    /// <summary>Keeps the heroes of the player's formations ready from now on.</summary>
    public void Init()
    {
        cacheherolist.Clear();
        if (AClientApis.myAvatar is not { } avatar)
            return;
        cacheherolist.AddRange(avatar.OnGetHeroQueue(0).Concat(avatar.OnGetHeroQueue(1)).Where(hero => hero > 0).Distinct());
        warming?.Stop();
        warming = Run(Warm([.. cacheherolist.Where(hero => GameTables.Current.HeroBase.GetElement(hero) is not null)]));
    }

    /// <summary>Between screens: keeps one copy for each hero of the formations.</summary>
    public void Clear() => Trim((path, pool) => cacheherolist.Contains(pool.Hero) && IsOwn(path, pool) ? 1 : 0);

    /// <summary>Before a battle: keeps what it needs, and a little for the formation's heroes.</summary>
    /// <param name="heros">How many figures the battle needs of each hero.</param>
    public void ClearPart(IReadOnlyDictionary<int, int> heros) => Trim((path, pool) =>
    {
        if (heros.TryGetValue(pool.Hero, out var needed))
            return pool.Type != AssetsType.HeroModel ? int.MaxValue : IsOwn(path, pool) ? needed : 0;
        if (cacheherolist.Contains(pool.Hero) && pool.Type is AssetsType.HeroModel or AssetsType.HeroDraw)
            return IsOwn(path, pool) ? 2 : 1;
        return 0;
    });

    public void ClearAll()
    {
        warming?.Stop();
        cacheherolist.Clear();
        Trim(static (_, _) => 0);
        mPools.Clear();
        Node.DestroyChildren();
    }

    static IEnumerator<Wait> Warm(IReadOnlyList<int> heroes)
    {
        foreach (var hero in heroes)
        {
            yield return Fill(GameCommon.GetModelResource(hero), AssetsType.HeroModel, hero);
            yield return Fill(GameCommon.GetModelDrawResource(hero), AssetsType.HeroDraw, hero);
        }

        static Wait Fill(string path, AssetsType type, int hero) => Wait.For(CoroutineManagerMonoBehaviour.DoCoroutine(Instance.AsyncInCache(path, 1, type, hero)));
    }

    /// <summary>The hero's present look, not one that was changed since.</summary>
    static bool IsOwn(string path, Pool pool) => path.Equals(pool.Type switch
    {
        AssetsType.HeroModel => GameCommon.GetModelResource(pool.Hero),
        AssetsType.HeroDraw => GameCommon.GetModelDrawResource(pool.Hero),
        _ => null,
    }, StringComparison.OrdinalIgnoreCase);

    /// <summary>Built outside the tree, so that nothing plays before it is taken.</summary>
    void Add(ObjectTemplate template, string path, AssetsType type, int heroid) => Despawn(template.Build(null), path, type, heroid);

    Node? Take(string path)
    {
        if (!mPools.TryGetValue(path, out var pool) || pool.Copies is not [var copy, ..])
            return null;
        pool.Copies.RemoveAt(0);
        if (!copy.Exists())
            return null;
        copy.Active = true;
        return copy;
    }

    void Trim(Func<string, Pool, int> kept)
    {
        foreach (var (path, pool) in mPools)
        {
            var surplus = Math.Max(pool.Copies.Count - kept(path, pool), 0);
            foreach (var copy in pool.Copies.Take(surplus))
                copy.DestroyNow();
            pool.Copies.RemoveRange(0, surplus);
        }

        ResourcesManager.Instance.ClearAll();
    }
}
