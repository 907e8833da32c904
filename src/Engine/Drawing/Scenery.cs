using Engine.Assets;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>
/// Scenery in depth, in canvas units around the node. Each layer follows the viewer's way by its own share,
/// so that what is far away passes slowly.
/// </summary>
public sealed class Scenery : Component
{
    readonly List<(Node Node, float Pan)> layers = [];
    readonly Dictionary<string, Image> places = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Usually the camera.</summary>
    public Node? Viewer { get; set; }

    /// <summary>Things that can be tapped, by name.</summary>
    public IReadOnlyDictionary<string, Image> Places => places;

    public void Show(SceneFile scene, AssetStore assets)
    {
        foreach (var (node, _) in layers)
            node.Destroy();
        layers.Clear();
        places.Clear();
        var corner = new Vector3(-Screen.Width / 2, Screen.Height / 2, 0);
        for (var i = 0; i < scene.Layers.Length; i++)
        {
            var layer = scene.Layers[i];
            var node = new Node(layer.Sprite, Node);
            var picture = new Node("Picture", node) { Position = corner }.Add(new Image { Sprite = assets.GetSprite(layer.Sprite), TakesHits = false });
            if (layer.Tint is { } tint && Markup.TryColor(tint, out var color))
                picture.Color = color;
            layers.Add((node, layer.Pan));
            foreach (var place in scene.Places.Where(p => p.Layer == i))
                places[place.Name] = new Node(place.Name, node) { Position = corner + new Vector3(place.X, -place.Y, 0), Scale = new(place.Scale) }
                    .Add(new Image { Sprite = assets.GetSprite(place.Sprite) });
        }

        Follow();
    }

    protected override void LateUpdate(Time time) => Follow();

    void Follow()
    {
        var way = Viewer.Exists() ? Vector3.Transform(Viewer.WorldPosition, Matrix.Invert(Node.World)).X : 0;
        foreach (var (node, pan) in layers)
            node.Position = new(way * (1 - pan), 0, 0);
    }
}
