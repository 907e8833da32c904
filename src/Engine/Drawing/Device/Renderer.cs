using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>Draws what a screen shows. Resting canvases cost one draw call for a few hundred quads and nothing else.</summary>
public sealed class Renderer(GraphicsDevice device) : IDisposable
{
    // States belong to one device, so each renderer has its own.
    // Slightly sharper than the exact choice between the shrunken copies; art is drawn at twice its usual size.
    readonly SamplerState sampling = new()
    {
        Filter = TextureFilter.Linear,
        AddressU = TextureAddressMode.Clamp,
        AddressV = TextureAddressMode.Clamp,
        MipMapLevelOfDetailBias = -0.5f,
    };

    readonly RasterizerState open = new() { CullMode = CullMode.None };
    readonly RasterizerState cut = new() { CullMode = CullMode.None, ScissorTestEnable = true };

    // A processor that draws by itself reads all pictures that a shader could choose from, for every pixel.
    readonly int picturesInBatch = IsProcessor ? 2 : Batch.MostPictures;

    readonly QuadEffect effect = new(device);

    // What changed on each shown canvas, and pictures that nobody has read ahead.
    readonly List<(int From, int To)> changes = [];
    readonly List<Picture> unread = [];
    readonly FadePass fading = new(device);
    IndexBuffer? indices;
    BlurPass? blurring;

