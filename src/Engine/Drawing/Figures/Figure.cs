using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Figures;

/// <summary>
/// A figure of sprites on bones, on a panel or in the world. Plays one clip at a time; further ones wait their turn.
/// Bones can be read at any moment and are up to date.
/// </summary>
public sealed class Figure : Graphic
{
    const float BlendTime = 0.08f;

    readonly List<FigurePlay> queue = [];
    readonly Stack<FigurePlay> spare = [];
    BonePose[] poses = [];
    BonePose[] blendFrom = [];
    Transform[] bones = [];
    Sprite?[] sprites = [];
    int[] order = [];
    float blendLeft;
    bool posed;

    public FigureData? Data
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Restart();
        }
    }

    /// <summary>Played whenever the figure is shown; without one it goes on where it was.</summary>
    public string? StartClip { get; set; }

    public float Speed { get; set; } = 1;

    /// <summary>A line around the whole figure, drawn behind it.</summary>
    public (Color Color, float Width)? Outline { get; set => Rebuild(ref field, value); }

    /// <summary>Runs that are over serve again, so that many clips leave no garbage. For a figure whose runs nobody keeps.</summary>
    public bool ReusesRuns { get; set; }

    /// <summary>What plays now, or last played and holds its end.</summary>
    public FigurePlay? Current { get; private set; }

    public bool IsPlaying(string clip) => Current is { IsEnded: false } play && play.Clip == clip;

    /// <summary>Starts a clip at once, from its beginning, and drops what waits. Null, and nothing changes, when there is no such clip.</summary>
    public FigurePlay? Play(string clip, bool? loops = null)
    {
        if (Data?.FindClip(clip) is not { } found)
            return null;
        DropQueue();
        Begin(New(found, loops, 0));
        return Current;
    }

    /// <summary>
    /// Starts a clip when those before it have ended, a looping one with its present round;
    /// with a delay, so long after the one before it began, whether that has ended or not.
    /// </summary>
    public FigurePlay? Queue(string clip, bool? loops = null, float delay = 0)
    {
        if (Data?.FindClip(clip) is not { } found)
            return null;
        var next = New(found, loops, delay);
        if (Current is null or { IsEnded: true } && queue.Count == 0 && delay <= 0)
            Begin(next);
        else
            queue.Add(next);
        return next;
    }

    /// <summary>Stops where it is.</summary>
    public void Clear()
    {
        DropQueue();
        Current = null;
        blendLeft = 0;
    }

    public void ResetPose()
    {
        Array.Fill(poses, BonePose.Rest);
        blendLeft = 0;
        sprites = [];
        Repose();
    }

    /// <summary>As if newly made: rest, then the start clip.</summary>
    public void Restart()
    {
        Clear();
        var count = Data?.Bones.Length ?? 0;
        if (poses.Length != count)
            (poses, blendFrom, bones) = (new BonePose[count], new BonePose[count], new Transform[count]);
        ResetPose();
        if (StartClip is { } clip)
            Play(clip);
    }

    /// <summary>A bone to follow; stays valid when the figure restarts or becomes another one.</summary>
    public Bone GetBone(string name) => new(this, name);

    public bool HasBone(string name) => Data?.FindBone(name) >= 0;

    /// <summary>How far the figure reaches to both sides with what is no higher than this, which is what casts its shadow.</summary>
    public (float Left, float Right) SpanBelow(float height)
    {
        var (left, right) = (0f, 0f);
        foreach (ref readonly var vertex in Built().Vertices)
            if (vertex.Position.Y <= height)
                (left, right) = (Math.Min(left, vertex.Position.X), Math.Max(right, vertex.Position.X));
        return (left, right);
    }

    /// <summary>How far the longest picture on a bone reaches beyond it, such as a blade beyond its grip; 0 without one.</summary>
    public float ReachOf(string bone)
    {
        var longest = 0f;
        if (Data is { } data && data.FindBone(bone) is >= 0 and var index)
            foreach (var slot in data.Slots)
                if (slot.Bone == index && slot.Sprite is { } sprite)
                    longest = Math.Max(longest, (sprite.PictureSize.Y - sprite.Origin.Y) * slot.Scale);
        return longest;
    }

    public override bool Contains(Vector2 point)
    {
        if (Node.Rect is not null)
            return base.Contains(point);
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref readonly var vertex in Built().Vertices)
        {
            min = Vector2.Min(min, new(vertex.Position.X, vertex.Position.Y));
            max = Vector2.Max(max, new(vertex.Position.X, vertex.Position.Y));
        }

        return point.X >= min.X && point.Y >= min.Y && point.X < max.X && point.Y < max.Y;
    }

    protected override void Activated()
    {
        if (StartClip is not null)
            Restart();
    }

    protected override void Update(Time time)
    {
        var delta = time.Delta * Speed;
        if (delta == 0 || Current is null && queue.Count == 0)
            return;
        if (blendLeft > 0)
            blendLeft = Math.Max(0, blendLeft - delta);

        if (Current is { IsEnded: false } play)
        {
            play.Advance(delta, othersWait: queue is [{ Delay: <= 0 }, ..]);
            Repose();
        }

        if (queue is [var next, ..] && (next.Delay > 0 ? (next.Delay -= delta) <= 0 : Current is null or { IsEnded: true }))
        {
            queue.RemoveAt(0);
            Begin(next);
        }
    }

    protected override void Build(Mesh mesh)
    {
        if (Data is not { } data)
            return;
        Pose();
        if (Outline is { } outline)
            for (var i = 0; i < 8; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
                Add(mesh, data, new Vector2(cos, sin) * outline.Width, outline.Color);
            }

        Add(mesh, data, Vector2.Zero, default);
    }

    void Add(Mesh mesh, FigureData data, Vector2 offset, Color fill)
    {
        foreach (var index in order)
        {
            if (sprites[index] is not { } sprite)
                continue;
            var slot = data.Slots[index];
            var place = bones[slot.Bone].Then(slot.Rotation, slot.Scale);
            var corners = mesh.Add(sprite.Picture, -sprite.Origin, sprite.PictureSize - sprite.Origin, sprite.UvMin, sprite.UvMax);
            foreach (ref var corner in corners)
            {
                corner.Position = new(place.Apply(new(corner.Position.X, corner.Position.Y)) + offset, 0);
                corner.Fill = fill;
            }
        }
    }

    void Begin(FigurePlay play)
    {
        Pose();
        poses.CopyTo(blendFrom, 0);
        blendLeft = Current is null ? 0 : BlendTime;
        if (Current is { } last)
            Drop(last);
        Current = play;
        Repose();
    }

    FigurePlay New(FigureData.Clip clip, bool? loops, float delay)
    {
        if (!spare.TryPop(out var play))
            return new(clip, loops ?? clip.Loops, delay);
        play.Begin(clip, loops ?? clip.Loops, delay);
        return play;
    }

    void Drop(FigurePlay play)
    {
        if (ReusesRuns)
            spare.Push(play);
    }

    void DropQueue()
    {
        foreach (var play in queue)
            Drop(play);
        queue.Clear();
    }

    void Repose()
    {
        posed = false;
        Rebuild();
    }

    void Pose()
    {
        if (posed || Data is not { } data)
            return;
        posed = true;
        if (Current is { } play)
            play.Pose(poses, out sprites, out order);
        else if (sprites.Length != data.Slots.Length)
            (sprites, order) = ([.. data.Slots.Select(s => s.Sprite)], data.Order);
        if (blendLeft > 0)
            for (var i = 0; i < poses.Length; i++)
                poses[i] = BonePose.Lerp(poses[i], blendFrom[i], blendLeft / BlendTime);

        for (var i = 0; i < bones.Length; i++)
        {
            ref readonly var pose = ref poses[i];
            var rest = data.Bones[i];
            var own = new Transform(new(rest.X + pose.X, rest.Y + pose.Y), rest.Rotation + pose.Rotation, new(pose.ScaleX, pose.ScaleY));
            bones[i] = data.Parents[i] < 0 ? own : own.Within(bones[data.Parents[i]]);
        }
    }

    internal bool TryGet(string bone, out Transform transform)
    {
        var index = Data?.FindBone(bone) ?? -1;
        transform = default;
        if (index < 0)
            return false;
        Pose();
        transform = bones[index];
        return true;
    }
}

