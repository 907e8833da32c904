namespace Tools.Art;

/// <summary>A row of heroes.json: everything that makes a hero look like nobody else.</summary>
public sealed record HeroLook
{
    public required string Name { get; init; }
    public required string Faction { get; init; }
    public required string Role { get; init; }

    /// <summary>File below parts/puppet.</summary>
    public required string Outfit { get; init; }

    /// <summary>Way of fighting; chooses the poses in rig.json.</summary>
    public required string Style { get; init; }

    /// <summary>In the near hand.</summary>
    public string? Weapon { get; init; }

    /// <summary>In the far hand, which leads.</summary>
    public string? Off { get; init; }

    public IReadOnlyList<string> Gear { get; init; } = [];
    public required HeadLook Head { get; init; }
    public Dictionary<string, string> Palette { get; init; } = [];
}

/// <summary>A row of skins.json: other clothes for a hero. What it leaves out stays as the hero always has it.</summary>
public sealed record SkinLook
{
    /// <summary>Row of heroes.json.</summary>
    public required string Of { get; init; }

    public string? Outfit { get; init; }
    public string? Style { get; init; }
    public string? Weapon { get; init; }
    public string? Off { get; init; }
    public IReadOnlyList<string>? Gear { get; init; }
    public HeadLook? Head { get; init; }
    public Dictionary<string, string> Palette { get; init; } = [];

    public HeroLook On(HeroLook hero) => hero with
    {
        Outfit = Outfit ?? hero.Outfit, Style = Style ?? hero.Style, Weapon = Weapon ?? hero.Weapon, Off = Off ?? hero.Off,
        Gear = Gear ?? hero.Gear, Head = Head ?? hero.Head, Palette = new(hero.Palette.Concat(Palette).GroupBy(color => color.Key)
            .Select(color => color.Last())),
    };
}

public sealed record HeadLook
{
    public required string Skin { get; init; }

    /// <summary>Variant of the face package; none for a bald head.</summary>
    public string? Hair { get; init; }

    public required string HairColor { get; init; }
    public string Eye { get; init; } = "#3c7bd6";
    public string? Glasses { get; init; }

    /// <summary>Keeps the eyes closed while nothing happens.</summary>
    public bool Asleep { get; init; }
}

/// <summary>The colours that content/art/data/colors.json names.</summary>
public sealed record ColorTable
{
    /// <summary>Item quality 1 to 7; hero frames use the same seven.</summary>
    public required string[] Tiers { get; init; }

    /// <summary>What lies behind a portrait.</summary>
    public required Dictionary<string, string> Factions { get; init; }

    /// <summary>Colour and its deep shade for each element of effects and skills.</summary>
    public required Dictionary<string, string[]> Elements { get; init; }

    /// <summary>The same for the glow around items, by the names that the game gives their qualities.</summary>
    public required Dictionary<string, string[]> Qualities { get; init; }

    /// <summary>What parts are painted with where a figure names no colour of its own.</summary>
    public required Dictionary<string, string> Parts { get; init; }

    public Dictionary<string, string> PartsWith(Dictionary<string, string> own, string? skin = null, string? hair = null)
    {
        var colors = new Dictionary<string, string>(Parts);
        if (skin is not null)
            colors["skin"] = skin;
        if (hair is not null)
            colors["hair"] = hair;
        foreach (var (name, color) in own)
            colors[name] = color;
        return colors;
    }
}
