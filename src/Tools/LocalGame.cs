using System.Diagnostics;
using System.Globalization;
using Server;

namespace Tools;

/// <summary>The game with a server of its own, which runs for as long as the window is open.</summary>
public static class LocalGame
{
    const string AddressName = "HALYARD_CONFIG";

    static readonly string Data = Path.Combine("out", "server");

    public static int Play(string project, string[] words)
    {
        Environment.CurrentDirectory = project;

        using var server = Start("Server", "Server.dll", Data);
        var ready = new TaskCompletionSource<bool>();
        server.OutputDataReceived += (_, said) =>
        {
            if (said.Data is null or "ready")
                ready.TrySetResult(said.Data != null);
        };
        Log(server, "server.log");
        if (!ready.Task.Result)
        {
            Console.Error.WriteLine("The local server did not start.");
            return 1;
        }

        // At the usual address there may be the world of somebody else who plays on this machine.
        if (FindAddress(Data) is { } address && Environment.GetEnvironmentVariable(AddressName) is null)
            Environment.SetEnvironmentVariable(AddressName, address);
        using var client = Start("Client", "Halyard.dll", words);
        Log(client, "client.log");
        client.WaitForExit();

        // The server ends by itself when its input does, and so also if this program is stopped.
        server.StandardInput.Close();
        server.WaitForExit();
        return client.ExitCode;
    }

    /// <summary>Where the game finds a server whose settings move it away from the usual port; null for any other.</summary>
    internal static string? FindAddress(string folder)
    {
        var settings = new AIniLoader();
        settings.OnSetDefaultValue("webPort", 0);

        // The server has told already what is wrong with the file.
        SettingsFile.Load(settings, Path.Combine(folder, "server.ini"), TextWriter.Null);
        return settings.OnGetIntValue("webPort") is > 0 and var port ? string.Create(CultureInfo.InvariantCulture, $"http://127.0.0.1:{port}/config") : null;
    }

    static Process Start(string project, string program, params string[] words) =>
        Process.Start(new ProcessStartInfo("dotnet", [Path.Combine("src", project, "bin", "Release", "net10.0", program), .. words])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true,
        })!;

    /// <summary>What goes wrong is told in the terminal, everything else in the logs.</summary>
    static void Log(Process program, string name)
    {
        StreamWriter? log = null;
        program.OutputDataReceived += (_, said) =>
        {
            if (said.Data == null)
                return;
            try
            {
                // Not before there is anything to tell: a second server, whose port is taken, leaves the log to the first.
                log ??= new(Path.Combine(Data, name)) { AutoFlush = true };
                log.WriteLine(said.Data);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // A full disk costs lines of the log, not the game.
            }
        };
        program.BeginOutputReadLine();
    }
}
