/*
 * Walks up from the program's folder to the one with the solution file and takes out/package below
 * it.
 */
namespace Bench;

/// <summary>The built content.</summary>
static class Package
{
    /// <summary>
    /// Found once, at type initialisation, so a failure reaches callers wrapped in a
    /// TypeInitializationException.
    /// </summary>
    public static string Folder { get; } = Find();

    static string Find()
    {
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "Halyard.slnx")))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("The benchmarks run from inside the project's folder.");
        var package = Path.Combine(folder, "out", "package");
        return Directory.Exists(package) ? package : throw new DirectoryNotFoundException($"{package} is missing; build the content first");
    }
}
