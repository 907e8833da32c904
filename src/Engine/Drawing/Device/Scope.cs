namespace Engine.Drawing.Device;

/// <summary>What the groups and masks above some graphics come to.</summary>
sealed class Scope
{
    Scope? outer;
    Group? group;
    Mask? mask;

    public float Alpha { get; private set; } = 1;
    public Look Look { get; private set; }
    public bool Changed { get; private set; }

    /// <summary>The innermost scope with a mask; graphics with the same one can share a draw call.</summary>
    public Scope? Clip => mask is null ? outer?.Clip : this;

    /// <summary>The outermost group that fades as one picture. Its own alpha counts once, for that picture.</summary>
    public Group? Whole => outer?.Whole ?? (group is { AsOne: true } ? group : null);

    public Scope? OuterClip => outer?.Clip;
    public Mask? Mask => mask;

    /// <summary>They are used again, since rows and numbers come and go all the time.</summary>
    public void Set(Scope? outer, Group? group, Mask? mask) => (this.outer, this.group, this.mask) = (outer, group, mask);

    public void Refresh()
    {
        var alpha = (outer?.Alpha ?? 1) * (group is null || group == Whole ? 1 : group.Alpha);
        var look = group is { Look: not Look.Normal } ? group.Look : outer?.Look ?? Look.Normal;
        Changed = alpha != Alpha || look != Look;
        (Alpha, Look) = (alpha, look);
    }
}
