using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>
/// Draws all graphics below it, up to the next canvas, as one unit with a place in the drawing order.
/// Put one on any node that has to stand in front of its surroundings, such as a figure on a panel.
/// What rests is kept on the graphics card; only what changed is written again.
/// </summary>
public sealed class Canvas : Behaviour
{
    readonly List<Graphic> graphics = [];
    readonly List<Scope> scopes = [];
    readonly List<Batch> batches = [];
    readonly Stack<Batch> spare = [];
    int scopeCount;
    int batchCount;
    Entry[] entries = [];
    Vertex[] vertices = [];
    int quadCount;
    bool stale = true;

    /// <summary>The list of graphics is newer than the buffer; a hit test may have asked for it before it is drawn.</summary>
    bool isArranged;
    int changedFrom = int.MaxValue;
    int changedTo;

    /// <summary>Fixed place in the drawing order; without one it follows the canvas above.</summary>
    public int? Order { get; set => Reorder(ref field, value); }

    /// <summary>Added to the order, so that parts of a panel move along with it.</summary>
    public int Offset { get; set => Reorder(ref field, value); }

    /// <summary>Quads for which there is memory from the beginning, where many will come in moments that must not stutter.</summary>
    public int Room { get; init; }

    /// <summary>Canvases with a higher depth are drawn later; equal ones in tree order.</summary>
    public int Depth => (Order ?? Node.Parent?.GetAbove<Canvas>()?.Depth ?? 0) + Offset;

    /// <summary>What is visible, from back to front.</summary>
    public IReadOnlyList<Graphic> Graphics
    {
        get
        {
            if (stale)
                Collect();
            return graphics;
        }
    }

    internal IReadOnlyList<Batch> Batches => batches;
    internal Vertex[] Vertices => vertices;
    internal int QuadCount => quadCount;

    /// <summary>The buffer on the graphics card, owned by the renderer.</summary>
    internal IDisposable? Buffer { get; set; }

    internal void Disturb() => stale = true;

    /// <summary>Text has to be drawn anew for another size of the window.</summary>
    internal void Sharpen()
    {
        foreach (var graphic in Graphics)
            if (graphic.SnapsToPixels)
                graphic.Rebuild();
    }

    internal override void LiveChanged()
    {
        Node.Canvas = Live ? this : null;
        stale = true;
        if (Live)
            Stage.Screen.Add(this);
        else
        {
            Stage.Screen.Remove(this);
            Buffer?.Dispose();
            Buffer = null;
        }

        Node.Restructured();
        Node.Parent?.Restructured();
    }

    /// <summary>Brings the quads up to date and reports which changed since the last time.</summary>
    internal (int From, int To) Prepare(int picturesInBatch)
    {
        if (stale)
            Collect();
        var arrange = !isArranged;
        for (var i = 0; i < scopeCount; i++)
            scopes[i].Refresh();

        changedFrom = int.MaxValue;
        changedTo = 0;
        for (var i = 0; i < graphics.Count && !arrange; i++)
        {
            ref var entry = ref entries[i];
            var graphic = entry.Graphic;
            if (graphic.Version != entry.Version || entry.Node.MoveCount != entry.Moves || entry.Scope.Changed || (entry.Node.Rect?.SizeCount ?? 0) != entry.Size)
                arrange = !Write(ref entry);
        }

        if (arrange)
            Arrange(picturesInBatch);
        return (Math.Min(changedFrom, changedTo), changedTo);
    }

    void Collect()
    {
        stale = isArranged = false;
        graphics.Clear();
        scopeCount = 0;
        if (Live)
            Collect(Node, ScopeAbove(Node.Parent));
        for (var i = scopeCount; i < scopes.Count; i++)
            scopes[i].Set(null, null, null);
        Array.Clear(entries, graphics.Count, Math.Max(0, entries.Length - graphics.Count));
    }

    void Collect(Node node, Scope scope)
    {
        scope = Narrow(scope, node);
        foreach (var component in node.ComponentList)
            if (component is Graphic { Live: true } graphic)
            {
                if (entries.Length == graphics.Count)
                {
                    Array.Resize(ref entries, Math.Max(Math.Max(8, Room / 16), entries.Length * 2));
                    graphics.EnsureCapacity(entries.Length);
                }

                entries[graphics.Count] = new() { Graphic = graphic, Node = node, Scope = scope };
                graphics.Add(graphic);
            }

        foreach (var child in node.ChildList)
            if (child is { ActiveInTree: true, Canvas: null })
                Collect(child, scope);
    }

    Scope ScopeAbove(Node? node) => node is null ? AddScope(null, null, null) : Narrow(ScopeAbove(node.Parent), node);

    Scope Narrow(Scope scope, Node node)
    {
        Group? group = null;
        Mask? mask = null;
        foreach (var component in node.ComponentList)
            if (component.Live)
            {
                group ??= component as Group;
                mask ??= component as Mask;
            }

        return group is null && mask is null ? scope : AddScope(scope, group, mask);
    }

    Scope AddScope(Scope? outer, Group? group, Mask? mask)
    {
        if (scopeCount == scopes.Count)
            scopes.Add(new());
        var scope = scopes[scopeCount++];
        scope.Set(outer, group, mask);
        return scope;
    }

