using Shared.Battle.Characters;
using Shared.Battle.Script;

namespace Shared.Battle;

/// <summary>The energy of one team: it grows with time and pays for skills in points.</summary>
/// <param name="maker">The battle that records the changes; none for a pool that only follows a replay.</param>
public sealed class BEXScript_MpData(float initValue, int skillmaxPoint, float cpPerPoint, float skillSpeed, BEX_ScriptMaker? maker = null)
{
    readonly List<EnergyBuff> buffs = [];

    float _value = initValue;
    float speed = skillSpeed;

    /// <summary>The energy, from 0 to the maximum; a start above the maximum stays until the first change.</summary>
    public float value
    {
        get => _value;
        set => _value = Math.Clamp(value, 0, Math.Max(MpvalueMax, 0));
    }

    /// <summary>The maximum without buffs.</summary>
    public float valueMax { get; private set; } = skillmaxPoint * cpPerPoint;

    public float mpPerPoint { get; } = cpPerPoint;

    /// <summary>Growth and maximum at the start, to tell a changed pool from a plain one.</summary>
    public float normalSpeed { get; } = skillSpeed;
    public float normalValueMax { get; } = skillmaxPoint * cpPerPoint;

    /// <summary>The maximum that the level gives.</summary>
    public float RealMpvalueMax => normalValueMax;

    public int mpChanageNumber { get; private set; }
    public float mpChanageSpeed { get; private set; }

    public float MpvalueMax
    {
        get => valueMax + mpChanageNumber;
        set => valueMax = value;
    }

    public float MpGrowSpeed
    {
        get => Math.Max(speed + mpChanageSpeed, 0);
        set => speed = value;
    }

    public int skillPoint => (int)(value / mpPerPoint);
    public int SkillMaxPoint => (int)(MpvalueMax / mpPerPoint);

    public void Update(float deltaTime)
    {
        if (_value < MpvalueMax)
            value += MpGrowSpeed * deltaTime;

        for (var i = 0; i < buffs.Count; i++)
        {
            if (buffs[i].Continue(deltaTime))
                continue;
            buffs.RemoveAt(i--);
            SumBuffs();
            maker?.SynchroMpData();
        }
    }

    public bool CanPay(float points, float discount) => value >= points * mpPerPoint * (1 - discount);

    /// <param name="cutPer">The part of the price that is waived.</param>
    public void CostSkillPoint(float count, float cutPer)
    {
        value -= mpPerPoint * count * (1 - cutPer);
        maker?.SynchroMpData();
    }

    public void IncreaseSkillPoint(int count) => value += count;

    /// <summary>Adds a buff of the pool itself; one without a row is refused.</summary>
    public void AddBuff(int buffid, int level, BEXScriptCharacterData caster, BATTLE_SIDE side)
    {
        if (caster.mMaker.Tables.FindBuff(buffid) is not { } row)
            return;

        var variables = new FormulaScope { SkillLevel = caster.ComboFactor * level, ProfileLevel = caster.profileLevel };
        buffs.Add(new(row.LifeTime.Value(variables), (int)row.HpPerTick.Value(variables), (int)row.TickInterval.Value(variables)));
        SumBuffs();
        if ((int)row.EnergyChange.Value(variables) is not 0 and var change)
        {
            value += change;
            maker?.AddAction(new BEXScript_ActionSideBuff { mCode = { i = buffid, a = (int)side, l = change } });
        }

        maker?.SynchroMpData();
    }

    void SumBuffs()
    {
        mpChanageNumber = buffs.Sum(buff => buff.Maximum);
        mpChanageSpeed = buffs.Sum(buff => buff.Growth);
    }

    /// <summary>Changes the maximum and the growth for a while.</summary>
    sealed class EnergyBuff(float lifeTime, int maximum, int growth)
    {
        public int Maximum => maximum;
        public int Growth => growth;

        public bool Continue(float deltaTime)
        {
            if (lifeTime < 0)
                return false;
            lifeTime -= deltaTime;
            return true;
        }
    }
}
