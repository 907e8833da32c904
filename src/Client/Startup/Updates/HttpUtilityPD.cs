/*
 * Sends blocking GET and form POST requests. The public methods only shape the request; Send makes
 * it, with a handler and client of its own for each call, so no cookies carry over. The Create
 * methods hand over the response, which the caller has to dispose, while OnGetWebResponse reads it
 * as text and disposes it itself.
 */
using System.Net;
using System.Text;
using System.Web;

namespace Client.Startup.Updates;

/// <summary>Asks a web service and waits for its answer: for workers, never for the main thread. Whatever fails is thrown.</summary>
public static class HttpUtilityPD
{
    const string DefaultUserAgent = "Mozilla/5.0 (Windows NT 10.0; Win64; x64)";

    public static string OnGetWebResponse(string url)
    {
        using var answer = CreateGetHttpResponse(url);
        using var text = new StreamReader(answer.Content.ReadAsStream(), Encoding.UTF8);
        return text.ReadToEnd();
    }

    /// <param name="timeout">In milliseconds.</param>
    public static HttpResponseMessage CreateGetHttpResponse(string url, int? timeout = null, string userAgent = "", CookieCollection? cookies = null) =>
        Send(HttpMethod.Get, url, null, timeout, userAgent, cookies);

    /// <summary>Posts a form, written in the given encoding.</summary>
    public static HttpResponseMessage CreatePostHttpResponse(
        string url, IEnumerable<KeyValuePair<string, string>> parameters, Encoding requestEncoding, int? timeout = null, string userAgent = "", CookieCollection? cookies = null)
    {
        ArgumentNullException.ThrowIfNull(requestEncoding);
        // Keys and values are escaped, so that a & within them does not split a pair: the value
        // 1&2 goes out as 1%262.
        var form = string.Join('&', parameters.Select(pair => $"{HttpUtility.UrlEncode(pair.Key, requestEncoding)}={HttpUtility.UrlEncode(pair.Value, requestEncoding)}"));
        return Send(HttpMethod.Post, url, new StringContent(form, requestEncoding, "application/x-www-form-urlencoded"), timeout, userAgent, cookies);
    }

    static HttpResponseMessage Send(HttpMethod method, string url, HttpContent? body, int? timeout, string userAgent, CookieCollection? cookies)
    {
        ArgumentException.ThrowIfNullOrEmpty(url);
        using var handler = new HttpClientHandler { Proxy = new DistantProxy() };
        if (cookies is not null)
            handler.CookieContainer.Add(new Uri(url), cookies);
        using var client = new HttpClient(handler);
        // Without a limit the client's default of 100 seconds holds.
        if (timeout is { } limit)
            client.Timeout = TimeSpan.FromMilliseconds(limit);
        using var request = new HttpRequestMessage(method, url) { Content = body };
        request.Headers.UserAgent.ParseAdd(userAgent == "" ? DefaultUserAgent : userAgent);
        // This overload reads the whole body before it returns, so the response stays readable
        // although client and handler are disposed here. A status outside 200 to 299 throws.
        return client.Send(request).EnsureSuccessStatusCode();
    }
}
