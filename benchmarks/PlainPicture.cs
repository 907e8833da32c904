using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Bench;

/// <summary>What a screen shows at this moment, drawn by MonoGame's sprite batch: the same quads in the same order.</summary>
sealed class PlainPicture(Screen screen, GraphicsDevice device) : IDisposable
{
    readonly record struct Quad(Texture2D Texture, Rectangle Target, Rectangle Source, Color Color);

    readonly SpriteBatch batch = new(device);
    readonly Quad[] quads = [.. screen.Shown.SelectMany(s => Quads(s.Canvas, device))];

    // Where a processor draws, the sprite batch makes Linux take memory back and hand it out again in every frame, which slows
    // what is compared with it as well. Once a large block was freed, Linux leaves that much to the program.
    static PlainPicture() => Marshal.FreeHGlobal(Marshal.AllocHGlobal(30_000_000));

    public int QuadCount => quads.Length;

    public void Draw()
    {
        device.Clear(Color.Black);
        batch.Begin();
        foreach (ref readonly var quad in quads.AsSpan())
            batch.Draw(quad.Texture, quad.Target, quad.Source, quad.Color);
        batch.End();
    }

    public void Dispose() => batch.Dispose();

    static IEnumerable<Quad> Quads(Canvas canvas, GraphicsDevice device)
    {
        foreach (var batch in canvas.Batches)
            for (var i = batch.First; i < batch.First + batch.Count; i++)
            {
                Vertex a = canvas.Vertices[i * 4 + 1], b = canvas.Vertices[i * 4 + 3];
                var texture = batch.Pictures[a.Picture].Upload(device);
                Point from = new((int)(a.Uv.X * texture.Width), (int)(a.Uv.Y * texture.Height)), to = new((int)(b.Uv.X * texture.Width), (int)(b.Uv.Y * texture.Height));
                int x = (int)(a.Position.X + Screen.Width / 2), y = (int)(Screen.Height / 2 - a.Position.Y);
                yield return new(texture, new(x, y, (int)(b.Position.X - a.Position.X), (int)(a.Position.Y - b.Position.Y)), new(from, to - from), a.Tint);
            }
    }
}
