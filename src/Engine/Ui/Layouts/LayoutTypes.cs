using System.Globalization;
using System.Reflection;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui.Layouts;

/// <summary>The components that layouts can name, and how texts become values of their properties.</summary>
public sealed class LayoutTypes
{
    readonly Dictionary<string, Type> types = [];
    readonly Dictionary<Type, Func<string, object?>> converters = [];
    readonly Dictionary<(Type, string), PropertyInfo?> properties = [];

    public LayoutTypes()
    {
        AddAssembly(typeof(LayoutTypes).Assembly);
        Add(Number);
        Add(text => (int)Number(text));
        Add(text => text);
        Add(text => text switch { "true" => true, "false" => false, _ => throw new FormatException($"\"{text}\" is neither true nor false") });
        Add(text => Numbers(text) is [var x, var y] ? new Vector2(x, y) : throw new FormatException($"\"{text}\" is not a pair of numbers"));
        Add(text => Numbers(text) is { Length: 4 } n ? new Vector4(n[0], n[1], n[2], n[3]) : throw new FormatException($"\"{text}\" is not four numbers"));
        Add<IReadOnlyList<string>>(text => text.Split(','));
        Add(text => Numbers(text) switch
        {
            [var all] => new Edges(all),
            [var sides, var ends] => new Edges(sides, ends, sides, ends),
            [var left, var top, var right, var bottom] => new Edges(left, top, right, bottom),
            _ => throw new FormatException($"\"{text}\" is not one, two or four numbers"),
        });
        Add(Color);
        Add(Edges);
    }

    /// <summary>Makes the public components of an assembly available under their plain names.</summary>
    public void AddAssembly(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes())
            if (type is { IsAbstract: false, IsGenericType: false } && type.IsSubclassOf(typeof(Component)) && type.GetConstructor([]) is not null)
                types[type.Name] = type;
    }

    public void Add<T>(Func<string, T> converter) => converters[typeof(T)] = text => converter(text);

    public Type? Find(string name) => types.GetValueOrDefault(name);

    public PropertyInfo? Property(Type type, string attribute)
    {
        if (!properties.TryGetValue((type, attribute), out var property))
            properties.Add((type, attribute), property = type.GetProperty(char.ToUpperInvariant(attribute[0]) + attribute[1..]) ?? type.GetProperty(attribute));
        return property;
    }

    public bool CanConvert(Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        return type.IsEnum || converters.ContainsKey(type);
    }

    public object? Convert(Type type, string text)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        return type.IsEnum
            ? Enum.TryParse(type, text, ignoreCase: true, out var value) && (Enum.IsDefined(type, value!) || type.IsDefined(typeof(FlagsAttribute)))
                ? value
                : throw new FormatException($"\"{text}\" is none of {string.Join(", ", Enum.GetNames(type))}")
            : converters[type](text);
    }

    public static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"\"{text}\" is not a number");

    public static float[] Numbers(string text) => [.. text.Split(',').Select(Number)];

    /// <summary>All four, sides and ends, or left, top, right, bottom.</summary>
    public static Edges Edges(string text) => Numbers(text) switch
    {
        [var all] => new(all),
        [var sides, var ends] => new(sides, ends, sides, ends),
        [var left, var top, var right, var bottom] => new(left, top, right, bottom),
        _ => throw new FormatException($"\"{text}\" is not one, two or four numbers"),
    };

    /// <summary>"#rgb", "#rrggbb" or "#rrggbbaa".</summary>
    public static Color Color(string text)
    {
        var digits = text.StartsWith('#') ? text.Length == 4 ? string.Concat(text.Skip(1).Select(c => $"{c}{c}")) : text[1..] : "";
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits.PadRight(8, 'f'), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value))
            throw new FormatException($"\"{text}\" is not a colour");
        return new((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
    }
}
