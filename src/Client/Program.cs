using System.Globalization;
using Client.Gallery;
using Engine.Host;
using Engine.Scene;
using Shared.Util;

var package = Path.GetFullPath(Environment.GetEnvironmentVariable("HALYARD_PACKAGE") ?? Path.Combine("out", "package"));
var edited = Path.Combine("content", "ui") is var layouts && Directory.Exists(layouts) ? Path.GetFullPath(layouts) : null;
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
            Console.Error.WriteLine(PanelGallery.Usage);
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
    case ["draw-battle", var stage, var folder, .. var seed]:
        new BattleGallery(package, edited).Draw(int.Parse(stage, CultureInfo.InvariantCulture), folder, seed is ["--seed", var number] ? int.Parse(number, CultureInfo.InvariantCulture) : 1);
        break;
    case ["battle", var stage, .. var options]:
        Battle(int.Parse(stage, CultureInfo.InvariantCulture), options);
        break;
    case ["draw", "--large", var folder, .. var names]:
        Gallery().Draw(folder, names, 1920, 1080);
        break;
    case ["draw", var folder, .. var names]:
        Gallery().Draw(folder, names);
        break;
}

GalleryProgram Gallery() => new(package, edited);

// battle STAGE [picture.png] [--from SECONDS] [--series COUNT MILLISECONDS] [--speed FACTOR] [--seed NUMBER]
//        [--team HERO,HERO...] [--star NUMBER] [--skill ID, the only one to be cast, or ID,ID... as a combo]
void Battle(int stage, string[] options)
{
    var gallery = new BattleGallery(package, edited) { Skills = List("--skill") ?? [], Star = (int)Option("--star", 1, 1) };
    gallery.Team = List("--team") ?? gallery.Team;
    var (seed, speed) = ((int)Option("--seed", 1, 1), Option("--speed", 1, 1));
    if (options is [var picture, ..] && !picture.StartsWith('-'))
        gallery.Draw(stage, picture, seed, Option("--from", 1, 0), (int)Option("--series", 1, 1), Option("--series", 2, 50), speed);
    else
        gallery.Show(stage, seed, speed);

    int[]? List(string name) =>
        Array.IndexOf(options, name) is >= 0 and var at ? [.. options[at + 1].Split(',').Select(id => int.Parse(id, CultureInfo.InvariantCulture))] : null;

    float Option(string name, int place, float otherwise) =>
        Array.IndexOf(options, name) is >= 0 and var at && at + place < options.Length ? float.Parse(options[at + place], CultureInfo.InvariantCulture) : otherwise;
}

void Play()
{
    var folder = Environment.GetEnvironmentVariable("HALYARD_DATA")
        ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Halyard");
    var (errors, console) = (new ErrorLog(folder), AOutput.Instance.EngineLog);
    AppDomain.CurrentDomain.UnhandledException += (_, crash) => errors.Write($"The game ends: {crash.ExceptionObject}");
    AOutput.Instance.EngineLog = (line, level) =>
    {
        console(line, level);
        if (level == ELogLevel.Error)
            errors.Write(line);
    };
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
    host.Run();
    game?.Dispose();
}
