using System.Text;
using Shared.Util;

namespace Server.Web;

/// <summary>Asks the services that know the players' accounts.</summary>
public static class AAccountApis
{
    static readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(5) };

    /// <summary>The answer, or in its place what went wrong. Always a GET, whatever the method says.</summary>
    public static string OnGetWebResponse(string url, string sMethod = "GET")
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Get, url);
            using var response = client.Send(request);
            using var reader = new StreamReader(response.EnsureSuccessStatusCode().Content.ReadAsStream(), Encoding.UTF8);
            return reader.ReadToEnd();
        }
        catch (Exception error) when (error is HttpRequestException or TaskCanceledException or IOException or InvalidOperationException or UriFormatException)
        {
            return error.Message;
        }
    }

    public static string MD5_Hash32(string sInput) => MD5String.Hash32(sInput);
}
