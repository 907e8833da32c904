using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

public enum Look : byte { Normal, Grey }

/// <summary>
/// Base of everything drawn. Belongs to the next canvas above and is drawn in tree order there.
/// Its quads are built anew only when <see cref="Rebuild"/> was called or its rectangle changed size.
/// </summary>
public abstract class Graphic : Component
{
    readonly Mesh mesh = new();
    bool outdated = true;
    int builtSize = -1;

    /// <summary>A gradient was mixed with its colour.</summary>
    bool isMixed;

    public Color Color { get; set => Recolor(ref field, value); } = Color.White;

    /// <summary>Paints the shape in this colour by the share in alpha: hit flashes, silhouettes.</summary>
    public Color Fill { get; set => Recolor(ref field, value); }

    public Look Look { get; set => Recolor(ref field, value); }

    /// <summary>Adds light instead of covering: glows, rays, sparks.</summary>
    public bool Additive { get; set => Recolor(ref field, value); }

    /// <summary>Whether a pointer stops here; independent of being visible.</summary>
    public bool TakesHits { get; set; } = true;

    /// <summary>Counts up with every change of quads or colours.</summary>
    internal int Version { get; private set; }

    internal virtual bool SnapsToPixels => false;

    /// <summary>Quads held free for a graphic whose number of quads changes from frame to frame.</summary>
    internal virtual int Reserve => 0;

    /// <summary>Whether a point in the node's own coordinates is on the graphic.</summary>
    public virtual bool Contains(Vector2 point) =>
        Node.Rect?.Holds(point) == true;

    protected abstract void Build(Mesh mesh);

    /// <summary>For graphics that know how many quads they may need, so that none of their frames has to wait for memory.</summary>
    protected void MakeRoom(int quads) => mesh.MakeRoom(quads);

    protected internal void Rebuild()
    {
        outdated = true;
        Version++;
    }

    /// <summary>For properties that change the quads.</summary>
    protected void Rebuild<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Rebuild();
    }

    /// <summary>Called before drawing after a move, for graphics whose quads depend on their place.</summary>
    internal virtual void Check() { }

    internal Mesh Built()
    {
        Check();
        var size = Node.Rect?.SizeCount ?? 0;
        if (outdated || builtSize != size)
        {
            outdated = false;
            builtSize = size;
            mesh.Clear();
            try
            {
                Build(mesh);
                var gradient = Node.Get<GradientColor>();
                isMixed = gradient is { Live: true };
                if (isMixed)
                    gradient!.Paint(mesh.Vertices, Color);
            }
            catch (Exception error)
            {
                // One picture that cannot be drawn leaves a gap and not a dark window.
                mesh.Clear();
                Stage.Failed(error, $"{GetType().Name} on {Node.Path}");
            }
        }

        return mesh;
    }

    internal override void LiveChanged() => Node.Restructured();

    void Recolor<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        outdated |= isMixed;
        Version++;
    }
}
