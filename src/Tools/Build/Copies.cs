namespace Tools.Build;

/// <summary>Files that the game reads as people write them.</summary>
public sealed class Copies(ContentFolder content)
{
    public IEnumerable<Product> Products() =>
    [
        Folder("ui", "Game/UI", "*.xml"),
        Folder("lua", "lua", "*.txt"),
        Folder("start", "", "*.txt"),
    ];

    Product Folder(string from, string to, string pattern)
    {
        var files = content.Files(from, pattern);
        return new Product($"copies of {from}", files, package =>
        {
            foreach (var file in files)
                package.Write(Path.Combine(to, Path.GetRelativePath(content.Full(from), file)).Replace('\\', '/'), File.ReadAllBytes(file));
        });
    }
}
