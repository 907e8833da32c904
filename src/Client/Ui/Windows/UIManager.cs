using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Windows;

/// <summary>
/// Opens, stacks and closes all panels. A panel is open from its opening to its closing, also while it waits hidden on the
/// back stack; each shown panel gets a depth from its layer and the order in which panels were opened.
/// </summary>
public sealed partial class UIManager : Singleton<UIManager>
{
    const string MissingPanel = "Game/UI/SystemPrompt/UI_Missing";
    const float ScreenSeconds = 0.18f;

    /// <summary>Built and read ahead, so that opening them never holds up a frame, and neither does the music on the way there and back.</summary>
    static readonly UITYPE[] OpenedMost = [UITYPE.UI_PveMainMap, UITYPE.UI_HeroTeam, UITYPE.UI_HeroInfo];
    static readonly string[] NeededMost = ["faces", "Game/UIAtlas/SkillIcon", "Game/Scene/Battle", "Game/Sound/BGS/newpvemusic", "Game/Sound/BGS/CityMain", "Game/Sound/BGS/CityNight"];

    /// <summary>Panels that stand above the others and take nothing from them.</summary>
    static readonly HashSet<UITYPE> Overlays = [UITYPE.UI_TouchEffect, UITYPE.UI_FunctionTip, UITYPE.UI_CommonResource, UITYPE.UI_BlackBackGround, UITYPE.UI_GlobalAnnouncement];

    /// <summary>Stay when everything is closed. An announcement is to be read, also by those who are on the way into a fight.</summary>
    static readonly HashSet<UITYPE> Lasting = [UITYPE.UI_NewPlayerGuide, UITYPE.UI_TouchEffect, UITYPE.UI_GlobalAnnouncement];

    readonly Dictionary<UI_PRIORITY, Node> uiMountPoint = [];
    readonly Dictionary<UITYPE, UIData> mUIDataList = [];

    /// <summary>All open panels, the one opened last at the end.</summary>
    readonly List<UIData> mOpenUIList = [];

    /// <summary>What waits until the player comes back, the one pushed last at the end.</summary>
    readonly List<Waiting> uiStack = [];
    Stage? stage;
    InterfaceKit? kit;

    /// <summary>Everything that panels are built on; null before the game starts.</summary>
    public Node? UIController { get; private set; }

    public Rect? UIControllerRectTransform => UIController?.Rect;

    public Vector2 SizeDelta => UIControllerRectTransform?.Size ?? Vector2.Zero;

    public Camera? GetUICamera() => UIController is { } root ? root.Stage?.Screen.CameraOf(root) : null;

    /// <summary>For test builds: a panel without a layout says so on screen. Players are told that it is closed.</summary>
    public bool ShowsMissingPanels { get; set; }

    /// <summary>Where panels are shown and what they are built from; needed before <see cref="Initialize"/>.</summary>
    public void Attach(Stage stage, InterfaceKit kit)
    {
        (this.stage, this.kit) = (stage, kit);

        // Whoever hurries back through several screens finds the way at the same place.
        stage.Pointer.GoTogether = static (first, second) => first.Get<BackKey>() is not null && second.Get<BackKey>() is not null;
        kit.Texts.Followed += RefreshAll;
        kit.Layouts.Changed += Rebuild;
    }

    public AssetStore Assets => kit?.Assets ?? throw new InvalidOperationException("Nothing to show panels with");

    /// <summary>A part of panels that has a layout of its own, such as a cell.</summary>
    public Node Build(string path, Node parent) => (kit ?? throw new InvalidOperationException("Nothing to build from")).Layouts.Build(path, parent);

    /// <summary>Prepares the root with its three layers and registers all panels.</summary>
    public void Initialize()
    {
        if (stage is null)
        {
            AOutput.LogError("Null!!!");
            return;
        }

        UIController ??= stage.Root.Find("Canvas") ?? NewRoot(stage);
        uiMountPoint.Clear();
        foreach (var (layer, name) in new[] { (UI_PRIORITY.MAIN, "Main"), (UI_PRIORITY.FUNCTION, "Function"), (UI_PRIORITY.SYSTEMPROMPT, "SystemPrompt") })
        {
            var mount = new Node(name, UIController);
            mount.AddRect().Stretch();
            uiMountPoint.Add(layer, mount);
        }

        mUIDataList.Clear();
        UIResources.LoadUIResources(this);
    }

