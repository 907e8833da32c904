/*
 * Turns objects into JSON or XML text and back, with the caller naming the type to read. JSON uses
 * one set of options for writing and another for reading; the reading one adjusts the contract of
 * a type so that its members of value types accept null. Written JSON then passes through a
 * regular expression that drops the blank after member names. XML goes through UTF-8 bytes in
 * memory in both directions.
 */
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Serialization;

namespace Shared.Util;

/// <summary>Objects with public fields or properties as text and back.</summary>
public static partial class JsonHelper
{
    /// <summary>
    /// An object nested deeper than MaxDepth, or one that contains itself, ends in a JsonException.
    /// </summary>
    static readonly JsonSerializerOptions Writing = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        IndentCharacter = '\t',
        IndentSize = 1,
        // 25 levels of objects and lists; the values inside the last one count too.
        MaxDepth = 26,
        // The text never stands in a web page, so names and messages stay readable.
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    static readonly JsonSerializerOptions Reading = new()
    {
        IncludeFields = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { ReadNullAsDefault } },
    };

    /// <summary>
    /// JSON escapes line breaks and quotes inside strings, so a match from the start of a line can
    /// only end at a member's own colon: "a": "b: c" becomes "a":"b: c", with the value untouched.
    /// </summary>
    public static string SerializeObject(object pObject) =>
        BlankAfterName().Replace(JsonSerializer.Serialize(pObject, Writing), "");

    public static object DeserializeObject(string JsonFromString, Type type) =>
        JsonSerializer.Deserialize(JsonFromString, type, Reading)
        ?? throw new JsonException($"The text holds no {type.Name} but null.");

    public static string UTF8ByteArrayToString(byte[] characters) => Encoding.UTF8.GetString(characters);

    public static byte[] StringToUTF8ByteArray(string pXmlString) => Encoding.UTF8.GetBytes(pXmlString);

    public static string XMLSerializeObject(object pObject, Type _type)
    {
        using var buffer = new MemoryStream();
        // The writer must be closed before the buffer is read, or its last output would be
        // missing. Without the byte order mark the text starts directly with the declaration.
        using (var writer = XmlWriter.Create(buffer, new() { Encoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false) }))
            new XmlSerializer(_type).Serialize(writer, pObject);
        return UTF8ByteArrayToString(buffer.ToArray());
    }

    public static object? XMLDeserializeObject(string pXmlizedString, Type type)
    {
        using var reader = XmlReader.Create(new MemoryStream(StringToUTF8ByteArray(pXmlizedString)));
        return new XmlSerializer(type).Deserialize(reader);
    }

    // The standard layout but for the blank after the name of a member.
    [GeneratedRegex("""(?<=^\t*"([^"\\]|\\.)*":) """, RegexOptions.Multiline)]
    private static partial Regex BlankAfterName();

    /// <summary>
    /// With {"n":null} an int member n becomes 0, while a member that the text leaves out keeps
    /// what its constructor gave it. Null as an element of a list of int still fails, because only
    /// members are changed here.
    /// </summary>
    static void ReadNullAsDefault(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
        {
            var value = property.PropertyType;
            // Nullable members take null already, and a converter set on the member itself is
            // kept.
            if (value.IsValueType && Nullable.GetUnderlyingType(value) == null && property.CustomConverter == null)
            {
                property.CustomConverter = (JsonConverter)Activator.CreateInstance(
                    typeof(NullAsDefault<>).MakeGenericType(value), type.Options.GetConverter(value))!;
            }
        }
    }

    sealed class NullAsDefault<T>(JsonConverter<T> inner) : JsonConverter<T> where T : struct
    {
        public override bool HandleNull => true;

        public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.Null ? default : inner.Read(ref reader, type, options);

        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => inner.Write(writer, value, options);
    }
}