    /// <summary>There is no graphics card; the processor draws.</summary>
    public static bool IsProcessor { get; } = new[] { "llvmpipe", "softpipe", "SwiftShader", "Basic Render" }
        .Any(static name => GraphicsAdapter.DefaultAdapter.Description.Contains(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Colour of the bars beside the canvas and behind everything.</summary>
    public Color Background { get; set; } = new(0x15, 0x0d, 0x33);

    public void Draw(Screen screen) => Draw(screen, null);

    /// <summary>Draws into a picture of any size, also larger than the window, and returns it as PNG.</summary>
    public byte[] ToPng(Screen screen, int width, int height)
    {
        var before = screen.WindowSize;
        using var target = new RenderTarget2D(device, width, height);
        screen.Resize(width, height);
        device.SetRenderTarget(target);
        Draw(screen, target);
        device.SetRenderTarget(null);
        screen.Resize(before.X, before.Y);
        using var stream = new MemoryStream();
        target.SaveAsPng(stream, width, height);
        return stream.ToArray();
    }

    public void Dispose()
    {
        effect.Dispose();
        indices?.Dispose();
        blurring?.Dispose();
        fading.Dispose();
    }

    void Draw(Screen screen, RenderTarget2D? target)
    {
        if (screen.Glyphs.IsFull())
            screen.PaintTextAnew();
        if (screen.Uploads.Run(device))
            effect.BindAnew();
        var shown = screen.Shown;
        var isBlurred = false;
        for (var i = 0; i < shown.Count; i++)
            isBlurred |= BlurOf(shown[i].Camera) is not null;
        var whole = device.Viewport;
        Arrange(shown);
        if (fading.Find(shown))
        {
            PaintFading(screen);
            device.SetRenderTarget(target);
        }

        if (isBlurred)
            (blurring ??= new(device)).Begin(screen.WindowSize);
        device.Clear(Background);
        Prepare(screen);

        for (var i = 0; i < shown.Count; i++)
        {
            var (camera, canvas) = shown[i];
            if (i == 0 || shown[i - 1].Camera != camera)
                effect.SetCamera(camera.ViewProjection);
            Draw(canvas, changes[i], camera, screen, null);
            if (isBlurred && BlurOf(camera) is { } blur && (i == shown.Count - 1 || shown[i + 1].Camera != camera))
            {
                blurring!.Apply(blur, screen.Area);
                Prepare(screen);
            }
        }

        if (isBlurred)
            blurring!.End(target);
        device.Viewport = whole;
    }

    /// <summary>Draws each group that fades as one picture by itself.</summary>
    void PaintFading(Screen screen)
    {
        for (var k = 0; k < fading.Groups.Count; k++)
        {
            fading.Begin(k, screen.WindowSize);
            Prepare(screen);
            for (var i = 0; i < screen.Shown.Count; i++)
            {
                var (camera, canvas) = screen.Shown[i];
                effect.SetCamera(camera.ViewProjection);
                Draw(canvas, changes[i], camera, screen, fading.Groups[k]);
                changes[i] = default;
            }
        }
    }

    /// <summary>Brings the quads up to date. A window that nobody has read ahead holds up this frame for as long as its largest picture takes, not for all of them.</summary>
    void Arrange(IReadOnlyList<Shown> shown)
    {
        changes.Clear();
        unread.Clear();
        for (var i = 0; i < shown.Count; i++)
        {
            var canvas = shown[i].Canvas;
            changes.Add(canvas.Prepare(picturesInBatch));
            for (var k = 0; k < canvas.Batches.Count; k++)
                foreach (var picture in canvas.Batches[k].Pictures)
                    if (!picture.IsRead && !unread.Contains(picture))
                        unread.Add(picture);
        }

        if (unread.Count > 1)
            Parallel.ForEach(unread, static picture => picture.Read());
    }

    static CenterBlur? BlurOf(Camera camera) => camera.Node.Get<CenterBlur>() is { Enabled: true } blur ? blur : null;

    void Prepare(Screen screen)
    {
        device.Viewport = new(screen.Area);
        device.BlendState = BlendState.AlphaBlend;
        device.DepthStencilState = DepthStencilState.None;
        for (var i = 0; i < Batch.MostPictures; i++)
            device.SamplerStates[i] = sampling;
    }

    /// <param name="only">The group whose picture is being made; null for all others.</param>
    void Draw(Canvas canvas, (int From, int To) change, Camera camera, Screen screen, Group? only)
    {
        var (from, to) = change;
        if (canvas.QuadCount == 0)
            return;

        var buffer = canvas.Buffer as DynamicVertexBuffer;
        if (buffer is null || buffer.VertexCount < canvas.QuadCount * 4)
        {
            buffer?.Dispose();
            canvas.Buffer = buffer = new(device, Vertex.Declaration, canvas.Vertices.Length, BufferUsage.WriteOnly);
            (from, to) = (0, canvas.QuadCount);
        }

        if (to > from)
            buffer.SetData(from * 4 * Vertex.Declaration.VertexStride, canvas.Vertices, from * 4, (to - from) * 4, Vertex.Declaration.VertexStride,
                to - from == canvas.QuadCount ? SetDataOptions.Discard : SetDataOptions.None);

        device.SetVertexBuffer(buffer);
        device.Indices = Indices(canvas.QuadCount);
        for (var i = 0; i < canvas.Batches.Count; i++)
        {
            var batch = canvas.Batches[i];

            // Only particles that are yet to come.
            if (batch.Pictures.Count == 0)
                continue;
            var group = batch.Scope.Whole;
            if (only is not null ? group != only : group is { Alpha: < 1 })
            {
                if (only is null && fading.Show(group!))
                {
                    Prepare(screen);
                    device.SetVertexBuffer(buffer);
                    device.Indices = Indices(canvas.QuadCount);
                }

                continue;
            }

            if (batch.Scope.Clip is { } clip)
            {
                var visible = Visible(clip, camera, screen.Area);
                if (visible.IsEmpty)
                    continue;
                device.RasterizerState = cut;
                device.ScissorRectangle = visible;
            }
            else
                device.RasterizerState = open;

            effect.Apply(batch.Pictures);
            device.DrawIndexedPrimitives(PrimitiveType.TriangleList, 0, batch.First * 6, batch.Count * 2);
        }
    }

    static Rectangle Visible(Scope clip, Camera camera, Rectangle area)
    {
        var visible = area;
        Span<Vector3> corners = stackalloc Vector3[4];
        for (var scope = clip; scope is not null; scope = scope.OuterClip)
        {
            if (scope.Mask!.Node.Rect is not { } rect)
                continue;
            rect.GetWorldCorners(corners);
            Vector2 min = new(float.MaxValue), max = new(float.MinValue);
            foreach (var corner in corners)
            {
                var point = camera.WorldToViewport(corner);
                min = Vector2.Min(min, new(point.X, point.Y));
                max = Vector2.Max(max, new(point.X, point.Y));
            }

            int left = area.X + (int)MathF.Round(min.X * area.Width), right = area.X + (int)MathF.Round(max.X * area.Width);
            int top = area.Bottom - (int)MathF.Round(max.Y * area.Height), bottom = area.Bottom - (int)MathF.Round(min.Y * area.Height);
            visible = Rectangle.Intersect(visible, new(left, top, right - left, bottom - top));
        }

        return visible;
    }

    // The same six corners for every quad serve all canvases.
    IndexBuffer Indices(int quads)
    {
        if (indices is not null && indices.IndexCount >= quads * 6)
            return indices;
        indices?.Dispose();
        var count = (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)Math.Max(quads, 1024));
        var values = new int[count * 6];
        for (var i = 0; i < count; i++)
        {
            ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
            for (var k = 0; k < 6; k++)
                values[i * 6 + k] = i * 4 + corners[k];
        }

        indices = new(device, IndexElementSize.ThirtyTwoBits, values.Length, BufferUsage.WriteOnly);
        indices.SetData(values);
        return indices;
    }
}
