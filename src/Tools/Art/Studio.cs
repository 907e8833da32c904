using Tools.Build;

namespace Tools.Art;

/// <summary>The art's data and everything that draws with it.</summary>
public sealed class Studio
{
    public Studio(ContentFolder content)
    {
        Colors = ContentJson.Read<ColorTable>(content, "art/data/colors.json");
        Heroes = ContentJson.Read<Dictionary<string, HeroLook>>(content, "art/data/heroes.json");
        Monsters = ContentJson.Read<Dictionary<string, MonsterLook>>(content, "art/data/monsters.json");
        Parts = new Parts(content);
        Symbols = new Symbols(content);
        Heads = new Heads(new FacePackage(content), Parts, Colors);
        HeroFigures = new HeroFigures(ContentJson.Read<Rig>(content, "art/data/rig.json"), Parts, Heads, Colors);
        MonsterFigures = new MonsterFigures(ContentJson.Read<Dictionary<string, MonsterClip>>(content, "art/data/monster-clips.json"), Parts, Colors);
    }

    public ColorTable Colors { get; }
    public IReadOnlyDictionary<string, HeroLook> Heroes { get; }
    public IReadOnlyDictionary<string, MonsterLook> Monsters { get; }
    public Parts Parts { get; }
    public Symbols Symbols { get; }
    public Heads Heads { get; }
    public HeroFigures HeroFigures { get; }
    public MonsterFigures MonsterFigures { get; }
}
