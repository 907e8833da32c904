/*
 * Reads the art tables of a content folder in the constructor and builds from them the objects
 * that draw heads, heroes, monsters and props. These share one Parts and one ColorTable, and no
 * property has a setter, so a Studio keeps the same objects for its whole life.
 */
using Tools.Build;

namespace Tools.Art;

/// <summary>The art's data and everything that draws with it.</summary>
public sealed class Studio
{
    public Studio(ContentFolder content)
    {
        Colors = ContentJson.Read<ColorTable>(content, "art/data/colors.json");
        Heroes = Dressed(ContentJson.Read<Dictionary<string, HeroLook>>(content, "art/data/heroes.json"), content);
        Monsters = ContentJson.Read<Dictionary<string, MonsterLook>>(content, "art/data/monsters.json");
        Props = ContentJson.Read<Dictionary<string, PropLook>>(content, "art/data/props.json");
        Parts = new Parts(content);
        Symbols = new Symbols(content);
        // Order matters from here: Heads takes Parts and Colors, and HeroFigures takes Heads. A
        // property read before its assignment would hand on null.
        Heads = new Heads(new FacePackage(content), Parts, Colors);
        HeroFigures = new HeroFigures(ContentJson.Read<Rig>(content, "art/data/rig.json"), Parts, Heads, Colors);
        MonsterFigures = new MonsterFigures(ContentJson.Read<Dictionary<string, MonsterClip>>(content, "art/data/monster-clips.json"), Parts, Colors);
        PropFigures = new PropFigures(Parts, Colors);
    }

    public ColorTable Colors { get; }

    /// <summary>Each hero, and again in each of their skins.</summary>
    public IReadOnlyDictionary<string, HeroLook> Heroes { get; }

    public IReadOnlyDictionary<string, MonsterLook> Monsters { get; }
    public IReadOnlyDictionary<string, PropLook> Props { get; }
    public Parts Parts { get; }
    public Symbols Symbols { get; }
    public Heads Heads { get; }
    public HeroFigures HeroFigures { get; }
    public MonsterFigures MonsterFigures { get; }
    public PropFigures PropFigures { get; }

    /// <summary>
    /// Adds the skins to the dictionary it is given and returns that same one. The look that a skin
    /// builds on is searched while the dictionary grows, so it may be a skin added earlier. An id
    /// that is already taken makes Add throw.
    /// </summary>
    static Dictionary<string, HeroLook> Dressed(Dictionary<string, HeroLook> heroes, ContentFolder content)
    {
        const string Skins = "art/data/skins.json";
        foreach (var (id, skin) in ContentJson.Read<Dictionary<string, SkinLook>>(content, Skins))
            heroes.Add(id, skin.On(heroes.GetValueOrDefault(skin.Of) ?? throw new ContentException(content.Full(Skins), 0, $"{id}: there is no hero {skin.Of}")));
        return heroes;
    }
}
