using System.Text.Json;
using Engine.Scene;
using Engine.Sound;

namespace Engine.Assets;

/// <summary>
/// All assets by path, whatever the case, from the first source that has them: updates that were downloaded, then the package.
/// What is damaged or missing is reported by name and replaced by something visible.
/// Atlases are asked for without ending ("ui"), sprites with their atlas in front ("ui/window").
/// </summary>
public sealed class AssetStore(Stage stage, params FileSource[] sources)
{
    // What is unpacked at the same time takes memory at the same time.
    static readonly ParallelOptions FewThreads = new() { MaxDegreeOfParallelism = 4 };

    readonly Dictionary<(Type, string), object> loaded = new(new PathComparer());

    public Stream? Open(string path)
    {
        if (!FileSource.IsInside(path))
            return null;
        foreach (var source in sources)
            if (source.Open(path) is { } file)
                return file;
        return null;
    }

    /// <summary>A file that cannot be opened now, as while a virus scanner holds it, is there all the same: whoever reads it reports that.</summary>
    public bool Has(string path)
    {
        try
        {
            using var file = Open(path);
            return file is not null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return true;
        }
    }

    public byte[]? Read(string path)
    {
        using var file = Open(path);
        if (file is null)
            return null;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }

    public Atlas GetAtlas(string path) => Get(path, ReadAtlas) ?? Atlas.Empty;

    public Sprite GetSprite(string path)
    {
        var slash = path.LastIndexOf('/');
        return slash > 0 ? GetSprite(path[..slash], path[(slash + 1)..]) : GetSprite(path, "");
    }

    public Sprite GetSprite(string atlas, string name) =>
        Get($"{atlas}/{name}", _ => GetAtlas(atlas).Find(name) ?? throw new InvalidDataException("there is no such sprite")) ?? Sprite.Missing;

    public FigureData? GetFigure(string path) => Get(path, p =>
    {
        var file = ReadJson<SkeletonFile>($"{p}.skeleton.json");
        return new FigureData(file, GetAtlas(file.Atlas));
    });

    /// <summary>A figure that can be drawn at once; null when something of it has to be read first.</summary>
    public FigureData? FindReadyFigure(string path)
    {
        lock (loaded)
            return loaded.GetValueOrDefault((typeof(FigureData), path)) is FigureData figure && (!stage.Screen.Uploads.IsDrawing || figure.Atlas.Pages.All(static page => page.IsSent)) ? figure : null;
    }

    public EffectData? GetEffect(string path) => Get(path, p =>
    {
        var file = ReadJson<EffectFile>($"{p}.effect.json");
        return new EffectData(file, GetAtlas(file.Atlas));
    });

    public SceneFile? GetScenery(string path) => Get(path, p =>
    {
        var scene = ReadJson<SceneFile>($"{p}.scene.json");
        return scene.Of is { } other ? scene.On(GetScenery(other) ?? throw new FileNotFoundException($"there is no scene {other}")) : scene;
    });

    public Clip? GetClip(string path) => Get(path, p => Clip.Read(Path.GetFileName(p), Needed($"{p}.wav")));

    /// <summary>By the file's name in "fonts". Null, and nothing is written in it, when it is missing.</summary>
    public Font? GetFont(string name, Font? fallback = null, float fallbackScale = 1, Font? bold = null) =>
        Get(name, n =>
        {
            using var file = Open($"fonts/{n}.ttf") ?? throw new FileNotFoundException("the file is missing");
            return new Font(n, file) { Fallback = fallback, FallbackScale = fallbackScale, Bold = bold };
        });

    /// <summary>Reads and unpacks on other threads and hands pictures to the graphics card in small steps. Any kind of asset.</summary>
    public Loading Load(params IReadOnlyList<string> paths) => new(paths.Count, done => Parallel.ForEachAsync(paths, FewThreads, async (path, _) =>
    {
        await Parallel.ForEachAsync(Find(path), FewThreads, async (page, _) =>
        {
            if (stage.Screen.Uploads.IsDrawing)
                page.Read();
            await stage.Screen.Uploads.Add(page);
        });
        done();
    }));

    /// <summary>Reads everything anew from now on; what is shown already stays as it is.</summary>
    public void Forget()
    {
        lock (loaded)
            loaded.Clear();
    }

