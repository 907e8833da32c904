using Client.Startup;
using Shared.Util;

namespace Client.App;

/// <summary>
/// Fetches files that only some players need, one after the other, while the game goes on. The package brings everything
/// so far, so nothing is queued by itself.
/// </summary>
public sealed partial class ResourcesManager
{
    const int MostTries = 5;

    readonly List<DownloadFileInfo> currentDownLoadQueue = [];
    DownloadFileUseBreakPoint? mFileDownload;
    int currentDownIndex;
    int tries;
    float pause;

    /// <summary>Heroes and chapters that are complete once the queue is through.</summary>
    public List<int> downLoadHeroList { get; } = [];
    public List<int> downLoadChatperList { get; } = [];

    public bool isDownLoadAssetsIng { get; private set; }

    /// <summary>Of all queued files, in the unit of the file lists, as are the sizes below.</summary>
    public float downloadMaxSize { get; private set; }

    /// <summary>Of the files that have arrived.</summary>
    public float curDownLoadSize { get; private set; }

    public bool IsQueueExistence(string name) => currentDownLoadQueue.Exists(file => file.name == name);

    public void Queue(DownloadFileInfo file)
    {
        if (!isDownLoadAssetsIng && !IsQueueExistence(file.name))
            currentDownLoadQueue.Add(file);
    }

    public void StartDownLoad()
    {
        if (isDownLoadAssetsIng || currentDownLoadQueue.Count == 0)
            return;
        (isDownLoadAssetsIng, downloadMaxSize) = (true, currentDownLoadQueue.Sum(SizeOf));
        StartDownOneFile();
    }

    /// <summary>What has arrived of the present file.</summary>
    public float GetCurDownLoadProgress() => mFileDownload is { } file ? SizeOf(currentDownLoadQueue[currentDownIndex]) * file.percent : 0;

    /// <summary>Gives up what still runs and forgets the queue.</summary>
    public void CleraLoadInfo()
    {
        mFileDownload?.Destroy();
        mFileDownload = null;
        currentDownLoadQueue.Clear();
        downLoadHeroList.Clear();
        downLoadChatperList.Clear();
        (isDownLoadAssetsIng, downloadMaxSize, curDownLoadSize) = (false, 0, 0);
        (currentDownIndex, tries, pause) = (0, 0, 0);
    }

    public void OnUpdate(float deltaTime)
    {
        if (mFileDownload is { } file)
            file.OnUpdate();
        else if (isDownLoadAssetsIng && (pause -= deltaTime) <= 0)
            StartDownOneFile();
    }

    void StartDownOneFile()
    {
        var file = currentDownLoadQueue[currentDownIndex];
        mFileDownload = new($"{RuntimeCommon.HttpPath}/{RuntimeCommon.ReserveResourcesPath}/{file.name}", RuntimeCommon.locaPackPath, file.name, EndOneFileDown, 0, 1, file.md5);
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
            CleraLoadInfo();
            return;
        }

        var file = currentDownLoadQueue[currentDownIndex];
        finalFileMd5.Add(file);
        curDownLoadSize += SizeOf(file);
        tries = 0;
        if (++currentDownIndex < currentDownLoadQueue.Count)
        {
            StartDownOneFile();
            return;
        }

        downloadAssetsTable.existHeroList.AddRange(downLoadHeroList.Except(downloadAssetsTable.existHeroList));
        downloadAssetsTable.existChapterList.AddRange(downLoadChatperList.Except(downloadAssetsTable.existChapterList));
        SaveDownLoadAssets();
        RuntimeCommon.SaveFileList();
        CleraLoadInfo();
    }

    static float SizeOf(DownloadFileInfo file) => typeParser.floatParse(file.size, 0);
}
