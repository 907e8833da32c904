using Tools.Art;
using Tools.Build;

var project = AppContext.BaseDirectory;
while (!File.Exists(Path.Combine(project, "Halyard.slnx")))
    project = Path.GetDirectoryName(project) ?? throw new DirectoryNotFoundException("The tools run from inside the project's folder.");

switch (args)
{
    case ["build"]:
        return ContentBuild.Run(project, Path.Combine(project, "out", "package"));
    case ["build", var folder]:
        return ContentBuild.Run(project, folder);
    case ["look"]:
        ContactSheets.Write(Path.Combine(project, "out", "package", "assets"), Path.Combine(project, "out", "look"));
        return 0;
    default:
        Console.Error.WriteLine("""
            build [folder]   makes the game's package from content/ (default: out/package)
            look             draws what is in the package to out/look, for people to check
            """);
        return 2;
}
