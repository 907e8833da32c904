using System.Collections.Concurrent;

namespace Shared.Util;

/// <summary>
/// The named numbers that a formula sees. Names match without regard to case.
/// Each name has one place for the whole process, so that formulas find their variables without a search.
/// </summary>
public sealed class FormulaVariables
{
    static readonly ConcurrentDictionary<string, int> Places = new(StringComparer.OrdinalIgnoreCase);
    static int placeCount;

    // What is not given is not a number; a formula treats both alike.
    float[] values = [];

    public FormulaVariables()
    {
    }

    /// <summary>Takes over a table of variables, in which no name may occur in two spellings.</summary>
    public FormulaVariables(IEnumerable<KeyValuePair<string, float>> variables)
    {
        foreach (var (name, value) in variables)
        {
            if (!float.IsNaN(this[PlaceOf(name)]))
                throw new ArgumentException($"The variable {name} is given twice.", nameof(variables));
            this[name] = value;
        }
    }

    public float this[string name]
    {
        set => this[PlaceOf(name)] = value;
    }

    /// <summary>The same by the place of the name, for values that change all the time.</summary>
    public float this[int place]
    {
        get => (uint)place < (uint)values.Length ? values[place] : float.NaN;
        set
        {
            if (place >= values.Length)
                Grow(place + 1);
            values[place] = SevenDigits.Round(value);
        }
    }

    public static int PlaceOf(string name) => Places.GetOrAdd(name, _ => Interlocked.Increment(ref placeCount) - 1);

    void Grow(int size)
    {
        var old = values.Length;
        Array.Resize(ref values, Math.Max(size, placeCount));
        values.AsSpan(old).Fill(float.NaN);
    }
}