/// <summary>A named bone of a figure; the figure's own origin when it has none of this name.</summary>
public readonly struct Bone(Figure figure, string name)
{
    public string Name => name;

    /// <summary>In the figure's own units.</summary>
    public Vector2 Position => figure.TryGet(name, out var bone) ? bone.Place : Vector2.Zero;

    /// <summary>Degrees within the figure.</summary>
    public float Rotation => figure.TryGet(name, out var bone) ? bone.Angle : 0;

    public Vector3 WorldPosition => Vector3.Transform(new Vector3(Position, 0), figure.Node.World);
}

/// <summary>Turning, stretching and moving in the plane.</summary>
readonly struct Transform
{
    readonly Vector2 x, y;

    public Transform(Vector2 place, float degrees, Vector2 scale)
    {
        var (sin, cos) = MathF.SinCos(MathHelper.ToRadians(degrees));
        (Place, x, y) = (place, new Vector2(cos, sin) * scale.X, new Vector2(-sin, cos) * scale.Y);
    }

    Transform(Vector2 place, Vector2 x, Vector2 y) => (Place, this.x, this.y) = (place, x, y);

    public Vector2 Place { get; }
    public float Angle => MathHelper.ToDegrees(MathF.Atan2(x.Y, x.X));

    public Vector2 Apply(Vector2 point) => Place + x * point.X + y * point.Y;

    public Transform Within(in Transform outer) => new(outer.Apply(Place), outer.Apply(x) - outer.Place, outer.Apply(y) - outer.Place);

    public Transform Then(float degrees, float scale) => degrees == 0 && scale == 1 ? this : new Transform(Vector2.Zero, degrees, new(scale)).Within(this);
}
