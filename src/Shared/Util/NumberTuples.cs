using System.Globalization;
using System.Numerics;
using System.Text.Json.Serialization;

namespace Shared.Util;

/// <summary>
/// Small groups of numbers: grid positions, costs, colours. Their text form has ":" between the numbers.
/// The members that all of them share are generated; below is what only some have.
/// </summary>
static class NumberTuples
{
    /// <summary>Reads exactly as many numbers as there is room for.</summary>
    public static bool TryRead<T>(string? text, Span<T> values) where T : INumber<T>
    {
        var style = typeof(T) == typeof(int) ? NumberStyles.Integer : typeParser.Real;
        var count = 0;
        foreach (var part in text.AsSpan().Split(':'))
        {
            if (count == values.Length || !T.TryParse(text.AsSpan(part), style, CultureInfo.InvariantCulture, out values[count]!))
                return false;
            count++;
        }

        return count == values.Length;
    }

    public static int Divide(int a, int d) => d switch
    {
        0 => 0,
        -1 => -a,
        _ => a / d,
    };
}

public partial struct Int2
{
    /// <summary>The length of the pair, not its square.</summary>
    [JsonIgnore]
    public readonly float sqrMagnitude => ToVector2().Length();

    public static float GetDistance(Int2 a, Int2 b) => (a - b).sqrMagnitude;

    public static Int2 operator *(Int2 a, Int2 b) => new(a.field1 * b.field1, a.field2 * b.field2);

    public readonly bool IsZero() => this == Zero;

    public readonly Vector2 ToVector2() => new(field1, field2);

    public readonly Vector3 ToVector3() => new(field1, field2, 0);
}

public partial struct Int3
{
    public readonly Int2 ToInt2() => new(field1, field2);

    public readonly Vector2 ToVector2() => new(field1, field2);

    public readonly Vector3 ToVector3() => new(field1, field2, field3);
}

public partial struct Float2
{
    /// <summary>The length of the pair, not its square.</summary>
    [JsonIgnore]
    public readonly float sqrMagnitude => ToVector2().Length();

    public static float GetDistance(Float2 a, Float2 b) => (a - b).sqrMagnitude;

    public readonly Vector2 ToVector2() => new(field1, field2);

    public readonly Vector3 ToVector3() => new(field1, field2, 0);
}

public partial struct Float3
{
    public readonly Float2 ToFloat2() => new(field1, field2);

    public readonly Vector2 ToVector2() => new(field1, field2);

    public readonly Vector3 ToVector3() => new(field1, field2, field3);
}