    /// <summary>Forgets what nothing in the game refers to any more; for moments when a pause is not seen, such as scene changes.</summary>
    public void ReleaseUnused()
    {
        lock (loaded)
        {
            var weak = loaded.Select(entry => (entry.Key, Value: new WeakReference(entry.Value))).ToArray();
            loaded.Clear();

            // Files and scenes have passed through by now; this also gives their room back to the system.
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            foreach (var (key, value) in weak)
                if (value.Target is { } alive)
                    loaded[key] = alive;
        }
    }

    IReadOnlyList<Picture> Find(string path)
    {
        if (Has($"{path}.skeleton.json"))
            return GetFigure(path)?.Atlas.Pages ?? [];
        if (Has($"{path}.atlas.json"))
            return [.. GetAtlas(path).SharedPages];
        if (Has($"{path}.effect.json"))
            return [.. PicturesOf(GetEffect(path))];
        if (Has($"{path}.scene.json"))
            return GetScenery(path) is { } scene ? [.. PicturesOf(scene).Distinct()] : [];
        if (Has($"{path}.wav"))
            GetClip(path);
        else if (path.LastIndexOf('/') is > 0 and var slash && Has($"{path[..slash]}.atlas.json"))
            return [GetSprite(path).Picture];
        else
            Report(path, new FileNotFoundException("there is no such asset"));
        return [];
    }

    IEnumerable<Picture> PicturesOf(SceneFile scene)
    {
        foreach (var sprite in scene.Layers.Select(l => l.Sprite).Concat(scene.Places.Select(p => p.Sprite)).Concat(scene.Props.Select(p => p.Sprite).OfType<string>()))
            yield return GetSprite(sprite).Picture;
        foreach (var prop in scene.Props)
            foreach (var page in prop.Figure is { } figure ? GetFigure(figure)?.Atlas.Pages ?? [] : prop.Effect is { } effect ? PicturesOf(GetEffect(effect)) : [])
                yield return page;
    }

    static IEnumerable<Picture> PicturesOf(EffectData? effect) => effect?.Emitters.Select(static emitter => emitter.Sprite.Picture).Distinct() ?? [];

    Atlas ReadAtlas(string path)
    {
        var file = ReadJson<AtlasFile>($"{path}.atlas.json");
        return new(file, [.. file.Pages.Select(p => Get(p, ReadPage) ?? throw new InvalidDataException($"its page {p} cannot be used"))]);
    }

    Picture ReadPage(string path)
    {
        using var file = Open(path) ?? throw new FileNotFoundException("the file is missing");
        var shape = PageFile.ReadShape(file);
        return new(shape, levels =>
        {
            try
            {
                using var again = Open(path) ?? throw new FileNotFoundException("the file is missing");
                if (PageFile.ReadShape(again) != shape)
                    throw new InvalidDataException("its shape has changed");
                PageFile.ReadLevels(again, levels);
            }
            catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
            {
                Report(path, error);
                Sprite.PaintMissing(levels, shape);
            }
        });
    }

    T ReadJson<T>(string path) => JsonSerializer.Deserialize<T>(Needed(path)) ?? throw new InvalidDataException("it is empty");

    byte[] Needed(string path) => Read(path) ?? throw new FileNotFoundException($"{path} is missing");

    T? Get<T>(string path, Func<string, T> read) where T : class
    {
        lock (loaded)
            if (loaded.TryGetValue((typeof(T), path), out var known))
                return known as T;
        object result;
        try
        {
            result = read(path);
        }
        catch (Exception error) when (error is IOException or InvalidDataException or JsonException or UnauthorizedAccessException)
        {
            Report(path, error);
            result = Missing;
        }

        // Two threads may have read the same file; all go on with the first copy.
        lock (loaded)
            return (loaded.TryAdd((typeof(T), path), result) ? result : loaded[(typeof(T), path)]) as T;
    }

    void Report(string path, Exception error) => stage.Post(() => stage.Failed(error, $"asset {path}"));

    // Remembered, so that a fault is reported once and not with every frame that asks again.
    static readonly object Missing = new();

    sealed class PathComparer : IEqualityComparer<(Type Type, string Path)>
    {
        public bool Equals((Type Type, string Path) a, (Type Type, string Path) b) => a.Type == b.Type && a.Path.Equals(b.Path, StringComparison.OrdinalIgnoreCase);
        public int GetHashCode((Type Type, string Path) key) => HashCode.Combine(key.Type, key.Path.GetHashCode(StringComparison.OrdinalIgnoreCase));
    }
}
