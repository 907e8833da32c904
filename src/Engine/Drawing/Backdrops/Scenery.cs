using Engine.Assets;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Backdrops;

/// <summary>
/// Scenery in depth, in canvas units around the node. Each layer follows the viewer's way by its own share,
/// so that what is far away passes slowly.
/// </summary>
public sealed class Scenery : Component
{
    /// <summary>What lamps give by day.</summary>
    const float Glimmer = 0.2f;

    /// <summary>And at night; more would burn out what they stand before.</summary>
    const float Bright = 0.75f;

    static readonly Vector3 Corner = new(-Screen.Width / 2, Screen.Height / 2, 0);

    readonly List<(Node Node, Node Front, float Pan, Node? Twin)> layers = [];
    readonly Dictionary<string, Image> places = new(StringComparer.OrdinalIgnoreCase);
    readonly List<(Graphic Graphic, Color Own, bool IsSky)> lit = [];
    readonly List<(Graphic Graphic, Color Own, SceneMotion? Motion, float Phase, bool IsNightly)> lamps = [];
    float lampLight = Glimmer;
    (Color Sky, Color Land, float LampShare)? daylight;
    float darkness;
    double now;

    /// <summary>Usually the camera.</summary>
    public Node? Viewer { get; set; }

    /// <summary>Goes on for ever, every other time as its own mirror image, so that a viewer may travel as far as he likes. To be set before it is shown.</summary>
    public bool Repeats { get; set; }

    /// <summary>How far it reaches from side to side; what repeats does so at this distance.</summary>
    public float Width { get; private set; }

    /// <summary>Things that can be tapped, by name.</summary>
    public IReadOnlyDictionary<string, Image> Places => places;

    /// <summary>For layouts, which name the scenery they show.</summary>
    public SceneryData? Data { get; set { field = value; if (value is not null) Show(value.File, value.Assets); } }

    /// <summary>Moves with a layer but is drawn in front of everything, as the names of places are.</summary>
    public Node InFrontOf(int layer) => layers[layer].Front;

    /// <summary>Where something of the scene file stands, as seen from its layer.</summary>
    public static Vector3 At(float x, float y) => Corner + new Vector3(x, -y, 0);

    public void Show(SceneFile scene, AssetStore assets)
    {
        foreach (var (node, front, _, twin) in layers)
        {
            node.Destroy();
            front.Destroy();
            twin?.Destroy();
        }

        layers.Clear();
        places.Clear();
        lit.Clear();
        lamps.Clear();
        Width = 2 * (assets.GetSprite(scene.Layers[0].Sprite).Origin.X + Screen.Width / 2);
        for (var i = 0; i < scene.Layers.Length; i++)
        {
            var node = AddLayer(scene, i, assets);
            var twin = Repeats ? AddLayer(scene, i, assets) : null;
            twin?.Scale = new(-1, 1, 1);
            layers.Add((node, new Node($"Front{i}"), scene.Layers[i].Pan, twin));
        }

        foreach (var (_, front, _, _) in layers)
            front.Parent = Node;
        var own = scene.Light is { } light ? (ColorOf(light.Sky), ColorOf(light.Land), light.Lamps) : daylight;
        Shine(own ?? (Color.White, Color.White, 0));
        Follow();
    }

    /// <summary>Colours the scene by the time of day.</summary>
    /// <param name="lampShare">From 0 by day to 1 at night.</param>
    public void Illuminate(Color sky, Color land, float lampShare)
    {
        daylight = (sky, land, lampShare);
        Shine((sky, land, lampShare));
    }

    void Shine((Color Sky, Color Land, float LampShare) light)
    {
        lampLight = MathHelper.Lerp(Glimmer, Bright, light.LampShare);

        // Lamps are lit at dusk, but stars wait for the night.
        darkness = Math.Max(light.LampShare * 2 - 1, 0);
        foreach (var (graphic, own, isSky) in lit)
            graphic.Color = Multiply(own, isSky ? light.Sky : light.Land);
        Flicker();
    }

    protected override void Update(Time time)
    {
        now = time.Total;
        Flicker();
    }

    void Flicker()
    {
        foreach (var (graphic, own, motion, phase, isNightly) in lamps)
        {
            var flicker = motion is { Flicker: > 0 }
                ? 1 - motion.Flicker * (0.5f + 0.5f * MathF.Sin(((float)(now / motion.Period % 1) + phase) * MathF.Tau))
                : 1;
            // In steps, so that a lamp is written anew only when one could see it.
            graphic.Color = new(own, MathF.Round((isNightly ? darkness : lampLight) * flicker * 32) / 32);
        }
    }

