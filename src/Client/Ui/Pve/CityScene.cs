using Client.Ui.Pvp;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>Builds the city: scenery in depth with its buildings, the camera that glides over it, and the light of the hour.</summary>
static class CityScene
{
    public const string Scenery = "Game/Scene/City";
    const string BuildingLayout = "Game/UI/MainUI/Building";
    const int DepthLayer = 10;

    /// <summary>So far in front of the city the camera shows it in its own size.</summary>
    const float FieldOfView = 40;
    static readonly float Distance = Screen.Height / 2 / MathF.Tan(MathHelper.ToRadians(FieldOfView / 2));

    /// <summary>Canvas units for one unit of the paths, and how far these reach: to the side, and nearer.</summary>
    const float PathUnit = 8;
    const float Aside = 25;
    const float Nearer = 9;

    public static void Build(Node scene)
    {
        var assets = UIManager.Instance.Assets;
        var file = assets.GetScenery(Scenery) ?? throw new InvalidDataException($"{Scenery} is missing");
        var canvas = new Node("CityCanvas", scene) { Layer = DepthLayer };
        canvas.Add(new Canvas { Order = -100 });

        // Wherever the camera stands there is something to drag, behind everything else.
        var ground = new Node("Ground", canvas);
        ground.AddRect().Size = new(Screen.Width * 2, Screen.Height * 2);
        ground.Add<HitArea>();

        // The camera has to have its place before the scenery follows it.
        var camera = AddRig(scene, ground);
        var scenery = new Node("Scenery", canvas).Add(new Scenery { Viewer = camera });
        scenery.Show(file, assets);
        scenery.Node.Add(new Townsfolk { Scene = file });
        foreach (var place in file.Places)
        {
            var node = UIManager.Instance.Build(BuildingLayout, scenery.InFrontOf(place.Layer));
            node.Name = place.Name;
            node.Position = Engine.Drawing.Backdrops.Scenery.At(place.X, place.Y);
            var building = node.Get<UI_BuildingItem>()!;
            building.mBuildingType = (BuildingType)place.Id;
            building.Place(scenery.Places[place.Name], place);
            if (building.mBuildingType == BuildingType.Fortune)
                building.Leader = AddLeader(node);
        }

        var flat = new Node("Canvas2D", scene);
        flat.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        flat.Add(new Canvas { Order = -90 });
        flat.Add(new Daylight { Scenery = scenery });
    }

    static UI_PvpShowInfo AddLeader(Node arena)
    {
        var strip = UIManager.Instance.Build("Game/UI/MainUI/UI_PvpShowInfo", arena);
        strip.Position = new(0, 84, 0);
        return strip.Get<UI_PvpShowInfo>()!;
    }

    /// <returns>What moves with the camera.</returns>
    static Node AddRig(Node scene, Node ground)
    {
        var rig = new Node(nameof(CityCamera), scene);

        // Paths lead away from the viewer, and nearer is a smaller z in the world.
        var paths = new Node("Paths", rig) { Scale = new(PathUnit, PathUnit, -PathUnit) };
        var main = new Node("Main", rig);
        var camera = new Node("Camera", main) { Position = new(0, 0, Distance) }.Add(new Camera { Layers = 1u << DepthLayer, FieldOfView = FieldOfView });
        rig.Add(new CityCamera
        {
            horizontalPath = AddPath("Horizontal", new(-Aside, 0, 0), new(Aside, 0, 0)),
            verticalPath = AddPath("Vertical", Vector3.Zero, new(0, 0, Nearer)),
            mainItem = main,
            main2dCamera = camera,
            dragObejct = ground,
            FirstHorizontal = 0.5f,

            // The ground stays under the finger.
            speed = Screen.Width / (Aside * 2 * PathUnit),
        });
        return main;

        ZOR_Path AddPath(string name, Vector3 from, Vector3 to)
        {
            var path = new Node(name, paths);
            path.Add(new NodePath { Points = [from, to] });
            return path.Add(new ZOR_Path { moveItem = new($"{name}Item", paths) });
        }
    }
}
