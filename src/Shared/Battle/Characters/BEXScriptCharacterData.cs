using Shared.Battle.Buffs;
using Shared.Battle.Skills;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;

namespace Shared.Battle.Characters;

/// <summary>What the simulation knows of one unit: identity, side, place, attributes and skills.</summary>
public class BEXScriptCharacterData
{
    readonly float[] attrList = new float[HeroAttrs.Count];
    readonly float[] values = new float[HeroAttrs.Count];
    readonly List<BEXScript_SkillData> coolingSkills = [];
    readonly List<BEXScript_SkillData>?[] mPassiveSkillList = new List<BEXScript_SkillData>?[(int)SKILL_TRIGGER_TYPE.WeMp + 1];

    public BEXScriptCharacterData(BEX_ScriptMaker maker, BATTLE_SIDE side)
    {
        mMaker = maker;
        rootOriginSide = originSide = side;
        Array.Fill(values, float.NaN);
    }

    public BEX_ScriptMaker mMaker { get; }

    /// <summary>The record the unit was built from.</summary>
    public HeroInfo? mData { get; protected set; }

    public int charID { get; internal set; } = -1;

    /// <summary>Hero id, or the summon row of a summoned unit.</summary>
    public int tableID { get; protected set; } = -1;

    public int level { get; protected set; }
    public int classLevel { get; protected set; } = 1;
    public int starLevel { get; protected set; } = 1;
    public int profileLevel { get; protected set; } = 1;
    public int battlevalue { get; protected set; }

    /// <summary>Formation slot 0 to 8, front row first; a revival can change it.</summary>
    public int loc { get; internal set; }

    /// <summary>Place in the combo that the unit is casting in.</summary>
    public int comboLevel { get; internal set; }

    /// <summary>Side the unit fights for now.</summary>
    public BATTLE_SIDE originSide { get; internal set; }

    /// <summary>Side the unit was created on.</summary>
    public BATTLE_SIDE rootOriginSide { get; }

    /// <summary>Summoned, or raised by the other side.</summary>
    public bool IsPuppet { get; internal set; }

    public int resurrectionsNumber { get; internal set; }

    public ROLETYPE roleType { get; protected set; }
    public Sex sex { get; protected set; } = Sex.Man;
    public StationType currentStationType { get; protected set; } = StationType.Front;
    public HeroDamageType damageType { get; protected set; } = HeroDamageType.Blend;
    public HeroOrientation heroOrientation { get; protected set; } = HeroOrientation.ControlField;
    public CountryType countryType { get; protected set; } = CountryType.Wei;
    public BattleHeroType heroType { get; protected set; } = BattleHeroType.Hero;
    public float currentAttackRange { get; protected set; } = 1;

    public Int2 selfCenterGrid { get; internal set; } = Int2.MaxValue;

    /// <summary>Cell the unit still has to go to, or <see cref="Int2.MaxValue"/>.</summary>
    public Int2 expectGrid { get; set; } = Int2.MaxValue;

    public BEXScript_BuffController? mBuffController { get; internal set; }

    public BEXScript_SkillData? mSuperSkill { get; protected set; }
    public BEXScript_SkillData? mAwakenSkill { get; protected set; }

    /// <summary>Every skill of the unit, the first of an id only.</summary>
    public List<BEXScript_SkillData> mskillOrderList { get; } = [];

    /// <summary>Normal attacks and small skills, used in turn.</summary>
    public List<BEXScript_SkillData> mAttackOrderList { get; } = [];

    /// <summary>Triggered skills that go before the turn of the others.</summary>
    public Queue<BEXScript_SkillData> mTriggerAttackOrderList { get; } = new(4);

    public List<BEXScript_FirstSkillData> mFirstSkillOrderList { get; } = [];

    /// <summary>Buffs that the unit gives itself at its first decision.</summary>
    public List<int> energySkillBuffIDs { get; } = [];

