using System.Diagnostics;

namespace Bench;

/// <summary>Runs this program again on a screen that nobody sees, where there is no other.</summary>
static class VirtualScreen
{
    public static bool IsNeeded => OperatingSystem.IsLinux()
        && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")) && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"));

    public static int Rerun(string[] args)
    {
        var self = Environment.GetCommandLineArgs()[0];
        using var run = Process.Start("xvfb-run", ["-a", "-s", "-screen 0 1920x1080x24", Environment.ProcessPath!, .. Environment.ProcessPath!.EndsWith("dotnet", StringComparison.Ordinal) ? new[] { self } : [], .. args]);
        run.WaitForExit();
        return run.ExitCode;
    }
}
