using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Pve;

/// <summary>Moves a node along a path by a fraction of its length. Beyond an end it gives way a little and springs back.</summary>
public sealed class ZOR_Path : Component
{
    /// <summary>How far it can be pulled beyond an end.</summary>
    const float Give = 4;
    const float PullSpeed = 3;
    const float SpringSpeed = 6;

    float frameTime;

    public Node? moveItem { get; set; }

    /// <summary>On the same node unless set.</summary>
    public NodePath? mPath { get; set; }

    /// <summary>The wider this camera's view, the shorter the path, so that its ends show the same edge on every screen.</summary>
    public Camera? pathCamera { get; set; }

    public float percent { get; private set; }
    public float totalpath { get; private set; }

    /// <summary>From 0 to 1: how far the moved node stands beyond an end.</summary>
    public float fullvalue { get; private set; }

    /// <summary>The player is dragging.</summary>
    public bool isfull { get; private set; }

    IReadOnlyList<Vector3> Points => mPath?.Points ?? [];

    protected override void Created()
    {
        mPath ??= Node.Get<NodePath>();
        if (mPath is null || mPath.Points.Count == 0)
            return;
        if (pathCamera is { } camera && mPath.Points.Count > 1)
        {
            var wider = new Vector3((camera.Aspect * -720 + 1280) / 3.6f, 0, 0);
            mPath.Points = [mPath.Points[0] - wider, mPath.Points[1] + wider, .. mPath.Points.Skip(2)];
        }

        totalpath = mPath.Length;
        Place(Points[0]);
    }

    public void Seek(float per)
    {
        if (Points.Count == 0)
            return;
        percent = per;
        fullvalue = per is 0 or 1 ? Approach(fullvalue, 1, PullSpeed) : 0;
        Place(per is 0 or 1 ? BeyondEnd() : mPath!.At(per));
    }

    public void UpdatapeedStart() => isfull = true;
    public void UpdataPeedEnd() => isfull = false;

    protected override void Update(Time time)
    {
        frameTime = time.Delta;
        if (isfull || fullvalue == 0)
            return;
        fullvalue = Approach(fullvalue, 0, SpringSpeed);
        if (fullvalue < 0.001f)
            fullvalue = 0;
        Place(BeyondEnd());
    }

    Vector3 BeyondEnd() => percent != 0 ? Points[^1] + new Vector3(Give * fullvalue, 0, 0) : Points[0] - new Vector3(Give * fullvalue, 0, 0);

    float Approach(float value, float target, float speed) => MathHelper.Lerp(value, target, Math.Min(frameTime * speed, 1));

    void Place(Vector3 position) => moveItem?.Position = position;
}
