namespace Tools.Build;

/// <summary>
/// A part of the package that is made in one go. It may depend on nothing but its input files, so it is made again
/// only when one of them changes, or the programs that make it.
/// </summary>
public sealed record Product(string Name, IEnumerable<string> Inputs, Action<PackageWriter> Make)
{
    /// <summary>Folders of the source that these programs lie in, as the tools' project names them.</summary>
    public IReadOnlyList<string> Programs { get; init; } = [];
}

/// <summary>Writes the files of one product and remembers their names.</summary>
public sealed class PackageWriter(string folder)
{
    readonly List<string> files = [];

    public string Folder => folder;
    public IReadOnlyList<string> Files => files;

    public Stream Create(string path)
    {
        files.Add(path);
        var target = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        return File.Create(target);
    }

    /// <summary>Takes in what somebody else wrote to a folder of the package.</summary>
    public void Include(string path) => files.AddRange(Directory.GetFiles(Path.Combine(folder, path))
        .Select(file => $"{path}/{Path.GetFileName(file)}").Order(StringComparer.Ordinal));

    public void Write(string path, ReadOnlySpan<byte> content)
    {
        using var file = Create(path);
        file.Write(content);
    }
}
