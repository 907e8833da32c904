using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tools.Build;

/// <summary>Reads JSON that people edit: notes are allowed, unknown names are not.</summary>
public static class ContentJson
{
    static readonly JsonSerializerOptions Options = new()
    {
        PropertyNameCaseInsensitive = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        ReadCommentHandling = JsonCommentHandling.Skip,
        Converters = { new JsonStringEnumConverter(JsonNamingPolicy.CamelCase) },
    };

    public static T Read<T>(ContentFolder content, string file) => Parse<T>(File.ReadAllText(content.Full(file)), content.Named(content.Full(file)));

    /// <param name="file">As faults name it.</param>
    public static T Parse<T>(string text, string file)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(text, Options)!;
        }
        catch (JsonException error)
        {
            throw new ContentException(file, (int)(error.LineNumber ?? -1) + 1, error.Message, error);
        }
    }
}
