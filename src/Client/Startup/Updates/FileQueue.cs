namespace Client.Startup.Updates;

/// <summary>
/// Fetches files into the game's folder, one after the other. The owner calls <see cref="OnUpdate"/> once a frame, and after a
/// failure <see cref="Start"/> when the same file is to be tried again.
/// </summary>
/// <param name="address">Of the folder that the files lie in.</param>
sealed class FileQueue(string address, IReadOnlyList<DownloadFileInfo> files)
{
    DownloadFileUseBreakPoint? mFileDownload;
    float arrived;

    public Action<DownloadFileInfo>? Arrived { get; init; }

    public required Action Completed { get; init; }

    /// <summary>Told why, and whether it was this device and not the network.</summary>
    public required Action<string, bool> Failed { get; init; }

    public IReadOnlyList<DownloadFileInfo> Files => files;

    /// <summary>Files that have arrived.</summary>
    public int Count { get; private set; }

    /// <summary>Of all files; in kilobytes, as is what has arrived.</summary>
    public float Size { get; } = files.Sum(static file => file.Kilobytes);

    public float Received => arrived + (mFileDownload is { } file ? files[Count].Kilobytes * file.percent : 0);

    public void Start()
    {
        var file = files[Count];
        mFileDownload = new($"{address}/{file.url}", RuntimeCommon.locaPackPath, file.name, EndOneFileDown, 0, 1, file.md5, file.MostBytes);
    }

    public void OnUpdate() => mFileDownload?.OnUpdate();

    /// <summary>Gives up: nothing is written or reported any more.</summary>
    public void Destroy() => mFileDownload?.Destroy();

    void EndOneFileDown(bool succeeded, string fileName, string error)
    {
        var isDevice = mFileDownload!.DiskFailed;
        mFileDownload = null;
        if (!succeeded)
        {
            Failed(error, isDevice);
            return;
        }

        var file = files[Count++];
        arrived += file.Kilobytes;
        Arrived?.Invoke(file);
        if (Count < files.Count)
            Start();
        else
            Completed();
    }
}