    protected override void LateUpdate(Time time) => Follow();

    Node AddLayer(SceneFile scene, int index, AssetStore assets)
    {
        var layer = scene.Layers[index];
        var node = new Node(layer.Sprite, Node);
        var picture = new Node("Picture", node) { Position = Corner }.Add(new Image { Sprite = assets.GetSprite(layer.Sprite), TakesHits = false });
        Light(picture, layer.Tint, isSky: index == 0);

        AddProps(node, prop => prop.On is null && prop.Layer == index && prop.Behind, At);
        foreach (var place in scene.Places.Where(p => p.Layer == index))
        {
            var spot = new Node(place.Name, node) { Position = At(place.X, place.Y), Scale = new(place.Scale) };
            Light(places[place.Name] = spot.Add(new Image { Sprite = assets.GetSprite(place.Sprite) }), null, isSky: false);
            AddProps(spot, prop => prop.On == place.Name, static (x, y) => new(x, -y, 0));
            if (place.Motion is { } motion)
                spot.Add(new SceneryMotion(motion, PhaseOf(place.X)));
        }

        AddProps(node, prop => prop.On is null && prop.Layer == index && !prop.Behind, At);
        return node;

        void AddProps(Node parent, Func<SceneProp, bool> chosen, Func<float, float, Vector3> at)
        {
            foreach (var prop in scene.Props.Where(chosen))
                AddProp(prop, new("Prop", parent) { Position = at(prop.X, prop.Y), Scale = new(prop.Mirrored ? -prop.Scale : prop.Scale, prop.Scale, 1), Rotation = new(0, 0, prop.Turn) }, assets, isSky: index == 0);
        }
    }

    void AddProp(SceneProp prop, Node node, AssetStore assets, bool isSky)
    {
        var phase = PhaseOf(prop.X + prop.Y);
        if (prop.Effect is { } effect)
            node.Add(new Particles { Data = assets.GetEffect(effect), TakesHits = false });
        else if (prop.Figure is { } figure)
            Light(node.Add(new Figure { StartClip = "idle", Data = assets.GetFigure(figure), TakesHits = false }), null, isSky);
        else
        {
            var image = node.Add(new Image { Sprite = assets.GetSprite(prop.Sprite ?? ""), TakesHits = false });
            if (prop.Light is { } light && Markup.TryColor(light, out var color))
            {
                image.Additive = true;
                lamps.Add((image, color, prop.Motion, phase, false));
            }
            else if (prop.Nightly)
            {
                lamps.Add((image, Color.White, prop.Motion, phase, true));
            }
            else if (!prop.Glows)
            {
                Light(image, null, isSky);
            }
        }

        if (prop.Fall > 0)
            node.Add(new Waterfall(prop.Fall));
        if (prop.Walk > 0)
            node.Add(new Stroll(prop.Walk, prop.Scale, phase));
        if (prop.Motion is { } motion)
            node.Add(new SceneryMotion(motion, phase));
    }

    void Light(Graphic graphic, string? tint, bool isSky)
    {
        if (tint is not null)
            graphic.Color = ColorOf(tint);
        lit.Add((graphic, graphic.Color, isSky));
    }

    static Color ColorOf(string tint) => Markup.TryColor(tint, out var color) ? color : Color.White;

    /// <summary>Different for neighbours, and the same each time.</summary>
    static float PhaseOf(float place) => place * 0.6180f % 1;

    static Color Multiply(Color a, Color b) => new(a.R * b.R / 255, a.G * b.G / 255, a.B * b.B / 255, a.A);

    void Follow()
    {
        var way = Viewer.Exists() ? Vector3.Transform(Viewer.WorldPosition, Matrix.Invert(Node.World)).X : 0;
        foreach (var (node, front, pan, twin) in layers)
        {
            var place = way * (1 - pan);
            front.Position = new(place, 0, 0);
            if (twin is null)
            {
                node.Position = front.Position;
                continue;
            }

            // The picture before the viewer, and the next one on the side where that ends first.
            var seen = way - place;
            var first = MathF.Round(seen / Width);
            var next = seen < first * Width ? first - 1 : first + 1;
            var isMirrored = first % 2 != 0;
            var (here, beside) = isMirrored ? (twin, node) : (node, twin);
            here.Position = new(place + first * Width, 0, 0);
            beside.Position = new(place + next * Width, 0, 0);
            here.Active = true;
            beside.Active = Math.Abs(seen - first * Width) > 1;
        }
    }
}

/// <summary>A scene's file with what its pictures are taken from.</summary>
public sealed record SceneryData(SceneFile File, AssetStore Assets);
