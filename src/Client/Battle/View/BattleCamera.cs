using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.View;

/// <summary>
/// The view of the battlefield, on the node that carries all of it. It rests on the fight and follows it gently, wherever that
/// drifts to; a closer look interrupts that. Shakes add up around a place that they never move, and the view never leaves the scenery.
/// </summary>
sealed class BattleCamera : Component
{
    /// <summary>How far the view may leave the middle: to the sides, where the scenery goes on for ever, and up.</summary>
    static readonly Vector2 Margin = new(400, 16);

    /// <summary>Where the resting view shows the fight: below the header and above the cards, with room for bars and numbers over the heads.</summary>
    const float Side = 600, Bottom = -236, Top = 170;

    const int ClosestRow = 10;

    /// <summary>It stays where it is until it would change by so much, or until somebody comes so near to the edge.</summary>
    const float Nearer = 0.05f, Aside = 70, Edge = 630;

    /// <summary>How quickly it follows; twice over, so that it neither starts nor stops with a jerk.</summary>
    const float Haste = 3;

    static readonly (float Zoom, float Shift) Still = (0.0004f, 0.25f);

    /// <summary>No closer, so that nobody has to search for a fighter who leaps away.</summary>
    readonly float closest = Math.Max(1, Screen.Height / 2 / Ground.Unit / typeParser.floatParse(GameTables.Current.GameConfig.GetElement(ClosestRow)?.Value));

    readonly Tremor[] tremors = new Tremor[6];
    View now = View.Whole, before = View.Whole, next = View.Whole;
    View goal = View.Whole, way = View.Whole, rest = View.Whole;
    bool rests = true;
    float moved, length = 0.001f;

    /// <summary>Where the view looks at, for scenery that lies deep behind.</summary>
    public required Node Eye { get; init; }

    /// <summary>How close the resting view is.</summary>
    public float Closeness => rest.Zoom;

    /// <summary>How high up on the field something appears at this height of the picture.</summary>
    public float OnField(float height) => (height - now.Shift.Y) / now.Zoom;

    /// <summary>The part of the field between the edges of the resting view.</summary>
    public (float Left, float Right) Seen => ((-Screen.Width / 2 - rest.Shift.X) / rest.Zoom, (Screen.Width / 2 - rest.Shift.X) / rest.Zoom);

    /// <summary>Lets the resting view show this part of the field, as large as it fits.</summary>
    /// <param name="middle">Where most of them are; nobody is left out for it.</param>
    /// <param name="delta">Of the battle's time. An endless one brings the view there at once.</param>
    public void Follow(Vector2 min, Vector2 max, float middle, float delta)
    {
        var zoom = Math.Clamp(Math.Min(2 * Side / (max.X - min.X), (Top - Bottom) / (max.Y - min.Y)), 1, closest);
        var (least, most) = (-Side - min.X * zoom, Side - max.X * zoom);
        var place = Within(new(least < most ? Math.Clamp(-middle * zoom, least, most) : (least + most) / 2, Bottom - min.Y * zoom), zoom);
        if (Math.Abs(zoom - goal.Zoom) > Nearer || Vector2.Distance(place, goal.Shift) > Aside
            || min.X * goal.Zoom + goal.Shift.X < -Edge || max.X * goal.Zoom + goal.Shift.X > Edge)
            goal = new(zoom, place);

        // Once nobody could see it move any more it stands still, since what moves has to be drawn anew.
        if (Math.Abs(goal.Zoom - rest.Zoom) < Still.Zoom && Vector2.Distance(goal.Shift, rest.Shift) < Still.Shift)
        {
            way = rest = goal;
            return;
        }

        var step = 1 - MathF.Exp(-Haste * delta);
        way = View.Between(way, goal, step);
        rest = View.Between(rest, way, step);
    }

    /// <summary>Moves closer to a point of the field, which stays where it is in the picture.</summary>
    public void Look(float closeness, Vector2 point, float seconds) => Look(closeness, point, point, seconds);

    /// <param name="place">Where the point comes to lie in the picture, as far as the scenery allows.</param>
    public void Look(float closeness, Vector2 point, Vector2 place, float seconds)
    {
        next = new(closeness, Within(place - point * closeness, closeness));
        Move(seconds, toRest: false);
    }

    /// <summary>Goes back to the fight.</summary>
    public void Rest(float seconds) => Move(seconds, toRest: true);

    void Move(float seconds, bool toRest) => (before, rests, moved, length) = (now, toRest, 0, Math.Max(seconds, 0.001f));

    /// <summary>Trembles for some seconds, dying away. Strength in canvas units.</summary>
    public void Shake(float seconds, Vector2 strength)
    {
        // The weakest gives way when all are taken.
        var weakest = 0;
        for (var i = 1; i < tremors.Length; i++)
            if (tremors[i].Reach < tremors[weakest].Reach)
                weakest = i;
        if (tremors[weakest].Reach < strength.Length())
            tremors[weakest] = new() { Strength = strength, Left = seconds, Length = seconds, Phase = Random.Shared.NextSingle() * MathF.Tau };
    }

    protected override void LateUpdate(Time time)
    {
        moved = Math.Min(moved + time.Unscaled, length);
        now = View.Between(before, rests ? rest : next, 1 - MathF.Pow(1 - moved / length, 3));

        var offset = now.Shift;
        foreach (ref var tremor in tremors.AsSpan())
        {
            if (tremor.Left <= 0)
                continue;
            tremor.Left -= time.Unscaled;
            var age = (tremor.Length - tremor.Left) * 62 + tremor.Phase;
            offset += tremor.Strength * new Vector2(MathF.Sin(age), MathF.Cos(age * 1.31f)) * Math.Max(tremor.Left / tremor.Length, 0);
        }

        (Node.Position, Node.Scale) = (new(Within(offset, now.Zoom), 0), new(now.Zoom, now.Zoom, 1));
        Eye.Position = new(-now.Shift.X / now.Zoom, 0, 0);
    }

    static Vector2 Within(Vector2 offset, float closeness)
    {
        var most = new Vector2(Screen.Width, Screen.Height) / 2 * (closeness - 1) + Margin * closeness;
        return Vector2.Clamp(offset, -most, most);
    }

    readonly record struct View(float Zoom, Vector2 Shift)
    {
        public static readonly View Whole = new(1, Vector2.Zero);

        public static View Between(in View from, in View to, float share) => new(MathHelper.Lerp(from.Zoom, to.Zoom, share), Vector2.Lerp(from.Shift, to.Shift, share));
    }

    struct Tremor
    {
        public Vector2 Strength;
        public float Left, Length, Phase;

        public readonly float Reach => Left > 0 ? Strength.Length() * Left / Length : 0;
    }
}
