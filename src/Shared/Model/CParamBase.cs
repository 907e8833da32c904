using System.Globalization;
using Shared.Util;

namespace Shared.Model;

/// <summary>One named value of a game object. Reads convert between types; a text that is no number never fails.</summary>
public sealed class CParamBase(string name, EParamType type, bool bNeedSyncToClient, bool bDBData)
{
    // The value as given and as the parameter's own type. A network worker may set it while the main thread reads, so
    // both are swapped at once.
    sealed record Content(object Raw, object? Typed);

    Content? content;

    public string m_name => name;
    public int nameHash { get; } = ParamNameDefs.GetIndex(name);
    public EParamType m_type => type;

    /// <summary>Whether the client is told of changes.</summary>
    public bool m_bNeedSyncToClient => bNeedSyncToClient;

    /// <summary>Whether the database keeps the value.</summary>
    public bool m_bDBData => bDBData;

    /// <summary>Changed since the client was last told.</summary>
    public bool dirty { get; private set; }

    /// <summary>Changed since it was loaded or last saved.</summary>
    public bool dbdirty { get; private set; }

    public bool HasValue => content is not null;

    /// <summary>The first load of a stored value leaves nothing to save.</summary>
    internal void setValue(object? value, bool bSendToClientImmediately, bool bFirstLoad = false)
    {
        if (value is null)
            return;

        // Much is set again and again as it was. A new object in an old one each time would lengthen the pauses of a full server.
        var (old, typed) = (content, Typed(value));
        if (!Equals(value, old?.Raw))
            content = new(value, typed);
        var changed = !Equals(typed, old is null ? Typed("") : old.Typed);

        dirty |= changed || bSendToClientImmediately && !bFirstLoad;
        dbdirty |= changed && bDBData && !bFirstLoad;
    }

    public object getValue() => content?.Raw ?? 0;

    /// <summary>A 64-bit amount that is too large for an int reads as the largest int, not as nothing.</summary>
    public int getIntValue() => content switch
    {
        null => 0,
        { Typed: int value } => value,
        { Typed: long value } => (int)Math.Clamp(value, int.MinValue, int.MaxValue),
        { Typed: float value } => (int)value,
        _ => PackedText.Int(getStringValue()),
    };

    public long getInt64Value() => content switch
    {
        null => 0,
        { Typed: long value } => value,
        _ => typeParser.Int64Parse(getStringValue()),
    };

    public float getFloatValue() => content switch
    {
        null => 0,
        { Typed: float value } => value,
        _ => typeParser.floatParse(getStringValue()),
    };

    public double getDoubleValue() => content switch
    {
        null => 0,
        { Typed: double value } => value,
        _ => typeParser.doubleParse(getStringValue()),
    };

    public string getStringValue() => content is { } set ? Text(set.Raw) : "";

    /// <summary>Takes note that the client knows the value. Whoever reads the value for this calls here first, so that a change in between is not lost.</summary>
    internal void ClearDirty() => dirty = false;

    internal void ClearDbDirty() => dbdirty = false;

    object? Typed(object value) => type switch
    {
        EParamType.ParamType_Int => value is int ? value : typeParser.intParse(Text(value), 0),
        EParamType.ParamType_Int64 => value is long ? value : typeParser.Int64Parse(Text(value), 0),
        EParamType.ParamType_Float => value is float ? value : typeParser.floatParse(Text(value), 0),
        EParamType.ParamType_Double => value is double ? value : typeParser.doubleParse(Text(value), 0),
        EParamType.ParamType_String => Text(value),
        _ => value,
    };

    static string Text(object value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}
