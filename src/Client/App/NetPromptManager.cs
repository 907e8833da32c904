using Shared.Util;

namespace Client.App;

/// <summary>
/// Why the player has to wait. The connecting panel is open while there is at least one reason, and shows the first one's text.
/// </summary>
public sealed class NetPromptManager : Singleton<NetPromptManager>
{
    public delegate void NetPromptEvent(object?[] args);

    public enum SERVER_TYPE { CENTER = 0, GAME = 1, CHAT = 2 }

    /// <summary>What to do when the time is up.</summary>
    public sealed record NetWorkHintMessage(string title = "", string describe = "", string button = "", NetPromptEvent? mErrorEvent = null);

    sealed record NetProtoTrigger(string sendKey, string recieveKey, float timeOut, NetWorkHintMessage? errorEventWhenFaild)
    {
        public string Prompt => $"{sendKey} = {recieveKey}";
    }

    sealed class NetPromptData(float timeLimit, NetWorkHintMessage? message, string loadingKey)
    {
        public bool HasTimeLimit { get; } = timeLimit > 0;
        public float TimeLeft { get; set; } = timeLimit;
        public NetWorkHintMessage? Message => message;
        public string LoadingKey => loadingKey;
    }

    const string DefaultText = "ObjLanguageKey_14798";

    static readonly Dictionary<(SERVER_TYPE, string), NetProtoTrigger> mSendTriggersList = [];
    static readonly Dictionary<(SERVER_TYPE, string), NetProtoTrigger> mRecieveTriggersList = [];

    readonly OrderedDictionary<string, NetPromptData> connectingPromptList = [];

    /// <param name="timeLimit">Seconds; 0 or less for none.</param>
    /// <param name="loadingkey">The text to show; empty for the usual one.</param>
    public void AddConnectingPrompt(string? key, float timeLimit = 0, NetWorkHintMessage? errorEventWhenFaild = null, string loadingkey = "")
    {
        if (string.IsNullOrEmpty(key))
            AOutput.LogError("AddConnectingFlag flag is null or empty");
        else
            connectingPromptList[key] = new(timeLimit, errorEventWhenFaild, loadingkey);
    }

    public bool HasConnectingPrompt(string key) => connectingPromptList.ContainsKey(key);

    public void RemoveConnectingPrompt(string? key)
    {
        if (string.IsNullOrEmpty(key))
            AOutput.LogError("RemoveConnectingFlag flag is null or empty");
        else
            connectingPromptList.Remove(key);
    }

    /// <summary>Gives up waiting.</summary>
    public void ConnectingTimeOut(string key)
    {
        // Gone first: its handler may well wait anew under the same name.
        if (connectingPromptList.Remove(key, out var prompt))
            prompt.Message?.mErrorEvent?.Invoke([]);
    }

    /// <summary>Waits for nothing any more.</summary>
    public void Initialize() => connectingPromptList.Clear();

    public void Update(float deltaTime)
    {
        CountDown(deltaTime);
        var windows = UIManager.Instance;
        if (connectingPromptList.Count == 0 || SceneManager.Instance.mSceneAI is { NeedsServer: false })
        {
            if (windows.IsOpen(UITYPE.UI_Connect))
                windows.CloseUI(UITYPE.UI_Connect);
            return;
        }

        if (!windows.IsOpen(UITYPE.UI_Connect))
            windows.OpenUIWindow(UITYPE.UI_Connect);
        var text = connectingPromptList.GetAt(0).Value.LoadingKey;
        windows.GetUIScript<UI_ConnectPanel>()?.SetData(text != "" ? text : LanguageManager.GetValue(DefaultText));
    }

    /// <summary>Waits from the sending of one packet to the arrival of another.</summary>
    /// <param name="send">Packet id as text, as is <paramref name="recieve"/>.</param>
    public static void RegisterConnectionTrigger(SERVER_TYPE serverType, string send, string recieve, NetWorkHintMessage? errorEventWhenFaild = null, float timeout = -1)
    {
        var trigger = new NetProtoTrigger(send, recieve, timeout, errorEventWhenFaild);
        mSendTriggersList[(serverType, send)] = trigger;
        mRecieveTriggersList[(serverType, recieve)] = trigger;
    }

    public static void OnSend(SERVER_TYPE serverType, string send)
    {
        if (mSendTriggersList.TryGetValue((serverType, send), out var trigger))
            Instance.AddConnectingPrompt(trigger.Prompt, trigger.timeOut, trigger.errorEventWhenFaild);
    }

    public static void OnConnectingTriggerRecieve(SERVER_TYPE serverType, string recieve)
    {
        if (mRecieveTriggersList.TryGetValue((serverType, recieve), out var trigger))
            Instance.RemoveConnectingPrompt(trigger.Prompt);
    }

    public static void ClearMsgTriggerPrompt(SERVER_TYPE serverType)
    {
        foreach (var ((server, _), trigger) in mRecieveTriggersList)
            if (server == serverType)
                Instance.RemoveConnectingPrompt(trigger.Prompt);
    }

    public static void ClearProtTrigger()
    {
        mSendTriggersList.Clear();
        mRecieveTriggersList.Clear();
    }

    void CountDown(float deltaTime)
    {
        List<string>? expired = null;
        foreach (var (key, prompt) in connectingPromptList)
        {
            if (!prompt.HasTimeLimit)
                continue;
            if (prompt.TimeLeft <= 0)
                (expired ??= []).Add(key);
            else
                prompt.TimeLeft -= deltaTime;
        }

        expired?.ForEach(ConnectingTimeOut);
    }
}
