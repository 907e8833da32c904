using System.Diagnostics;

namespace Tools.Build;

/// <summary>Fetches the faces, symbols and fonts that content/package.json names. They are data: none of their scripts run.</summary>
static class NodePackages
{
    public static void Install(ContentFolder content)
    {
        var installed = new FileInfo(content.Full("node_modules/.package-lock.json"));
        if (installed.Exists && installed.LastWriteTimeUtc >= File.GetLastWriteTimeUtc(content.Full("package-lock.json")))
            return;

        var npm = new ProcessStartInfo(OperatingSystem.IsWindows() ? "npm.cmd" : "npm", ["ci", "--ignore-scripts", "--silent"])
        {
            WorkingDirectory = content.Full(""),
        };
        using var process = Process.Start(npm)!;
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidOperationException($"npm ci in {content.Full("")} ended with code {process.ExitCode}");
    }
}
