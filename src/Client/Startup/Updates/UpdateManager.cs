/*
 * Runs the start of the game as a chain of steps, from the package's own settings to the login.
 * Begin reads the package and asks for the configuration; its answer leads to the server's file
 * list, the comparison, the download queue and the saved record, after which the comparison runs
 * again until nothing differs. Then the tables load and the game starts. Answers arrive through
 * callbacks, while Update drives the queue and polls the tables. A step that fails calls Ask and
 * returns, and the button's action enters the chain again.
 */
using System.Globalization;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>
/// Update acts on UpdateResIng and LoadResources alone; the other values do not change what it
/// does.
/// </summary>
public enum UpdateState
{
    Init = 0,
    Validate = 1,
    CheckLocalAssets = 2,
    LoadDownResConfig = 3,
    CheckResVersion = 4,
    UpdateResIng = 5,
    UpdateComplete = 6,
    LoadResources = 7,
}

/// <summary>
/// Brings this device's files up to date, loads the tables and hands over to the game. Whatever fails is told to the player
/// together with a button that tries the same step again.
/// </summary>
public sealed class UpdateManager : Component
{
    const string ListName = DownloadedFiles.ListName;
    const string VersionName = "version.txt";

    /// <summary>This device's own notes lie beside the downloads, and no server may replace them.</summary>
    static readonly string[] Records = [ListName, VersionName, ResourcesManager.LaterName];

    readonly OrderedDictionary<string, DownloadFileInfo> packFileMd5 = [];
    /// <summary>
    /// Filled anew from each list that arrives. ChangedPacks leaves out names that are in this list
    /// or in the package's.
    /// </summary>
    readonly OrderedDictionary<string, DownloadFileInfo> serverFileMd5 = [];

    Property locaDataProperty = new("");
    Property languageConfig = new("");
    Download? mDownload;
    FileQueue? currentDownLoadQueue;
    /// <summary>
    /// Kilobytes received at the last sample. With the two fields below it yields the speed that
    /// ShowDownload prints.
    /// </summary>
    float lastDownLoadCount;
    float downLoadSpeed;
    float untilSample;

    public UpdateState mUpdateState { get; private set; }

    /// <summary>How far the start is when this has been done: the server was asked, the lists compared, the files fetched.</summary>
    const float Asking = 0.1f, Compared = 0.3f, Fetched = 0.8f;

    /// <summary>The start scene brings it. Without it everything goes on unseen.</summary>
    ResourcesUpdateUI? UpdateUI => Node.Parent?.Find("CanvasMain/ResourcesUpdateUI")?.Get<ResourcesUpdateUI>();

    /// <summary>The player's language; at first that of the device, or of the package where that was made for one country.</summary>
    int LocaLization
    {
        get
        {
            // A negative number means that no language was chosen yet. The choice is stored in
            // GameMain, so later reads return it unchanged. For most channels it comes from
            // runtime.txt, which therefore has to be read before.
            var game = GameMain.Instance;
            if (game.SystemLanguage < 0)
                game.SystemLanguage = game.channel is Channel.Google or Channel.AndroidTest
                    ? LanguageOf(CultureInfo.CurrentUICulture)
                    : typeParser.intParse(locaDataProperty.GetString("Languages", ""), LanguageManager.Chinese);
            return game.SystemLanguage;
        }
    }

    protected override void Started() => Begin();

    protected override void Update(Time time)
    {
        // Comes before the switch, because its callbacks may change the state: when the last file
        // arrives, this same frame may already look at the tables.
        currentDownLoadQueue?.OnUpdate();
        switch (mUpdateState)
        {
            case UpdateState.UpdateResIng:
                ShowDownload(time);
                break;
            case UpdateState.LoadResources:
                LookAtTables();
                break;
        }
    }

    protected override void Destroyed()
    {
        mDownload?.Destroy();
        currentDownLoadQueue?.Destroy();
    }

