using System.Diagnostics;

namespace Tools;

/// <summary>The game with a server of its own, which runs for as long as the window is open.</summary>
public static class LocalGame
{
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

        using var client = Start("Client", "Halyard.dll", words);
        Log(client, "client.log");
        client.WaitForExit();

        // The server ends by itself when its input does, and so also if this program is stopped.
        server.StandardInput.Close();
        server.WaitForExit();
        return client.ExitCode;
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
