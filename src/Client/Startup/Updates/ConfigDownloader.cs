/*
 * Downloads a text of settings and keeps its pairs in dKeyValue for lookup by key. Fetch repeats a
 * failed download with growing pauses, then has Read take the text apart. Until that has happened,
 * OnGetValue answers with empty text.
 */
using Engine.Motion;
using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>Settings that lie on a web server as lines of the form key=value.</summary>
public sealed class ConfigDownloader : Singleton<ConfigDownloader>
{
    const int Attempts = 10;
    const float LongestPause = 8;

    readonly Dictionary<string, string> dKeyValue = [];

    /// <param name="host">Of the server that holds the settings.</param>
    public void StartToDownload(string host, Action? complete = null, Action? failed = null) =>
        CoroutineManagerMonoBehaviour.DoCoroutine(Fetch($"{host}/Orvanthe/Config.txt", complete, failed));

    /// <summary>Empty for a key that there is not.</summary>
    public string OnGetValue(string key) => dKeyValue.GetValueOrDefault(key, "");

    public int OnGetIntValue(string key) => typeParser.intParse(OnGetValue(key));

    IEnumerator<Wait> Fetch(string url, Action? complete, Action? failed)
    {
        for (var attempt = 1; ; attempt++)
        {
            byte[]? content = null;
            // Kept apart from content, because a failed download also answers, with a null body.
            var answered = false;
            _ = new Download(url, (_, body, _) => (content, answered) = (body, true));
            yield return Wait.Until(() => answered);
            if (content is not null)
            {
                Read(RuntimeCommon.GetStringByBuffer(content));
                // Called after Read, so that the callback and the event's listeners find the new
                // values.
                complete?.Invoke();
                UEventListener.Instance.DispatchEvent(UEvents.DownloadCompleteEvent, true);
                yield break;
            }

            if (attempt == Attempts)
            {
                if (failed is null)
                    AOutput.LogError($"Download of {url} failed");
                failed?.Invoke();
                yield break;
            }

            // Pauses of 1 to 8 seconds and once more 8 make 44 seconds of waiting across ten
            // attempts.
            yield return Wait.RealSeconds(Math.Min(attempt, LongestPause));
        }
    }

    void Read(string text)
    {
        // Only the first equals sign divides: "a=b=c" gives key "a" and value "b=c". Nothing is
        // trimmed, a later duplicate wins, and lines without the sign are skipped.
        foreach (var line in text.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries))
            if (!line.StartsWith('#') && !line.StartsWith("//", StringComparison.Ordinal) && line.Split('=', 2) is [var key, var value])
                dKeyValue[key] = value;
    }
}
