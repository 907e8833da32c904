namespace Tools.Art;

/// <summary>
/// Pictures that exist in many colours or with many symbols and are therefore drawn by rule. Each is asked for by a name
/// with its values between slashes, as in "medals/fire/flame-wave".
/// </summary>
public sealed class Kit(Studio studio, Lettering lettering)
{
    const double MedalSize = 64;
    const double CellSize = 84;

    /// <summary>Colours that sprites of the interface come in, apart from tiers and elements.</summary>
    static readonly Dictionary<string, string> Named = new()
    {
        ["grey"] = "#aab6cf", ["green"] = "#5cc46a", ["blue"] = "#3fa2f4", ["violet"] = "#a463ea", ["gold"] = "#ffb32b",
        ["orange"] = "#f0902e", ["red"] = "#f2505f", ["white"] = Colors.White,
    };

    public Drawing? Draw(string name) => name.Split('/') switch
    {
        ["medals" or "symbols" or "buffs" or "emblems", _, var symbol] when !studio.Symbols.Has(symbol) => null,
        ["medals", var element, var symbol] when Element(element) is { } color => Medal(symbol, color),
        ["symbols", var color, var symbol] when ColorOf(color) is { } tint => Symbol(symbol, tint),
        ["buffs", "help", var symbol] => Buff(symbol, "#3f86e0"),
        ["buffs", "harm", var symbol] => Buff(symbol, "#e0455f"),
        ["emblems", var color, var symbol] when ColorOf(color) is { } tint => Emblem(symbol, tint),
        ["rings", var color] when ColorOf(color) is { } tint => PortraitRing(tint),
        ["plates", var color] when ColorOf(color) is { } tint => Plate(tint),
        ["glows", var color] when ColorOf(color) is { } tint => new Drawing(Box.Around(64, 64), Svg.Glow(0, 0, 64, tint, 1)) { Scale = 1 },
        ["lamps", var color] when ColorOf(color) is { } tint => Lamp(tint),
        ["spots", var color] when ColorOf(color) is { } tint => new Drawing(Box.Around(80, 28), Svg.Glow(0, 0, 78, tint, 0.9, 26)),
        ["letters", var word, .. var colors] when colors.Length > 0 && colors.All(color => ColorOf(color) is not null) =>
            lettering.Draw(word, [.. colors.Select(color => ColorOf(color)!)]),
        ["marks", "shard"] => new Drawing(new Box(0, 0, CellSize, CellSize), Svg.Place(17, 17, Icon("shard"), 0, 0.37)),
        ["marks", "none"] => new Drawing(new Box(0, 0, 4, 4), ""),
        _ => null,
    };

    public string Icon(string name) => PartPainter.Paint(studio.Parts.Shapes($"icons/{name}", "icon"), studio.Colors.Parts);

    string? Element(string name) =>
        studio.Colors.Elements.GetValueOrDefault(name) is [var bright, var deep] ? Colors.Mix(bright, deep, 0.5) : null;

    string? ColorOf(string name) => Named.GetValueOrDefault(name)
        ?? (name.StartsWith("tier-") && int.TryParse(name.AsSpan(5), out var tier) && tier >= 1 && tier <= studio.Colors.Tiers.Length ? studio.Colors.Tiers[tier - 1] : null)
        ?? studio.Colors.Elements.GetValueOrDefault(name)?[0];

    /// <summary>A skill: its symbol on a rounded medal with a gold ring.</summary>
    Drawing Medal(string symbol, string color)
    {
        const double Size = MedalSize;
        const string Ring = "#ffc53d";
        var (back, definition) = Svg.Gradient(across: false, (0, Colors.Mix(color, Colors.White, 0.25)), (0.5, color), (1, Colors.Mix(color, "#1d1240", 0.5)));
        var outline = Paths.Rectangle(0, 0, Size, Size, Size * 0.26);
        var field = Paths.Rectangle(5, 5, Size - 10, Size - 11, Size * 0.2);
        return new Drawing(new Box(-2, -2, Size + 4, Size + 4), definition
            + Svg.Fill(outline, Colors.TonesOf(Ring).Shade)
            + Svg.Fill(Paths.Rectangle(0, 0, Size, Size - 3, Size * 0.26), Ring)
            + Svg.Line(outline, 3)
            + Svg.Fill(field, back)
            + Svg.Line(field, 2)
            + Svg.Place(Size / 2, Size / 2 - 0.5, studio.Symbols.Draw(symbol, Size * 0.66, Colors.Mix(color, "#fff0c0", 0.72), edge: 30)))
        {
            Reach = [2, 2, 2, 2],
        };
    }

