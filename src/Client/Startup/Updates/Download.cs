using System.Globalization;
using System.Text;
using Engine.Motion;
using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>Fetches a small answer of a web service. Starts with its construction and reports once, on the main thread.</summary>
public sealed class Download
{
    public delegate void DownloadCallback(bool succeeded, byte[]? body, string error);

    readonly string mUrl;
    readonly DownloadCallback mCallBack;
    readonly string token;
    readonly Transfer transfer = new();
    readonly CancellationTokenSource end = new();

    /// <param name="token">Shows a service who is signed in. It travels beside the address, which others may write down.</param>
    public Download(string url, DownloadCallback callback, IEnumerable<KeyValuePair<string, string>>? parameters = null, string token = "")
    {
        (mUrl, mCallBack, this.token) = (Address(url, parameters, DateTimeOffset.Now.DateTime.Ticks), callback, token);
        CoroutineManagerMonoBehaviour.DoCoroutine(Fetch());
    }

    /// <summary>From 0 to 1.</summary>
    public float Percent => transfer.Fraction;

    /// <summary>Whoever asked is no longer interested: nothing is reported any more.</summary>
    public void Destroy() => end.Cancel();

    /// <summary>The time goes along, so that no cache on the way answers for the server.</summary>
    public static string Address(string url, IEnumerable<KeyValuePair<string, string>>? parameters, long ticks)
    {
        var address = new StringBuilder(RuntimeCommon.FormatPath(url));
        foreach (var (key, value) in parameters ?? [])
            address.Append(Separator(address)).Append(Escape(key)).Append('=').Append(Escape(value));
        return address.Append(Separator(address)).Append("version=").Append(ticks.ToString(CultureInfo.InvariantCulture)).ToString();

        static string Separator(StringBuilder address) => address switch
        {
            [.., '?'] => "",
            _ => address.ToString().Contains('?') ? "&" : "?",
        };
    }

    IEnumerator<Wait> Fetch()
    {
        AOutput.Log($"Downloading... {mUrl}");
        using var body = new MemoryStream();
        var work = Task.Run(() => transfer.Run(mUrl, body, end.Token, most: Transfer.MostInMemory, token: token));
        yield return Wait.Until(() => work.IsCompleted);
        if (end.IsCancellationRequested)
            yield break;
        if (work.Exception?.InnerException is { } error)
        {
            AOutput.Log($"下载文件 {mUrl} 失败 :\n{error.Message}");
            mCallBack(false, null, error.Message);
            yield break;
        }

        AOutput.Log($"Download succeed. {mUrl}");
        mCallBack(true, body.ToArray(), "");
    }

    // Services read time zones such as utc+8 as they are, so only what would break the address is written otherwise.
    static string Escape(string text)
    {
        var escaped = new StringBuilder();
        foreach (var letter in Encoding.UTF8.GetBytes(text))
            if (letter is > (byte)' ' and < 0x7f and not ((byte)'%' or (byte)'&' or (byte)'=' or (byte)'#'))
                escaped.Append((char)letter);
            else
                escaped.Append(CultureInfo.InvariantCulture, $"%{letter:X2}");
        return escaped.ToString();
    }
}