    public bool HasResurrectionSkill { get; private set; }
    public bool HasSummonSkill { get; private set; }

    int skillIndex;

    float _hp;

    public float hp
    {
        get => _hp;
        set => _hp = Math.Min(Math.Max(value, 0), GetAttr(HeroAttr.MaxHp));
    }

    /// <summary>The side the unit counts for when targets are chosen: a charmed unit counts for the other one.</summary>
    public BATTLE_SIDE currentSide => mBuffController is { HasCharm: true } ? Opposite(originSide) : originSide;

    /// <summary>Energy belongs to the team, not to the unit.</summary>
    public BEXScript_MpData? MPData => mMaker.GetTeam(originSide)?.Energy;

    public float ComboFactor => BEX_ScriptMaker.GetComBoSkillLevel(comboLevel);

    protected BattleTables Tables => mMaker.Tables;

    /// <summary>How fast cool-downs run: twice as fast in training.</summary>
    protected internal virtual float CoolDownSpeed => mMaker.IsTrain ? 2 : 1;

    public static BATTLE_SIDE Opposite(BATTLE_SIDE side) => side == BATTLE_SIDE.A ? BATTLE_SIDE.B : BATTLE_SIDE.A;

    /// <summary>Starts with the given HP, which may lie above the maximum; below 1 means full HP.</summary>
    public void Initialize(float initHp) => _hp = initHp >= 1 ? initHp : GetAttr(HeroAttr.MaxHp);

    public virtual float GetAttr(HeroAttr attribute)
    {
        var index = HeroAttrs.IndexOf(attribute);
        if (index < 0)
            return 0;
        var value = values[index];
        return float.IsNaN(value) ? values[index] = ComputeAttr(attribute, index) : value;
    }

    /// <summary>To be called whenever a buff has changed an attribute.</summary>
    internal void ForgetAttributes() => Array.Fill(values, float.NaN);

    /// <summary>What the unit adds to its damage against the schools that its own one counters.</summary>
    public float DmgUpToRoleType(ROLETYPE target) => Schools.Counters(roleType, target) ? GetAttr(HeroAttr.BalanceInjuryAddition) : 0;

    public List<BEXScript_SkillData>? PassiveSkills(SKILL_TRIGGER_TYPE trigger) => mPassiveSkillList[(int)trigger];

    public BEXScript_SkillData? FindSkill(int id)
    {
        foreach (var skill in mskillOrderList)
            if (skill.tableID == id)
                return skill;
        return null;
    }

    /// <summary>The next attack: a triggered skill if one waits, else the first usable one in turn.</summary>
    public BEXScript_SkillData? currentAttack
    {
        get
        {
            if (mTriggerAttackOrderList.TryPeek(out var triggered))
                return triggered;
            if (mAttackOrderList.Count == 0)
                return null;

            skillIndex %= mAttackOrderList.Count;
            for (var i = 0; i < mAttackOrderList.Count; i++)
            {
                var skill = mAttackOrderList[(skillIndex + i) % mAttackOrderList.Count];
                if (skill.RefreshCanUse(-1))
                    return skill;
            }

            return mAttackOrderList[skillIndex];
        }
    }

    /// <summary>The turn moves on by one, whichever attack was used.</summary>
    public void NextAttack()
    {
        mTriggerAttackOrderList.TryDequeue(out _);
        skillIndex = mAttackOrderList.Count == 0 ? 0 : (skillIndex + 1) % mAttackOrderList.Count;
    }

    /// <summary>Advances the cool-downs.</summary>
    public void OnUpdate(float deltaTime)
    {
        var cooling = CoolDownSpeed * deltaTime;
        foreach (var skill in coolingSkills)
            skill.OnUpdate(deltaTime, cooling);
    }

    protected void SetBaseAttribute(HeroAttr attribute, float value)
    {
        if (HeroAttrs.IndexOf(attribute) is >= 0 and var index)
            attrList[index] = value;
        ForgetAttributes();
    }

