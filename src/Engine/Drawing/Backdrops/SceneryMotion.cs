using Engine.Assets;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Backdrops;

/// <summary>Moves one thing of a scenery for ever, by what the scene's file says.</summary>
sealed class SceneryMotion(SceneMotion motion, float phase) : Component
{
    /// <summary>Beyond the widest layer, where nothing is seen of what jumps to the other side.</summary>
    const float Edge = 1100;

    Vector3 home;
    Vector3 size;
    float turn;
    float drifted;

    protected override void Created() => (home, size, turn) = (Node.Position, Node.Scale, Node.Rotation.Z);

    protected override void Update(Time time)
    {
        // Swings start at different points, so that neighbours never move in step.
        var swing = MathF.Sin(((float)(time.Total / motion.Period % 1) + phase) * MathF.Tau);
        if (motion.Drift != 0)
        {
            drifted += motion.Drift * time.Delta;
            if (Math.Abs(home.X + drifted) > Edge)
                drifted -= Math.Sign(motion.Drift) * Edge * 2;
        }

        if (motion.Drift != 0 || motion.Float is not [0, 0])
            Node.Position = home + new Vector3(drifted + motion.Float[0] * swing, motion.Float[1] * swing, 0);
        if (motion.Spin != 0 || motion.Swing != 0)
            Node.Rotation = new(0, 0, motion.Spin != 0 ? turn + (float)(time.Total * motion.Spin % 360) : turn + motion.Swing * swing);
        if (motion.Stretch is not [0, 0])
            Node.Scale = size * new Vector3(1 + motion.Stretch[0] * swing, 1 + motion.Stretch[1] * swing, 1);
    }
}
