using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Engine.Scene;

/// <summary>
/// A place in the scene tree that carries components. Positions are in canvas units with y up;
/// nodes of the user interface also have a <see cref="Rect"/> that places them within their parent.
/// </summary>
public sealed class Node
{
    readonly List<Node> children = [];
    readonly List<Component> components = [];
    Vector3 position;
    Vector3 rotation;
    Vector3 scale = Vector3.One;
    Matrix world;
    bool worldValid;
    int? layer;

    public Node(string name = "", Node? parent = null)
    {
        Name = name;
        if (parent is not null)
            Parent = parent;
    }

    public string Name { get; set; }
    public bool IsDestroyed { get; private set; }
    public Stage? Stage { get; private set; }

    /// <summary>0 to 31, taken from the node above unless set. Cameras show the layers in their mask.</summary>
    public int Layer
    {
        get => layer ?? Parent?.Layer ?? 0;
        set
        {
            layer = value;
            Stage?.Screen.Reorder();
        }
    }

    /// <summary>The canvas on this very node, while it is shown.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>Builds another node like this one; set by whatever built this one from a layout or an asset.</summary>
    public Func<Node?, Node>? Blueprint { get; set; }

    public IReadOnlyList<Node> Children => children;
    public IReadOnlyList<Component> Components => components;

    /// <summary>The same lists for what runs while things move: walking an interface leaves garbage.</summary>
    internal List<Node> ChildList => children;
    internal List<Component> ComponentList => components;

    /// <summary>Placement within the parent for nodes of the user interface.</summary>
    public Rect? Rect { get; private set; }

