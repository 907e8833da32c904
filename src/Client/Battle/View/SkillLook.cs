using Microsoft.Xna.Framework;
using Shared.Battle.Skills;

namespace Client.Battle.View;

/// <summary>Where an effect of a skill shows on a fighter.</summary>
enum Spot
{
    /// <summary>At the end of the weapon, and stays there while it moves.</summary>
    Weapon,

    /// <summary>Where a blade cuts the air.</summary>
    Swing,

    /// <summary>At the feet, behind and before the figure.</summary>
    Feet, Front,

    Chest, Middle, Head,
}

/// <param name="At">Seconds after the blow, below 0 before it.</param>
readonly record struct Cue(string Effect, Spot Spot, float At = 0, float Size = 1);

/// <summary>What drawing connects caster and victim: its file, how long it was drawn and how thick it appears.</summary>
readonly record struct Ray(string Effect, float Length, float Width, bool Jumps = false);

/// <summary>
/// How an effect of a skill plays: anticipation, strike, impact, aftermath. The kind decides shape and rhythm, the element colour
/// and matter. Both follow from the effect that the table names for the hit, such as slash_fire.
/// </summary>
sealed record SkillLook
{
    const string Folder = "Game/Effect/Battle/", Element = "{element}";

    static readonly Dictionary<string, SkillLook> Kinds = new()
    {
        ["slash"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.27f, 0.9f), new("swing_{element}", Spot.Swing, -0.07f, 1.15f)],
            Victim = [new("slash_{element}", Spot.Chest), new("after_{element}", Spot.Feet, 0.09f)],
        },
        ["hit"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.27f), new("muzzle_{element}", Spot.Weapon)],
            Victim = [new("hit_{element}", Spot.Chest, 0, 1.15f)],
        },
        ["beam_hit"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.32f, 1.25f), new("muzzle_{element}", Spot.Weapon, 0, 1.3f), new("beam_foot_{element}", Spot.Weapon)],
            Victim = [new("beam_hit_{element}", Spot.Chest), new("after_{element}", Spot.Feet, 0.38f)],
            Ray = new("beam_{element}", 100, 0.8f),
        },
        ["lightning"] = new()
        {
            Caster = [new("gather_storm", Spot.Weapon, -0.32f, 1.25f), new("muzzle_storm", Spot.Weapon, 0, 1.4f), new("beam_foot_storm", Spot.Weapon)],
            Victim = [new("beam_hit_storm", Spot.Chest, 0, 0.9f)],
            Ray = new("lightning", 400, 0.9f, Jumps: true),
        },
        ["area"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.32f, 1.1f)],
            Warning = new("area_{element}", Spot.Feet, -0.3f, 0.96f),
            Victim = [new("hit_{element}", Spot.Chest, 0, 0.8f), new("after_{element}", Spot.Feet, 0.12f)],
        },
        ["heal"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.4f)],
            Victim = [new("heal_{element}", Spot.Feet), new("heal_rise_{element}", Spot.Front)],
            Light = (new Color(240, 255, 220), 0.24f, 0.4f),
        },
        ["shield"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.4f)],
            Victim = [new("shield_{element}", Spot.Middle, 0, 1.06f)],
            Light = (null, 0.1f, 0.7f),
        },
        ["summon"] = new() { Caster = [new("gather_{element}", Spot.Weapon, -0.4f)] },
        ["curse"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.32f, 1.1f)],
            Victim = [new("curse_{element}", Spot.Head, 0, 1.05f)],
            Light = (null, 0.9f, 0.55f),
            Weakens = true,
        },
        ["buff"] = new()
        {
            Caster = [new("gather_{element}", Spot.Weapon, -0.4f)],
            Victim = [new("buff", Spot.Front)],
            Light = (new Color(255, 232, 160), 0.2f, 0.4f),
        },
    };

    static readonly Dictionary<string, Color> Colors = new()
    {
        ["fire"] = new(255, 154, 46), ["storm"] = new(99, 220, 255), ["life"] = new(140, 240, 106),
        ["shade"] = new(165, 139, 255), ["rose"] = new(255, 143, 208), ["steel"] = new(223, 232, 251),
    };

    public Cue[] Caster { get; private init; } = [];
    public Cue[] Victim { get; private init; } = [];

    /// <summary>Stays at the caster's feet until the blow.</summary>
    public Cue? Cast { get; private init; }

    /// <summary>What flies to the victim, or nothing.</summary>
    public string Shot { get; private init; } = "";

    /// <summary>Shows on the victim of a combo.</summary>
    public Cue Combo { get; private init; }

    /// <summary>Lights up the one who announces an ultimate.</summary>
    public Cue Ultimate { get; private init; }

    /// <summary>Where the picture of an ultimate comes down, and what it draws behind it.</summary>
    public Cue Landing { get; private init; }
    public Cue Trail { get; private init; }

    /// <summary>Shows below everybody who will be struck.</summary>
    public Cue? Warning { get; private init; }

    public Ray? Ray { get; private init; }

    /// <summary>How the victim lights up where no blow does it; without a colour in that of the element.</summary>
    public (Color? Color, float Seconds, float Share)? Light { get; private init; }

    /// <summary>The victim flinches, and a word says what has happened to him.</summary>
    public bool Weakens { get; private init; }

    public string ElementName { get; private init; } = "steel";

    public Color Color => Colors[ElementName];

    /// <summary>Null for an effect that nobody sees.</summary>
    public static SkillLook? Of(EffectRow row)
    {
        if (row.Data.ToEffectResource is not { Length: > 0 } path)
            return null;

        var name = FileOf(path);
        var split = name.LastIndexOf('_');
        var element = Colors.ContainsKey(name[(split + 1)..]) ? name[(split + 1)..] : FileOf(row.Data.FromEffectResource).Split('_')[^1];
        if (!Colors.ContainsKey(element))
            element = name == "lightning" ? "storm" : "steel";
        var look = Kinds.GetValueOrDefault(split > 0 && name.EndsWith(element, StringComparison.Ordinal) ? name[..split] : name) is { } kind
            ? kind with
            {
                Caster = [.. kind.Caster.Select(In)], Victim = [.. kind.Victim.Select(In)], Warning = kind.Warning is { } warning ? In(warning) : null,
                Ray = kind.Ray is { } ray ? ray with { Effect = ray.Effect.Replace(Element, element) } : null,
            }
            : new() { Victim = [new(name, Spot.Chest)] };
        return look with
        {
            ElementName = element,
            Cast = row.Data.FromEffectResource is { Length: > 0 } cast ? new(FileOf(cast), Spot.Feet, 0, 0.9f) : null,
            Shot = FileOf(row.Data.PassEffectResource),
            Combo = new($"combo_{element}", Spot.Chest, 0, 1.05f), Ultimate = new($"ultimate_{element}", Spot.Feet),
            Landing = new($"omen_{element}", Spot.Feet), Trail = new($"omen_trail_{element}", Spot.Middle),
        };

        Cue In(Cue cue) => cue with { Effect = cue.Effect.Replace(Element, element) };
    }

    /// <summary>Everything that it can show.</summary>
    public IEnumerable<string> Effects => Caster.Concat(Victim).Concat([Combo, Ultimate, Warning ?? Combo, Cast ?? Combo]).Select(static cue => cue.Effect)
        .Concat([Shot, Ray?.Effect ?? ""]).Where(static effect => effect != "").Distinct();

    /// <summary>The name under which the field knows an effect of the tables.</summary>
    public static string FileOf(string path) => path.StartsWith(Folder, StringComparison.Ordinal) ? path[Folder.Length..] : path;
}
