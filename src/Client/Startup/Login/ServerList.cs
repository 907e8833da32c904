using System.Text.Json;

namespace Client.Startup.Login;

/// <summary>The servers that players can choose from, as the service lists them.</summary>
public sealed record ServerList(string err, IReadOnlyList<ServerInfo> list)
{
    static readonly JsonSerializerOptions Strict = new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    /// <summary>Null for anything that is not a list of servers.</summary>
    public static ServerList? Parse(byte[] text)
    {
        try
        {
            // Strictness does not reach into lists.
            return JsonSerializer.Deserialize<ServerList>(text, Strict) is { list.Count: > 0 } servers && !servers.list.Contains(null) ? servers : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}

/// <param name="name">Key of the name to show.</param>
/// <param name="endpoint">Host and port of its front end.</param>
/// <param name="tag">"recommand", "new" or "test".</param>
/// <param name="district">Group in the list, and the key of its name.</param>
/// <param name="status">1 crowded, 2 fluent, 3 under maintenance.</param>
public sealed record ServerInfo(string name, string id, string endpoint, string tag = "", string district = "", string status = "")
{
    /// <summary>Null for an endpoint that is not a host and a port.</summary>
    public (string Host, string Port)? Address => endpoint.Split(':') is [var host, var port] ? (host, port) : null;

    public bool IsInChina => district.Equals("china", StringComparison.OrdinalIgnoreCase);

    public bool IsOpen => Address is not null && int.TryParse(status, System.Globalization.CultureInfo.InvariantCulture, out var number) && number != (int)ServerSuatus.Maintain;
}

public enum ServerSuatus { Crowding = 1, Fluent = 2, Maintain = 3 }