    /// <summary>Takes the classification of a hero row.</summary>
    protected void Classify(Tables.ZOR_Data_HeroBase hero)
    {
        currentStationType = (StationType)hero.StationType;
        damageType = (HeroDamageType)hero.DamageType;
        heroOrientation = (HeroOrientation)hero.HeroOrientation;
        countryType = (CountryType)hero.Type;
        roleType = (ROLETYPE)hero.RoleType;
        sex = (Sex)hero.Sex;
        currentAttackRange = hero.AttackRange;
    }

    /// <summary>Adds a learned skill where its kind belongs; a passive skill only counts in the attributes.</summary>
    protected void AddSkill(int id, int skillLevel, float startCoolDown, int heroLevel)
    {
        if (skillLevel < 1 || Tables.FindSkill(id) is not { } row)
            return;

        var skill = new BEXScript_SkillData(this, row, skillLevel, heroLevel, startCoolDown);
        AddToOrder(skill);
        if (heroType == BattleHeroType.Hero && row.Type != SKILL_TYPE.PASSIVE)
        {
            HasResurrectionSkill |= row.CanRevive;
            HasSummonSkill |= row.CanSummon;
        }

        switch (row.Type)
        {
            case SKILL_TYPE.ACTIVE_SMALL when !mMaker.IsTrain:
                mAttackOrderList.Add(skill);
                break;
            case SKILL_TYPE.TRIGGER:
                (mPassiveSkillList[(int)row.Trigger] ??= []).Add(skill);
                break;
            case SKILL_TYPE.ACTIVE:
                mSuperSkill = skill;
                break;
            case SKILL_TYPE.AWAKEN:
                mAwakenSkill = skill;
                break;
        }
    }

    /// <summary>Adds the attacks and opening skills that belong to the hero itself.</summary>
    protected void AddHeroSkills(Tables.ZOR_Data_HeroBase hero, int heroLevel)
    {
        // Openings come first, since only what was learned can open a battle, not the plain attacks.
        foreach (var opening in hero.FirstAttackOrder)
            if (!mMaker.IsTrain && FindSkill((int)opening.field1) is { } learned)
                mFirstSkillOrderList.Add(new(opening.field2, new(this, learned.Row, learned.skillLevel, heroLevel, 0)));

        foreach (var id in hero.AttackList)
        {
            var learned = FindSkill(id)?.skillLevel;
            if (Tables.FindSkill(id) is not { } row || (learned == null && row.Type != SKILL_TYPE.NORMAL))
                continue;

            var skill = new BEXScript_SkillData(this, row, learned ?? 1, heroLevel, 0);
            AddToOrder(skill);
            if (!mMaker.IsTrain)
                mAttackOrderList.Add(skill);
        }
    }

    /// <summary>Notes which skills have to cool down, once all are there.</summary>
    protected void FinishSkills()
    {
        coolingSkills.Clear();
        if (mSuperSkill != null)
            coolingSkills.Add(mSuperSkill);
        if (mAwakenSkill != null)
            coolingSkills.Add(mAwakenSkill);
        coolingSkills.AddRange(mAttackOrderList);
        foreach (var triggered in mPassiveSkillList)
            if (triggered != null)
                coolingSkills.AddRange(triggered);
    }

    void AddToOrder(BEXScript_SkillData skill)
    {
        if (FindSkill(skill.tableID) == null)
            mskillOrderList.Add(skill);
    }

    float ComputeAttr(HeroAttr attribute, int index)
    {
        var ratio = HeroAttrs.RatioOf(attribute);
        var share = ratio == HeroAttr.None ? 0 : Raw(HeroAttrs.IndexOf(ratio));
        return Math.Max(0, Raw(index) * (1 + share));
    }

    float Raw(int index) => (attrList[index] + (mBuffController?.GetAttribute(index) ?? 0)) / Tables.NumberScale(index);
}