    /// <summary>Shown as small as 24 units, so it has neither ring nor edge.</summary>
    Drawing Buff(string symbol, string color) => new(Box.Around(18, 18),
        Finish.Shape(Paths.Rectangle(-16, -16, 32, 32, 8), Colors.TonesOf(color), 2.6, new(2, 3), new(1.5, 2))
        + studio.Symbols.Draw(symbol, 25, Colors.White))
    {
        Reach = [2, 2, 2, 2],
    };

    /// <summary>A free-standing symbol for equipment and other things on item cells.</summary>
    Drawing Symbol(string symbol, string tint) => new(Box.Around(36, 36), studio.Symbols.Draw(symbol, 58, tint, edge: 34))
    {
        Reach = [4, 4, 4, 4],
    };

    static Drawing Lamp(string color) => new(Box.Around(12, 12),
        Finish.Shape(Paths.Ellipse(0, 0, 9, 9), Colors.TonesOf(color), 2.6, new(1.5, 2), new(1.5, 2)));

    /// <summary>A league's coat of arms.</summary>
    Drawing Emblem(string symbol, string color)
    {
        const string Shield = "M0 -56L46 -40V4C46 30 26 48 0 58C-26 48 -46 30 -46 4V-40Z";
        const string Field = "M0 -43L35 -31V3C35 23 20 37 0 45C-20 37 -35 23 -35 3V-31Z";
        var dark = Colors.Mix(color, "#2a1c5a", 0.55);
        return new Drawing(Box.Around(50, 61),
            Finish.Shape(Shield, Colors.TonesOf(color), 4.5, new(6, 7), new(4, 5))
            + Finish.Shape(Field, new Tones(dark, Colors.Mix(dark, Colors.Ink, 0.3), dark), 3, new(4, 5), new(0, 0))
            + studio.Symbols.Draw(symbol, 56, Colors.Mix(color, "#fff0c0", 0.5), edge: 26));
    }

    /// <summary>Frame around a player's portrait, open in the middle.</summary>
    static Drawing PortraitRing(string color)
    {
        var outer = Paths.Rectangle(0, 0, CellSize, CellSize, 18);
        var inner = Paths.Rectangle(8, 8, CellSize - 16, CellSize - 16, 12);
        return new Drawing(new Box(-2, -2, CellSize + 4, CellSize + 4),
            Finish.Shape(outer + inner, Colors.TonesOf(color), 0, new(2, 3), new(2, 3), evenOdd: true) + Svg.Line(outer, 3.6) + Svg.Line(inner, 2.6))
        {
            Reach = [2, 2, 2, 2],
            Slice = [20, 20, 20, 20],
        };
    }

    /// <summary>Coloured back of a row or card, stretchable both ways.</summary>
    static Drawing Plate(string color)
    {
        var (paint, definition) = Svg.Gradient(across: false, (0, Colors.Mix(color, Colors.White, 0.25)), (1, Colors.Mix(color, "#2a1c5a", 0.3)));
        return new Drawing(new Box(-2, -2, 68, 68), definition
            + Svg.Fill(Paths.Rectangle(0, 0, 64, 64, 14), paint)
            + Svg.Line(Paths.Rectangle(2.5, 2.5, 59, 59, 11.5), 1.8, Colors.White, 0.45)
            + Svg.Line(Paths.Rectangle(0, 0, 64, 64, 14), 3))
        {
            Reach = [2, 2, 2, 2],
            Slice = [18, 18, 18, 18],
        };
    }
}