    /// <summary>
    /// The order of the cases matters: "de-DE" gives English, "zh-TW" and "zh-Hant" traditional
    /// Chinese, and what remains, such as "zh-CN", Chinese.
    /// </summary>
    public static int LanguageOf(CultureInfo device) => device switch
    {
        { TwoLetterISOLanguageName: not "zh" } => LanguageManager.English,
        { Name: var name } when name.Contains("Hant") || name.EndsWith("-TW") || name.EndsWith("-HK") || name.EndsWith("-MO") => LanguageManager.TraditionalChinese,
        _ => LanguageManager.Chinese,
    };

    /// <summary>Below 0 if the first is older. What is missing counts as 0.</summary>
    public static int CompareVersions(string first, string second)
    {
        // Parts are compared as numbers from the left, so 1.10 is above 1.9. For 1.2 and 1.2.1 the
        // third pair is 0 and 1, which gives a result below 0.
        int[] a = Parts(first), b = Parts(second);
        for (var i = 0; i < Math.Max(a.Length, b.Length); i++)
            if (a.ElementAtOrDefault(i).CompareTo(b.ElementAtOrDefault(i)) is not 0 and var order)
                return order;
        return 0;

        static int[] Parts(string version) => [.. version.Split('.').Select(part => typeParser.intParse(part))];
    }

    /// <summary>
    /// Also the way back in after a failed configuration or damaged tables, so everything from here
    /// on may run more than once.
    /// </summary>
    void Begin()
    {
        mUpdateState = UpdateState.Init;
        try
        {
            ReadPackage();
        }
        catch (IOException error)
        {
            // Without its own files the game has no texts either.
            AOutput.LogError(error.Message);
            UpdateUI?.SetConfirmation($"The game is incomplete and has to be installed again.\n{error.Message}", "Halyard", "Quit", CApplicationQuit.Quit);
            return;
        }

        // Needs the version that ReadPackage has set, and has to be done before CheckLocalRes
        // loads the record of downloads.
        if (!Write(ForgetOldDownloads, Begin))
            return;
        SetTip("LOADING");
        UpdateUI?.SetLoadSliderPro(Asking);
        UpdateUI?.SetVersion(GetText("VERSION") + RuntimeCommon.Version);
        StartDownLoadConfig();
    }

    void ReadPackage()
    {
        // Read first, since the addresses, the test flag and the language below are taken from it.
        using (var file = RuntimeCommon.GetOrgFile("runtime.txt"))
            locaDataProperty = new(file);
        RuntimeCommon.ConfigUrl = locaDataProperty.GetString("ConfigUrl", "");
        RuntimeCommon.HttpPath = locaDataProperty.GetString("HttpPath", "");
        Main.TestVersion = locaDataProperty.GetString("TestVersion", "") == "1";
        RuntimeCommon.Version = ReadText(VersionName).Trim();
        // An address in the platform's metadata takes precedence over the one in runtime.txt, so
        // the web server is set only after this.
        if (RuntimePlugin.CallFunctionReturnString("readMetaData", "com.zor.game.configurl") is { Length: > 0 } address)
            RuntimeCommon.ConfigUrl = address;
        GameCommon.SetWebServer(RuntimeCommon.ConfigUrl);
        LoadPackFileMd5();
        // Read for its side effect: it settles the language before the name of the text file is
        // built from it.
        _ = LocaLization;
        using var texts = RuntimeCommon.GetOrgFile($"language/language_{GameMain.Instance.SystemLanguageName}.txt");
        languageConfig = new(texts);
    }

    void LoadPackFileMd5() => RuntimeCommon.ReadFileList(ReadText(ListName), packFileMd5);

    /// <summary>A newer package brings newer files than those that were downloaded for an older one.</summary>
    static void ForgetOldDownloads()
    {
        var record = Path.Combine(RuntimeCommon.locaPackPath, VersionName);
        var known = File.Exists(record);
        // With 1.4 on record and a package of 1.5 the list is emptied; with 1.5 on record nothing
        // happens. A test version empties it at every start.
        if (known && !Main.TestVersion && CompareVersions(RuntimeCommon.GetStringByFile(record).Trim(), RuntimeCommon.Version) >= 0)
            return;
        // The list is emptied before the new version is written. If the start breaks off in
        // between, the old version is still on record and the next start does this again.
        if (known)
            RuntimeCommon.CreateFile(Path.Combine(RuntimeCommon.locaPackPath, ListName), []);
        RuntimeCommon.CreateFile(record, RuntimeCommon.GetBytesFromString(RuntimeCommon.Version));
    }

