using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;

namespace Testing;

/// <summary>The local server as a program of its own, on ports that nobody else uses.</summary>
public sealed class ServerProcess : IDisposable
{
    readonly Process process;

    /// <param name="folder">Where the world is stored; the next server finds it there again.</param>
    /// <param name="package">What it reads its tables from.</param>
    public ServerProcess(string folder, string package)
    {
        (Port, var webPort) = (FreePort.Find(), FreePort.Find());
        File.WriteAllText(Path.Combine(folder, "server.ini"), string.Create(CultureInfo.InvariantCulture, $"package={package}\nport={Port}\nsecondPort=0\nwebPort={webPort}\ncaptainsPerAddress=1000000\n"));
        Config = string.Create(CultureInfo.InvariantCulture, $"http://127.0.0.1:{webPort}/config");
        process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Server.dll"), folder])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true,
            Environment = { ["LC_ALL"] = "sv_SE.UTF-8" }, // a minus sign of its own, and a comma in numbers
        })!;
        while (process.StandardOutput.ReadLine() is var line && line != "ready")
            _ = line ?? throw new InvalidOperationException("The server did not start");
        _ = Listen();
    }

    public int Port { get; }

    /// <summary>Where a client learns everything else.</summary>
    public string Config { get; }

    /// <summary>What its console and its log have written since the start.</summary>
    public BlockingCollection<string> Said { get; } = [];

    /// <summary>Processor time and the most memory so far.</summary>
    public (TimeSpan Processor, long Bytes) Usage
    {
        get
        {
            process.Refresh();
            return (process.TotalProcessorTime, process.PeakWorkingSet64);
        }
    }

    /// <summary>The link goes silent, as when a cable is pulled: nothing is answered and nothing closed.</summary>
    public void Silence() => Signal("-STOP");

    public void Resume() => Signal("-CONT");

    /// <summary>Types a line on the server's console.</summary>
    public void Type(string command) => process.StandardInput.WriteLine(command);

    /// <summary>Ends it without any warning.</summary>
    public void Kill()
    {
        process.Kill();
        process.WaitForExit();
    }

    async Task Listen()
    {
        while (await process.StandardOutput.ReadLineAsync() is { } line)
            Said.Add(line);
    }

    void Signal(string signal)
    {
        using var sending = Process.Start("kill", [signal, process.Id.ToString(CultureInfo.InvariantCulture)]);
        sending.WaitForExit();
    }

    public void Dispose()
    {
        if (!process.HasExited)
        {
            process.StandardInput.Close();
            if (!process.WaitForExit(10_000))
                Kill();
        }

        process.Dispose();
    }
}