    static Node NewRoot(Stage stage)
    {
        var root = new Node("Canvas");
        root.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        root.Add<Canvas>();
        root.Parent = stage.Root;
        return root;
    }

    /// <summary>Takes down everything; the next start of the game initialises anew.</summary>
    public void CleraAllData()
    {
        UIController?.Destroy();
        UIController = null;
        uiMountPoint.Clear();
        mUIDataList.Clear();
        mOpenUIList.Clear();
        uiStack.Clear();
    }

    public void RegisterUIWindow(UITYPE type, UIData record) => mUIDataList[type] = record;

    public UIData? GetUIData(UITYPE type) => mUIDataList.GetValueOrDefault(type);

    /// <summary>Whether opening it would show something. Panels that open by themselves ask first, as nobody wants to hear that a celebration is closed.</summary>
    public bool HasLayout(UITYPE type) => GetUIData(type) is { } panel && kit!.Layouts.Has(panel.uiPath);

    /// <summary>Opens a panel at once; true when it is shown afterwards.</summary>
    /// <param name="isRepeat">Brings a panel that is shown already to the front.</param>
    public bool OpenUIWindow(UITYPE type, bool isRepeat = false)
    {
        if (GetUIData(type) is not { } panel)
            return false;
        var wasShown = panel.IsOpen();
        if (wasShown && !isRepeat)
            return true;

        if (panel.uiObejct is null)
            Create(panel);
        else if (!wasShown)
        {
            panel.uibase?.Return();
            panel.SetActive(true);
        }

        if (panel.uiObejct is null)
        {
            AOutput.LogError($"Panel {type} cannot be opened");
            if (panel.uipriority == UI_PRIORITY.FUNCTION)
                GameCommon.Refuse("Panel_Closed");
            return false;
        }

        if (!wasShown && panel.uiObejct.Get<UIPropertyData>() is { } scripted)
            LuaManager.Instance.OnOpenWindows(scripted.luaClass, panel.uiObejct);
        Raise(panel);
        FaceBookAnalyticsaManager.LogView_PageEvent(type);
        Tell(NOTIYFY_TYPE.OnOpenUIWindow, type);
        return true;
    }

    /// <summary>Opens a panel and tells it what it is opened for, before it fills itself.</summary>
    /// <param name="isRepeat">Brings a panel that is shown already to the front.</param>
    /// <returns>Its script; null when it could not be opened.</returns>
    public T? Open<T>(Action<T>? prepare = null, bool isRepeat = false) where T : UIBase
    {
        if (!OpenUIWindow(PanelAttribute.Of<T>().Type, isRepeat) || GetUIScript<T>() is not { } script)
            return null;
        prepare?.Invoke(script);
        script.mUIData!.OpenAgain = prepare is null ? null : () => Open(prepare);
        return script;
    }

    /// <summary>Opens a panel in one of the next frames if it has to be built first, for moments when a long frame would be seen.</summary>
    public bool AsyncOpenUIWindow(UITYPE type)
    {
        if (GetUIData(type) is not { } panel)
            return false;
        if (panel.uiObejct is null)
            stage!.Routines.Start(Load(panel, () => OpenUIWindow(type)));
        else
            OpenUIWindow(type);
        return true;
    }

    /// <summary>Builds the screens that are opened most, one a frame, and keeps them hidden until then.</summary>
    public IEnumerator<Wait> PreloadingUI()
    {
        OpenUIWindow(UITYPE.UI_TouchEffect);
        foreach (var type in OpenedMost)
            if (GetUIData(type) is { } panel)
                yield return Wait.For(stage!.Routines.Start(Load(panel, () => BuildAhead(panel))));
    }

    /// <summary>In the quiet of the city: what these screens show is read before anybody opens them.</summary>
    public IEnumerator<Wait> ReadAhead()
    {
        yield return Wait.For(Assets.Load(NeededMost).Task);
        foreach (var type in OpenedMost)
            if (GetUIData(type)?.uiObejct is { } panel)
                yield return Wait.For(stage!.Screen.ReadAhead(panel));
    }

    void BuildAhead(UIData panel)
    {
        Create(panel, isShown: false);
        if (panel.uibase is { } script)
            stage!.Routines.Start(Prepare(panel, script));
    }

    /// <summary>Until it is opened: from then on the panel fills itself.</summary>
    static IEnumerator<Wait> Prepare(UIData panel, UIBase script)
    {
        using var steps = script.Prepare();
        while (panel.uibase == script && !panel.IsOpen() && steps.MoveNext())
            yield return steps.Current;
    }

