using Engine.Scene;

namespace Engine.Drawing.Backdrops;

/// <summary>Lets a picture of water run down from its node.</summary>
sealed class Waterfall(float depth) : Component
{
    /// <summary>Heights of the picture a second.</summary>
    const float Speed = 0.9f;

    Image? water;

    protected override void Created()
    {
        water = Node.Get<Image>();
        if (water?.Sprite is not { } sprite)
            return;
        var top = Node.Position;
        var rect = Node.AddRect();
        (rect.Pivot, rect.Size) = (new(0.5f, 1), new(sprite.Size.X, depth));
        Node.Position = top;
        water.Tiled = true;
    }

    protected override void Update(Time time) => water!.Offset = new(0, (float)(time.Total * Speed % 1));
}
