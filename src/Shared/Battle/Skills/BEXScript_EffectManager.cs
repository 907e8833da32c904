using Shared.Battle.Characters;

namespace Shared.Battle.Skills;

/// <summary>Advances the effects of all casts.</summary>
public sealed class BEXScript_EffectManager
{
    readonly List<BEXScript_SkillActionController> casts = [];
    readonly Stack<List<BEXScriptCharacter>> spareLists = new(64);

    int currentIndexId;

    /// <summary>No cast has effects left.</summary>
    public bool IsIdle => casts.Count == 0;

    /// <summary>For the effect that strikes at the moment: whom it has hit.</summary>
    internal List<BEXScriptCharacter> Struck { get; } = new(16);

    internal int NextMark() => currentIndexId++;

    internal void Add(BEXScript_SkillActionController cast) => casts.Add(cast);

    /// <summary>Forgets all effects. Marks go on, since casts that outlive a wave still hold theirs.</summary>
    public void Clear() => casts.Clear();

    public void OnUpdate(float deltaTime)
    {
        // The last skills of the fallen add casts meanwhile; these have to wait for the next step.
        var count = casts.Count;
        for (var i = 0; i < count; i++)
            casts[i].UpdateEffects(deltaTime);
        if (count > 0)
            casts.RemoveAll(static cast => cast.IsSpent);
    }

    /// <summary>An empty list for the targets of an effect. Lists go round, since a battle needs hundreds.</summary>
    internal List<BEXScriptCharacter> TakeList() => spareLists.TryPop(out var list) ? list : new(16);

    internal void ReturnList(List<BEXScriptCharacter> list)
    {
        list.Clear();
        spareLists.Push(list);
    }
}
