using System.Globalization;
using System.Reflection;
using System.Runtime.InteropServices;
using System.Runtime.Loader;
using Client.Ui.Formation;
using Engine.Host;
using Microsoft.Xna.Framework;
using Shared.Net;
using Shared.Util;

namespace Client.Gallery;

/// <summary>
/// One panel of the real game, for a captain who owns nearly everything. The server's sample world answers from within this
/// process. Shown in a window that follows the layouts while people edit them, or saved as pictures.
/// </summary>
public sealed class PanelGallery(string package, string? editedLayouts)
{
    public const string Usage = """
        Halyard.dll panel NAME [PICTURE.png] [options]
          NAME             of the panel, such as UI_HeroTeam
          PICTURE.png      saves a picture and ends; without it a window stays open
          --zh             in Chinese
          --large          1920 x 1080 in place of 1334 x 750
          --for N          what it is opened for: a story, an item, or what a team is to do
          --click X,Y      clicks at this pixel of the small picture; any number, one after the other
          --drag X,Y,X,Y   drags from one pixel to another
          --series N MS    N pictures, MS milliseconds apart, from the opening or the last click on: PICTURE.01.png and so on
        """;

    const float Frame = 1 / 60f;

    /// <summary>How long a panel and each click get to settle.</summary>
    const float Settling = 1.2f;
    const int DragSteps = 12;

    /// <summary>Milliseconds, on a busy machine too.</summary>
    const int LongestWait = 90_000;

    /// <summary>For answers of the server, which come in real time.</summary>
    const int MillisecondsPerFrame = 2;

    readonly List<(Vector2 From, Vector2 To)> gestures = [];
    int? purpose;
    UITYPE panel;
    string? picture;
    int count = 1;
    float interval;
    int language = LanguageManager.English;
    (int Width, int Height) size = ((int)Screen.Width, (int)Screen.Height);

    /// <returns>Whether the words name a panel and what to do with it.</returns>
    public bool Read(ReadOnlySpan<string> words)
    {
        if (words is not [var name, ..] || !Enum.TryParse(name, out panel))
            return false;
        for (words = words[1..]; !words.IsEmpty; words = words[1..])
            switch (words)
            {
                case ["--zh", ..]:
                    language = LanguageManager.Chinese;
                    break;
                case ["--large", ..]:
                    size = (1920, 1080);
                    break;
                case ["--click", var place, ..] when CommandLine.Numbers<float>(place) is [var x, var y]:
                    gestures.Add((new(x, y), new(x, y)));
                    words = words[1..];
                    break;
                case ["--drag", var way, ..] when CommandLine.Numbers<float>(way) is [var x, var y, var toX, var toY]:
                    gestures.Add((new(x, y), new(toX, toY)));
                    words = words[1..];
                    break;
                case ["--for", var word, ..] when CommandLine.Numbers<int>(word) is [var number]:
                    purpose = number;
                    words = words[1..];
                    break;
                case ["--series", var number, var milliseconds, ..] when CommandLine.Numbers<int>(number) is [> 0 and var pictures] && CommandLine.Numbers<float>(milliseconds) is [var apart]:
                    (count, interval) = (pictures, apart / 1000);
                    words = words[2..];
                    break;
                case [var file, ..] when file.EndsWith(".png", StringComparison.OrdinalIgnoreCase):
                    picture = file;
                    break;
                default:
                    return false;
            }
        return true;
    }

    public void Show()
    {
        var port = Task.Run(OpenSampleWorld);
        AOutput.Instance.RegistOutputDel(static (line, level) =>
        {
            if (level == ELogLevel.Error)
                Console.Error.WriteLine(line);
        });
        TrialGame.Run($"Halyard: {panel}", package, editedLayouts, host =>
        {
            CApplicationQuit.Quit = host.Exit;
            EnterCity(host, port);
            if (picture is null)
                Open(host);
            else
                Draw(host);
        });
    }

