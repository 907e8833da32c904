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

    public static T Read<T>(ContentFolder content, string file)
    {
        var path = content.Full(file);
        try
        {
            return JsonSerializer.Deserialize<T>(File.ReadAllBytes(path), Options)!;
        }
        catch (JsonException error)
        {
            throw new ContentException(content.Named(path), (int)(error.LineNumber ?? -1) + 1, error.Message, error);
        }
    }
}
