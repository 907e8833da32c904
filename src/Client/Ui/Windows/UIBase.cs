using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Util;

namespace Client.Ui.Windows;

/// <summary>
/// Base of every panel script. Each showing runs <see cref="OnShow"/>, then <see cref="Refresh"/>, once: at the end of the
/// frame in which the panel was opened, before it is drawn. So whoever opened it can hand over data in between, and nobody
/// sees what the layout held for its author. It makes no difference whether the panel was built for this showing or kept.
/// </summary>
public abstract class UIBase : LayoutScript, IUIBase
{
    readonly Dictionary<Type, (Delegate Handler, IDisposable Subscription)> listening = [];
    bool isOver;

    /// <summary>The panel's record; pages within a panel have none and must not push, pop or close.</summary>
    public UIData? mUIData { get; private set; }

    public int uiid => mUIData is { } data ? (int)data.uitype : -1;

    /// <summary>OnInit has run for this object.</summary>
    public bool IsInitialization { get; private set; }

    /// <summary>Whether the panel's own close button goes back to the panel before, or only closes. Overlays are told to only close.</summary>
    public bool isClosePop { get; set; } = true;

    public void SetUIData(UIData record) => mUIData = record;

    /// <summary>Hides the panel until the one opened next is popped.</summary>
    public void Push() => UIManager.Instance.Push(Type);

    /// <summary>
    /// Opens the panel again with what it shows now. For one that is not kept and may wait during a fight, which closes it, or that
    /// may have to show something else meanwhile.
    /// </summary>
    internal virtual Action? WayBack() => null;

    /// <summary>The piece that the panel has brought with it; null where the one before goes on.</summary>
    internal string? Music { get; private set; }

    /// <summary>Plays a piece until the panel closes, also behind others that bring none.</summary>
    /// <param name="name">Of the track, without its folder.</param>
    private protected void PlayMusic(string name) => SoundManager.Instance.ChangeBGM(Music = name);

    /// <summary>Closes the panel and reopens the one pushed before.</summary>
    public void Pop() => UIManager.Instance.Pop(Type);

    /// <summary>Closes the panel. One that was pushed comes back when nothing else stands in front of it.</summary>
    public void CloseUI() => UIManager.Instance.CloseUI(Type);

    /// <summary>What a close button does that serves both ways of opening the panel.</summary>
    protected void CloseOrPop()
    {
        if (isClosePop)
            Pop();
        else
            CloseUI();
    }

    /// <summary>The player pressed the back key while nothing stands in front of this panel.</summary>
    /// <returns>Whether there was something to close.</returns>
    public virtual bool GoBack() => BackKey.Press(Node);

    /// <summary>Fills in the content.</summary>
    public virtual void Refresh() { }

    /// <summary>Runs with every showing, also after a push and pop without <see cref="OnHide"/> between. Overrides call the base first.</summary>
    public virtual void OnShow()
    {
        if (!IsInitialization)
            OnInit();
        IsInitialization = true;
    }

    /// <summary>Runs once, before the object is shown first.</summary>
    public virtual void OnInit() { }

    /// <summary>For panels that are built ahead: prepares what would take long on opening, a little in each frame, while nobody sees it.</summary>
    public virtual IEnumerator<Wait> Prepare()
    {
        yield break;
    }

    /// <summary>Runs when the panel is closed, not when it is only pushed.</summary>
    public virtual void OnHide() { }

    /// <summary>
    /// Hears an event, such as an answer of the server, until the panel is closed. Belongs in <see cref="OnShow"/>,
    /// which may run several times: a panel hears each event once, with the handler given last.
    /// </summary>
    protected void Listen<T>(Action<T> handler) where T : IEvent<T>
    {
        if (listening.Remove(typeof(T), out var before))
        {
            before.Subscription.Dispose();
            if (before.Handler.Method != handler.Method)
                AOutput.LogError($"{GetType().Name} listens to {typeof(T).Name} in two places: only the second hears it");
        }

        // An event may send the player back to the login: those behind it in the same frame find the panel gone, though not yet at its last steps.
        listening.Add(typeof(T), (handler, T.Listen(data =>
        {
            if (this.Exists())
                handler(data);
        })));
    }

    protected override void Started()
    {
        try
        {
            OnShow();
        }
        catch when (!IsInitialization && mUIData is { uipriority: not UI_PRIORITY.MAIN })
        {
            // Its buttons do nothing, the way back neither, and nobody may be locked in.
            CloseUI();
            if (mUIData.uipriority == UI_PRIORITY.FUNCTION)
                GameCommon.Refuse("Panel_Closed");
            throw;
        }

        Refresh();
    }

    /// <summary>The panel is about to be shown after it was hidden or built ahead.</summary>
    internal void Return() => StartAgain();

    protected override void Destroyed()
    {
        if (!isOver)
            Hide();
    }

    /// <summary>The hide step, and the end of everything that was listened to while shown.</summary>
    internal void Hide()
    {
        try
        {
            OnHide();
        }
        finally
        {
            foreach (var (_, subscription) in listening.Values)
                subscription.Dispose();
            listening.Clear();
        }
    }

    /// <summary>The panel is closed but still fades out: no more steps, and a destroyed one has its hide step now.</summary>
    internal void Rest()
    {
        Enabled = false;
        isOver = !mUIData!.isKept;
        if (isOver)
            Stage.Guard(Hide, GetType().Name);
    }

    /// <summary>The panel waits for the player to come back: no more steps until then.</summary>
    internal void Doze() => Enabled = false;

    internal void Wake() => Enabled = true;

    UITYPE Type => mUIData?.uitype ?? throw new InvalidOperationException($"{GetType().Name} was not opened by the window manager");
}
