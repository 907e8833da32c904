using Engine.Motion;

namespace Engine.Drawing.Figures;

/// <summary>One run of a clip on a figure.</summary>
public sealed class FigurePlay
{
    FigureData.Clip clip;

    internal FigurePlay(FigureData.Clip clip, bool loops, float delay) => (this.clip, Loops, End, Delay) = (clip, loops, clip.Length, delay);

    public string Clip => clip.Name;
    public bool Loops { get; set; }

    /// <summary>Seconds since the start of this round.</summary>
    public float Time { get; set; }

    /// <summary>Where a round ends. Shorten it to cut the clip off; what waits follows then.</summary>
    public float End { get; set; }

    public float Speed { get; set; } = 1;
    public bool IsEnded { get; private set; }

    /// <summary>After each round of a looping clip, and once at the end of others.</summary>
    public event Action? Ended;

    internal float Delay { get; set; }

    /// <summary>As newly made.</summary>
    internal void Begin(FigureData.Clip next, bool loops, float delay)
    {
        (clip, Loops, End, Delay) = (next, loops, next.Length, delay);
        (Time, Speed, IsEnded, Ended) = (0, 1, false, null);
    }

    internal void Advance(float delta, bool othersWait)
    {
        Time += delta * Speed;
        if (Time < End)
            return;
        if (Loops && !othersWait && End > 0)
            Time %= End;
        else
            (Time, IsEnded) = (End, true);
        Ended?.Invoke();
    }

    internal void Pose(BonePose[] poses, out Drawing.Sprite?[] sprites, out int[] order)
    {
        var keys = clip.Keys;
        var next = 0;
        while (next < keys.Length && keys[next].Time <= Time)
            next++;
        var from = keys[Math.Max(next - 1, 0)];
        (sprites, order) = (from.Sprites, from.Order);
        if (next == 0 || next == keys.Length || keys[next].Ease is not { } ease)
        {
            from.Bones.CopyTo(poses, 0);
            return;
        }

        var to = keys[next];
        var part = ease.At((Time - from.Time) / (to.Time - from.Time));
        for (var i = 0; i < poses.Length; i++)
            poses[i] = BonePose.Lerp(from.Bones[i], to.Bones[i], part);
    }
}
