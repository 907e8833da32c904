using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>How a <see cref="DelayActiveComponent"/> lets its part appear or go.</summary>
public enum AppearMode { Normal = 0, Color = 1, MoveTo = 2, Scale = 3 }

/// <summary>Shows or hides a part some time after it came, once. Before that it may change its colour, place or size.</summary>
public sealed class DelayActiveComponent : ComponentBase
{
    float curtime;

    /// <summary>Its own node by default.</summary>
    public Node? obj { get; set; }

    /// <summary>False hides the part in the end.</summary>
    public bool isActive { get; set; } = true;

    public float delay { get; set; }
    public AppearMode mode { get; set; }
    public Ease ease { get; set; } = Ease.Linear;
    public float duration { get; set; } = 1;
    public Color beginColor { get; set; } = Color.White;
    public Color endColor { get; set; } = Color.White;
    public Vector2 endposition { get; set; }
    public Vector2 endScale { get; set; } = Vector2.One;

    protected override void Activated()
    {
        curtime = delay;
        obj ??= Node;
    }

    protected override void Update(Time time)
    {
        if (!isComplete && (curtime -= time.Delta) <= 0)
            OnComplete();
    }

    public override void OnComplete()
    {
        isComplete = true;
        var part = obj!;
        if (Way(part) is not { } way)
        {
            part.Active = isActive;
            return;
        }

        if (isActive)
            part.Active = true;
        way(0);
        part.Animate(duration, way).Eased(ease).Then(() => part.Active = isActive);
    }

    /// <summary>What changes on the way to the end; null when nothing does.</summary>
    Action<float>? Way(Node part)
    {
        var (place, scale) = (part.Position, part.Scale);
        return mode switch
        {
            AppearMode.Color when part.Get<Image>() is { } image => share => image.Color = Color.Lerp(beginColor, endColor, share),
            AppearMode.MoveTo => share => part.Position = Vector3.Lerp(place, new(endposition, place.Z), share),
            AppearMode.Scale => share => part.Scale = Vector3.Lerp(scale, new(endScale, 1), share),
            _ => null,
        };
    }
}
