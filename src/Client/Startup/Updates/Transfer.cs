using System.Diagnostics;

namespace Client.Startup.Updates;

/// <summary>The way of one answer from a web server into a stream. Any thread may look at how far it is.</summary>
sealed class Transfer
{
    /// <summary>Bytes of an answer that is read into memory.</summary>
    public const long MostInMemory = 16 << 20;

    /// <summary>How long a server may be silent. A slow but steady transfer of a file takes as long as it needs.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(15);

    /// <summary>How long an answer that is read into memory may take: somebody waits for it.</summary>
    static readonly TimeSpan LongestInMemory = TimeSpan.FromSeconds(60);

    static readonly HttpClient Web = new(new SocketsHttpHandler { Proxy = new DistantProxy() }) { Timeout = Timeout.InfiniteTimeSpan };

    float fraction;

    /// <summary>From 0 to 1; stays 0 where the server does not tell the length.</summary>
    public float Fraction => Volatile.Read(ref fraction);

    /// <summary>Anything but a whole answer is an <see cref="HttpRequestException"/>; other errors are those of the stream.</summary>
    /// <param name="body">Is posted; without one the address is only asked.</param>
    /// <param name="most">Bytes after which the transfer is given up.</param>
    /// <param name="token">Of whoever is signed in; empty for services that ask nobody.</param>
    public async Task Run(string url, Stream target, CancellationToken cancel, HttpContent? body = null, long most = long.MaxValue, string token = "")
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(Patience);
        using var request = new HttpRequestMessage(body is null ? HttpMethod.Get : HttpMethod.Post, url) { Content = body };
        if (token != "")
            request.Headers.Authorization = new("Bearer", token);
        using var answer = await Reach(Web.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token), cancel).ConfigureAwait(false);
        answer.EnsureSuccessStatusCode();
        await using var content = await Reach(answer.Content.ReadAsStreamAsync(limit.Token), cancel).ConfigureAwait(false);
        var buffer = new byte[1 << 16];
        long received = 0;
        var start = Stopwatch.GetTimestamp();
        for (int count; (count = await Reach(content.ReadAsync(buffer, limit.Token).AsTask(), cancel).ConfigureAwait(false)) > 0;)
        {
            if ((received += count) > most)
                throw new HttpRequestException("It is larger than it may be");
            if (target is MemoryStream && Stopwatch.GetElapsedTime(start) > LongestInMemory)
                throw new HttpRequestException("It takes longer than it may");
            target.Write(buffer, 0, count);
            if (answer.Content.Headers.ContentLength is > 0 and var length)
                Volatile.Write(ref fraction, Math.Min((float)received / length, 1));
            limit.CancelAfter(Patience);
        }
    }

    static async Task<T> Reach<T>(Task<T> step, CancellationToken cancel)
    {
        try
        {
            return await step.ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (!cancel.IsCancellationRequested)
        {
            throw new HttpRequestException($"No answer for {Patience.TotalSeconds:0} seconds");
        }
        catch (IOException error)
        {
            throw new HttpRequestException(error.Message, error);
        }
    }
}
