using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>
/// Where a hero stands on a screen. Pictures load while frames are drawn, and whoever was asked for last is shown.
/// The layout decides how large a usual hero is; some are larger.
/// </summary>
public sealed class FigurePlace : Component
{
    Vector3? usual;
    Action<Figure>? arrived;
    string path = "";
    float size = 1;

    /// <summary>Stands as it is; clips may be played on it once it has arrived.</summary>
    public Figure Figure { get; private set; } = null!;

    public bool IsLoading { get; private set; }

    protected override void Created()
    {
        Figure = Node.GetOrAdd<Figure>();
        (Figure.TakesHits, Figure.StartClip) = (false, "idle");
    }

    /// <param name="drawing">The large drawing instead of the figure that fights.</param>
    /// <param name="arrived">Told once it stands there.</param>
    public void Show(int hero, int skin = 0, bool drawing = false, Action<Figure>? arrived = null)
    {
        var row = GameTables.Current.HeroBase.GetElement(hero);
        var scale = drawing ? row?.DrawModelScale : row?.ModelScale;
        Show(row is null ? "" : drawing ? GameCommon.GetModelDrawResource(hero, skin) : GameCommon.GetModelResource(hero, skin), scale?.field1 ?? 1, arrived);
    }

    public void Show(string path, float size = 1, Action<Figure>? arrived = null)
    {
        (this.path, this.size, this.arrived) = (path, size, arrived);
        Come();
    }

    public void Clear() => Show("");

    // Loading rests while the place is hidden.
    protected override void Activated()
    {
        if (path != "" && Figure.Data is null)
            Come();
    }

    /// <summary>Whoever can be drawn stands there at once, so that the place is never seen empty.</summary>
    void Come()
    {
        IsLoading = false;
        var isSeen = path != "" && Node.ActiveInTree;
        if (isSeen && UIManager.Instance.Assets.FindReadyFigure(path) is { } figure)
            Stand(figure);
        else
        {
            Stand(null);
            if (isSeen)
                Run(Load(path));
        }
    }

    IEnumerator<Wait> Load(string wanted)
    {
        IsLoading = true;
        yield return Wait.For(UIManager.Instance.Assets.Load(wanted).Task);
        if (wanted != path || Figure.Data is not null)
            yield break;
        IsLoading = false;
        Stand(UIManager.Instance.Assets.GetFigure(wanted));
    }

    void Stand(FigureData? figure)
    {
        Figure.Data = figure;
        Node.Parent?.Find("Shadow")?.Active = figure is not null;
        if (figure is null)
            return;
        usual ??= Node.Scale;
        Node.Scale = usual.Value * size;
        arrived?.Invoke(Figure);
    }
}
