namespace Client.Startup.Updates;

/// <summary>Heroes and chapters whose files are on this device.</summary>
public sealed record DownloadTable
{
    public List<int> existHeroList { get; init; } = [];
    public List<int> existChapterList { get; init; } = [];
}

/// <summary>Which files belong to which hero, chapter and scene. Files are named by a line of a file list.</summary>
public sealed record AssetsTable
{
    public List<HeroInfoTable> heroInfoTable { get; init; } = [];
    public List<ChapterInfoTable> chapterInfoTable { get; init; } = [];
    public List<SceneTexTable> sceneTexInfoTable { get; init; } = [];

    /// <summary>All that the server keeps for later.</summary>
    public IEnumerable<DownloadFileInfo> Files =>
        heroInfoTable.SelectMany(static hero => new[] { hero.modelInfo, hero.skillInfo })
            .Concat(sceneTexInfoTable.Select(static scene => scene.sceneTexInfo))
            .Concat(chapterInfoTable.SelectMany(static chapter => chapter.sceneTexList))
            .Select(RuntimeCommon.GetFileMD5)
            .OfType<DownloadFileInfo>();

    public HeroInfoTable? Hero(int id) => heroInfoTable.Find(hero => hero.heroid == id);

    public ChapterInfoTable? Chapter(int id) => chapterInfoTable.Find(chapter => chapter.chapter == id);
}

public sealed record HeroInfoTable(int heroid, string skillInfo, string modelInfo);

public sealed record ChapterInfoTable(int chapter, List<int> herolist, List<string> sceneTexList);

public sealed record SceneTexTable(int sceneId, string sceneTexInfo);
