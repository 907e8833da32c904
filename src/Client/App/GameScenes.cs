using Client.Startup;
using Client.Ui.Core;
using Client.Ui.Pve;
using Engine.Drawing;
using Engine.Scene;

namespace Client.App;

/// <summary>What stands in the three scenes before anyone opens a panel or starts a battle.</summary>
static class GameScenes
{
    public const string Start = "NewMain";
    public const string City = "CityScene";
    public const string Battle = "Battle";

    public static void AddTo(Scenes scenes)
    {
        scenes.Add(Start, [CityScene.Scenery], static scene =>
        {
            Place("Backdrop", CityScene.Scenery, scene);
            UIManager.Instance.Build("Game/UI/Loading/ResourcesUpdateUI", Canvas("CanvasMain", 0, scene));
            Main.Restart();
            new Node(nameof(UpdateManager), scene).Add<UpdateManager>();
        });
        scenes.Add(City, [CityScene.Scenery], CityScene.Build);
        scenes.Add(Battle, [], static scene => new Node("BattleComponent", scene));
    }

    /// <summary>Scenery behind everything else, seen by the camera of the interface until the scene brings its own.</summary>
    static void Place(string name, string scenery, Node scene)
    {
        var node = Canvas(name, -100, scene);
        (ResourcesManager.Instance.GetResources(scenery) as ObjectTemplate)?.Build(node).Add<Daylight>();
    }

    static Node Canvas(string name, int order, Node scene)
    {
        var node = new Node(name, scene);
        node.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        node.Add(new Canvas { Order = order });
        return node;
    }
}
