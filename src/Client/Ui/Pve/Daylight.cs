using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Pve;

/// <summary>Lights a scenery by the game's clock: bright days, golden evenings, indigo nights with all lamps lit.</summary>
public sealed class Daylight : Behaviour
{
    /// <summary>The light changes too slowly to be followed more often.</summary>
    const float RefreshSeconds = 5;

    static readonly (float Hour, Color Sky, Color Land, float Lamps)[] Hours =
    [
        (0, new(98, 92, 178), new(142, 134, 204), 1),
        (5, new(98, 92, 178), new(142, 134, 204), 1),
        (6.5f, new(255, 206, 190), new(244, 220, 226), 0.5f),
        (8, Color.White, Color.White, 0),
        (16.5f, Color.White, Color.White, 0),
        (18.5f, new(255, 168, 180), new(255, 216, 200), 0.6f),
        (20, new(170, 122, 196), new(196, 168, 216), 0.9f),
        (21.5f, new(98, 92, 178), new(142, 134, 204), 1),
        (24, new(98, 92, 178), new(142, 134, 204), 1),
    ];

    float untilRefresh;

    /// <summary>That of its own node unless set.</summary>
    public Scenery? Scenery { get; set; }

    protected override void Created()
    {
        Scenery ??= Node.Get<Scenery>();

        // Unlit, with all lamps burning, the scenery would flash up in its first frame.
        Show();
    }

    protected override void Update(Time time)
    {
        if ((untilRefresh -= time.Unscaled) > 0)
            return;
        untilRefresh = RefreshSeconds;
        Show();
    }

    void Show()
    {
        var hour = ApiDateTime.Now.TimeOfDay.TotalHours;
        var next = Array.FindIndex(Hours, h => h.Hour > hour);
        var (from, to) = (Hours[next - 1], Hours[next]);
        var part = (float)(hour - from.Hour) / (to.Hour - from.Hour);
        Scenery?.Illuminate(Color.Lerp(from.Sky, to.Sky, part), Color.Lerp(from.Land, to.Land, part), MathHelper.Lerp(from.Lamps, to.Lamps, part));
    }
}
