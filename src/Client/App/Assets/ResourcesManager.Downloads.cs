using System.Text.Json;

namespace Client.App.Assets;

/// <summary>
/// What the package leaves out until a player needs it. The server's list of relations names it; without that list everything
/// came with the package. <see cref="BackgroundDownloaManager"/> fetches what is missing.
/// </summary>
public sealed partial class ResourcesManager
{
    /// <summary>The record of which heroes and chapters were fetched while playing.</summary>
    internal const string LaterName = "downloadassets.json";

    public DownloadTable packageAssetsTable { get; private set; } = new();
    public DownloadTable downloadAssetsTable { get; private set; } = new();

    /// <summary>Null until the server's list of relations was fetched.</summary>
    public AssetsTable? assetsTable { get; private set; }

    public bool HeroIsExistence(int hero) => Has(hero, static table => table.existHeroList) || assetsTable?.Hero(hero) is null;

    public bool ChapterIsExistence(int chapter) => Has(chapter, static table => table.existChapterList) || assetsTable?.Chapter(chapter) is null;

    public bool SceneIsExistence(int scene) =>
        assetsTable?.sceneTexInfoTable.Find(s => s.sceneId == scene) is not { } listed || RuntimeCommon.GetFileMD5(listed.sceneTexInfo) is not { } file || store!.Has(file.name);

    public bool AssetsIsExistence(string file) => store!.Has(file);

    /// <summary>Reads which files belong to which hero, after the update fetched the list.</summary>
    public void LoadResourcePoint()
    {
        if (ReadLocal("assetsrelation.json") is { Length: > 0 } text)
            assetsTable = Parse<AssetsTable>(text) ?? new();
    }

    public void SaveDownLoadAssets() =>
        RuntimeCommon.CreateFile(Path.Combine(RuntimeCommon.locaPackPath, LaterName), JsonSerializer.SerializeToUtf8Bytes(downloadAssetsTable));

    bool Has(int id, Func<DownloadTable, List<int>> list) => list(packageAssetsTable).Contains(id) || list(downloadAssetsTable).Contains(id);
}
