using System.Text.Json;
using Engine.Assets;
using Tools.Build;

namespace Tools.Art;

/// <summary>A skeleton with its own atlas for each hero, monster and moving thing: "Game/Model/" and its id.</summary>
public sealed class Figures(ContentFolder content, Studio studio)
{
    public const string Folder = "Game/Model";

    public IEnumerable<Product> Products()
    {
        string[] inputs = [.. content.Files("art/data", "*"), .. content.Files("art/parts", "*")];
        return studio.Heroes.Select(hero => Product(hero.Key, () => studio.HeroFigures.Make(hero.Value)))
            .Concat(studio.Monsters.Select(monster => Product(monster.Key, () => studio.MonsterFigures.Make(monster.Value))))
            .Concat(studio.Props.Select(prop => Product(prop.Key, () => studio.PropFigures.Make(prop.Value))));

        Product Product(string id, Func<Figure> make) => new($"figure {id}", inputs, package => Write(package, id, make())) { Programs = ["Art", "Assets"] };
    }

    static void Write(PackageWriter package, string id, Figure figure)
    {
        var path = $"{Folder}/{id}";
        AtlasWriter.Write(package, $"model-{id}", figure.Sprites, [(path, figure.Sprites.Keys.Order(StringComparer.Ordinal).Select(name => (name, name)))]);
        var skeleton = new SkeletonFile { Atlas = path, Bones = figure.Bones, Slots = figure.Slots, Clips = figure.Clips };
        package.Write($"{path}.skeleton.json", JsonSerializer.SerializeToUtf8Bytes(skeleton, AtlasWriter.Json));
    }
}
