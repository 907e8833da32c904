using System.Text.Json;
using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Util;

namespace Client.App.Assets;

/// <summary>An asset of which copies can be placed in a scene: a figure, an effect, scenery or a layout.</summary>
public sealed record ObjectTemplate(string Name, Func<Node?, Node> Build);

/// <summary>The game's assets by path, whatever their kind: from what was downloaded, else from the package.</summary>
public sealed partial class ResourcesManager : Singleton<ResourcesManager>
{
    const string FirstClip = "idle";

    static readonly (string Ending, Func<ResourcesManager, string, object?> Read)[] Kinds =
    [
        (".skeleton.json", static (all, path) => all.store!.GetFigure(path) is { } data ? Template(path, node => node.Add(new Figure { StartClip = FirstClip, Data = data })) : null),
        (".effect.json", static (all, path) => all.store!.GetEffect(path) is { } data ? Template(path, node => node.Add(new Particles { Data = data })) : null),
        (".scene.json", static (all, path) => all.store!.GetScenery(path) is { } data ? Template(path, node => node.Add<Scenery>().Show(data, all.store)) : null),
        (".wav", static (all, path) => all.store!.GetClip(path)),
        (".txt", static (all, path) => RuntimeCommon.GetStringByBuffer(all.store!.Read($"{path}.txt"))),
        (".xml", static (all, path) => all.layouts is { } layouts ? new ObjectTemplate(NameOf(path), parent => layouts.Build(path, parent)) : null),
    ];

    readonly Dictionary<string, Func<ResourcesManager, string, object?>?> kinds = new(StringComparer.OrdinalIgnoreCase);
    AssetStore? store;
    AssetBundles? bundles;
    FileSource? package;
    LayoutLibrary? layouts;
    IReadOnlyList<DownloadFileInfo> used = [];

    /// <summary>The local file list: everything that was downloaded to this device.</summary>
    public DownloadedFiles finalFileMd5 { get; } = new();

    internal void Attach(AssetStore assets, AssetBundles archives, FileSource installed, LayoutLibrary panels) =>
        (store, bundles, package, layouts) = (assets, archives, installed, panels);

    /// <summary>Only what is as the server announced it, or came with the package; for files that do harm otherwise.</summary>
    internal Stream? OpenChecked(string name) => finalFileMd5.OpenChecked(name) ?? bundles?.Open(name) ?? package?.Open(name);

    /// <summary>Reads the local records. Runs with each start of the game, once the update is through.</summary>
    public void Init()
    {
        using (var packed = new StreamReader(RuntimeCommon.GetOrgFile("packageassets.json")))
            packageAssetsTable = Parse<DownloadTable>(packed.ReadToEnd()) ?? new();
        downloadAssetsTable = Parse<DownloadTable>(ReadLocal(LaterName)) ?? new();
        BackgroundDownloaManager.Instance.Initialize();
    }

    /// <summary>The update is through: what it brought takes the place of what the start scene has read so far.</summary>
    public void UseDownloads()
    {
        var files = finalFileMd5.All;
        if (files.SequenceEqual(used))
            return;
        used = files;
        ReadAnew();
        layouts?.Reload();
    }

    /// <summary>Finds assets that were missing or older so far; what is shown already stays as it is.</summary>
    public void ReadAnew()
    {
        kinds.Clear();
        bundles?.Reload();
        store?.Forget();
    }

    /// <returns>An <see cref="ObjectTemplate"/>, a <see cref="Engine.Sound.Clip"/> or a text; null when there is no such asset.</returns>
    public object? GetResources(string path)
    {
        if (path == "" || store is null)
            return null;
        if (!kinds.TryGetValue(path, out var read))
            kinds.Add(path, read = Array.Find(Kinds, kind => store.Has(path + kind.Ending)).Read);
        return read?.Invoke(this, path);
    }

    /// <summary>Reads pictures and sounds while frames are drawn; the asset is then in the holder's param.</summary>
    public IEnumerator<Wait> GetResourcesAsync(CoroutineParam holder, string path)
    {
        if (GetResources(path) is { } asset)
        {
            if (!store!.Has($"{path}.txt") && !store.Has($"{path}.xml"))
                yield return Wait.For(store!.Load(path).Task);
            holder.param = asset;
        }
    }

    /// <summary>A sprite of an atlas; null without a name.</summary>
    public Sprite? GetUIAtlasResources(string path, string name) => name == "" ? null : store?.GetSprite(path, name);

    /// <summary>Lets go of everything that nothing shows any more. Takes a moment.</summary>
    public void ClearAll() => store?.ReleaseUnused();

    static string ReadLocal(string name) => RuntimeCommon.GetStringByFile(Path.Combine(RuntimeCommon.locaPackPath, name));

    static ObjectTemplate Template(string path, Action<Node> fill) => new(NameOf(path), parent =>
    {
        var node = new Node(NameOf(path), parent);
        fill(node);
        return node;
    });

    static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    /// <summary>Null for a damaged record, which the next update writes anew.</summary>
    static T? Parse<T>(string text) where T : class
    {
        try
        {
            return text.Trim() == "" ? null : JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException error)
        {
            AOutput.LogError($"{typeof(T).Name}: {error.Message}");
            return null;
        }
    }
}