    void EnterCity(DesktopHost host, Task<int> port)
    {
        GameMain.Instance.SystemLanguage = language;
        LanguageManager.systemLanguage = language;
        GameMain.Instance.tableManager!.Initialize(language);
        UIManager.Instance.Initialize();
        Main.Restart();
        host.Stage.Routines.Start(GameMain.Instance.StartGame());
        Until(host, () => GameMain.Instance.moduleList is not null);

        SdkPlugins.currentLoginType = LoginType.Tourist;
        AConnections.Instance.Gateway.EnterGate("127.0.0.1", port.Result);
        GameMain.Instance.NormalLogin("sample", "");
        Until(host, () => UIManager.Instance.IsOpen(UITYPE.UI_CityMain) && !SceneManager.Instance.isChangeScene);
    }

    void Open(DesktopHost host)
    {
        var stage = host.Stage;
        if (!UIManager.Instance.OpenUIWindow(panel))
            Console.Error.WriteLine($"{panel} has no layout yet");
        if (purpose is { } number)
            Tell(UIManager.Instance.GetUIData(panel)?.uibase, number);
        foreach (var (from, to) in gestures)
        {
            Pass(host, Settling);
            stage.Pointer.Move(new(from.X, Screen.Height - from.Y));
            stage.Pointer.Press();
            for (var step = 1; from != to && step <= DragSteps; step++)
            {
                Pass(host, Frame);
                var at = Vector2.Lerp(from, to, (float)step / DragSteps);
                stage.Pointer.Move(new(at.X, Screen.Height - at.Y));
            }

            stage.Pointer.Release();
        }
    }

    static void Tell(UIBase? script, int number)
    {
        switch (script)
        {
            case IStoryPanel story:
                story.SetStoryData(number);
                break;
            case UI_ForMationProcessors team:
                team.InitBattleForMation(new((ForMationType)number, UI_ForMationProcessors.NextStage));
                break;
            case UI_CommonItemDetails details:
                details.currenShowItemBase = number;
                break;
            case UI_SellItemProcessor sale:
                sale.SetData(number);
                break;
        }
    }

    void Draw(DesktopHost host)
    {
        Open(host);
        if (count == 1)
            Pass(host, Settling);
        for (var i = 1; i <= count; i++)
        {
            Pass(host, interval);
            var file = count == 1 ? picture! : Path.ChangeExtension(picture!, string.Create(CultureInfo.InvariantCulture, $"{i:00}.png"));
            File.WriteAllBytes(file, host.TakePicture(size.Width, size.Height));
        }

        host.Exit();
    }

    /// <summary>Draws as well, since screens wait until their pictures are on the graphics card.</summary>
    static void Pass(DesktopHost host, float seconds)
    {
        for (; seconds > 0; seconds -= Frame)
        {
            host.Stage.Step(Math.Min(seconds, Frame));
            host.Renderer.Draw(host.Stage.Screen);
            Thread.Sleep(MillisecondsPerFrame);
        }
    }

    static void Until(DesktopHost host, Func<bool> condition)
    {
        for (var end = Environment.TickCount64 + LongestWait; !condition(); Pass(host, 0.2f))
            if (Environment.TickCount64 > end)
                throw new TimeoutException("The sample world did not let its captain in");
    }

    /// <summary>The client is built without the server, so its parts are found where the server was built.</summary>
    int OpenSampleWorld()
    {
        var server = Path.GetFullPath(Path.Combine("src", "Server", "bin", "Release", "net10.0", "Server.dll"));
        var parts = new AssemblyDependencyResolver(server);
        var loaded = AssemblyLoadContext.Default;
        loaded.Resolving += (_, name) => parts.ResolveAssemblyToPath(name) is { } file ? loaded.LoadFromAssemblyPath(file) : null;
        loaded.ResolvingUnmanagedDll += (_, name) => parts.ResolveUnmanagedDllToPath(name) is { } file ? NativeLibrary.Load(file) : 0;
        return (int)loaded.LoadFromAssemblyPath(server).GetType("Server.World.SampleWorld", throwOnError: true)!
            .GetMethod("Open", BindingFlags.Static | BindingFlags.Public)!.Invoke(null, [package])!;
    }
}
