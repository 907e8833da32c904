using Client.Ui.Pve;
using Engine.Scene;

namespace Client.App.SceneFlow;

/// <summary>What stands in the three scenes before anyone opens a panel or starts a battle.</summary>
static class GameScenes
{
    public const string Start = "NewMain";
    public const string City = "CityScene";
    public const string Battle = "Battle";

    /// <summary>What every window is made of.</summary>
    const string Frames = "ui";

    public static void AddTo(Scenes scenes)
    {
        scenes.Add(Start, [CityScene.Scenery, Frames], static scene =>
        {
            PlaceCity(scene);
            AddTitle(scene);
            UIManager.Instance.Build("Game/UI/Loading/ResourcesUpdateUI", Canvas("CanvasMain", 0, scene));
            Main.Restart();
            new Node(nameof(UpdateManager), scene).Add<UpdateManager>();
        });
        scenes.Add(City, [CityScene.Scenery, Frames, "icons"], CityScene.Build);
        scenes.Add(Battle, [], static scene => new Node("BattleComponent", scene));
    }

    /// <summary>The game's name. It needs no large picture, so it can be there from the first frame on.</summary>
    public static Node AddTitle(Node parent)
    {
        var canvas = Canvas("Title", -50, parent);
        UIManager.Instance.Build("Game/UI/Loading/StartTitle", canvas);
        return canvas;
    }

    /// <summary>The city behind all screens of the start, far enough away for the game's name to stand in the sky above it.</summary>
    static void PlaceCity(Node scene)
    {
        const float Size = 0.87f;
        if ((ResourcesManager.Instance.GetResources(CityScene.Scenery) as ObjectTemplate)?.Build(Canvas("Backdrop", -100, scene)) is not { } city)
            return;
        (city.Scale, city.Position) = (new(Size), new(0, (Size - 1) * Screen.Height / 2, 0));
        city.Add<Daylight>();
    }

    static Node Canvas(string name, int order, Node scene)
    {
        var node = new Node(name, scene);
        node.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        node.Add(new Canvas { Order = order });
        return node;
    }
}