    /// <summary>Gives every graphic its place in the buffer and every picture a slot, starting a new draw call where slots or masks run out.</summary>
    void Arrange(int picturesInBatch)
    {
        isArranged = true;
        batchCount = quadCount = 0;
        Batch? batch = null;
        for (var i = 0; i < graphics.Count; i++)
        {
            ref var entry = ref entries[i];
            var mesh = entry.Graphic.Built();
            entry.First = quadCount;
            entry.Reserved = Math.Max(mesh.QuadCount, entry.Graphic.Reserve);
            if (entry.Reserved == 0)
            {
                entry.Batch = null;
                continue;
            }

            if (batch is null || batch.Scope.Clip != entry.Scope.Clip || batch.Scope.Whole != entry.Scope.Whole || !batch.TryTake(mesh.Pictures, picturesInBatch))
            {
                if (batchCount == batches.Count)
                    batches.Add(spare.TryPop(out var kept) ? kept : new());
                batch = batches[batchCount++];
                batch.Start(entry.Scope, quadCount);
                batch.TryTake(mesh.Pictures, picturesInBatch);
            }

            entry.Batch = batch;
            quadCount += entry.Reserved;
            batch.Count = quadCount - batch.First;
        }

        for (var i = batchCount; i < batches.Count; i++)
        {
            // Their number goes up and down while things move.
            batches[i].Pictures.Clear();
            spare.Push(batches[i]);
        }

        batches.RemoveRange(batchCount, batches.Count - batchCount);
        if (vertices.Length < quadCount * 4)
            vertices = new Vertex[Math.Max(Math.Max(quadCount, Room) * 4, vertices.Length * 3 / 2)];
        for (var i = 0; i < graphics.Count; i++)
            Write(ref entries[i]);
        changedFrom = 0;
        changedTo = quadCount;
    }

    /// <summary>False when the graphic no longer fits into its place.</summary>
    bool Write(ref Entry entry)
    {
        var graphic = entry.Graphic;
        var mesh = graphic.Built();
        if (mesh.QuadCount > entry.Reserved || mesh.QuadCount > 0 && !entry.Batch!.Has(mesh.Pictures))
            return false;

        var world = entry.Node.World;
        entry.Version = graphic.Version;
        entry.Moves = entry.Node.MoveCount;
        entry.Size = entry.Node.Rect?.SizeCount ?? 0;
        if (entry.Reserved == 0)
            return true;
        if (graphic.SnapsToPixels && !Stage.Screen.IsSeenByCamera(this))
            Stage.Screen.Snap(ref world);

        Span<byte> slots = stackalloc byte[mesh.Pictures.Count];
        entry.Batch!.GetSlots(mesh.Pictures, slots);
        var alpha = graphic.Color.A / 255f * entry.Scope.Alpha;
        var tint = new Color(graphic.Color.R, graphic.Color.G, graphic.Color.B) * alpha;
        var own = Color.White * alpha;
        var fill = graphic.Fill;
        var grey = (byte)(graphic.Look == Look.Grey || entry.Scope.Look == Look.Grey ? 1 : 0);
        var glow = (byte)(graphic.Additive ? 1 : 0);

        var target = vertices.AsSpan(entry.First * 4, entry.Reserved * 4);

        // What is wholly transparent keeps its place, but costs no pixels.
        var source = alpha > 0 ? mesh.Vertices : [];
        for (var i = 0; i < source.Length; i++)
        {
            ref readonly var from = ref source[i];
            ref var to = ref target[i];
            float x = from.Position.X, y = from.Position.Y;
            to.Position.X = x * world.M11 + y * world.M21 + world.M41;
            to.Position.Y = x * world.M12 + y * world.M22 + world.M42;
            to.Position.Z = x * world.M13 + y * world.M23 + world.M43;
            to.Uv = from.Uv;
            to.Tint = Multiply(from.Tint, from.OwnColor == 0 ? tint : own);
            to.Fill = from.Fill.A == 0 ? fill : from.Fill;
            to.Picture = slots[from.Picture];
            to.Grey = grey;
            to.Glow = (byte)(glow | from.Glow);
        }

        target[source.Length..].Clear();
        changedFrom = Math.Min(changedFrom, entry.First);
        changedTo = Math.Max(changedTo, entry.First + entry.Reserved);
        return true;
    }

    static Color Multiply(Color a, Color b)
    {
        if (b.PackedValue == uint.MaxValue)
            return a;
        if (a.PackedValue == uint.MaxValue)
            return b;
        return new Color((byte)(a.R * b.R / 255), (byte)(a.G * b.G / 255), (byte)(a.B * b.B / 255), (byte)(a.A * b.A / 255));
    }

    void Reorder<T>(ref T field, T value)
    {
        field = value;
        if (Live)
            Stage.Screen.Reorder();
    }

    struct Entry
    {
        public Graphic Graphic;
        public Node Node;
        public Scope Scope;
        public Batch? Batch;
        public int First;
        public int Reserved;
        public int Version;
        public int Moves;
        public int Size;
    }
}