    IEnumerator<Wait> Load(UIData panel, Action loaded)
    {
        yield return Wait.NextFrame;

        // Meanwhile someone else may have opened it, or the game may have ended.
        if (panel.uiObejct is null && GetUIData(panel.uitype) == panel)
            loaded();
    }

    /// <summary>Nothing on the screen is still on its way: no scene, no panel and nobody who stands on one.</summary>
    public bool IsSettled => !SceneManager.Instance.isChangeScene
        && !stage!.Root.AllBelow<PopupMotion>(inactiveToo: false).Any(static motion => motion.IsMoving)
        && !stage.Root.AllBelow<FigurePlace>(inactiveToo: false).Any(static place => place.IsLoading);

    /// <summary>Asked many times a frame, so it leaves no garbage.</summary>
    public bool IsOpen(UITYPE type) => GetUIData(type) is { } panel && panel.IsOpen() && mOpenUIList.Contains(panel);

    /// <summary>The script of an open panel, shown or waiting on the back stack.</summary>
    public T? GetUIScript<T>() where T : UIBase
    {
        foreach (var panel in mOpenUIList)
            if (panel.uibase is T script)
                return script;
        return null;
    }

    /// <summary>The script of a panel that is shown now.</summary>
    public T? GetShown<T>() where T : UIBase => GetUIScript<T>() is { mUIData: { } record } script && record.IsOpen() ? script : null;

    /// <summary>Closes a panel, also one that waits on the back stack. The one pushed last comes back when nothing is left in front of it.</summary>
    public void CloseUI(UITYPE type)
    {
        var isFunction = mOpenUIList.Exists(p => p.uitype == type && p.uipriority == UI_PRIORITY.FUNCTION);
        CloseAlone(type);

        if (!isFunction)
            return;

        // What a bubble explains goes with its panel.
        GetUIScript<UI_CommonTip>()?.Node.Active = false;
        ComeBack();
    }

    /// <summary>The guide listens, and no fault of it may keep a panel from opening or closing.</summary>
    void Tell(NOTIYFY_TYPE what, UITYPE type) => stage!.Guard(() => NotifyManager.Instance.OnTrigger(what, type), $"{what} {type}");

    void CloseAlone(UITYPE type)
    {
        if (mOpenUIList.Find(p => p.uitype == type) is { } panel)
        {
            if (panel.uiObejct?.Get<UIPropertyData>() is { } scripted)
                LuaManager.Instance.OnCloseWindows(scripted.luaClass);
            if (!panel.IsOpen() && uiStack.FindLastIndex(back => back.Type == type) is >= 0 and var place)
                uiStack.RemoveAt(place);
            mOpenUIList.Remove(panel);
            Close(panel, atOnce: false);
        }

        OnHideSortLayer();
        Tell(NOTIYFY_TYPE.OnCloseUIWindow, type);
        GiveBackMusic();
    }

    /// <summary>Puts a panel on the back stack and hides it until the panel opened next is popped.</summary>
    public void Push(UITYPE type)
    {
        var place = mOpenUIList.FindIndex(p => p.uitype == type);
        var panel = mOpenUIList.ElementAtOrDefault(place);
        uiStack.Add(new(type, [.. mOpenUIList.Take(place).Where(static p => p.IsOpen())], panel?.uibase?.WayBack(), panel?.OpenAgain, panel?.uibase?.Music));
        panel?.StepBack();
        OnHideSortLayer();
        Tell(NOTIYFY_TYPE.OnCloseUIWindow, type);
    }

    /// <summary>Lets the screen in front, if there is one, wait behind what opens next.</summary>
    public void PushFront()
    {
        if (mOpenUIList.FindLast(static p => p.uipriority == UI_PRIORITY.FUNCTION && p.IsOpen()) is { } front)
            Push(front.uitype);
    }

    /// <summary>Closes a panel for good, also where it waits behind itself, and goes back to what stood before it.</summary>
    public void Pop(UITYPE type)
    {
        CloseAlone(type);
        while (uiStack is [.., { } back] && back.Type == type)
            uiStack.RemoveAt(uiStack.Count - 1);
        ComeBack();
        OnHideSortLayer();
    }

