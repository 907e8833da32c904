using System.Globalization;
using Client.Api;

namespace Client.App;

/// <summary>
/// What went wrong, up to what ended the game, for players who want to report it. Each run with an error begins a file of its
/// own beside the settings; the latest is errors.txt.
/// </summary>
public sealed class ErrorLog(string folder)
{
    const int Runs = 5;

    const int MostLetters = 200_000;

    readonly Lock gate = new();

    /// <summary>An error that comes back with every frame is told once: it must neither fill the device nor keep out what follows.</summary>
    readonly HashSet<string> known = [];
    int written;

    /// <summary>Safe on any thread. Without room on the device nothing is written.</summary>
    public void Write(string error)
    {
        lock (gate)
        {
            if (written > MostLetters || !known.Add(error))
                return;
            try
            {
                if (written == 0)
                    Begin();
                var line = string.Create(CultureInfo.InvariantCulture, $"{TimeProvider.System.GetLocalNow():yyyy-MM-dd HH:mm:ss} {WithoutSecrets(error)}\n");
                written += line.Length;
                File.AppendAllText(Name(0), line);
            }
            catch (Exception full) when (full is IOException or UnauthorizedAccessException)
            {
            }
        }
    }

    void Begin()
    {
        Directory.CreateDirectory(folder);
        for (var run = Runs - 1; run > 0; run--)
            if (File.Exists(Name(run - 1)))
                File.Move(Name(run - 1), Name(run), overwrite: true);
    }

    string Name(int run) => Path.Combine(folder, run == 0 ? "errors.txt" : string.Create(CultureInfo.InvariantCulture, $"errors.{run}.txt"));

    /// <summary>Whoever reads the file learns neither whose it is nor how to sign in as them.</summary>
    static string WithoutSecrets(string text)
    {
        const int Shortest = 3;
        var game = GameMain.Instance;
        string?[] secrets =
        [
            Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), game.id, game.token, game.parameter, game.parameter2, game.userName,
            AClientApis._token, AClientApis.SessionToken, AClientApis.sUserName, SdkPlugins.openUDID, SdkPlugins.deviceId, SdkPlugins.deviceToken,
        ];
        return secrets.Where(static secret => secret?.Length >= Shortest).Aggregate(text, static (text, secret) => text.Replace(secret!, "~", StringComparison.Ordinal));
    }
}
