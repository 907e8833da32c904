/*
 * Converts battle records to UTF-8 JSON and back, driving both directions through the one Visit
 * method of each payload. Writing hands Visit a PayloadWriter, which fills a side buffer that
 * WriteUtf8 then embeds as an escaped string in the member s. Reading collects k, t and s from
 * each object, creates the record for k and lets a PayloadReader fill its fields over one or more
 * visits. PayloadText and the ReadPayload overload for strings serve a single record without the
 * array around it.
 */
using System.Buffers;
using System.Buffers.Text;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Shared.Util;

namespace Shared.Battle.Script;

/// <summary>Writes and reads the action script: a JSON array of records whose payloads are JSON texts themselves.</summary>
public static class BattleScript
{
    static readonly JsonWriterOptions WriterOptions = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, SkipValidation = true };
    /// <summary>
    /// Indexed by the numeric value of the kind, both when writing and in Create, which holds only
    /// while the enum counts up from 0 without gaps.
    /// </summary>
    static readonly byte[][] KindNames = [.. Enum.GetNames<BATTLEEX_SCRIPTTYPE>().Select(Encoding.UTF8.GetBytes)];

    // In many steps of a live fight nothing happens.
    public static string Write(IReadOnlyList<BEXScript_ActionBase> actions) => actions.Count == 0 ? "[]" : Encoding.UTF8.GetString(WriteUtf8(actions).WrittenSpan);

    /// <summary>
    /// A shake at step 5 becomes {"k":"V","t":5,"s":"{\"l\":0.5,\"x\":1,\"y\":2}"} in the array.
    /// The caller gets the buffer itself and reads its WrittenSpan.
    /// </summary>
    public static ArrayBufferWriter<byte> WriteUtf8(IReadOnlyList<BEXScript_ActionBase> actions)
    {
        // The capacity is only a first guess; the buffer grows when records take more than 128
        // bytes each.
        var text = new ArrayBufferWriter<byte>(64 + actions.Count * 128);
        var payload = new ArrayBufferWriter<byte>(256);
        using var json = new Utf8JsonWriter(text, WriterOptions);
        using var payloadJson = new Utf8JsonWriter(payload, WriterOptions);
        json.WriteStartArray();
        for (var i = 0; i < actions.Count; i++)
        {
            // Refills the one shared payload buffer, so its bytes must be copied into the script
            // below before the next round.
            WritePayload(actions[i], payload, payloadJson);
            json.WriteStartObject();
            json.WriteString("k"u8, KindNames[(int)actions[i].k]);
            json.WriteNumber("t"u8, actions[i].t);
            json.WriteString("s"u8, payload.WrittenSpan);
            json.WriteEndObject();
        }

        json.WriteEndArray();
        json.Flush();
        return text;
    }

    /// <summary>Reads a script back; kinds without a record are left out.</summary>
    /// <exception cref="InvalidDataException">The text is no script, or a payload does not fit its kind.</exception>
    public static List<BEXScript_ActionBase> Read(string text)
    {
        // Sized for the worst case, and the pool may lend a longer array still, so the reader gets
        // only the part that GetBytes filled.
        var bytes = ArrayPool<byte>.Shared.Rent(Encoding.UTF8.GetMaxByteCount(text.Length));
        var actions = new List<BEXScript_ActionBase>();
        try
        {
            var json = new Utf8JsonReader(bytes.AsSpan(0, Encoding.UTF8.GetBytes(text, bytes)));
            json.Read();
            Expect(JsonTokenType.StartArray, ref json);
            // ReadRecord leaves the reader on the closing brace of its object, so the next Read
            // lands on the next record or on the end of the array.
            while (json.Read() && json.TokenType != JsonTokenType.EndArray)
                if (ReadRecord(ref json) is { } action)
                    actions.Add(action);
            return actions;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException)
        {
            // The count covers records kept so far; those left out for their kind are not in it.
            throw new InvalidDataException($"Broken battle script after {actions.Count} records: {e.Message}", e);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(bytes);
        }
    }

    internal static string PayloadText(BEXScript_ActionBase action)
    {
        var payload = new ArrayBufferWriter<byte>(256);
        using var json = new Utf8JsonWriter(payload, WriterOptions);
        WritePayload(action, payload, json);
        return Encoding.UTF8.GetString(payload.WrittenSpan);
    }

    /// <summary>
    /// Overwrites only the fields named in the text; the others keep what the record already holds.
    /// Errors reach the caller as they are, without the wrapping that Read does.
    /// </summary>
    internal static void ReadPayload(BEXScript_ActionBase action, string text) => ReadPayload(action, Encoding.UTF8.GetBytes(text));

    static void WritePayload(BEXScript_ActionBase action, ArrayBufferWriter<byte> payload, Utf8JsonWriter json)
    {
        // Both the buffer and the writer are reset, so that the payload of the record before does
        // not stay in front of this one.
        payload.ResetWrittenCount();
        json.Reset();
        json.WriteStartObject();
        var writer = new PayloadWriter(json);
        action.Visit(ref writer);
        json.WriteEndObject();
        // Until the flush the last bytes are still pending in the writer and missing from
        // WrittenSpan, which both callers read next.
        json.Flush();
    }

    /// <summary>
    /// Accepts the members in any order. The payload is therefore kept aside until the whole object
    /// is read, since k, which decides its fields, may come after s.
    /// </summary>
    static BEXScript_ActionBase? ReadRecord(ref Utf8JsonReader json)
    {
        Expect(JsonTokenType.StartObject, ref json);
        BEXScript_ActionBase? action = null;
        var time = -1;
        byte[]? payload = null;
        var length = 0;
        try
        {
            while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
            {
                if (json.ValueTextEquals("k"u8))
                {
                    json.Read();
                    action = Create(ref json);
                }
                else if (json.ValueTextEquals("t"u8))
                {
                    json.Read();
                    time = json.GetInt32();
                }
                else if (json.ValueTextEquals("s"u8))
                {
                    json.Read();
                    Expect(JsonTokenType.String, ref json);
                    // When s occurs twice the last one counts, and the earlier buffer goes back to
                    // the pool first.
                    if (payload != null)
                        ArrayPool<byte>.Shared.Return(payload);
                    // Unescaping never lengthens the text, so the raw length is enough: {\"a\":1}
                    // takes 9 bytes raw and 7 once copied.
                    payload = ArrayPool<byte>.Shared.Rent(json.ValueSpan.Length);
                    length = json.CopyString(payload);
                }
                else
                {
                    json.Skip();
                }
            }

            // With k absent or without a record class, the payload is dropped unparsed, so its
            // content cannot make the script fail.
            if (action == null)
                return null;
            action.t = time;
            // Without s the span is empty, and the PayloadReader throws because it finds no
            // opening brace.
            ReadPayload(action, payload.AsSpan(0, length));
            return action;
        }
        finally
        {
            if (payload != null)
                ArrayPool<byte>.Shared.Return(payload);
        }
    }

    static void ReadPayload(BEXScript_ActionBase action, ReadOnlySpan<byte> text)
    {
        var reader = new PayloadReader(text);
        while (reader.Continue())
            action.Visit(ref reader);
    }

    /// <summary>
    /// Compares the current string with the kind names byte for byte, so case matters; an unknown
    /// name gives null, and ReadRecord then drops the record.
    /// </summary>
    static BEXScript_ActionBase? Create(ref Utf8JsonReader json)
    {
        for (var kind = 0; kind < KindNames.Length; kind++)
            if (json.ValueTextEquals(KindNames[kind]))
                return Create((BATTLEEX_SCRIPTTYPE)kind);
        return null;
    }

    /// <summary>
    /// Gives a new record holding its kind's default payload, which supplies the values for members
    /// the text omits. Z and U have no class and give null. A new kind needs a line here, or it is
    /// written but lost on reading.
    /// </summary>
    static BEXScript_ActionBase? Create(BATTLEEX_SCRIPTTYPE kind) => kind switch
    {
        BATTLEEX_SCRIPTTYPE.M => new BEXScript_ActionMove(),
        BATTLEEX_SCRIPTTYPE.H => new BEXScript_ActionDamage(),
        BATTLEEX_SCRIPTTYPE.N => new BEXScript_ActionNormalSkill(),
        BATTLEEX_SCRIPTTYPE.S => new BEXScript_ActionSuperSkill(),
        BATTLEEX_SCRIPTTYPE.B => new BEXScript_ActionBuff(),
        BATTLEEX_SCRIPTTYPE.E => new BEXScript_ActionEffect(),
        BATTLEEX_SCRIPTTYPE.C => new BEXScript_ActionDie(),
        BATTLEEX_SCRIPTTYPE.F => new BEXScript_ActionFlyItem(),
        BATTLEEX_SCRIPTTYPE.Y => new BEXScript_ActionSkillMove(),
        BATTLEEX_SCRIPTTYPE.W => new BEXScript_ActionSkillWarp(),
        BATTLEEX_SCRIPTTYPE.A => new BEXScript_ActionAnimation(),
        BATTLEEX_SCRIPTTYPE.D => new BEXScript_ActionDirection(),
        BATTLEEX_SCRIPTTYPE.K => new BEXScript_ActionSound(),
        BATTLEEX_SCRIPTTYPE.I => new BEXScript_ActionIdle(),
        BATTLEEX_SCRIPTTYPE.T => new BEXScript_ActionSkillStop(),
        BATTLEEX_SCRIPTTYPE.V => new BEXScript_ActionShake(),
        BATTLEEX_SCRIPTTYPE.P => new BEXScript_ActionCP(),
        BATTLEEX_SCRIPTTYPE.O => new BEXScript_ActionEffectTarget(),
        BATTLEEX_SCRIPTTYPE.L => new BEXScript_ActionBeckons(),
        BATTLEEX_SCRIPTTYPE.R => new BEXScript_ActionHitShowEffect(),
        BATTLEEX_SCRIPTTYPE.Q => new BEXScript_ActionSideBuff(),
        BATTLEEX_SCRIPTTYPE.X => new BEXScript_ActionTime(),
        BATTLEEX_SCRIPTTYPE.RE => new BEXScript_ActionResurrection(),
        BATTLEEX_SCRIPTTYPE.DO => new BEXScript_ActionDodge(),
        _ => null,
    };

    /// <summary>
    /// Checks the token the reader stands on and does not advance.
    /// </summary>
    static void Expect(JsonTokenType token, ref Utf8JsonReader json)
    {
        if (json.TokenType != token)
            throw new JsonException($"{token} expected, {json.TokenType} found");
    }

    struct PayloadWriter(Utf8JsonWriter json) : IPayloadVisitor
    {
        public readonly void Field(ReadOnlySpan<byte> name, ref int value) => json.WriteNumber(name, value);

        /// <summary>
        /// JSON has no NaN or infinity and the writer would throw on them, so they are written as
        /// null, which PayloadReader turns into 0.
        /// </summary>
        public readonly void Field(ReadOnlySpan<byte> name, ref float value)
        {
            if (float.IsFinite(value))
                json.WriteNumber(name, value);
            else
                json.WriteNull(name);
        }

        public readonly void Field(ReadOnlySpan<byte> name, ref bool value) => json.WriteBoolean(name, value);

        public readonly void Field(ReadOnlySpan<byte> name, ref string? value) => json.WriteString(name, value);

        public readonly void Field(ReadOnlySpan<byte> name, ref Int2 cell)
        {
            // Two numbers of at most 11 characters, as in -2147483648, and the colon need 23
            // bytes. Column 3 and row -2 give "3:-2".
            Span<byte> text = stackalloc byte[24];
            Utf8Formatter.TryFormat(cell.field1, text, out var length);
            text[length++] = (byte)':';
            Utf8Formatter.TryFormat(cell.field2, text[length..], out var rest);
            json.WriteString(name, text[..(length + rest)]);
        }

        /// <summary>
        /// Every value besides N and S is written as B.
        /// </summary>
        public readonly void Field(ReadOnlySpan<byte> name, ref BATTLEEX_DAMAGETYPE value) =>
            json.WriteString(name, value switch { BATTLEEX_DAMAGETYPE.N => "N"u8, BATTLEEX_DAMAGETYPE.S => "S"u8, _ => "B"u8 });

        public readonly void NumberText(ReadOnlySpan<byte> name, ref int value)
        {
            Span<byte> text = stackalloc byte[12];
            Utf8Formatter.TryFormat(value, text, out var length);
            json.WriteString(name, text[..length]);
        }
    }

    /// <summary>Takes the members as they come: in written order one visit reads them all, in any other order it takes several.</summary>
    ref struct PayloadReader : IPayloadVisitor
    {
        /// <summary>
        /// Between two Field calls it stands on a member name not yet taken, or on the closing
        /// brace.
        /// </summary>
        Utf8JsonReader _json;
        /// <summary>
        /// Bytes consumed at the last Continue; -1 matches no position, so the first call skips
        /// nothing.
        /// </summary>
        long _seen = -1;

        public PayloadReader(ReadOnlySpan<byte> text)
        {
            _json = new Utf8JsonReader(text);
            _json.Read();
            Expect(JsonTokenType.StartObject, ref _json);
            _json.Read();
        }

        /// <summary>
        /// Called before each visit. No progress since the last call means that no field took the
        /// current member, so it is skipped, or the loop would never end. With fields a and d,
        /// {"d":1,"a":2} needs two visits: the first takes d, the second a. In {"q":9,"a":2} the
        /// first visit takes nothing, q is skipped, and the second takes a.
        /// </summary>
        public bool Continue()
        {
            if (_json.BytesConsumed == _seen)
            {
                _json.Skip();
                _json.Read();
            }

            _seen = _json.BytesConsumed;
            return _json.TokenType == JsonTokenType.PropertyName;
        }

        /// <summary>
        /// Leaves the value alone unless the current member has this name. The other overloads
        /// follow the same pattern, and each ends by moving on to the next member name, where Found
        /// expects the reader.
        /// </summary>
        public void Field(ReadOnlySpan<byte> name, ref int value)
        {
            if (!Found(name))
                return;
            value = _json.TokenType == JsonTokenType.Null ? 0 : _json.GetInt32();
            _json.Read();
        }

        public void Field(ReadOnlySpan<byte> name, ref float value)
        {
            if (!Found(name))
                return;
            value = _json.TokenType == JsonTokenType.Null ? 0 : _json.GetSingle();
            _json.Read();
        }

        public void Field(ReadOnlySpan<byte> name, ref bool value)
        {
            if (!Found(name))
                return;
            value = _json.TokenType != JsonTokenType.Null && _json.GetBoolean();
            _json.Read();
        }

        public void Field(ReadOnlySpan<byte> name, ref string? value)
        {
            if (!Found(name))
                return;
            value = _json.GetString();
            _json.Read();
        }

        public void Field(ReadOnlySpan<byte> name, ref Int2 cell)
        {
            if (!Found(name))
                return;
            cell = Int2.Parse(_json.GetString() ?? "");
            _json.Read();
        }

        public void Field(ReadOnlySpan<byte> name, ref BATTLEEX_DAMAGETYPE value)
        {
            if (!Found(name))
                return;
            // Only these three exact letters are accepted; null throws as well, instead of falling
            // back to a default as numbers do.
            value = _json.ValueTextEquals("N"u8) ? BATTLEEX_DAMAGETYPE.N
                : _json.ValueTextEquals("S"u8) ? BATTLEEX_DAMAGETYPE.S
                : _json.ValueTextEquals("B"u8) ? BATTLEEX_DAMAGETYPE.B
                : throw new JsonException("Unknown kind of damage");
            _json.Read();
        }

        public void NumberText(ReadOnlySpan<byte> name, ref int value)
        {
            if (!Found(name))
                return;
            // Parses the raw bytes, so 12 is read with or without quotes. Text that does not start
            // with a number gives 0 and no exception.
            _ = Utf8Parser.TryParse(_json.ValueSpan, out value, out _);
            _json.Read();
        }

        /// <summary>
        /// The order of the tests matters: ValueTextEquals throws on the closing brace, and the
        /// final Read may step to the value only after the name has matched. On a mismatch the
        /// reader stays put for the next field.
        /// </summary>
        bool Found(ReadOnlySpan<byte> name) => _json.TokenType == JsonTokenType.PropertyName && _json.ValueTextEquals(name) && _json.Read();
    }
}
