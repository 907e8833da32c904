using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Tools.Tables;

namespace Tools.Build;

/// <summary>The folder that the game starts from. Makes only products whose inputs have changed since they were last made.</summary>
public sealed class Package(string folder)
{
    sealed record Made(string Fingerprint, IReadOnlyList<string> Files);

    // Beside the package and not in it, because it means nothing to the game.
    readonly string memory = folder.TrimEnd('/', '\\') + ".made.json";
    readonly string assets = Path.Combine(folder, "assets");

    // Products lie here until they are whole: the next build would take what a broken one has left in the package for good.
    readonly string begun = folder.TrimEnd('/', '\\') + ".begun";
    readonly ConcurrentDictionary<string, string> versions = [];

    /// <summary>Brings the package up to date and returns what is wrong with the content.</summary>
    public IReadOnlyCollection<ContentFault> Update(IReadOnlyCollection<Product> products)
    {
        Directory.CreateDirectory(assets);
        Directory.CreateDirectory(begun);
        var before = Recall();
        var after = new SortedDictionary<string, Made>(StringComparer.Ordinal);
        var faults = new HashSet<ContentFault>();

        // Without a limit, more products are begun the longer the first ones take, and each needs its memory.
        var limit = new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount };
        Parallel.ForEach(Partitioner.Create(products, EnumerablePartitionerOptions.NoBuffering), limit, product =>
        {
            var made = before.GetValueOrDefault(product.Name);
            try
            {
                var fingerprint = Fingerprint(product);
                if (made?.Fingerprint != fingerprint || !made.Files.All(file => File.Exists(Path.Combine(assets, file))))
                    made = new Made(fingerprint, Make(product));
                lock (after)
                    after.Add(product.Name, made);
            }
            catch (Exception error) when (Faults(product, error) is { Count: > 0 } found)
            {
                lock (faults)
                    faults.UnionWith(found);
            }
        });

        Directory.Delete(begun, recursive: true);
        if (faults.Count > 0)
            PackageLists.Delete(assets);
        else if (!Same(before, after) || !PackageLists.Exist(assets))
        {
            var current = after.Values.SelectMany(made => made.Files).ToHashSet();
            foreach (var old in before.Values.SelectMany(made => made.Files).Where(file => !current.Contains(file)))
                File.Delete(Path.Combine(assets, old));
            PackageLists.Write(assets, current);
        }
        else
            return [];

        File.WriteAllBytes(memory, JsonSerializer.SerializeToUtf8Bytes(after));
        return faults;
    }

    IReadOnlyList<string> Make(Product product)
    {
        var writer = new PackageWriter(Path.Combine(begun, Path.GetRandomFileName(), "assets"));
        product.Make(writer);
        foreach (var file in writer.Files)
        {
            // A running game goes on with the old file, which must not change under it.
            var target = Path.Combine(assets, file);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Move(Path.Combine(writer.Folder, file), target, overwrite: true);
        }

        return writer.Files;
    }

    Dictionary<string, Made> Recall()
    {
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, Made>>(File.ReadAllBytes(memory)) ?? [];
        }
        catch (Exception error) when (error is IOException or JsonException)
        {
            return [];
        }
    }

    static bool Same(Dictionary<string, Made> before, SortedDictionary<string, Made> after) =>
        before.Count == after.Count
        && after.All(made => before.GetValueOrDefault(made.Key)?.Fingerprint == made.Value.Fingerprint);

    string Fingerprint(Product product)
    {
        var text = new StringBuilder().AppendJoin(',', product.Programs.Select(programs => versions.GetOrAdd(programs, VersionOf)));
        foreach (var file in product.Inputs.Order(StringComparer.Ordinal).Select(path => new FileInfo(path)))
        {
            if (!file.Exists)
                throw new ContentException(file.FullName, 0, "the file is missing");
            text.Append('\n').Append(Path.GetRelativePath(folder, file.FullName)).Append('|').Append(file.Length).Append('|').Append(file.LastWriteTimeUtc.Ticks);
        }

        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())));
    }

    static string VersionOf(string programs)
    {
        var tools = typeof(Package).Assembly;
        var sources = tools.GetManifestResourceNames().Where(name => name.StartsWith($"{programs}/", StringComparison.Ordinal)).Order(StringComparer.Ordinal);
        return string.Concat(sources.Select(name => Convert.ToHexString(SHA256.HashData(tools.GetManifestResourceStream(name)!))));
    }

    static IReadOnlyList<ContentFault> Faults(Product product, Exception error) => error switch
    {
        AggregateException several => [.. several.InnerExceptions.SelectMany(inner => Faults(product, inner))],
        ContentException content => content.Faults,

        // Deep in a drawing nobody knows the file, but the product says whose row to look at.
        InvalidDataException or FormatException or KeyNotFoundException => [new(product.Name, 0, error.Message)],
        _ => [],
    };
}
