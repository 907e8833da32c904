using System.Net;
using System.Net.Http.Headers;
using System.Net.Security;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Shared.Util;

namespace Server.Web;

/// <summary>Asks other web services and words their answers. Every request holds its thread until the answer, so none belongs to the world's worker.</summary>
public static partial class AWebUtils
{
    const string ErrorAnswer = " 返回错误信息";

    static readonly HttpClient client = new(new SocketsHttpHandler
    {
        SslOptions = { RemoteCertificateValidationCallback = ValidateServerCertificate },
    });

    public static bool ValidateServerCertificate(object sender, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors sslPolicyErrors) =>
        sslPolicyErrors == SslPolicyErrors.None;

    public static string OnWebRequestGet(string url, string body, IReadOnlyDictionary<string, string>? heads) =>
        OnWebRequestGet(body.Length > 0 ? $"{url}?{body}" : url, heads);

    /// <exception cref="HttpRequestException">There was no answer, or one that tells of an error.</exception>
    public static string OnWebRequestGet(string url, IReadOnlyDictionary<string, string>? heads = null)
    {
        AOutput.Log($"OnWebRequestGet {url}");
        using var request = new HttpRequestMessage(HttpMethod.Get, url);
        foreach (var (name, value) in heads ?? new Dictionary<string, string>())
        {
            // What a header says may be a key to somebody's account, so the log only names it.
            AOutput.Log($"header : {name}");
            request.Headers.TryAddWithoutValidation(name, value);
        }

        return Answer(request);
    }

    /// <exception cref="HttpRequestException">There was no answer, or one that tells of an error.</exception>
    public static string OnWebRequestPost(string url, string body, string ContentType, IReadOnlyDictionary<string, string> dic)
    {
        using var request = Post(url, body, ContentType);
        request.Version = HttpVersion.Version10;
        foreach (var (name, value) in dic)
            request.Headers.TryAddWithoutValidation(name, value);
        return Answer(request);
    }

    /// <summary>An answer that tells of an error is an answer here, and none is a blank one.</summary>
    public static string OnWebRequestPost(string url, string body, string ContentType, string UserAgent = "")
    {
        using var request = Post(url, body, ContentType);
        if (UserAgent.Length > 0)
            request.Headers.TryAddWithoutValidation("User-Agent", UserAgent);
        var (text, error) = Send(request);
        if (error is not null)
            AOutput.Log(ErrorAnswer.TrimStart() + text);
        return text;
    }

    /// <summary>An object of keys and values in turn. A value that is an object's text becomes that object.</summary>
    public static string ToJson(params string[] aparam) => ToJson(aparam, text => IsJson(text, JsonValueKind.Object));

    /// <summary>A list of texts that are JSON already.</summary>
    public static string ToJsonArray(IEnumerable<string> aparam) => $"[{string.Join(',', aparam)}]";

    public static string ToJsonArray(IEnumerable<IEnumerable<string>> aparam) => ToJsonArray(aparam.Select(pairs => ToJson([.. pairs])));

    /// <summary>The answer of a service: one parameter is an error; more are keys and values of a success, among them lists.</summary>
    public static string OnGetJsonError(params string[] otherParams) =>
        ToJson(otherParams is [var error] ? ["err", error] : ["err", "0", .. otherParams],
            text => IsJson(text, JsonValueKind.Object) || IsJson(text, JsonValueKind.Array));

    static string ToJson(string[] words, Func<string, bool> isEmbedded)
    {
        if (words.Length == 0)
            return "";
        return words.Length % 2 == 0
            ? $"{{{string.Join(',', words.Chunk(2).Select(pair => $"{Quoted(pair[0])}:{(isEmbedded(pair[1]) ? pair[1] : Quoted(pair[1]))}"))}}}"
            : "invalid param count";
    }

    static string Quoted(string text) => $"\"{JsonEncodedText.Encode(text, JavaScriptEncoder.UnsafeRelaxedJsonEscaping)}\"";

    static bool IsJson(string text, JsonValueKind kind)
    {
        if (!text.StartsWith(kind == JsonValueKind.Object ? '{' : '['))
            return false;
        try
        {
            using var document = JsonDocument.Parse(text);
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    static HttpRequestMessage Post(string url, string body, string type)
    {
        var content = new ByteArrayContent(Encoding.UTF8.GetBytes(body));
        content.Headers.ContentType = MediaTypeHeaderValue.Parse(type);
        return new(HttpMethod.Post, url) { Content = content };
    }

    static string Answer(HttpRequestMessage request)
    {
        var (text, error) = Send(request);
        if (error is null)
            return text;
        AOutput.LogError($"{request.RequestUri}{ErrorAnswer}{(text.Length > 0 ? text : error.Message)}");
        throw error;
    }

    static (string Text, HttpRequestException? Error) Send(HttpRequestMessage request)
    {
        try
        {
            using var response = client.Send(request);
            using var reader = new StreamReader(response.Content.ReadAsStream(), Encoding.UTF8);
            var text = reader.ReadToEnd();
            return (text, response.IsSuccessStatusCode ? null : new($"{(int)response.StatusCode} {response.ReasonPhrase}", null, response.StatusCode));
        }
        catch (HttpRequestException error)
        {
            return ("", error);
        }
        catch (TaskCanceledException error)
        {
            // The service took the request and said nothing.
            return ("", new(error.Message, error));
        }
    }
}
