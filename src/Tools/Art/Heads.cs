namespace Tools.Art;

public enum Mood { Calm, Attack, Hurt, Happy, Wink, Rest }

/// <summary>
/// Composes heads on the face package's canvas of 762 x 762, looking left: the package's face and hair, our eyes,
/// shading and headgear.
/// </summary>
public sealed class Heads(FacePackage faces, Parts parts, ColorTable colors)
{
    /// <summary>Headgear is drawn on the same large canvas as the faces.</summary>
    const double GearSize = 3.5;

    const double HairLine = 9;

    static readonly Dictionary<string, string> FaceColors = new()
    {
        ["ink"] = Colors.Ink, ["sclera"] = Colors.White, ["teeth"] = Colors.White, ["throat"] = "#7d2248",
        ["tongue"] = "#f0839a", ["uvula"] = "#c93a55", ["lips"] = "#c8405a", ["glasses"] = Colors.Ink,
    };

    public string Draw(HeroLook hero, Mood mood)
    {
        var head = hero.Head;
        var paint = colors.PartsWith(hero.Palette, head.Skin, head.HairColor);
        return Face(head)
            + Gear("under")
            + Flat("mouth", Mouth(mood))
            + Eyes.Draw(head.Asleep && mood == Mood.Calm ? Mood.Rest : mood, head.Eye)
            + Brows(head, mood)
            + (head.Glasses is { } glasses ? Flat("glasses", glasses) : "")
            + Hair(hero)
            + Gear("over")
            + Gear(mood.ToString().ToLowerInvariant());

        string Gear(string layer) =>
            string.Concat(hero.Gear.Select(gear => PartPainter.Paint(parts.Shapes($"headgear/{gear}", layer), paint, GearSize)));
    }

    string Face(HeadLook head)
    {
        var shade = Colors.Mix(head.Skin, "#a8446a", 0.34);
        var outline = "";
        var skin = faces.Draw("head", "default", (color, path, attributes) =>
        {
            if (color == "ink")
                return Svg.Swollen(path, Colors.Ink, HairLine);
            outline = path;
            return Svg.Path(path, head.Skin, attributes);
        });
        var cheeks = Svg.Fill(Paths.Ellipse(196, 486, 30, 18), "#f0616e", 0.38) + Svg.Fill(Paths.Ellipse(436, 488, 40, 22), "#f0616e", 0.38);
        var hairShadow = head.Hair is null ? "" : Svg.Place(8, 26, faces.Draw("hair", head.Hair,
            (color, path, attributes) => color == "ink" ? Svg.Path(path, shade, attributes) : ""));
        return skin + Svg.Clip(
            outline,
            Svg.Fill("M-100 -100H900V900H-100Z" + Paths.Ellipse(345, 362, 228, 226), shade, 0.8, evenOdd: true) + cheeks + hairShadow,
            evenOdd: true,
            transform: faces.TransformOf("head"));
    }

    string Brows(HeadLook head, Mood mood)
    {
        var color = Colors.Mix(head.HairColor, Colors.Ink, 0.62);
        return Svg.Place(0, mood == Mood.Attack ? -2 : -16, faces.Draw("eyebrows", BrowsOf(mood), (_, path, _) => Svg.Swollen(path, color, 5)));
    }

    string Hair(HeroLook hero)
    {
        if (hero.Head.Hair is not { } style)
            return "";

        var tones = Colors.TonesOf(hero.Head.HairColor);
        var hair = faces.Draw("hair", style, (color, path, attributes) => color switch
        {
            "ink" => Svg.Swollen(path, Colors.Ink, HairLine, attributes),
            "hair" => Finish.Shape(path, tones, 0, new(16, 20), new(9, 12), evenOdd: true),
            _ => Svg.Path(path, color, attributes),
        });

        // A hat may say which part of the hair it leaves visible.
        return hero.Gear.SelectMany(gear => parts.Shapes($"headgear/{gear}", "hairclip")).FirstOrDefault() is { } visible
            ? Svg.Clip(visible.Path, hair)
            : hair;
    }

    string Flat(string component, string variant) => faces.Draw(component, variant,
        (color, path, attributes) => Svg.Path(path, FaceColors.GetValueOrDefault(color, color), attributes));

    static string BrowsOf(Mood mood) => mood switch
    {
        Mood.Attack => "variant02",
        Mood.Hurt => "variant07",
        Mood.Happy => "variant12",
        Mood.Wink => "variant11",
        _ => "variant10",
    };

    static string Mouth(Mood mood) => mood switch
    {
        Mood.Attack => "variant26",
        Mood.Hurt => "variant14",
        Mood.Happy => "variant25",
        Mood.Wink => "variant22",
        _ => "variant02",
    };
}
