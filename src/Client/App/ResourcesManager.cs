using Client.Startup;
using Engine.Drawing;
using Engine.Motion;
using Engine.Scene;
using Shared.Util;

namespace Client.App;

/// <summary>An asset of which copies can be placed in a scene: a figure, an effect, scenery or a panel.</summary>
public sealed record ObjectTemplate(string Name, Func<Node?, Node> Build);

/// <summary>The game's assets by path, whatever their kind.</summary>
public sealed class ResourcesManager : Singleton<ResourcesManager>
{
    /// <summary>The local file list: everything that was downloaded, in the order in which it came.</summary>
    public OrderedDictionary<string, DownloadFileInfo> finalFileMd5 { get; set; } = [];

    /// <summary>The file was downloaded; the package's copy, if there is one, is out of date.</summary>
    public bool IsDownloaded(string name) => finalFileMd5.ContainsKey(name);

    /// <returns>An <see cref="ObjectTemplate"/>, a <see cref="Engine.Sound.Clip"/> or a text; null when there is no such asset.</returns>
    public object? GetResources(string path) => null;

    /// <summary>Loads while frames are drawn; the asset is then in the holder's param.</summary>
    public IEnumerator<Wait> GetResourcesAsync(CoroutineParam holder, string path)
    {
        holder.param = GetResources(path);
        yield break;
    }

    public Sprite? GetUIAtlasResources(string path, string name) => null;
}
