using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>The buttons of a group fold into its origin, where an arrow calls them back.</summary>
public sealed class FoldingButtons : Behaviour
{
    const float Seconds = 0.2f;

    readonly Dictionary<Node, Vector3> places = [];

    public bool IsFolded { get; private set; } = true;
    public bool IsMoving { get; private set; }

    /// <summary>Moves along: told 0 when folded, 1 when open, and all between.</summary>
    public Action<float>? Moved { get; set; }

    /// <summary>Told when it begins to open or to fold.</summary>
    public Action<bool>? Opening { get; set; }

    public void Toggle()
    {
        if (IsMoving)
            return;
        if (IsFolded)
            Unfold();
        else
            Fold();
    }

    /// <summary>Whatever moves now.</summary>
    public void Unfold() => Run(Go(isFolded: false));

    public void Fold()
    {
        if (!IsFolded)
            Run(Go(isFolded: true));
    }

    public void FoldAtOnce()
    {
        IsFolded = true;
        Show(0);
    }

    // A panel that leaves in the middle of it comes back with the movement done.
    protected override void Deactivated()
    {
        if (IsMoving)
            Show(IsFolded ? 0 : 1);
        IsMoving = false;
    }

    IEnumerator<Wait> Go(bool isFolded)
    {
        (IsFolded, IsMoving) = (isFolded, true);
        Opening?.Invoke(!isFolded);
        Stage.Tweens.Kill(this);
        Stage.Tweens.Start(this, Seconds, part => Show(isFolded ? 1 - part : part));
        yield return Wait.Seconds(Seconds + 0.02f);
        Show(isFolded ? 0 : 1);
        IsMoving = false;
    }

    void Show(float share)
    {
        if (places.Count == 0)
            foreach (var child in Node.Children)
                if (child.Get<Button>() is not null)
                    places.Add(child, child.Position);
        foreach (var (button, place) in places)
        {
            button.Position = place * share;
            button.Active = share > 0;
        }

        Moved?.Invoke(share);
    }
}
