using Client.App.Features;
using Client.Ui;
using Engine.Assets;
using Engine.Scene;
using Game.Tests.Api;
using Testing;

namespace Game.Tests.Ui;

/// <summary>The window manager with the game's real layouts and texts, without a window.</summary>
public sealed class PanelScreen : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("panels").FullName;
    readonly InterfaceKit kit;

    public PanelScreen()
    {
        Stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        RuntimePlugin.Host = new DesktopPlatform(Stage).Answer;
        Write("""<Node class="Recorder"><Popup><Label text="@CommonConfirm" /></Popup></Node>""");

        // Nobody watches the folder: on a busy machine a layout would be built anew in the middle of a test.
        kit = new(Stage, new AssetStore(Stage, FileSource.Package(BuiltPackage.Folder)), folder, areWatched: false);
        kit.Layouts.Types.AddAssembly(GetType().Assembly);
        CoroutineManagerMonoBehaviour.Init(Stage);
        Windows.Attach(Stage, kit);
        Windows.Initialize();
        Step();
    }

    /// <summary>The screen of a new captain who plays on the client's server. Whoever calls it stays on one thread, as panels need it.</summary>
    internal static PanelScreen Play(ApiClient client, string name, params Module[] modules)
    {
        Task.Run(client.SignIn).GetAwaiter().GetResult();
        var screen = new PanelScreen();
        foreach (var module in modules)
            module.RegisterProcessors();
        client.MakeAvatar(name);
        return screen;
    }

    public Stage Stage { get; } = new();
    public UIManager Windows => UIManager.Instance;

    /// <summary>Gives a type of panel a script that writes down its steps.</summary>
    public void Record(UITYPE type, UI_PRIORITY layer = UI_PRIORITY.FUNCTION, bool destroyed = true, int back = 1, params ResourceType[] bar) =>
        Windows.RegisterUIWindow(type, new UIData(type, layer, "Game/UI/Recorder", !destroyed, back, bar));

    /// <summary>Saves another layout for the recording panel while it may be open.</summary>
    public void Save(string layout)
    {
        Write(layout);
        kit.Layouts.Reload();
    }

    void Write(string layout) => File.WriteAllText(Path.Combine(folder, "Recorder.xml"), layout);

    public int? DepthOf(UITYPE type) => Windows.GetUIData(type)?.uiObejct?.Get<Canvas>()?.Depth;

    public void Step(int frames = 1)
    {
        for (; frames > 0; frames--)
            Stage.Step(1 / 60f);
    }

    /// <summary>Clicks where the pointer is. Several in a row are no double clicks, but those of somebody who goes on clicking there.</summary>
    public void ClickHere()
    {
        Stage.Pointer.Press();
        Step(4);
        Stage.Pointer.Release();
        Step(20);
    }

    /// <summary>As those do who press everything twice, also while the first press holds up a frame.</summary>
    public void DoubleClick(Node node)
    {
        Stage.Pointer.Move(node.Middle(Stage.Screen));
        for (var press = 0; press < 2; press++)
        {
            Stage.Pointer.Press();
            Stage.Step(0.3f);
            Stage.Pointer.Release();
            Step(10);
        }
    }

    public void Dispose()
    {
        Windows.CleraAllData();
        Step();
        kit.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}

/// <summary>Writes down what happens to it.</summary>
public sealed class Recorder : UIBase
{
    public List<string> Steps { get; } = [];
    public int Answers { get; private set; }
    public int Calls { get; private set; }

    /// <summary>What it fills in with each refresh.</summary>
    public Action? Filling { get; set; }

    public override void OnInit() => Steps.Add("init");

    public override void OnShow()
    {
        base.OnShow();
        Listen<Answer>(_ => Answers++);
        Listen<Call>(_ => Calls++);
        Steps.Add("show");
    }

    public override void Refresh()
    {
        Steps.Add("refresh");
        Filling?.Invoke();
    }

    public override void OnHide() => Steps.Add("hide");

    public sealed record Call : IModuleEvent<Call>;

    sealed record Answer : IQueuedEvent<Answer>
    {
        public static string Name => nameof(Recorder);
        public static Answer Read(object? value) => new();
    }
}
