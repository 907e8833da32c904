/*
 * Runs an echo service on one shared HttpListener. Init starts it and sets off the accept loop,
 * which hands each request to a Serve task of its own. Serve reads the body within limits of time
 * and size, and sends back what DoHttpApi makes of it. Dispose closes the listener, which also
 * ends the loop.
 */
using System.Globalization;
using System.Net;
using System.Text;
using Shared.Util;

namespace Server.Web;

/// <summary>Answers requests below "/api/" with their own body.</summary>
public sealed class AHttpServer : Singleton<AHttpServer>, IDisposable
{
    // Nobody waits for one who announces a body and sends none, but he takes a link.
    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(10);

    /// <summary>
    /// Counted in decoded characters, not bytes: 1 &lt;&lt; 20 is 1,048,576.
    /// </summary>
    const int LongestBody = 1 << 20;

    readonly HttpListener httpListener = new() { AuthenticationSchemes = AuthenticationSchemes.Anonymous };

    public void Init(int port)
    {
        httpListener.Prefixes.Add(string.Create(CultureInfo.InvariantCulture, $"http://+:{port}/api/"));
        AOutput.Log(string.Create(CultureInfo.InvariantCulture, $"Http listening {port}"));
        httpListener.Start();
        _ = DoStartListening();
    }

    public byte[] DoHttpApi(string content) => Encoding.UTF8.GetBytes(content);

    public void Dispose() => httpListener.Close();

    async Task DoStartListening()
    {
        // Closing makes the pending accept throw; the catch swallows that, and this condition then
        // ends the loop.
        while (httpListener.IsListening)
        {
            try
            {
                // Not awaited, so a slow sender does not hold up the next request.
                _ = Serve(await httpListener.GetContextAsync());
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
            {
                // The listener was closed.
            }
        }
    }

    async Task Serve(HttpListenerContext context)
    {
        try
        {
            // The time covers the whole body, not each read; running out throws TimeoutException,
            // which ends in Abort below.
            var body = await Read(context.Request.InputStream).WaitAsync(LongestSilence);
            AOutput.Log($"RawUrl {context.Request.RawUrl}");
            AOutput.Log($"Listened {body}");
            context.Response.Close(DoHttpApi(body), willBlock: false);
        }
        catch (Exception error) when (error is HttpListenerException or IOException or ObjectDisposedException or TimeoutException)
        {
            // Who asked is gone, or as good as gone.
            context.Response.Abort();
        }
    }

    /// <summary>A body can go on without end.</summary>
    static async Task<string> Read(Stream stream)
    {
        using var reader = new StreamReader(stream, Encoding.UTF8);
        // Read checks after each part, so the text passes the limit by at most 4096 characters
        // before it throws.
        var (body, part) = (new StringBuilder(), new char[4096]);
        while (await reader.ReadAsync(part) is > 0 and var length)
            if (body.Append(part, 0, length).Length > LongestBody)
                throw new IOException("The body is too long");
        return body.ToString();
    }
}