    /// <summary>
    /// A factor on time for everything on this node and below: steps, tweens and routines. What runs in real time takes no
    /// notice of it.
    /// </summary>
    public float Pace
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            SetPace();
        }
    } = 1;

    /// <summary>The node's own pace and those above it.</summary>
    internal float PaceInTree { get; private set; } = 1;

    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    public Node? Parent
    {
        get;
        set
        {
            if (field == value)
                return;
            if (IsDestroyed)
                throw new InvalidOperationException($"{Name} is destroyed");
            for (var above = value; above is not null; above = above.Parent)
                if (above == this)
                    throw new InvalidOperationException($"{Name} cannot become its own child");
            field?.Drop(this);
            field = value;
            value?.children.Add(this);
            value?.Rect?.Group?.Changed();
            Rect?.Invalidate();
            Moved();
            SetPace();
            SetStage(value?.Stage);
            Restructured();
        }
    }

    /// <summary>Position among the siblings; later ones are drawn above earlier ones.</summary>
    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is not { } parent)
                return;
            parent.children.Remove(this);
            parent.children.Insert(Math.Clamp(value, 0, parent.children.Count), this);
            Restructured();
            parent.Rect?.Group?.Changed();
        }
    }

    /// <summary>The node's own switch; it shows only while all nodes above are on as well.</summary>
    public bool Active
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Parent?.Rect?.Group?.Changed();
            Apply();
        }
    } = true;

    public bool ActiveInTree { get; private set; }

    /// <summary>Takes the colours from all that is drawn here and below, or gives them back. It still answers.</summary>
    public bool IsGrey { set => GetOrAdd<Group>().Look = value ? Look.Grey : Look.Normal; }

    public Vector3 Position
    {
        get => Rect is null ? position : new(Rect.PivotInParent, position.Z);
        set
        {
            if (value == Position)
                return;
            position = value;
            Rect?.MovePivotTo(new(value.X, value.Y));
            Moved();
        }
    }

    /// <summary>Euler angles in degrees, counter-clockwise as seen.</summary>
    public Vector3 Rotation
    {
        get => rotation;
        set
        {
            if (rotation == value)
                return;
            rotation = value;
            Moved();
        }
    }

    public Vector3 Scale
    {
        get => scale;
        set
        {
            if (scale == value)
                return;
            scale = value;
            Moved();
        }
    }

    public ref readonly Matrix World
    {
        get
        {
            if (!worldValid)
            {
                world = Matrix.CreateScale(scale);
                if (rotation != Vector3.Zero)
                    world *= Matrix.CreateFromYawPitchRoll(MathHelper.ToRadians(rotation.Y), MathHelper.ToRadians(rotation.X), MathHelper.ToRadians(rotation.Z));
                world.Translation = Position;
                if (Parent is { } parent)
                    world *= parent.World;
                worldValid = true;
            }

            return ref world;
        }
    }

    public Vector3 WorldPosition
    {
        get => World.Translation;
        set => Position = Parent is { } parent ? Vector3.Transform(value, Matrix.Invert(parent.World)) : value;
    }

    /// <summary>Counts up whenever the node or one above it moved, so that drawn copies know when they are stale.</summary>
    public int MoveCount { get; private set; }

    public Rect AddRect() => Rect ??= new Rect(this);

    public T Add<T>() where T : Component, new() => Add(new T());

    public T Add<T>(T component) where T : Component
    {
        if (IsDestroyed)
            throw new InvalidOperationException($"{Name} is destroyed");
        component.Node = this;
        components.Add(component);
        component.Create();
        Refresh(component);
        return component;
    }

    public void Remove(Component component)
    {
        if (!components.Remove(component))
            return;
        if (Stage is { } stage)
            component.SetLive(false, stage);
        component.Destroy(Stage);
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found)
                return found;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>First match on this node or below, in tree order.</summary>
    public T? GetBelow<T>(bool inactiveToo = true) where T : class
    {
        if (Get<T>() is { } own)
            return own;
        foreach (var child in children)
            if ((inactiveToo || child.Active) && child.GetBelow<T>(inactiveToo) is { } found)
                return found;
        return null;
    }

    /// <summary>First match on this node or above.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>All matches on this node and below, in tree order.</summary>
    public IEnumerable<T> AllBelow<T>(bool inactiveToo = true) where T : class
    {
        foreach (var component in components)
            if (component is T found)
                yield return found;
        foreach (var child in children)
            if (inactiveToo || child.Active)
                foreach (var found in child.AllBelow<T>(inactiveToo))
                    yield return found;
    }

    /// <summary>Takes the memory for so many children now, where many will come in moments that must not stutter.</summary>
    public void MakeRoom(int count) => children.EnsureCapacity(count);

    /// <summary>Whether the other is this node or stands below it.</summary>
    public bool Contains(Node? other)
    {
        while (other is not null && other != this)
            other = other.Parent;
        return other is not null;
    }

    /// <summary>Child by name or path ("Body/Title"), inactive ones included.</summary>
    public Node? Find(string path)
    {
        var node = this;
        foreach (var range in path.AsSpan().Split('/'))
        {
            Node? next = null;
            foreach (var child in node.children)
                if (path.AsSpan(range).SequenceEqual(child.Name))
                {
                    next = child;
                    break;
                }

            if (next is null)
                return null;
            node = next;
        }

        return node;
    }

    /// <summary>A fresh node built like this one was.</summary>
    public Node Copy(Node? parent) =>
        (Blueprint ?? throw new InvalidOperationException($"{Path} was not built from a layout or an asset and cannot be copied"))(parent);

    /// <summary>Leaves the tree now and counts as gone; its components' last steps run at the end of this frame.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        if (Stage is not { } stage)
        {
            DestroyNow();
            return;
        }

        SetLive(false);
        Parent = null;
        Doom();
        stage.DestroyLater(this);
    }

    /// <summary>Runs all hide and destroy steps before it returns.</summary>
    public void DestroyNow()
    {
        if (IsDestroyed)
            return;
        var stage = Stage;
        SetLive(false);
        Parent = null;
        Doom();
        End(stage);
    }

    public void DestroyChildren()
    {
        for (var i = children.Count - 1; i >= 0; i--)
            children[i].Destroy();
    }

    void Doom()
    {
        IsDestroyed = true;
        foreach (var child in children)
            child.Doom();
    }

    internal void End(Stage? stage)
    {
        foreach (var child in children.ToArray())
            child.End(stage);
        foreach (var component in components.ToArray())
            component.Destroy(stage);
    }

    void Drop(Node child)
    {
        children.Remove(child);
        Rect?.Group?.Changed();
        Restructured();
    }

    internal void SetRoot(Stage stage) => SetStage(stage);

    void SetPace()
    {
        var pace = Pace * (Parent?.PaceInTree ?? 1);
        if (PaceInTree == pace)
            return;
        PaceInTree = pace;
        foreach (var child in children)
            child.SetPace();
    }

    void SetStage(Stage? stage)
    {
        if (Stage != stage)
        {
            SetLive(false);
            ChangeStage(stage);
        }

        Apply();
    }

    void ChangeStage(Stage? stage)
    {
        Stage = stage;
        foreach (var child in children)
            child.ChangeStage(stage);
    }

    void Apply() => SetLive(Active && Stage is not null && (Parent?.ActiveInTree ?? true));

    void SetLive(bool live)
    {
        if (ActiveInTree == live)
            return;
        ActiveInTree = live;

        // Steps may add, remove or hide nodes while we walk, so look at counts afresh each time.
        for (var i = 0; i < components.Count && ActiveInTree == live; i++)
            Refresh(components[i]);
        for (var i = 0; i < children.Count && ActiveInTree == live; i++)
            children[i].Apply();
    }

    internal void Refresh(Component component)
    {
        if (Stage is { } stage)
            component.SetLive(ActiveInTree && component.Enabled && !component.IsDestroyed, stage);
    }

    /// <summary>What is drawn here, or in which order, changed.</summary>
    internal void Restructured()
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.Canvas is { } canvas)
            {
                canvas.Disturb();
                break;
            }

        if (children.Count > 0 || Canvas is not null)
            Stage?.Screen.Disturb(this);
    }

    internal static int CompareInTree(Node a, Node b)
    {
        int depthOfA = a.TreeDepth, depthOfB = b.TreeDepth;
        for (var i = depthOfA; i > depthOfB; i--)
            a = a.Parent!;
        for (var i = depthOfB; i > depthOfA; i--)
            b = b.Parent!;
        if (a == b)
            return depthOfA.CompareTo(depthOfB);
        while (a.Parent != b.Parent)
            (a, b) = (a.Parent!, b.Parent!);
        return a.SiblingIndex.CompareTo(b.SiblingIndex);
    }

    int TreeDepth => Parent is { } parent ? parent.TreeDepth + 1 : 0;

    internal void Moved()
    {
        // Everything below an outdated node is outdated already.
        if (!worldValid && MoveCount > 0)
            return;
        worldValid = false;
        MoveCount++;
        foreach (var child in children)
            child.Moved();
    }
}
