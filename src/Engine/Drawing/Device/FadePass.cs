using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>Holds the pictures of groups that fade as one.</summary>
sealed class FadePass(GraphicsDevice device) : IDisposable
{
    readonly SpriteBatch batch = new(device);
    readonly List<RenderTarget2D> pictures = [];
    readonly List<Group> shown = [];

    /// <summary>Those that are neither gone nor wholly there.</summary>
    public List<Group> Groups { get; } = [];

    /// <summary>Looks for them among all that is about to be drawn.</summary>
    public bool Find(IReadOnlyList<Shown> canvases)
    {
        Groups.Clear();
        shown.Clear();
        for (var i = 0; i < canvases.Count; i++)
        {
            // An enumerator of an interface would be garbage in each frame.
            var batches = canvases[i].Canvas.Batches;
            for (var k = 0; k < batches.Count; k++)
                if (batches[k].Scope.Whole is { Alpha: > 0 and < 1 } group && !Groups.Contains(group))
                    Groups.Add(group);
        }

        return Groups.Count > 0;
    }

    /// <summary>What is drawn from now on belongs to this group's picture.</summary>
    public void Begin(int index, Point size)
    {
        if (index == pictures.Count)
            pictures.Add(Make(size));
        else if (pictures[index].Width != size.X || pictures[index].Height != size.Y)
        {
            pictures[index].Dispose();
            pictures[index] = Make(size);
        }

        device.SetRenderTarget(pictures[index]);
        device.Clear(Color.Transparent);
    }

    /// <summary>Puts a group's picture where the first of its parts would stand.</summary>
    /// <returns>Whether something was drawn, which leaves the device in another state.</returns>
    public bool Show(Group group)
    {
        var index = Groups.IndexOf(group);
        if (index < 0 || shown.Contains(group))
            return false;
        shown.Add(group);
        var picture = pictures[index];
        device.Viewport = new(picture.Bounds);
        batch.Begin(SpriteSortMode.Deferred, BlendState.AlphaBlend, SamplerState.PointClamp, DepthStencilState.None, RasterizerState.CullNone);
        batch.Draw(picture, Vector2.Zero, Color.White * group.Alpha);
        batch.End();
        return true;
    }

    public void Dispose()
    {
        batch.Dispose();
        foreach (var picture in pictures)
            picture.Dispose();
    }

    RenderTarget2D Make(Point size) => new(device, size.X, size.Y);
}
