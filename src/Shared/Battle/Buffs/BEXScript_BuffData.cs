using Shared.Battle.Characters;

namespace Shared.Battle.Buffs;

/// <summary>A buff on a unit. All its values grow with the stack count.</summary>
public sealed class BEXScript_BuffData
{
    readonly BEXScriptCharacter holder;
    readonly float[] changes;

    float lifeTime;
    float nextTick;

    /// <param name="stack">How often in a row the buff was given, its largest count at most.</param>
    public BEXScript_BuffData(BuffRow row, BEXScriptCharacter holder, BEXScriptBaseCharacter giver, int level, int hitCount, int stack)
    {
        this.holder = holder;
        (Row, markCharacter, this.level) = (row, giver, level);
        addCount = Math.Clamp(stack, 0, Math.Max(row.Data.CountMax, 1));

        var variables = Variables(giver.mData.ComboFactor);
        lifeTime = row.LifeTime.Value(variables);
        shield = row.Shield.Value(variables) * addCount;

        var power = row.HpPerTick.Value(variables with { Striker = giver.mData, ProfileLevel = giver.mData.profileLevel }) * addCount;
        if (!row.TriggeringTypes.IsEmpty)
            (triggerHp, triggerEnergy) = (power, (int)row.EnergyChange.Value(Variables(holder.mData.ComboFactor)));
        else if (row.Reverses)
            hpPercentage = power;
        else
            hpPerSecond = power;

        changes = new float[row.Attributes.Length];
        for (var i = 0; i < changes.Length; i++)
            changes[i] = row.Attributes[i].Change.Value(variables with { HeroLevel = holder.mData.level, HitCount = hitCount }) * addCount;
    }

    public BuffRow Row { get; }
    public int level { get; }

    /// <summary>Who gave the buff.</summary>
    public BEXScriptBaseCharacter markCharacter { get; }

    public int addCount { get; }
    public float shield { get; }

    /// <summary>HP lost with every tick; negative heals.</summary>
    public float hpPerSecond { get; }

    /// <summary>The share of a hit or heal that is turned round.</summary>
    public float hpPercentage { get; }

    /// <summary>How often skills have applied the buff.</summary>
    public int triggerCount { get; private set; }

    public bool IsFinished { get; private set; }

    /// <summary>Seconds until it runs out.</summary>
    public float TimeLeft => Math.Max(lifeTime, 0);

    readonly float triggerHp;
    readonly int triggerEnergy;

    /// <summary>Adds what the buff changes now to a unit's attributes.</summary>
    internal void AddTo(float[] attributes)
    {
        // A buff that waits for skills changes nothing at first, then by as much again with each of them.
        var times = Row.TriggeringTypes.IsEmpty ? 1 : Row.IsGain ? triggerCount : Row.IsWeakening ? -triggerCount : 0;
        for (var i = 0; i < changes.Length; i++)
            attributes[Row.Attributes[i].Attribute] += changes[i] * times;
    }

    internal void OnUpdate(float deltaTime)
    {
        if (lifeTime < 0)
        {
            OnFinish();
            return;
        }

        lifeTime -= deltaTime;
        if (nextTick > 0)
        {
            nextTick -= deltaTime;
            return;
        }

        nextTick = Row.TickInterval.IsSet ? Row.TickInterval.Value(Variables(markCharacter.mData.ComboFactor) with { HeroLevel = holder.mData.level }) : 1;
        if ((int)hpPerSecond != 0)
            holder.GetBuffDamage(hpPerSecond, Row.Id);
    }

    /// <summary>A skill of the holder applies the buff once.</summary>
    internal void ActTrigger()
    {
        triggerCount++;
        var sign = Row.IsWeakening ? 1 : Row.IsGain ? -1 : 0;
        if (triggerHp * sign != 0)
            holder.GetBuffDamage(triggerHp * sign, Row.Id);
        if (triggerEnergy * sign is not 0 and var loss)
            holder.mMaker.ChangeEnergy(holder.mData, Row.Id, -loss);
    }

    void OnFinish()
    {
        IsFinished = true;
        if (holder.mMaker.Tables.FindBuff(Row.NextBuff) is { } next
            && !(next.IsWeakening && holder.mBuffController.HasLimit(BATTLE_LIMITACTION.MUDEKI)))
            holder.AddBuff(next, level, 1, markCharacter);
    }

    FormulaScope Variables(float comboFactor) => new()
    {
        Unit = holder.mData,
        SkillLevel = comboFactor * level,
        ProfileLevel = holder.mData.profileLevel,
    };
}
