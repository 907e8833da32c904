using System.Text;
using Engine.Motion;

namespace Client.Startup.Updates;

/// <summary>Sends a text to a web service and brings back the answer on the main thread.</summary>
public sealed class RuntimeHttpRequestWithBody
{
    public enum HTTPREQUEST_TYPE { POST = 0, GET = 1 }

    public delegate void DownloadCallback(bool succeeded, string answer, string error);

    readonly CancellationTokenSource end = new();

    /// <summary>The answer has been handed over.</summary>
    public bool isDone { get; private set; }

    /// <param name="body">What is posted; otherwise it follows the address as it is.</param>
    public static RuntimeHttpRequestWithBody StartRequest(HTTPREQUEST_TYPE type, string url, DownloadCallback callback, string body = "")
    {
        var request = new RuntimeHttpRequestWithBody();
        CoroutineManagerMonoBehaviour.DoCoroutine(type == HTTPREQUEST_TYPE.POST
            ? request.Send(url, new StringContent(body, Encoding.UTF8, "application/x-www-form-urlencoded"), callback)
            : request.Send(url + body, null, callback));
        return request;
    }

    /// <summary>Nothing is reported any more.</summary>
    public void Destroy() => end.Cancel();

    IEnumerator<Wait> Send(string url, HttpContent? content, DownloadCallback callback)
    {
        using var answer = new MemoryStream();
        var work = Task.Run(() => new Transfer().Run(url, answer, end.Token, content, Transfer.MostInMemory));
        yield return Wait.Until(() => work.IsCompleted);
        if (end.IsCancellationRequested)
            yield break;
        isDone = true;
        if (work.Exception?.InnerException is { } error)
            callback(false, "", error.Message);
        else
            callback(true, RuntimeCommon.GetStringByBuffer(answer.ToArray()), "");
    }
}
