/*
 * Parses the packet schema in two steps and holds the model that the generator works from. Read is
 * called once for each file: it joins continued lines, gathers documentation and hands the rest to
 * ReadLine, which adds to Classes and Enums or to the class that is currently open. Resolve then
 * runs once over the whole, drops duplicates and gives each remaining field its kind. Problems end
 * up in Faults, so one bad line does not hide the others.
 */
using System.Globalization;

namespace Generators.Packets;

/// <summary>
/// Reads the packet schema files:
/// <code>
/// # A line of documentation for the class below; "##" opens a section.
/// request CGSkillUpRequest -> GCSkillUpResult      roles: request, answer, push, record, server; then the answer
///     1 heroID int                                 tag, name, type; written to the wire in this order
///     2 lSkills SkillInfo[]                        "[]" makes a list; " = new" a record that is never absent
///     enum EResult: Success 0, NoSuchHero 1        nested; others name it as GCSkillUpResult.EResult
/// </code>
/// An enum at the left margin stands alone. A line that ends in a comma goes on in the next one.
/// </summary>
internal sealed class PacketSchema
{
    static readonly string[] Roles = ["request", "answer", "push", "record", "server"];

    public List<PacketClass> Classes { get; } = [];
    public List<PacketEnum> Enums { get; } = [];

    /// <summary>What is wrong. All else is read all the same, or the fault would drown in errors about missing packets.</summary>
    public List<SchemaException> Faults { get; } = [];

    public void Read(string path, string text)
    {
        var documentation = new List<string>();
        PacketClass? current = null;
        var lines = text.Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            // Taken before lines are joined, so a fault in a continued line points to the line
            // where it began.
            var place = new SchemaPlace(path, i);
            var line = lines[i].TrimEnd();
            // Advancing i uses up the joined line: "enum E: A 0," followed by "    B 1" is read as
            // "enum E: A 0, B 1". The test of the first character keeps a comment that ends in a
            // comma from swallowing the next line.
            while (line.EndsWith(",", StringComparison.Ordinal) && line[0] != '#' && i + 1 < lines.Length)
                line += " " + lines[++i].Trim();

            if (line.Length == 0 || line[0] == '#')
            {
                // Only "# " with text adds documentation. A blank line, "##" or a lone "#" clears
                // it, so a comment must stand directly above its class or enum.
                if (line.StartsWith("# ", StringComparison.Ordinal))
                    documentation.Add(line.Substring(2));
                else
                    documentation.Clear();
                continue;
            }

            try
            {
                ReadLine(line, place, documentation, ref current);
            }
            catch (SchemaException fault)
            {
                Faults.Add(fault);
            }
        }
    }

    void ReadLine(string line, SchemaPlace place, List<string> documentation, ref PacketClass? current)
    {
        // Only a space counts as indentation; a line that starts with a tab is taken for one at
        // the margin. The placeholder class set below is not in Classes, so fields added to it
        // after a bad header vanish without further faults. After an enum at the margin there is
        // no open class, and an indented line is a fault.
        var words = line.Split([' '], StringSplitOptions.RemoveEmptyEntries);
        if (line[0] != ' ')
        {
            // A class whose own line is wrong still takes its fields.
            current = words[0] == "enum" ? null : new PacketClass(place, "", [], null, "");
            if (words[0] == "enum")
                Enums.Add(ReadEnum(line, place, documentation));
            else
                Classes.Add(current = ReadClass(words, place, documentation));
            // The list is used again for the next class. What was read has already been joined
            // into a string.
            documentation.Clear();
        }
        else if (current is null)
            throw new SchemaException(place, "a field outside a class");
        else if (words[0] == "enum")
            current.Enums.Add(ReadEnum(line.Trim(), place, []));
        else
            current.Fields.Add(ReadField(words, place));
    }

    /// <summary>Settles what every type name stands for, which only the whole family can tell.</summary>
    public void Resolve()
    {
        var classes = new Dictionary<string, PacketClass>();
        foreach (var packet in Classes)
        {
            // The first definition stays and later ones are reported. They are removed after the
            // loop, because a list cannot change while it is enumerated.
            if (classes.ContainsKey(packet.Name))
                Faults.Add(new SchemaException(packet.Place, $"{packet.Name} is defined twice"));
            else
                classes.Add(packet.Name, packet);
        }

        Classes.RemoveAll(packet => classes[packet.Name] != packet);

        foreach (var packet in Classes)
        {
            if (packet.Answer is { } answer && !classes.ContainsKey(answer))
            {
                Faults.Add(new SchemaException(packet.Place, $"the answer {answer} is not defined"));
                // Without this, the generated code would refer to a class that does not exist.
                packet.Answer = null;
            }

            // Goes over a copy, since fields are removed on the way.
            foreach (var field in packet.Fields.ToArray())
            {
                // Compares with the earlier fields that are still there. Of "1 a", "1 b" and "2
                // b", the second goes because of its tag, and the third then stays, as the other b
                // is gone.
                if (packet.Fields.TakeWhile(other => other != field).Any(other => other.Tag == field.Tag || other.Name == field.Name))
                {
                    Faults.Add(new SchemaException(field.Place, $"{packet.Name} has two fields {field.Tag} or {field.Name}"));
                    packet.Fields.Remove(field);
                    continue;
                }

                // For "GCSkillUpResult.EResult" the owner is GCSkillUpResult and the enum EResult.
                // Without a dot the index is -1, so the owner is the packet itself and
                // Substring(dot + 1) yields the whole name. An enum of the owner is tried before a
                // record of the same name.
                var dot = field.Type.IndexOf('.');
                var owner = dot < 0 ? packet : classes.TryGetValue(field.Type.Substring(0, dot), out var other1) ? other1 : null;
                field.Kind = field.Type switch
                {
                    "int" => FieldKind.Int,
                    "long" => FieldKind.Long,
                    "float" => FieldKind.Float,
                    "double" => FieldKind.Double,
                    "bool" => FieldKind.Bool,
                    "string" => FieldKind.String,
                    _ when owner?.Enums.Any(e => e.Name == field.Type.Substring(dot + 1)) == true => FieldKind.Enum,
                    _ when classes.ContainsKey(field.Type) => FieldKind.Record,
                    _ => FieldKind.Int,
                };
                // Int is also the fallback for an unknown type, and only the name tells the two
                // apart. The field stays in the class as an int.
                if (field.Kind == FieldKind.Int && field.Type != "int")
                    Faults.Add(new SchemaException(field.Place, $"unknown type {field.Type}"));
                if (field.IsList && field.Kind == FieldKind.Enum)
                    Faults.Add(new SchemaException(field.Place, "the wire knows no lists of enums"));
            }
        }
    }

    static PacketClass ReadClass(string[] words, SchemaPlace place, List<string> documentation)
    {
        // The leading words that are roles are taken off; one word or "Name -> Answer" must
        // remain. "request CGSkillUpRequest -> GCSkillUpResult" gives one role and three words. A
        // class cannot bear the name of a role.
        var roles = words.TakeWhile(Roles.Contains).ToArray();
        var rest = words.Skip(roles.Length).ToArray();
        if (roles.Length == 0 || !(rest.Length == 1 || rest.Length == 3 && rest[1] == "->"))
            throw new SchemaException(place, "expected roles, a name and perhaps \"-> Answer\"");
        return new PacketClass(place, rest[0], roles, rest.Length == 3 ? rest[2] : null, string.Join("\n", documentation));
    }

    static PacketField ReadField(string[] words, SchemaPlace place)
    {
        // Either three words or exactly five ending in "= new". The count is tested before the
        // tag, so a short line is refused without reading further words.
        var isCreated = words.Length == 5 && words[3] == "=" && words[4] == "new";
        if (words.Length != 3 && !isCreated || !TryParse(words[0], out var tag) || tag < 1)
            throw new SchemaException(place, "expected a positive tag, a name and a type");
        // "SkillInfo[]" is kept as type SkillInfo with IsList set, so Resolve looks up the bare
        // name.
        var isList = words[2].EndsWith("[]", StringComparison.Ordinal);
        return new PacketField(place, tag, words[1], isList ? words[2].Substring(0, words[2].Length - 2) : words[2], isList, isCreated);
    }

    static PacketEnum ReadEnum(string line, SchemaPlace place, List<string> documentation)
    {
        var colon = line.IndexOf(':');
        if (colon < 0)
            throw new SchemaException(place, "expected a colon after the enum's name");
        // Each value must be a name, one space and a number: "Success 0" becomes "Success = 0". A
        // second space between them or a trailing comma gives a wrong number of pieces and is a
        // fault.
        var values = line.Substring(colon + 1).Split(',').Select(value => value.Trim().Split(' ')).ToList();
        if (values.Any(value => value.Length != 2 || !TryParse(value[1], out _)))
            throw new SchemaException(place, "expected enum values as name and number");
        // Skips the five characters of "enum ", so the caller must pass the line without
        // indentation.
        return new PacketEnum(line.Substring(5, colon - 5).Trim(), [.. values.Select(v => $"{v[0]} = {v[1]}")], string.Join("\n", documentation));
    }

    /// <summary>
    /// The invariant culture makes the result independent of the machine that builds. Enum values
    /// may be negative; tags are checked for that in ReadField.
    /// </summary>
    static bool TryParse(string text, out int number) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);
}

