namespace Shared.Battle.Skills;

/// <summary>Advances the effects of all casts; those of one cast share a mark.</summary>
public sealed class BEXScript_EffectManager
{
    readonly List<EffectMark> marks = [];

    int nextId;

    /// <summary>No cast has effects left.</summary>
    public bool IsIdle => marks.Count == 0;

    public EffectMark AddMark()
    {
        var mark = new EffectMark(nextId++);
        marks.Add(mark);
        return mark;
    }

    /// <summary>Forgets all effects. Ids go on, since casts that outlive a wave still hold theirs.</summary>
    public void Clear() => marks.Clear();

    public void OnUpdate(float deltaTime)
    {
        // The last skills of the fallen add marks meanwhile; these have to wait for the next step.
        var count = marks.Count;
        for (var i = 0; i < count; i++)
            marks[i].OnUpdate(deltaTime);
        if (count > 0)
            marks.RemoveAll(static mark => mark.Effects.Count == 0);
    }
}

/// <summary>The effects of one cast.</summary>
public sealed class EffectMark(int id)
{
    public int Id => id;
    public List<BEXScript_EffectBase> Effects { get; } = [];

    public void OnUpdate(float deltaTime)
    {
        for (var i = 0; i < Effects.Count; i++)
            Effects[i].OnUpdate(deltaTime);
        Effects.RemoveAll(static effect => effect.mState == EffectState.DESTROYED);
    }

    /// <summary>The cast has ended: what still hangs on the caster or has not acted goes with it.</summary>
    public void DropAttached() => Effects.RemoveAll(static effect => effect.connectWithCharacter || effect.mState <= EffectState.ON_DELAY);
}
