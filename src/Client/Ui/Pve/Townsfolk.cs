using Client.App.Features;
using Client.Modules;
using Engine.Assets;
using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Pve;

/// <summary>Heroes who walk about the city do so in what their captain has them wear.</summary>
public sealed class Townsfolk : Component
{
    readonly List<(Figure Figure, int Hero)> folk = [];

    public required SceneFile Scene { get; init; }

    protected override void Created()
    {
        var figures = Node.AllBelow<Figure>().ToList();
        foreach (var hero in DataManager.Instance.heroTeamData.havaHeroList.Keys)
            if (GameCommon.GetModelResource(hero, skin: 0) is var usual && Scene.Props.Any(prop => prop.Figure == usual)
                && UIManager.Instance.Assets.GetFigure(usual) is var clothes && figures.Find(figure => figure.Data == clothes) is { } figure)
                folk.Add((figure, hero));
        ModuleEventManager.AddEvent(CommonEvent.RefreshSkinEvent, _ => Run(Dress()), this);
        Own(new Subscription(() => ModuleEventManager.RemoveEventByOwner(this)));
        Run(Dress());
    }

    IEnumerator<Wait> Dress()
    {
        foreach (var (figure, hero) in folk)
        {
            var path = GameCommon.GetModelResource(hero);
            yield return Wait.For(UIManager.Instance.Assets.Load(path).Task);
            if (UIManager.Instance.Assets.GetFigure(path) is var clothes && figure.Data != clothes)
                figure.Data = clothes;
        }
    }
}
