using System.Text.Json;
using Engine.Assets;
using Tools.Art;

namespace Tools.Build;

/// <summary>
/// Effects and scenes: data of the engine, checked and brought into its form. A file name with {element} or {quality}
/// makes a file for each of them; inside, {bright} and {deep} are its colours.
/// </summary>
public sealed class Records(ContentFolder content, ColorTable colors)
{
    public IEnumerable<Product> Products() =>
        [Folder<EffectFile>("effects", "Game/Effect", "*.effect.json"), Folder<SceneFile>("scenes", "Game/Scene", "*.scene.json")];

    Product Folder<T>(string from, string to, string pattern)
    {
        var files = content.Files(from, pattern);
        return new Product(from, [.. files, content.Full("art/data/colors.json")], package =>
        {
            foreach (var file in files)
                foreach (var (path, text) in Variants(Path.GetRelativePath(content.Full(from), file).Replace('\\', '/'), File.ReadAllText(file)))
                    package.Write($"{to}/{path}", JsonSerializer.SerializeToUtf8Bytes(ContentJson.Parse<T>(text, content.Named(file))));
        }) { Programs = ["Assets"] };
    }

    IEnumerable<(string Path, string Text)> Variants(string path, string text)
    {
        (string Word, Dictionary<string, string[]> Values)[] families = [("{element}", colors.Elements), ("{quality}", colors.Qualities)];
        return families.FirstOrDefault(family => path.Contains(family.Word)) is ({ } word, var values)
            ? values.Select(value => (
                path.Replace(word, value.Key),
                text.Replace(word, value.Key).Replace("{bright}", value.Value[0]).Replace("{deep}", value.Value[1])))
            : [(path, text)];
    }
}
