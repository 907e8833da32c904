using Microsoft.Xna.Framework;

namespace Engine.Drawing.Device;

/// <summary>Quads of one graphic in its own coordinates: y up, corners in the order lower left, upper left, upper right, lower right.</summary>
public sealed class Mesh
{
    Vertex[] vertices = [];

    internal List<Picture> Pictures { get; } = new(1);
    internal int QuadCount { get; private set; }
    internal Span<Vertex> Vertices => vertices.AsSpan(0, QuadCount * 4);

    /// <summary>Takes the memory for so many quads, and for all pictures that they may show, now instead of bit by bit while they come.</summary>
    public void MakeRoom(int quads)
    {
        Pictures.EnsureCapacity(Batch.MostPictures);
        if (vertices.Length < quads * 4)
            Array.Resize(ref vertices, quads * 4);
    }

    public void Clear()
    {
        QuadCount = 0;
        Pictures.Clear();
    }

    /// <summary>Corners to fill in; white, with the picture set.</summary>
    public Span<Vertex> Add(Picture picture, int quads = 1)
    {
        var index = Pictures.IndexOf(picture);
        if (index < 0)
        {
            index = Pictures.Count;
            Pictures.Add(picture);
        }

        var start = QuadCount * 4;
        QuadCount += quads;
        if (vertices.Length < QuadCount * 4)
            Array.Resize(ref vertices, Math.Max(QuadCount * 4, vertices.Length * 2));
        var added = vertices.AsSpan(start, quads * 4);
        added.Fill(new Vertex { Tint = Color.White, Picture = (byte)index });
        return added;
    }

    /// <summary>An upright quad; uv are the picture's upper left and lower right corner.</summary>
    public Span<Vertex> Add(Picture picture, Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax)
    {
        var corners = Add(picture);
        corners[0].Position = new(min, 0);
        corners[1].Position = new(min.X, max.Y, 0);
        corners[2].Position = new(max, 0);
        corners[3].Position = new(max.X, min.Y, 0);
        corners[0].Uv = new(uvMin.X, uvMax.Y);
        corners[1].Uv = uvMin;
        corners[2].Uv = new(uvMax.X, uvMin.Y);
        corners[3].Uv = uvMax;
        return corners;
    }
}
