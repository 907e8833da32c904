using System.Collections.Concurrent;
using System.Globalization;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Game.Tests.Server;
using Testing;

namespace Game.Tests.Startup;

/// <summary>The web services that a client asks at its start. What is taken away is not found, and so fails.</summary>
sealed class TestWeb : IDisposable
{
    readonly HttpListener listener = new();

    /// <param name="endpoint">Where the only server is.</param>
    public TestWeb(string endpoint = "127.0.0.1:1")
    {
        Address = $"http://127.0.0.1:{FreePort.Find().ToString(CultureInfo.InvariantCulture)}";
        listener.Prefixes.Add($"{Address}/");
        listener.Start();

        this["/config"] = $$"""{"commonCinfig":{"VersionCode":"1.0.0","HttpPath":"{{Address}}/files","NoticeUrl":"{{Address}}/notice"},"configs":[{"VersionCode":"1.0.0","ServerList":"{{Address}}/servers"}]}""";
        this["/files/files.txt"] = "";
        this["/notice"] = "";
        this["/servers"] = $$"""{"err":"0","list":[{"name":"Server_1","id":"1","endpoint":"{{endpoint}}","tag":"recommand","district":"Server_District_1","status":"2"}]}""";
        _ = Serve();
    }

    public string Address { get; }
    public ConcurrentDictionary<string, byte[]> Answers { get; } = [];

    /// <summary>The paths that were asked for.</summary>
    public ConcurrentQueue<string> Asked { get; } = [];

    /// <summary>What was sent. A path without an answer answers with it from then on.</summary>
    public ConcurrentQueue<string> Posted { get; } = [];

    public string this[string path]
    {
        get => Encoding.UTF8.GetString(Answers[path]);
        set => Answers[path] = Encoding.UTF8.GetBytes(value);
    }

    /// <summary>Offers a file to be brought up to date.</summary>
    /// <param name="announced">What the list says it is, if not what it is.</param>
    public void Offer(string file, string content, string? announced = null) =>
        Offer(file, Encoding.UTF8.GetBytes(content), Encoding.UTF8.GetBytes(announced ?? content));

    public void Offer(string file, byte[] content, byte[]? announced = null)
    {
        Answers[$"/files/{file}"] = content;
        this["/files/files.txt"] += $"{file}={Convert.ToHexStringLower(MD5.HashData(announced ?? content))}={((announced ?? content).Length + 1023) / 1024}\n";
    }

    public void Dispose() => listener.Close();

    async Task Serve()
    {
        while (listener.IsListening)
        {
            try
            {
                var context = await listener.GetContextAsync();
                var path = context.Request.Url!.AbsolutePath;
                Asked.Enqueue(path);
                if (context.Request.HttpMethod == "POST")
                {
                    Posted.Enqueue(await new StreamReader(context.Request.InputStream).ReadToEndAsync());
                    Answers.TryAdd(path, Encoding.UTF8.GetBytes(Posted.Last()));
                }

                if (Answers.TryGetValue(path, out var answer))
                    await context.Response.OutputStream.WriteAsync(answer);
                else
                    context.Response.StatusCode = 404;
                context.Response.Close();
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
            {
                // The client did not wait for its answer, or the test is over.
            }
        }
    }
}
