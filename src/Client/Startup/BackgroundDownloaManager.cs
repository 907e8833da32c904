using Client.App;
using Shared.Util;

namespace Client.Startup;

/// <summary>
/// Fetches the files of heroes, scenes and chapters that the package leaves out, one after the other, while the game goes on.
/// A hero or chapter counts once all queued files are there.
/// </summary>
public sealed class BackgroundDownloaManager : Singleton<BackgroundDownloaManager>
{
    const int MostTries = 5;

    DownLoadFileInfoGroup currentDownLoadQueue = new();
    DownloadFileUseBreakPoint? mFileDownload;
    int currentDownIndex;
    int tries;
    float pause;

    static ResourcesManager Assets => ResourcesManager.Instance;

    static DownLoadFileInfoGroup Missing => Assets.assetsTable is { } relations ? DownLoadFileInfoGroup.Missing(relations) : new();

    IReadOnlyList<DownloadFileInfo> Files => currentDownLoadQueue.downLoadFiles;

    /// <summary>Nothing that the server offers is missing.</summary>
    public bool isAllComplete { get; private set; }

    public bool isDownLoading { get; private set; }

    /// <summary>Of all queued files; in kilobytes, as are the sizes below.</summary>
    public float downloadMaxSize { get; private set; }

    /// <summary>What has arrived of them.</summary>
    public float curDownLoadSize { get; private set; }

    /// <summary>Of everything that is missing.</summary>
    public float needDownLoadSize { get; private set; }

    /// <summary>Runs with each start of the game, once the update is through.</summary>
    public void Initialize()
    {
        StopDownLoad();
        CheckIsAllDownComplete();
    }

    public void CheckIsAllDownComplete()
    {
        var missing = Missing;
        needDownLoadSize = missing.Size;
        isAllComplete = Assets.assetsTable is not null && missing.downLoadFiles.Count == 0;
    }

    public void DownLoadAllAssets()
    {
        if (isDownLoading)
            return;
        StopDownLoad();
        currentDownLoadQueue = Missing;
        (isDownLoading, downloadMaxSize) = (Files.Count > 0, currentDownLoadQueue.Size);
    }

    /// <summary>Forgets the queue. Files that have arrived stay, and are recorded with the next whole run.</summary>
    public void StopDownLoad()
    {
        mFileDownload?.Destroy();
        mFileDownload = null;
        currentDownLoadQueue = new();
        (isDownLoading, downloadMaxSize, curDownLoadSize) = (false, 0, 0);
        (currentDownIndex, tries, pause) = (0, 0, 0);
    }

    /// <summary>What has arrived of the present file.</summary>
    public float GetCurDownLoadProgress() => mFileDownload is { } file ? Files[currentDownIndex].Kilobytes * file.percent : 0;

    public void OnUpdate(float deltaTime)
    {
        if (mFileDownload is { } file)
            file.OnUpdate();
        else if (isDownLoading && (pause -= deltaTime) <= 0)
            StartDownOneFile();
    }

    void StartDownOneFile()
    {
        var file = Files[currentDownIndex];
        mFileDownload = new($"{RuntimeCommon.HttpPath}/{RuntimeCommon.ReserveResourcesPath}/{file.url}", RuntimeCommon.locaPackPath, file.name, EndOneFileDown, 0, 1, file.md5);
    }

    void EndOneFileDown(bool succeeded, string fileName, string error)
    {
        mFileDownload = null;
        if (!succeeded)
        {
            // A server in trouble is not helped by asking at once.
            pause = 1 << tries;
            if (++tries < MostTries)
                return;
            AOutput.LogError($"{fileName} was given up: {error}");
            StopDownLoad();
            return;
        }

        curDownLoadSize += Files[currentDownIndex].Kilobytes;
        tries = 0;
        if (++currentDownIndex < Files.Count)
            StartDownOneFile();
        else
            DownLoadComplete();
    }

    void DownLoadComplete()
    {
        foreach (var file in Files)
            Assets.finalFileMd5.Add(file);
        var record = Assets.downloadAssetsTable;
        record.existHeroList.AddRange(currentDownLoadQueue.heroes.Except(record.existHeroList));
        record.existChapterList.AddRange(currentDownLoadQueue.chapters.Except(record.existChapterList));
        try
        {
            Assets.SaveDownLoadAssets();
            RuntimeCommon.SaveFileList();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // What has arrived serves until the game ends, and is fetched again the next time.
            AOutput.LogError(error.Message);
        }

        Assets.ReadAnew();
        StopDownLoad();
        CheckIsAllDownComplete();
    }
}
