/*
 * Collects the files that this device lacks, together with the heroes and chapters they complete.
 * Missing goes through heroes, scenes and chapters in turn, and the private methods put the files
 * of each into one shared set. The caller gets the files in the order in which they were added.
 */
using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>Files to fetch, each once also where several heroes share it, and whose they are.</summary>
public sealed class DownLoadFileInfoGroup
{
    /// <summary>
    /// Keyed by file name. TryAdd keeps the first entry, so a file shared by two heroes is fetched
    /// and counted in Size once.
    /// </summary>
    readonly OrderedDictionary<string, DownloadFileInfo> files = [];

    public IReadOnlyList<DownloadFileInfo> downLoadFiles => files.Values;
    public HashSet<int> heroes { get; } = [];
    public HashSet<int> chapters { get; } = [];

    /// <summary>In kilobytes.</summary>
    public float Size => files.Values.Sum(static file => file.Kilobytes);

    /// <summary>Everything that the server offers and this device lacks.</summary>
    public static DownLoadFileInfoGroup Missing(AssetsTable relations)
    {
        var (group, assets) = (new DownLoadFileInfoGroup(), ResourcesManager.Instance);
        foreach (var hero in relations.heroInfoTable)
            group.DownLoadHeroAssets(hero);
        // Scenes have no record of their own, so the file itself is looked for.
        foreach (var scene in relations.sceneTexInfoTable)
            if (RuntimeCommon.GetFileMD5(scene.sceneTexInfo) is { } file && !assets.AssetsIsExistence(file.name))
                group.files.TryAdd(file.name, file);
        foreach (var chapter in relations.chapterInfoTable)
            if (!assets.ChapterIsExistence(chapter.chapter))
                group.DownLoadChatperAssets(chapter, relations);
        return group;
    }

    void DownLoadHeroAssets(HeroInfoTable hero)
    {
        // Chapters come through here too, so a hero already present adds nothing to them.
        if (ResourcesManager.Instance.HeroIsExistence(hero.heroid))
            return;
        heroes.Add(hero.heroid);
        Add(hero.modelInfo);
        Add(hero.skillInfo);
    }

    void DownLoadChatperAssets(ChapterInfoTable chapter, AssetsTable relations)
    {
        chapters.Add(chapter.chapter);
        foreach (var id in chapter.herolist)
            if (relations.Hero(id) is { } hero)
                DownLoadHeroAssets(hero);
            else
                AOutput.LogError($"No files for hero {id}");
        chapter.sceneTexList.ForEach(Add);
    }

    void Add(string line)
    {
        // A line that gives no file is passed over, and the rest of the group is still collected.
        if (RuntimeCommon.GetFileMD5(line) is { } file)
            files.TryAdd(file.name, file);
    }
}