    void StartDownLoadConfig()
    {
        mUpdateState = UpdateState.Validate;
        mDownload?.Destroy();
        mDownload = new(RuntimeCommon.ConfigUrl, PhaseDownLoadConfig);
    }

    void PhaseDownLoadConfig(bool succeeded, byte[]? body, string error)
    {
        // The body is parsed only after a success. An answer without the common part counts as a
        // failure too.
        if (!succeeded || VersionConfig.Parse(body!) is not { commonCinfig: { } common } config)
        {
            Ask("TEXT_CONNECTERROR", "BUTTON_CHECKVERSION_ERROR", "TITLE_UPGRADE", Begin);
            return;
        }

        // Set before the version is compared, because LoadDownNewVersion opens this address.
        RuntimeCommon.DownLoadUrl = common.DownLoadUrl ?? "";
        if (CompareVersions(RuntimeCommon.Version, common.VersionCode ?? "") < 0)
        {
            Ask("TEXT_UPGRADE", "BUTTON_UPGRADE", "BUTTON_UPGRADE", LoadDownNewVersion);
            return;
        }

        // Matched as text, unlike the comparison above: 1.2 and 1.2.0 are equal there but not
        // here.
        if (config.configs!.FirstOrDefault(entry => entry.VersionCode == RuntimeCommon.Version) is not { } own)
        {
            Ask("TITLE_CHECKVERSION_ERROR", "BUTTON_UPGRADE", "BUTTON_UPGRADE", StartDownLoadConfig);
            return;
        }

        // The entry for this version goes first, then the common one, then the address from
        // runtime.txt.
        RuntimeCommon.HttpPath = FirstOf(own.HttpPath, common.HttpPath, RuntimeCommon.HttpPath);
        RuntimeCommon.NoticeUrl = FirstOf(own.NoticeUrl, common.NoticeUrl);
        var game = GameMain.Instance;
        game.serverListUrl = own.ServerList ?? "";
        game.serverChannel = own.ServerChannel ?? "";
        game.testVersion = own.TestVersion == 1;
        CheckLocalRes();
    }

    static void LoadDownNewVersion()
    {
        if (RuntimeCommon.DownLoadUrl != "")
            WebPage.Open(RuntimeCommon.DownLoadUrl);
        // Quits even when there is no address to open, since this version may not go on.
        CApplicationQuit.Quit();
    }

    void CheckLocalRes()
    {
        mUpdateState = UpdateState.CheckLocalAssets;
        // Has to be loaded before the server's list arrives, as PhaseDownLoadData compares the
        // two.
        ResourcesManager.Instance.finalFileMd5.Load();
        DownLoadRelationFileList();
    }

    void DownLoadRelationFileList()
    {
        mUpdateState = UpdateState.LoadDownResConfig;
        SetTip("TITLE_CHECKDLLVERSION");
        mDownload?.Destroy();
        mDownload = new($"{RuntimeCommon.HttpPath}/{ListName}", PhaseDownLoadFileList);
    }

    void PhaseDownLoadFileList(bool succeeded, byte[]? body, string error)
    {
        if (!succeeded)
        {
            Ask("TITLE_CHECKDLLVERSION_ERROR", "BUTTON_CHECKVERSION_ERROR", "TITLE_UPGRADE", DownLoadRelationFileList);
            return;
        }

        // Emptied first, so that names from an earlier answer do not survive a second try.
        serverFileMd5.Clear();
        RuntimeCommon.ReadFileList(RuntimeCommon.GetStringByBuffer(body), serverFileMd5);
        PhaseDownLoadData();
    }