    /// <summary>The panel pushed last is shown again, unless something still stands in front of it.</summary>
    public void ComeBack()
    {
        if (uiStack is not [.., var back] || mOpenUIList.Exists(p => p.uipriority == UI_PRIORITY.FUNCTION && p.IsOpen() && !back.Behind.Contains(p)))
            return;
        uiStack.RemoveAt(uiStack.Count - 1);
        if ((back.ComesBack ?? (GetUIData(back.Type)?.uiObejct is null ? back.OpenAgain : null)) is { } open)
            open();
        else
            OpenUIWindow(back.Type);
    }

    /// <summary>The screens that wait for the player, the one to which they come back last at the start.</summary>
    public IReadOnlyList<Waiting> WayBack => [.. uiStack];

    /// <summary>
    /// A battle has closed all screens, and some of them were opened again after it. Those that stood behind them wait again. Where an
    /// item was looked up, the way ends: the details have done their service.
    /// </summary>
    public void RestoreWayBack(IReadOnlyList<Waiting> before)
    {
        var open = mOpenUIList.Where(static p => p.uipriority == UI_PRIORITY.FUNCTION && p.IsOpen()).Select(static p => p.uitype).ToList();
        if (open.Count == 0)
            return;

        // A screen may wait behind itself, such as the map behind that of the guild.
        var now = WayBack;
        var place = now.Select(static back => back.Type).Concat(open).Select(type => before.ToList().FindLastIndex(back => back.Type == type)).FirstOrDefault(static place => place >= 0, before.Count);
        uiStack.Clear();
        foreach (var back in before.Take(place).TakeWhile(static back => back.Type != UITYPE.UI_ItemDetails).Concat(now))
            uiStack.Add(back with { Behind = [] });
    }

    /// <summary>Closes a panel and forgets the way back.</summary>
    public void DestroyStack(UITYPE type)
    {
        uiStack.Clear();
        CloseUI(type);
    }

    /// <summary>Does what the front panel's own way back does. One that has none now, such as a fight that is over, keeps the key to itself.</summary>
    /// <returns>False where the player stands in the city or before the login, with nothing left to close.</returns>
    public bool GoBack() =>
        mOpenUIList.Where(static p => p.IsOpen() && p.uiObejct?.Get<Canvas>() is not null && !Overlays.Contains(p.uitype) && !IsRestingGuide(p)).MaxBy(static p => p.uiObejct!.Get<Canvas>()!.Depth)
            is { uiObejct: { } front } panel && ((panel.uibase?.GoBack() ?? BackKey.Press(front)) || panel.uitype is not (UITYPE.UI_CityMain or UITYPE.UI_Login));

    /// <summary>The guide stays open over all screens, also while it leaves the player free.</summary>
    static bool IsRestingGuide(UIData panel) => panel.uibase is UI_NewPlayerGuide { HasPlayer: false };

    /// <summary>What has opened behind the loading screen begins when that has gone: nobody would see how stars land and ranks change.</summary>
    internal void RestScreens(bool on) => uiMountPoint.GetValueOrDefault(UI_PRIORITY.FUNCTION)?.Pace = on ? 0 : 1;

    /// <summary>Closes everything but what lasts, for a change of scene.</summary>
    public void CloseAllUI()
    {
        CloseAll(static p => !Lasting.Contains(p.uitype));
        LuaManager.Instance.OnCloseAllWindows();
    }

    /// <summary>Closes everything above the main layer but what lasts and the resource bar, which belongs to the city.</summary>
    public void CloseFunctionAllUI()
    {
        CloseAll(static p => p.uipriority != UI_PRIORITY.MAIN && p.uitype != UITYPE.UI_CommonResource && !Lasting.Contains(p.uitype));
        OnHideSortLayer();
    }

    /// <summary>No function panel is open, shown or hidden, and there is no way back.</summary>
    public bool IsOnlyOpenMain() => mOpenUIList.Count == 0 || (uiStack.Count == 0 && !mOpenUIList.Exists(p => p.uipriority == UI_PRIORITY.FUNCTION));

    /// <summary>Shows a short message.</summary>
    public void PushFunctionTip(string text, TipsType kind)
    {
        if (!IsOpen(UITYPE.UI_FunctionTip))
            OpenUIWindow(UITYPE.UI_FunctionTip);
        GetUIScript<UI_FunctionTip>()?.AddTipContent(text, kind);
    }

