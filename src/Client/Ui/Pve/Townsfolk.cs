using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>Heroes who walk about the city do so in what their captain has them wear.</summary>
public sealed class Townsfolk : Component
{
    readonly List<(Figure Figure, int Hero)> folk = [];

    public required SceneFile Scene { get; init; }

    protected override void Created()
    {
        var figures = Node.AllBelow<Figure>().ToList();
        foreach (var path in Scene.Props.Select(static prop => prop.Figure).OfType<string>().Distinct())
            if (GameTables.Current.HeroBase.FirstOrDefault(row => row.ModelResource == path) is { } hero
                && UIManager.Instance.Assets.GetFigure(path) is var usual && figures.Find(figure => figure.Data == usual) is { } figure)
                folk.Add((figure, hero.Id));
        Own(ModuleEventManager.Listen<RefreshSkinEvent>(_ => Run(Dress())));

        // The city may stand before its heroes are known.
        Own(UEventListener.Instance.Listen<HeroListEvent>(_ => Run(Dress())));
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
