/*
 * Runs the server assembly under dotnet for one test and tells where its config is served. The
 * constructor writes server.ini with two free ports and returns only after the server has printed
 * "ready". Silence and Resume halt and continue the process by signals, and Dispose ends it.
 */
using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace Game.Tests.Road;

/// <summary>The local server as a program of its own, on ports that nobody else uses.</summary>
sealed class ServerProcess : IDisposable
{
    readonly Process process;

    public ServerProcess(string folder)
    {
        var (port, webPort) = (FreePort(), FreePort());
        File.WriteAllText(Path.Combine(folder, "server.ini"), string.Create(CultureInfo.InvariantCulture,
            $"package={Path.Combine(TestContent.Project, "out", "package")}\nport={port}\nwebPort={webPort}\n"));
        Config = string.Create(CultureInfo.InvariantCulture, $"http://127.0.0.1:{webPort}/config");
        process = Process.Start(new ProcessStartInfo("dotnet", [typeof(global::Server.GameServer).Assembly.Location, folder])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true,
        })!;
        // ReadLine gives null when the server ends early, and the throw keeps that from becoming
        // an endless loop.
        while (process.StandardOutput.ReadLine() is var line && line != "ready")
            _ = line ?? throw new InvalidOperationException("The server did not start");
        // Later output is read and dropped, since a full pipe would block the server.
        _ = process.StandardOutput.BaseStream.CopyToAsync(Stream.Null);
    }

    /// <summary>Where a client learns everything else.</summary>
    public string Config { get; }

    /// <summary>The link goes silent, as when a cable is pulled: nothing is answered and nothing closed.</summary>
    public void Silence() => Signal("-STOP");

    public void Resume() => Signal("-CONT");

    void Signal(string signal)
    {
        using var sending = Process.Start("kill", [signal, process.Id.ToString(CultureInfo.InvariantCulture)]);
        sending.WaitForExit();
    }

    public void Dispose()
    {
        // The closed input is the sign to end; a server still running after ten seconds is killed.
        process.StandardInput.Close();
        if (!process.WaitForExit(10_000))
            process.Kill();
        process.Dispose();
    }

    static int FreePort()
    {
        // Port 0 lets the system choose, and disposing the listener frees the port for the server.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
