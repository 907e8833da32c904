using Microsoft.Xna.Framework;

namespace Engine.Assets;

/// <summary>Sprites by name, whatever the case.</summary>
public sealed class Atlas
{
    readonly Dictionary<string, Sprite> sprites = new(StringComparer.OrdinalIgnoreCase);

    public Atlas(AtlasFile file, Picture[] pages)
    {
        Pages = pages;
        foreach (var record in file.Sprites)
        {
            if ((uint)record.Page >= pages.Length || record.Scale <= 0)
                throw new InvalidDataException($"sprite {record.Name} has no page {record.Page} or no scale");
            var page = pages[record.Page];
            var area = new Rectangle(record.X, record.Y, record.Width, record.Height);
            if (!new Rectangle(0, 0, page.Width, page.Height).Contains(area))
                throw new InvalidDataException($"sprite {record.Name} reaches beyond its page");
            sprites[record.Name] = new(record.Name, page, area, record.Scale)
            {
                Origin = new(record.OriginX, record.Height / record.Scale - record.OriginY),
                Reach = record.Reach is [var left, var top, var right, var bottom] ? new(left, top, right, bottom) : default,
                Slice = record.Slice is [var a, var b, var c, var d] ? new(a, b, c, d) : null,
            };
        }
    }

    public static Atlas Empty { get; } = new(new() { Pages = [], Sprites = [] }, []);

    public IReadOnlyList<Picture> Pages { get; }

    /// <summary>Pages with several sprites. A large one has a page of its own, which is read only for the place that shows it.</summary>
    public IEnumerable<Picture> SharedPages => sprites.Values.GroupBy(static sprite => sprite.Picture).Where(static page => page.Skip(1).Any()).Select(static page => page.Key);

    public Sprite? Find(string name) => sprites.GetValueOrDefault(name);
}