internal enum FieldKind { Int, Long, Float, Double, Bool, String, Enum, Record }

internal sealed class PacketClass(SchemaPlace place, string name, string[] roles, string? answer, string documentation)
{
    public SchemaPlace Place { get; } = place;
    public string Name { get; } = name;
    public string[] Roles { get; } = roles;
    /// <summary>
    /// Null if the header names no answer, or once Resolve has found that it is not defined.
    /// </summary>
    public string? Answer { get; set; } = answer;
    public string Documentation { get; } = documentation;
    public List<PacketField> Fields { get; } = [];
    public List<PacketEnum> Enums { get; } = [];
}

internal sealed class PacketField(SchemaPlace place, int tag, string name, string type, bool isList, bool isCreated)
{
    public SchemaPlace Place { get; } = place;
    public int Tag { get; } = tag;
    public string Name { get; } = name;
    public string Type { get; } = type;
    public bool IsList { get; } = isList;
    public bool IsCreated { get; } = isCreated;
    /// <summary>
    /// Int by default, so it means nothing until Resolve has set it.
    /// </summary>
    public FieldKind Kind { get; set; }
}

internal sealed class PacketEnum(string name, string[] values, string documentation)
{
    public string Name { get; } = name;
    public string[] Values { get; } = values;
    public string Documentation { get; } = documentation;
}

/// <summary>
/// Where something stands in a schema file. The line counts from zero.
/// </summary>
internal readonly struct SchemaPlace(string path, int line)
{
    public string Path { get; } = path;
    public int Line { get; } = line;
}

/// <summary>
/// Thrown while a line is read and caught in Read; Resolve puts it into Faults without throwing.
/// </summary>
internal sealed class SchemaException(SchemaPlace place, string message) : Exception(message)
{
    public SchemaPlace Place { get; } = place;
}
