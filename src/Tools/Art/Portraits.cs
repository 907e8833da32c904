/*
 * Draws heroes and monsters as framed portraits, round faces and standing figures, chosen by a
 * name such as "portraits/id". Draw resolves a name and In lists the names of a folder, so a new
 * kind of picture has to be added to both. Heads and figures come from the studio's other
 * painters; the code here scales them, sets them before a backdrop and clips them.
 */
namespace Tools.Art;

/// <summary>Heroes and monsters as the interface shows them.</summary>
public sealed class Portraits(Studio studio)
{
    const double Width = 94, Height = 100, Corner = 12;
    const double FaceRadius = 44;
    /// <summary>
    /// Draw cuts this ending off a monster's name and In adds it, as monsters have no other mood.
    /// </summary>
    const string Calm = "-calm";
    const string MonsterColor = "#7a6fb8";

    static readonly Box Window = new(0, 0, Width, Height);

    /// <summary>
    /// The cases are tried in order, so a hero wins over a monster with the same id, and null means
    /// that no case matches. A hero's face is split at the last hyphen, which lets ids contain
    /// hyphens: "ice-mage-calm" is the hero "ice-mage" and the mood Calm.
    /// </summary>
    public Drawing? Draw(string name) => name.Split('/') switch
    {
        ["portraits", var id] when studio.Heroes.TryGetValue(id, out var hero) => Portrait(hero),
        ["portraits", var id] when studio.Monsters.TryGetValue(id, out var monster) => Portrait(monster),
        ["portraits", "unknown"] => Unknown(),
        ["faces", var id] when id.LastIndexOf('-') is var cut and > 0
            && studio.Heroes.TryGetValue(id[..cut], out var hero) && Enum.TryParse<Mood>(id[(cut + 1)..], ignoreCase: true, out var mood) => Face(hero, mood),
        ["faces", var id] when id.EndsWith(Calm) && studio.Monsters.TryGetValue(id[..^Calm.Length], out var monster) => Face(monster),
        ["figures", var id] when studio.Heroes.TryGetValue(id, out var hero) => Standing(studio.HeroFigures.Make(hero)),
        ["figures", var id] when studio.Monsters.TryGetValue(id, out var monster) => Standing(studio.MonsterFigures.Make(monster)),
        _ => null,
    };

    public IEnumerable<string> In(string folder) => folder switch
    {
        "portraits" => studio.Heroes.Keys.Concat(studio.Monsters.Keys).Append("unknown").Select(id => $"portraits/{id}"),
        "faces" => studio.Heroes.Keys.SelectMany(id => Enum.GetNames<Mood>().Select(mood => $"faces/{id}-{mood.ToLowerInvariant()}"))
            .Concat(studio.Monsters.Keys.Select(id => $"faces/{id}{Calm}")),
        "figures" => studio.Heroes.Keys.Concat(studio.Monsters.Keys).Select(id => $"figures/{id}"),
        _ => [],
    };

    /// <summary>For the window of a hero card; the colour behind the face tells the faction.</summary>
    Drawing Portrait(HeroLook hero)
    {
        var color = studio.Colors.Factions[hero.Faction];
        // The inner Place brings point 384, 400 of the head drawing to the origin, so that the
        // outer one shrinks the head around that point and then sets it in the window.
        return Framed(color, Svg.Place(Width / 2 + 1, Height * 0.58 - 2, Svg.Place(-384, -400, studio.Heads.Draw(hero, Mood.Calm)), 0, 0.148));
    }

    /// <summary>
    /// The feet stand at 92 and the figure is at most 84 high, which leaves 8 units above and
    /// below. A monster of height 200 is scaled by 0.42; one of height 100 would get 0.84 and is
    /// held at 0.78.
    /// </summary>
    Drawing Portrait(MonsterLook monster) => Framed(MonsterColor, Svg.Place(Width / 2, Height - 8, Fitted(monster, 84)));

    /// <summary>The whole monster, so that it is not larger than the given height.</summary>
    string Fitted(MonsterLook monster, double height) =>
        Svg.Place(0, 0, studio.MonsterFigures.Make(monster).Markup(), 0, Math.Min(0.78, height / monster.Height));

    Drawing Unknown() => Framed("#6f5bd0", Svg.Place(Width / 2, Height * 0.56, studio.Symbols.Draw("cowled", 78, "#b8acf0", edge: 24)));

    static Drawing Framed(string color, string content)
    {
        // The definition stands outside the clip, and the content comes last so that it covers the
        // backdrop and the glow.
        var (back, definition) = Backdrop(color);
        return new Drawing(Window, definition + Svg.Clip(Paths.Rectangle(0, 0, Width, Height, Corner),
            Svg.Fill(Paths.Rectangle(0, 0, Width, Height), back) + Svg.Glow(Width / 2, Height * 0.45, Width * 0.7, Colors.White, 0.55) + content));
    }

    /// <summary>Round, for the fight and for talks.</summary>
    Drawing Face(HeroLook hero, Mood mood) => Round(
        studio.Colors.Factions[hero.Faction],
        Svg.Place(1, 7, Svg.Place(-384, -400, studio.Heads.Draw(hero, mood)), 0, 0.15));

    /// <summary>
    /// Feet at 36 and a height of up to 74 put the top at -38, inside the circle's radius of 44.
    /// </summary>
    Drawing Face(MonsterLook monster) => Round(MonsterColor, Svg.Place(0, FaceRadius - 8, Fitted(monster, 74)));

    static Drawing Round(string color, string content)
    {
        var (back, definition) = Backdrop(color);
        var circle = Paths.Ellipse(0, 0, FaceRadius, FaceRadius);
        // The box is 2 units larger than the circle on each side, so its smooth edge is not cut
        // off.
        return new Drawing(Box.Around(FaceRadius + 2, FaceRadius + 2), definition + Svg.Clip(circle, Svg.Fill(circle, back) + content));
    }

    /// <summary>
    /// Lighter at the start and darker at the end. The caller fills with the paint and must put the
    /// definition into the same markup.
    /// </summary>
    static (string Paint, string Definition) Backdrop(string color) =>
        Svg.Gradient(across: false, (0, Colors.Mix(color, Colors.White, 0.45)), (1, Colors.Mix(color, "#2a1c5a", 0.35)));

    /// <summary>The resting figure with its feet at the origin.</summary>
    static Drawing Standing(Figure figure) => new(new Box(-320, -420, 640, 480), figure.Markup()) { Trim = true };
}
