using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>
/// Fetches the files of heroes, scenes and chapters that the package leaves out, while the game goes on. A hero or chapter
/// counts once all queued files are there.
/// </summary>
public sealed class BackgroundDownloaManager : Singleton<BackgroundDownloaManager>
{
    const int MostTries = 5;

    FileQueue? queue;
    int tries;
    float pause;

    static ResourcesManager Assets => ResourcesManager.Instance;

    static DownLoadFileInfoGroup Missing => Assets.assetsTable is { } relations ? DownLoadFileInfoGroup.Missing(relations) : new();

    /// <summary>Nothing that the server offers is missing.</summary>
    public bool isAllComplete { get; private set; }

    public bool isDownLoading => queue is not null;

    /// <summary>Of all queued files; in kilobytes, as are the sizes below.</summary>
    public float downloadMaxSize => queue?.Size ?? 0;

    /// <summary>What has arrived of them.</summary>
    public float curDownLoadSize => queue?.Received ?? 0;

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
        if (isDownLoading || Missing is not { downLoadFiles.Count: > 0 } missing)
            return;
        tries = 0;
        queue = new($"{RuntimeCommon.HttpPath}/{RuntimeCommon.ReserveResourcesPath}", missing.downLoadFiles)
        {
            Arrived = _ => tries = 0,
            Completed = () => DownLoadComplete(missing),
            Failed = (error, _) => OnFailed(error),
        };
        queue.Start();
    }

    /// <summary>Forgets the queue. Files that have arrived stay, and are recorded with the next whole run.</summary>
    public void StopDownLoad()
    {
        queue?.Destroy();
        (queue, pause) = (null, 0);
    }

    public void OnUpdate(float deltaTime)
    {
        queue?.OnUpdate();
        if (pause > 0 && (pause -= deltaTime) <= 0)
            queue?.Start();
    }

    /// <summary>A server in trouble is not helped by asking at once.</summary>
    void OnFailed(string error)
    {
        pause = 1 << tries;
        if (++tries < MostTries)
            return;
        AOutput.LogError($"The download was given up: {error}");
        StopDownLoad();
    }

    void DownLoadComplete(DownLoadFileInfoGroup group)
    {
        foreach (var file in group.downLoadFiles)
            Assets.finalFileMd5.Add(file);
        var record = Assets.downloadAssetsTable;
        record.existHeroList.AddRange(group.heroes.Except(record.existHeroList));
        record.existChapterList.AddRange(group.chapters.Except(record.existChapterList));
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
