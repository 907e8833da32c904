/*
 * Decides by overload whether a cell holds the mark of a blank one: the type's largest value for
 * integers, about -1 for floating-point numbers, null or empty for strings. Tuples hand their
 * fields to one of the two All helpers, which demand the mark in every field. No state is kept, so
 * the checks may be called in any order.
 */
using System.Diagnostics.CodeAnalysis;
using Shared.Util;

namespace Shared.Tables;

/// <summary>Tells whether a cell was left blank, which each type of cell shows by a value of its own.</summary>
public static class TABLE
{
    public static bool IsInvalid(byte value) => value == byte.MaxValue;
    public static bool IsInvalid(short value) => value == short.MaxValue;
    public static bool IsInvalid(ushort value) => value == ushort.MaxValue;
    public static bool IsInvalid(int value) => value == int.MaxValue;
    public static bool IsInvalid(uint value) => value == uint.MaxValue;
    public static bool IsInvalid(long value) => value == long.MaxValue;
    public static bool IsInvalid(ulong value) => value == ulong.MaxValue;
    /// <summary>
    /// The tolerance makes -1.0005 count as blank too; NaN does not, since comparisons with it are
    /// false.
    /// </summary>
    public static bool IsInvalid(float value) => MathF.Abs(-1 - value) < 0.001f;
    public static bool IsInvalid(double value) => Math.Abs(-1 - value) < 0.001f;
    public static bool IsInvalid([NotNullWhen(false)] string? value) => string.IsNullOrEmpty(value);

    /// <summary>
    /// A tuple that is blank only in part counts as filled: (int.MaxValue, 5) gives false.
    /// </summary>
    public static bool IsInvalid(Int2 value) => All(value.field1, value.field2);
    public static bool IsInvalid(Int3 value) => All(value.field1, value.field2, value.field3);
    public static bool IsInvalid(Int4 value) => All(value.field1, value.field2, value.field3, value.field4);

    public static bool IsInvalid(Float2 value) => All(value.field1, value.field2);
    public static bool IsInvalid(Float3 value) => All(value.field1, value.field2, value.field3);
    public static bool IsInvalid(Float4 value) => All(value.field1, value.field2, value.field3, value.field4);
    public static bool IsInvalid(Float5 value) => All(value.field1, value.field2, value.field3, value.field4, value.field5);
    public static bool IsInvalid(Float6 value) => All(value.field1, value.field2, value.field3, value.field4, value.field5, value.field6);

    static bool All(params ReadOnlySpan<int> numbers) => !numbers.ContainsAnyExcept(int.MaxValue);

    static bool All(params ReadOnlySpan<float> numbers)
    {
        foreach (var number in numbers)
        {
            // One real number settles the answer, so the remaining fields are not looked at.
            if (!IsInvalid(number))
                return false;
        }

        return true;
    }
}