    void Create(UIData panel, bool isShown = true)
    {
        var path = panel.uiPath;
        if (!kit!.Layouts.Has(path))
        {
            AOutput.LogError($"No layout {path}");
            if (!ShowsMissingPanels && !Main.TestVersion)
                return;
            path = MissingPanel;
        }

        var built = kit.Layouts.Build(path, null);

        // A window brings its own motion; a screen without one comes and goes as a whole.
        if (panel.uipriority == UI_PRIORITY.FUNCTION && !built.AllBelow<PopupMotion>(inactiveToo: false).Any())
            built.Add(new PopupMotion { ArriveScale = 1, LeaveScale = 1, FadeSeconds = ScreenSeconds });
        panel.SetObejct(built);
        built.Active = isShown;
        built.Parent = uiMountPoint[panel.uipriority];
    }

    void Close(UIData panel, bool atOnce)
    {
        var script = panel.isKept ? panel.uibase : null;
        panel.RaisedDepth = null;
        if (atOnce)
            panel.DestroyObject();
        else
            panel.Leave();

        // A destroyed panel has run its hide step on the way.
        if (script is not null)
            stage!.Guard(script.Hide, panel.uiName);
    }

    /// <summary>
    /// Panels may bring their own music. When one closes the one opened last of the others is heard again, and the city when none is
    /// left. Only the next frame knows: a panel may open in its place.
    /// </summary>
    void GiveBackMusic() => stage!.Post(() =>
    {
        // The fanfare after a duel of guilds has stopped the music, and lets it go on itself. After a fight the city begins it anew.
        if (SceneManager.Instance is not { sceneType: SceneType.CityMain, isChangeScene: false } || !SoundManager.Instance.HasMusic)
            return;

        // A screen may wait behind itself, and its second showing may be the one that has closed.
        if (uiStack.Select(static back => back.Music).Concat(mOpenUIList.Select(static p => p.uibase?.Music)).LastOrDefault(static piece => piece is not null) is { } own)
            SoundManager.Instance.ChangeBGM(own);
        else
            SoundManager.Instance.PlayCityMusic();
    });

    void CloseAll(Predicate<UIData> chosen)
    {
        foreach (var panel in mOpenUIList.FindAll(chosen).AsEnumerable().Reverse())
        {
            mOpenUIList.Remove(panel);
            Close(panel, atOnce: true);
        }

        uiStack.Clear();
        GiveBackMusic();
    }

    void Raise(UIData panel)
    {
        mOpenUIList.Remove(panel);
        mOpenUIList.Add(panel);

        // Whoever is led on to a screen that stood behind the waiting one leaves it before that comes back.
        uiStack.ForEach(back => back.Behind.Remove(panel));
        UISortLayer(panel);

        // Escape and letters are for what has come to the front. The wait for an answer comes and goes by itself.
        if (panel.uitype != UITYPE.UI_Connect && !Overlays.Contains(panel.uitype))
            stage!.Keyboard.Focus = null;
    }

    /// <summary>Somebody saved a layout. Panels are built anew, without what they were told when they were opened; a faulty layout leaves the old ones.</summary>
    void Rebuild()
    {
        foreach (var panel in mOpenUIList.Concat(mUIDataList.Values.Except(mOpenUIList)).Where(p => p.uiObejct is not null).ToArray())
            stage!.Guard(() =>
            {
                var (isShown, old) = (panel.IsOpen(), panel.uiObejct!);
                Create(panel, isShown);
                old.DestroyNow();
                if (isShown)
                    UISortLayer(panel);
            }, panel.uiName);
    }

    /// <summary>
    /// Something has changed that any panel may show: the language, the day, the player's level, VIP level or guild. Lists that begin at
    /// their usual place whenever they are filled stay where the player is reading.
    /// </summary>
    internal void RefreshAll()
    {
        foreach (var panel in mOpenUIList.ToArray())
            if (panel.IsOpen() && panel.uibase is { IsInitialization: true } script)
            {
                var lists = panel.uiObejct!.AllBelow<Scroll>(inactiveToo: false).Select(static list => (list, list.Movement)).ToArray();
                stage!.Guard(script.Refresh, panel.uiName);
                foreach (var (list, movement) in lists)
                    if (list.Exists())
                        list.Movement = movement;
            }
    }

    /// <summary>A panel on the back stack.</summary>
    /// <param name="Behind">What stood behind it and may stay open when it comes back.</param>
    /// <param name="ComesBack">Its own <see cref="UIBase.WayBack"/>.</param>
    /// <param name="OpenAgain">Where it has none and is gone, as after a second showing in front of this one.</param>
    /// <param name="Music">What it has brought with it.</param>
    public sealed record Waiting(UITYPE Type, List<UIData> Behind, Action? ComesBack, Action? OpenAgain = null, string? Music = null);
}