    /// <summary>Fetches what is new or has changed, whatever its size.</summary>
    void PhaseDownLoadData()
    {
        // Runs again after each finished queue. The second pass is needed because the list that
        // ChangedPacks reads may itself have just arrived. Only a pass that finds nothing to fetch
        // goes on to the tables.
        mUpdateState = UpdateState.CheckResVersion;
        SetTip("TITLE_CHECKVERSION");
        UpdateUI?.SetLoadSliderPro(Compared);
        var known = ResourcesManager.Instance.finalFileMd5;
        // A file is fetched if this device has no entry for it or one with another digest. The
        // device's own records are passed over even if the server lists them.
        DownloadFileInfo[] changed =
        [
            .. serverFileMd5.Values.Where(file => !IsOwn(file.name) && !(known.TryGet(file.name, out var local) && local.md5 == file.md5)),
            .. ChangedPacks(),
        ];
        if (changed.Length == 0)
        {
            // Unlisted files go only now, when everything listed has arrived.
            if (!Write(ForgetUnlisted, PhaseDownLoadData))
                return;
            PhashLoadTable();
            return;
        }

        if (!Write(() => known.MakeRoom(changed), PhaseDownLoadData))
            return;
        SetTip("TITLE_CHECKRESOURCE");
        (mUpdateState, lastDownLoadCount, untilSample) = (UpdateState.UpdateResIng, 0, 0);
        // A queue that was given up must not report into the new one's progress.
        currentDownLoadQueue?.Destroy();
        currentDownLoadQueue = new(RuntimeCommon.HttpPath, changed)
        {
            Arrived = known.Add,
            Completed = SaveRecord,
            Failed = (_, isDevice) => Ask(isDevice ? "TEXT_DISKERROR" : "TITLE_CHECKDLLVERSION_ERROR", "BUTTON_CONNECTERROR", "TITLE_UPGRADE", ReStartDownOnFile),
        };
        // Start takes the first file without looking whether there is one; the check for an empty
        // array above guarantees it.
        currentDownLoadQueue.Start();
    }

    void ReStartDownOnFile()
    {
        SetTip("TITLE_CHECKRESOURCE");
        // The queue keeps its count, so it goes on with the file that failed: after 3 of 10
        // arrived, it takes the fourth.
        currentDownLoadQueue!.Start();
    }

    /// <summary>
    /// Ignores case, because on some file systems "VERSION.TXT" would overwrite "version.txt".
    /// </summary>
    static bool IsOwn(string name) => Records.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <summary>What the server no longer offers, and parts of downloads that were broken off.</summary>
    void ForgetUnlisted()
    {
        var later = ResourcesManager.Instance.assetsTable;
        // Files fetched while playing are missing from the server's main list, so their own list
        // is added to keep them.
        HashSet<string> listed = new(serverFileMd5.Keys.Concat(later?.Files.Select(static file => file.name) ?? []), StringComparer.OrdinalIgnoreCase);

        // Without the list of what is fetched later, nobody knows any more which of it is there.
        ResourcesManager.Instance.finalFileMd5.KeepOnly(listed, later is null ? [ListName, VersionName] : Records);
    }

    /// <summary>What was fetched while playing and is newer now. The list that names these files is one of the server's files.</summary>
    IEnumerable<DownloadFileInfo> ChangedPacks()
    {
        var packs = new OrderedDictionary<string, DownloadFileInfo>();
        ResourcesManager.Instance.LoadResourcePoint();
        RuntimeCommon.LoadDownLoadPointFileMd5(packs);
        // Only files that this device already has with another digest are taken; one that was
        // never fetched is not downloaded here.
        return packs.Values.Where(file => !serverFileMd5.ContainsKey(file.name) && !packFileMd5.ContainsKey(file.name)
            && ResourcesManager.Instance.finalFileMd5.TryGet(file.name, out var local) && local.md5 != file.md5);
    }

    void SaveRecord()
    {
        // If saving fails, the button repeats only the saving and not the downloads.
        if (Write(RuntimeCommon.SaveFileList, SaveRecord))
            PhaseDownLoadData();
    }

