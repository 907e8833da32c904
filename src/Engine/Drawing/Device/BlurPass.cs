using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>
/// Holds the picture while a camera softens it. Neighbouring pixels are mixed by drawing the picture over itself,
/// each time a little aside, which needs no shader of its own.
/// </summary>
sealed class BlurPass(GraphicsDevice device) : IDisposable
{
    /// <summary>From sharp to soft, as a share of the picture's height.</summary>
    const float Fade = 0.35f;

    const int MaskHeight = 72;

    /// <summary>Leaves of a picture what the next one covers.</summary>
    readonly BlendState cut = new()
    {
        ColorSourceBlend = Blend.Zero, ColorDestinationBlend = Blend.SourceAlpha,
        AlphaSourceBlend = Blend.Zero, AlphaDestinationBlend = Blend.SourceAlpha,
    };

    static readonly (int X, int Y, float Weight)[] Neighbours =
        [(0, 0, 4), (-1, 0, 2), (1, 0, 2), (0, -1, 2), (0, 1, 2), (-1, -1, 1), (1, -1, 1), (-1, 1, 1), (1, 1, 1)];

    readonly SpriteBatch batch = new(device);
    RenderTarget2D? sharp, first, second;
    Texture2D? mask;
    float maskRadius;

    /// <summary>What is drawn from now on can be softened.</summary>
    public void Begin(Point size)
    {
        Fit(ref sharp, size.X, size.Y, RenderTargetUsage.PreserveContents);
        device.SetRenderTarget(sharp);
    }

    /// <summary>Softens what was drawn so far.</summary>
    public void Apply(CenterBlur blur, Rectangle area)
    {
        int width = Math.Max(area.Width >> blur.downSample, 1), height = Math.Max(area.Height >> blur.downSample, 1);
        Fit(ref first, width, height, RenderTargetUsage.DiscardContents);
        Fit(ref second, width, height, RenderTargetUsage.DiscardContents);
        var reach = blur.BlurRadius / 10;
        Mix(sharp!, area, first!, reach);
        for (var i = 1; i <= blur.iteration; i++)
        {
            // Steps of different lengths leave no pattern.
            Mix(first!, first!.Bounds, second!, reach * 0.6f / i);
            Mix(second!, second!.Bounds, first, reach * 0.3f / i);
        }

        if (blur.ShowFactor)
            device.Clear(Color.White);
        Draw(MaskOf(blur.CenterRadius, area), first!.Bounds, cut);
        device.SetRenderTarget(sharp);
        Draw(first, area, BlendState.AlphaBlend);
    }

    /// <summary>Hands over the finished picture.</summary>
    public void End(RenderTarget2D? target)
    {
        device.SetRenderTarget(target);
        Draw(sharp!, sharp!.Bounds, BlendState.Opaque);
    }

    public void Dispose()
    {
        batch.Dispose();
        sharp?.Dispose();
        first?.Dispose();
        second?.Dispose();
        mask?.Dispose();
    }

    void Mix(Texture2D from, Rectangle area, RenderTarget2D to, float reach)
    {
        device.SetRenderTarget(to);
        batch.Begin(SpriteSortMode.Deferred, BlendState.AlphaBlend, SamplerState.LinearClamp);
        var (step, sum) = (Math.Max((int)MathF.Round(reach * area.Height), 1), 0f);
        foreach (var (x, y, weight) in Neighbours)
        {
            sum += weight;
            batch.Draw(from, to.Bounds, new Rectangle(area.X + x * step, area.Y + y * step, area.Width, area.Height), Color.White * (weight / sum));
        }

        batch.End();
    }

    void Draw(Texture2D picture, Rectangle place, BlendState blend)
    {
        batch.Begin(SpriteSortMode.Deferred, blend, SamplerState.LinearClamp);
        batch.Draw(picture, place, Color.White);
        batch.End();
    }

    void Fit(ref RenderTarget2D? target, int width, int height, RenderTargetUsage usage)
    {
        if (target?.Width == width && target.Height == height)
            return;
        target?.Dispose();
        target = new(device, width, height, mipMap: false, SurfaceFormat.Color, DepthFormat.None, 0, usage);
    }

    Texture2D MaskOf(float radius, Rectangle area)
    {
        if (mask is not null && maskRadius == radius)
            return mask;
        var width = MaskHeight * area.Width / area.Height;
        var pixels = new Color[width * MaskHeight];
        for (var i = 0; i < pixels.Length; i++)
        {
            var way = new Vector2(i % width + 0.5f - width / 2f, i / width + 0.5f - MaskHeight / 2f).Length() / MaskHeight;
            pixels[i] = Color.White * MathHelper.SmoothStep(0, 1, (way - radius) / Fade);
        }

        mask?.Dispose();
        mask = new(device, width, MaskHeight);
        mask.SetData(pixels);
        maskRadius = radius;
        return mask;
    }
}
