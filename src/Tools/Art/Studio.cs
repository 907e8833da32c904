using Tools.Build;

namespace Tools.Art;

/// <summary>The art's data and everything that draws with it.</summary>
public sealed class Studio
{
    public Studio(ContentFolder content)
    {
        Colors = ArtData.Read<ColorTable>(content, "colors");
        Heroes = ArtData.Read<Dictionary<string, HeroLook>>(content, "heroes");
        Monsters = ArtData.Read<Dictionary<string, MonsterLook>>(content, "monsters");
        Parts = new Parts(content);
        Symbols = new Symbols(content);
        Heads = new Heads(new FacePackage(content), Parts, Colors);
        HeroFigures = new HeroFigures(ArtData.Read<Rig>(content, "rig"), Parts, Heads, Colors);
        MonsterFigures = new MonsterFigures(ArtData.Read<Dictionary<string, MonsterClip>>(content, "monster-clips"), Parts, Colors);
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