    /// <summary>False after the player was told that this device is full.</summary>
    bool Write(Action step, Action again)
    {
        // Other exceptions pass through. A caller has to stop on false, because the button's
        // action carries the chain on later.
        try
        {
            step();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AOutput.LogError(error.Message);
            Ask("TEXT_DISKERROR", "BUTTON_CONNECTERROR", "TITLE_UPGRADE", again);
            return false;
        }
    }

    void PhashLoadTable()
    {
        mUpdateState = UpdateState.LoadResources;
        UpdateUI?.SetLoadSliderPro(Fetched);
        UpdateUI?.SetDownLoadText("");
        SetTip("TITLE_INITIALIZERESOURCE");
        // Comes before the tables start, so that they are read with the downloads in use.
        ResourcesManager.Instance.UseDownloads();
        LanguageManager.systemLanguage = LocaLization;
        GameMain.Instance.tableManager!.Start(LocaLization);
    }

    void LookAtTables()
    {
        var tables = GameMain.Instance.tableManager!;
        if (tables.State == TableLoadState.Failed)
        {
            // Leaves LoadResources first; otherwise Update would come back here and ask again
            // every frame.
            mUpdateState = UpdateState.Init;
            Ask("TEXT_INITIALIZERESOURCE_ERROR", "BUTTON_CHECKVERSION_ERROR", "TITLE_INITIALIZERESOURCE_ERROR", FetchDamagedTables);
        }
        else if (tables.TableIsInitialization)
        {
            UpdatePhaseFinsh();
        }
    }

    /// <summary>Downloads that changed on the device since are forgotten, and so fetched again.</summary>
    void FetchDamagedTables()
    {
        var known = ResourcesManager.Instance.finalFileMd5;
        // Opened for the check alone, so the stream is closed at once. Begin then compares with
        // the server again.
        foreach (var file in known.All)
            known.OpenChecked(file.name)?.Dispose();
        Begin();
    }

    void UpdatePhaseFinsh()
    {
        // Has to come before the node is destroyed, as the screen is found through its parent.
        // StartGame runs on the coroutine manager and not on this component, which ends here.
        UpdateUI?.LeaveToLogin();
        CoroutineManagerMonoBehaviour.DoCoroutine(GameMain.Instance.StartGame());
        Node.Destroy();
    }

    void ShowDownload(Time time)
    {
        var (done, all) = (currentDownLoadQueue!.Received, currentDownLoadQueue.Size);
        // Samples about once a second: 300 kilobytes at the last sample and 420 now show as 120.
        // The difference can be negative when a failed file's part no longer counts, hence the
        // lower bound of 0.
        if ((untilSample -= time.Unscaled) <= 0)
            (downLoadSpeed, lastDownLoadCount, untilSample) = (Math.Max(done - lastDownLoadCount, 0), done, 1);
        UpdateUI?.SetDownLoadText(string.Format(CultureInfo.InvariantCulture, GetText("TITLE_DOWNLOADSOURCE"), GameCommon.GetFileSize(all, done), GameCommon.GetFileSize(downLoadSpeed)));
        // Goes by the number of files, not their size: 5 of 10 puts the bar at 0.3 + 0.5 * 0.5 =
        // 0.55.
        UpdateUI?.SetLoadSliderPro(MathHelper.Lerp(Compared, Fetched, (float)currentDownLoadQueue.Count / currentDownLoadQueue.Files.Count));
    }

    void Ask(string text, string button, string title, Action again)
    {
        SetTip(text);
        // SetConfirmation takes the title before the button, the reverse of the order here.
        UpdateUI?.SetConfirmation(GetText(text), GetText(title), GetText(button), again);
    }

    void SetTip(string key) => UpdateUI?.SetLoadTipContent(GetText(key));

    string GetText(string key) => languageConfig.GetString(key, "");

    static string ReadText(string name)
    {
        // A missing file throws, which Begin catches if it is an IOException.
        using var file = new StreamReader(RuntimeCommon.GetOrgFile(name));
        return file.ReadToEnd();
    }

    /// <summary>
    /// Null and empty both count as missing; if nothing is left, the result is empty and not null.
    /// </summary>
    static string FirstOf(params string?[] texts) => texts.FirstOrDefault(text => !string.IsNullOrEmpty(text)) ?? "";
}
