using System.Globalization;
using System.Net;
using System.Text;
using Shared.Util;

namespace Server.Web;

/// <summary>Answers requests below "/api/" with their own body, one after the other.</summary>
public sealed class AHttpServer : Singleton<AHttpServer>, IDisposable
{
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
        while (httpListener.IsListening)
        {
            try
            {
                await Serve(await httpListener.GetContextAsync());
            }
            catch (Exception error) when (error is HttpListenerException or IOException or ObjectDisposedException)
            {
                // Who asked is gone, or the listener was closed.
            }
        }
    }

    async Task Serve(HttpListenerContext context)
    {
        using var response = context.Response;
        using var reader = new StreamReader(context.Request.InputStream, Encoding.UTF8);
        var body = await reader.ReadToEndAsync();
        AOutput.Log($"RawUrl {context.Request.RawUrl}");
        AOutput.Log($"Listened {body}");
        await response.OutputStream.WriteAsync(DoHttpApi(body));
    }
}
