using Engine.Assets;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds effects and scenes that name something which nobody made: players would see a gap, and only the log would tell.</summary>
static class RecordChecks
{
    public static IEnumerable<ContentFault> Run(AssetIndex assets)
    {
        return [.. Missing<EffectFile>(".effect.json", NamesIn), .. Missing<SceneFile>(".scene.json", NamesIn)];

        IEnumerable<ContentFault> Missing<T>(string ending, Func<T, IEnumerable<string?>> namesIn) =>
            from file in assets.All<T>(ending)
            from name in namesIn(file.Content)
            where name is not null && !assets.Has(name)
            select new ContentFault(file.Path, 0, $"there is no {name}");
    }

    static IEnumerable<string?> NamesIn(EffectFile effect) => effect.Emitters.Select(emitter => $"{effect.Atlas}/{emitter.Sprite}");

    static IEnumerable<string?> NamesIn(SceneFile scene) =>
    [
        scene.Of, .. scene.Layers.Select(static layer => layer.Sprite), .. scene.Places.Select(static place => place.Sprite),
        .. scene.Props.SelectMany(static prop => new[] { prop.Sprite, prop.Figure, prop.Effect }),
    ];
}
