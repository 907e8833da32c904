/*
 * Looks through the built effects and scenes for names that the asset index lacks, and reports
 * them at the source they came from. Missing takes the names of a record from the fitting NamesIn
 * and finds its source with Makes, since one source can make several records. The line is then
 * found by searching that source for the name.
 */
using System.IO.Enumeration;
using System.Text.RegularExpressions;
using Engine.Assets;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds effects and scenes that name something which nobody made: players would see a gap, and only the log would tell.</summary>
static partial class RecordChecks
{
    public static IEnumerable<ContentFault> Run(ContentFolder content, AssetIndex assets)
    {
        return [.. Missing<EffectFile>("effects", "Game/Effect/", ".effect.json", NamesIn), .. Missing<SceneFile>("scenes", "Game/Scene/", ".scene.json", NamesIn)];

        // "Game/Effect/Fire/hit" is looked for among the sources as "Fire/hit.effect.json"; First
        // throws if none matches. The line is the first that holds the last part of the name
        // followed by a quote, or one past the end if there is none.
        IEnumerable<ContentFault> Missing<T>(string folder, string target, string ending, Func<T, IEnumerable<string?>> namesIn) =>
            from file in assets.All<T>(ending)
            from name in namesIn(file.Content)
            where name is not null && !assets.Has(name)
            let source = content.Files(folder, $"*{ending}").First(source => Makes(Path.GetRelativePath(content.Full(folder), source).Replace('\\', '/'), file.Path[target.Length..] + ending))
            let line = File.ReadLines(source).TakeWhile(line => !line.Contains($"{name.Split('/')[^1]}\"", StringComparison.Ordinal)).Count() + 1
            select new ContentFault(content.Named(source), line, $"there is no {name}");
    }

    /// <summary>A file with {element} in its name makes one for each.</summary>
    static bool Makes(string source, string file) => FileSystemName.MatchesSimpleExpression(Family().Replace(source, "*"), file);

    [GeneratedRegex("\\{\\w+\\}")]
    private static partial Regex Family();

    static IEnumerable<string?> NamesIn(EffectFile effect) => effect.Emitters.Select(emitter => $"{effect.Atlas}/{emitter.Sprite}");

    /// <summary>
    /// Names that are null stay in the list, because Missing passes over them.
    /// </summary>
    static IEnumerable<string?> NamesIn(SceneFile scene) =>
    [
        scene.Of, .. scene.Layers.Select(static layer => layer.Sprite), .. scene.Places.Select(static place => place.Sprite),
        .. scene.Props.SelectMany(static prop => new[] { prop.Sprite, prop.Figure, prop.Effect }),
    ];
}
