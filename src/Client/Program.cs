/*
 * Starts the game or, by the words on the command line, a gallery that shows or draws parts of it.
 * The package folder is checked first, and without it nothing else runs. The switch then picks one
 * case, and words that fit none end in Fail. Play sets up the error log before the host, whose
 * callback creates and starts the game.
 */
using Client.Gallery;
using Engine.Host;
using Engine.Scene;
using Microsoft.Xna.Framework.Graphics;
using Shared.Util;

var package = Path.GetFullPath(Environment.GetEnvironmentVariable("HALYARD_PACKAGE") ?? Path.Combine("out", "package"));
// Looked for under the working directory; null when there is no such folder.
var edited = Path.Combine("content", "ui") is var layouts && Directory.Exists(layouts) ? Path.GetFullPath(layouts) : null;
if (!Path.Exists(package))
{
    Fail($"There is no built content in {package}. Start the game from the project's folder, or name the content's in HALYARD_PACKAGE.");
    return;
}

switch (args)
{
    case []:
        Play();
        break;
    case ["panel", .. var words]:
        var panel = new PanelGallery(package, edited);
        if (panel.Read(words))
            panel.Show();
        else
            Fail(PanelGallery.Usage);
        break;
    case ["gallery"]:
        Gallery().Show(null);
        break;
    case ["gallery", var layout]:
        Gallery().Show(layout);
        break;
    case ["draw-city", "--large", var folder]:
        new CityGallery(package, edited).Draw(folder, 1920, 1080);
        break;
    case ["draw-city", var folder]:
        new CityGallery(package, edited).Draw(folder);
        break;
    case ["battle", .. var words]:
        var battle = new BattleGallery(package, edited);
        if (battle.Read(words))
            battle.Show();
        else
            Fail(BattleGallery.Usage);
        break;
    case ["draw-battle", .. var words]:
        var moments = new BattleGallery(package, edited);
        // The album may not begin with a dash, or "12 --seed" would draw into a folder of that
        // name. Read gets the words without the album: "12 shots --seed 7" is read as 12, --seed,
        // 7 and drawn into shots.
        if (words is [var stage, var album, .. ([] or ["--seed", _]) and var seed] && !album.StartsWith('-') && moments.Read([stage, .. seed]))
            moments.DrawMoments(album);
        else
            Fail(BattleGallery.Usage);
        break;
    // Has to stand before the plain form, which would take --large for the folder.
    case ["draw", "--large", var folder, .. var names]:
        Gallery().Draw(folder, names, 1920, 1080);
        break;
    case ["draw", var folder, .. var names]:
        Gallery().Draw(folder, names);
        break;
    default:
        Fail($"Halyard does not know \"{string.Join(' ', args)}\". Without any words it starts the game; panel, gallery, battle, draw, draw-city and draw-battle show parts of it.");
        break;
}

void Fail(string reason)
{
    Console.Error.WriteLine(reason);
    // Only sets the code and returns, so callers run on: Play still reaches its Dispose, and the
    // package check needs its own return.
    Environment.ExitCode = 1;
}

GalleryProgram Gallery() => new(package, edited);

void Play()
{
    // DoNotVerify yields the path even where the folder does not exist yet; without it the result
    // would be empty.
    var folder = Environment.GetEnvironmentVariable("HALYARD_DATA")
        ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Halyard");
    // Keeps the present log delegate before it is replaced below. Calling EngineLog from within
    // its replacement would never end.
    var (errors, console) = (new ErrorLog(folder), AOutput.Instance.EngineLog);
    AppDomain.CurrentDomain.UnhandledException += (_, crash) => errors.Write($"The game ends: {crash.ExceptionObject}");
    // Raised only once the failed task is collected, so such a line can come long after the
    // failure.
    TaskScheduler.UnobservedTaskException += static (_, work) => AOutput.LogError($"Work that nobody waited for: {work.Exception.InnerException}");
    AOutput.Instance.EngineLog = (line, level) =>
    {
        console(line, level);
        if (level == ELogLevel.Error)
            errors.Write(line);
    };
    // Declared out here so that it can be disposed of after the run. It stays null if the host
    // fails before its callback.
    ClientGame? game = null;
    using var host = new DesktopHost(new Stage(), "Halyard", host =>
    {
        CApplicationQuit.Quit = host.Exit;
        game = new(host.Stage, package, folder, edited);
        host.BackgroundChanged += hidden =>
        {
            if (hidden)
                game.Pause();
            else
                game.Resume();
        };
        game.Start();
    });
    try
    {
        host.Run();
    }
    catch (NoSuitableGraphicsDeviceException)
    {
        Fail("Halyard cannot draw here: it needs a screen and a graphics driver with OpenGL.");
    }

    // Comes before the host is disposed of, which happens as the method ends.
    game?.Dispose();
}
