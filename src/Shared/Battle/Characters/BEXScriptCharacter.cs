/*
 * Runs a unit step by step as a small state machine: currentAction says what it does,
 * ActionTimeLeft how long, and Command picks the next action when the current one is over.
 * OnUpdate advances openings, action, data and running casts in that order. Blows and buffs can
 * end this cycle through Die, and AddBuff can restart it through TryRevive and Resurrection. The
 * battle field and mData.selfCenterGrid must name the same cell, which StandOn takes care of. What
 * the unit does is handed to mMaker as recorded actions.
 */
using Shared.Battle.Buffs;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Model;
using Shared.Util;

namespace Shared.Battle.Characters;

/// <summary>A hero or summoned unit on the field: decides what to do whenever it has nothing to do.</summary>
public sealed partial class BEXScriptCharacter : BEXScriptBaseCharacter
{
    /// <summary>Tenths of a second that a unit waits when it can do nothing useful.</summary>
    const float LongPause = 15;

    /// <summary>
    /// The order settles ties in StepTowardsEnemy, where the first of equally near cells wins.
    /// </summary>
    static readonly Int2[] Neighbours = [new(1, 0), new(0, 1), new(0, -1), new(-1, 0)];

    /// <summary>
    /// Casts that run beside skillAction. They hold up no action, and StopSkillAction does not end
    /// them.
    /// </summary>
    readonly List<BEXScript_SkillActionController> passiveCasts = [];

    bool isInitialized;

    public BEXScriptCharacter(BEX_ScriptMaker maker, BEXScriptCharacterData data) : base(maker, data, CharacterType.HeroCharacter)
    {
        mBuffController = new(this);
        // Lets others reach the controller through mData alone, as TryRevive does with the giver,
        // who may be a team without one.
        data.mBuffController = mBuffController;
    }

    public BEXScript_BuffController mBuffController { get; }

    public FaceDir faceDir { get; internal set; } = FaceDir.Right;

    /// <summary>Scratch value of target selection.</summary>
    internal int sortvalue { get; set; }

    /// <summary>
    /// Tells of HP only. Between the fatal loss and Die the unit is dead while currentAction is not
    /// yet DEAD, so code that must run once per death checks currentAction instead.
    /// </summary>
    public override bool IsDead => mData.hp <= 0;

    /// <summary>Able to follow its team's orders: not raised by the enemy, silenced or charmed.</summary>
    internal bool CanActForTeam =>
        (!mData.IsPuppet || mData.originSide == mData.rootOriginSide) && mBuffController.CanSuperSkill && !mBuffController.HasCharm;

    public void Initialize()
    {
        isInitialized = true;
        // No time passes, but openings that are due from the start are collected for the first
        // Command.
        UpdateOpenings(0);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (IsDead)
            return;
        if (!isInitialized)
        {
            Initialize();
            return;
        }

        // Goes before the action, so that an opening due in this step can be chosen by a Command
        // in the same step.
        UpdateOpenings(deltaTime);
        UpdateAction(deltaTime);
        // The action may have killed the unit, for instance through a buff that strikes when its
        // holder takes up a skill.
        if (IsDead)
            return;

        mData.OnUpdate(deltaTime);
        if (skillAction != null)
        {
            // A buff gained during the cast can forbid it. Stopping the cast leaves ActionTimeLeft
            // alone, so the unit still sits out the rest of its action.
            if (Allows(skillAction.Row.Type))
                skillAction.Update(deltaTime);
            else
                StopSkillAction();
        }

        // Walks by index because casts are removed on the way; stepping back after a removal keeps
        // the next one from being skipped.
        for (var i = 0; i < passiveCasts.Count; i++)
        {
            passiveCasts[i].Update(deltaTime);
            if (passiveCasts[i].IsFinish)
                passiveCasts.RemoveAt(i--);
        }
    }

    public override bool CanSuperSkill(bool isQueue, int expectcombo) => CanStartUltimate && base.CanSuperSkill(isQueue, expectcombo);

    public override bool CanAwakenSkill(bool isQueue, int expectcombo) => CanStartUltimate && base.CanAwakenSkill(isQueue, expectcombo);

    public override bool Skill(SKILL_TYPE type, int expectcombo) => mMaker.GetIsCanAttackEnumy(mData) && base.Skill(type, expectcombo);

    /// <summary>The unit's own choice of ultimate; left to the player where one gives the orders.</summary>
    public bool AutoSkillAct() =>
        (mMaker.style != BATTLE_STYLE.MANUAL || mData.originSide != BATTLE_SIDE.A || mMaker.isAutoSkill) && Skill(SKILL_TYPE.NONE, -1);

    /// <summary>Makes the skill the unit's next attack.</summary>
    public bool ActSkill(BEXScript_SkillData skill)
    {
        // Normal attacks need CanAttack, other skills CanSkill. True means queued, not cast:
        // whether the skill is ready is asked only when the unit chooses its attack.
        if (currentAction == CHARACTER_ACTION.DEAD || !(skill.mType == SKILL_TYPE.NORMAL ? mBuffController.CanAttack : mBuffController.CanSkill))
            return false;
        mData.mTriggerAttackOrderList.Enqueue(skill);
        return true;
    }

    internal void AddPassiveCast(BEXScript_SkillActionController cast) => passiveCasts.Add(cast);

    /// <summary>Shows the movement of a skill; the unit keeps its cell.</summary>
    public void SkillMove(int effectId, Int2 targetGrid, float timeCost)
    {
        if (currentAction != CHARACTER_ACTION.DEAD)
            mMaker.AddAction(new BEXScript_ActionSkillMove { mCode = { a = mcharId, i = effectId, s = mData.selfCenterGrid, e = targetGrid, t = timeCost } });
    }

    public void Turn(FaceDir direction)
    {
        faceDir = direction;
        mMaker.AddAction(new BEXScript_ActionDirection { mCode = { a = mcharId, d = (int)direction } });
    }

    /// <summary>Shows that a hit strikes home, unless the skill under way resists it; a repelled unit changes its cell.</summary>
    public void Hit(int attackcharid, int hitType, string hitParam, int interruptLevel)
    {
        if (currentAction == CHARACTER_ACTION.DEAD)
            return;
        // An opening skill gives no resistance, as FIRST_SKILL is not listed.
        if (currentAction is CHARACTER_ACTION.SKILL or CHARACTER_ACTION.ATTACK && skillAction != null)
        {
            var resistance = skillAction.Row.BeInterruptLevel;
            // Equal levels let the hit through, except 0 against 0. Resistance 2 withstands level
            // 1, but resistance 1 does not.
            if (resistance > interruptLevel || (resistance == 0 && interruptLevel == 0))
                return;
        }

        // Int2.MaxValue stands for no cell and is recorded for hits that neither repel nor
        // interrupt.
        var cell = (HitShowType)hitType is HitShowType.Repel or HitShowType.Interrupt ? mData.selfCenterGrid : Int2.MaxValue;
        if ((HitShowType)hitType == HitShowType.Repel)
        {
            var distance = Float3.Parse(hitParam).field1;
            // Pushes the unit backwards: facing right in column 5, a distance of 2 leads to column
            // 3, otherwise to column 7. Fractions are cut off.
            var column = (int)(cell.field1 + (faceDir == FaceDir.Right ? -distance : distance));
            // Only the target cell is tested, not those on the way. If it is taken or off the
            // field, the unit stays and its present cell is recorded.
            if (new Int2(column, cell.field2) is var pushed && mMaker.Field.InTable(pushed) && mMaker.Field.CanSetValue(pushed, mcharId))
                StandOn(cell = pushed);
        }

        mMaker.AddAction(new BEXScript_ActionHitShowEffect { mCode = { a = mcharId, b = attackcharid, d = hitType, f = hitParam, s = cell } });
    }

    public void Die(DIE_TYPE dieType, int dieId, Int2 attackDirection)
    {
        if (currentAction == CHARACTER_ACTION.DEAD)
            return;

        // Set before the calls below, so that they find the unit fallen and a second Die returns
        // at once.
        currentAction = CHARACTER_ACTION.DEAD;
        mMaker.RefreshFocusHero();
        mMaker.RefreshTeamHeroDeath(mData.rootOriginSide);
        mBuffController.ClearBuff();
        // Removes what overkill left below zero, and makes IsDead true when the caller had not
        // lowered the HP itself.
        mData.hp = 0;
        // Frees the cell for others. selfCenterGrid keeps it, because ReturnToField may put the
        // unit back there.
        mMaker.Field.RemoveValue(mcharId);
        mMaker.AddAction(new BEXScript_ActionDie { mCode = { a = mcharId, k = (int)dieType, i = dieId, d = attackDirection } });
    }

    /// <summary>Gives the unit a buff. A fallen unit takes only one that revives it, twice at most.</summary>
    public void AddBuff(BuffRow buff, int level, int hitCount, BEXScriptBaseCharacter giver)
    {
        if (currentAction == CHARACTER_ACTION.DEAD && !TryRevive(buff, level, giver))
            return;
        // A revival clears all buffs, so the buff that caused it has to be added after TryRevive.
        mBuffController.AddBuff(buff, level, hitCount, giver);
    }

    /// <summary>Puts the unit on a cell that must be free for it.</summary>
    internal void StandOn(Int2 cell)
    {
        // Does not test the cell; callers ask CanSetValue beforehand where it could be taken.
        mMaker.Field.RemoveValue(mcharId);
        mMaker.Field.SetValue(cell, mcharId);
        mData.selfCenterGrid = cell;
    }

    protected override void OnSkillTaken(SKILL_TYPE type) => mBuffController.RefreshSkillTriggerType(type);

    protected override void Command()
    {
        if (currentAction == CHARACTER_ACTION.DEAD)
            return;

        currentAction = CHARACTER_ACTION.NONE;
        // Int2.MaxValue means that no cell is wished for. A unit that cannot move keeps the wish
        // for a later decision.
        if (mData.expectGrid != Int2.MaxValue && mBuffController.CanMove)
        {
            Move(mData.expectGrid);
            mData.expectGrid = Int2.MaxValue;
            return;
        }

        // Of several openings due at once only the last is cast.
        if (DueOpenings.Count > 0)
        {
            var opening = DueOpenings[^1];
            // Cleared before the check, so openings that come due while skills are forbidden are
            // lost.
            DueOpenings.Clear();
            if (mBuffController.CanSkill)
            {
                StartOpening(opening.mSkillData);
                return;
            }
        }

        // Reached only when neither a wished move nor an opening took the turn; until then the
        // buffs wait.
        TakeTeamBuffs();
        // With an enemy in reach the unit does not move, even if it cannot attack; it pauses
        // instead. The pause in the last branch is random, from 1.0 to 1.9 seconds.
        if (EnemyInReach())
            AttackOrWait();
        else if (mBuffController.CanMove && StepTowardsEnemy() is { } cell)
            Move(cell);
        else
            Idle(mMaker.Random.Next(10, 20));
    }

    /// <summary>
    /// An ultimate may cut short an attack, a move or a pause, but not an opening or another
    /// ultimate.
    /// </summary>
    bool CanStartUltimate =>
        currentAction is not (CHARACTER_ACTION.FIRST_SKILL or CHARACTER_ACTION.SKILL or CHARACTER_ACTION.DEAD)
        && mBuffController.CanSuperSkill && !mBuffController.HasCharm;

    void UpdateAction(float deltaTime)
    {
        switch (currentAction)
        {
            case CHARACTER_ACTION.NONE:
                Command();
                return;
            case CHARACTER_ACTION.DEAD:
                return;
            case CHARACTER_ACTION.IDLE:
                if (CountDown(deltaTime))
                    Command();
                break;
            case CHARACTER_ACTION.MOVE:
                // A move lasts until its time is used up, while CountDown already ends an action
                // when less than mMaker.TimeScale is left.
                ActionTimeLeft -= deltaTime;
                if (ActionTimeLeft <= 0)
                    Command();
                break;
            default:
                // Openings, attacks and ultimates come here and last until both their time and
                // their cast are over.
                UpdateCastAction(deltaTime);
                break;
        }

        WatchTeams();
    }

    /// <summary>
    /// Asked in each step of a running cast, not only at its start.
    /// </summary>
    bool Allows(SKILL_TYPE type) => type switch
    {
        SKILL_TYPE.ACTIVE or SKILL_TYPE.AWAKEN => mBuffController.CanSuperSkill,
        SKILL_TYPE.NORMAL => mBuffController.CanAttack,
        _ => mBuffController.CanSkill,
    };

    void TakeTeamBuffs()
    {
        if (mData.energySkillBuffIDs.Count == 0)
            return;
        // The unit counts as the giver, at level 1, and ids without a buff are passed over. The
        // list is emptied after the loop, or each later decision would give the buffs again.
        foreach (var id in mData.energySkillBuffIDs)
            if (mMaker.Tables.FindBuff(id) is { } buff)
                AddBuff(buff, 1, 1, this);
        mData.energySkillBuffIDs.Clear();
    }

    void AttackOrWait()
    {
        // A skill other than a normal attack needs both CanAttack and CanSkill here, since it
        // takes the place of an attack.
        if (mBuffController.CanAttack && HasUsableAttack() && mMaker.GetIsCanAttackEnumy(mData)
            && mData.currentAttack is { } attack && (attack.mType == SKILL_TYPE.NORMAL || mBuffController.CanSkill))
            StartAttack(attack);
        else
            Idle(LongPause);
    }

    /// <summary>
    /// Triggered skills and the regular order both count; one ready skill is enough.
    /// </summary>
    bool HasUsableAttack()
    {
        foreach (var skill in mData.mTriggerAttackOrderList)
            if (skill.RefreshCanUse(-1))
                return true;
        foreach (var skill in mData.mAttackOrderList)
            if (skill.RefreshCanUse(-1))
                return true;
        return false;
    }

    void Idle(float tenths)
    {
        currentAction = CHARACTER_ACTION.IDLE;
        ActionTimeLeft = tenths * 0.1f;
        mMaker.AddAction(new BEXScript_ActionIdle { mCode = { i = mcharId, p = mData.selfCenterGrid, t = ActionTimeLeft } });
    }

    void Move(Int2 cell)
    {
        currentAction = CHARACTER_ACTION.MOVE;
        // Speed 1 gives 0.5 seconds per cell. The limits are 0.1 and 2 seconds, so speed 10 takes
        // 0.1, and speed 0, whose division gives infinity, takes 2.
        ActionTimeLeft = Math.Min(Math.Max(0.5f / mData.GetAttr(HeroAttr.MoveSpd), 0.1f), 2);
        // Recorded before StandOn, which overwrites the starting cell. The new cell is taken as
        // soon as the move begins, so nobody else can enter it meanwhile.
        mMaker.AddAction(new BEXScript_ActionMove { mCode = { i = mcharId, s = mData.selfCenterGrid, e = cell, t = ActionTimeLeft } });
        StandOn(cell);
    }

    /// <summary>Reach counts columns only.</summary>
    bool EnemyInReach()
    {
        // With a reach of 2, a unit in column 3 reaches an enemy in column 5 whatever its row.
        var reach = mData.currentAttackRange;
        foreach (var other in mMaker.mCharacterHeroList)
            if (other.mData.originSide != mData.originSide && !other.IsDead
                && Math.Abs(other.mData.selfCenterGrid.field1 - mData.selfCenterGrid.field1) <= reach)
                return true;
        return false;
    }

    /// <summary>The free neighbouring cell that lies closest to an enemy.</summary>
    Int2? StepTowardsEnemy()
    {
        // Stays null when no neighbouring cell is free or no enemy lives. The present cell is not
        // compared, so the step may also lead away from the enemy.
        Int2? best = null;
        var shortest = float.MaxValue;
        foreach (var neighbour in Neighbours)
        {
            var cell = mData.selfCenterGrid + neighbour;
            if (!mMaker.Field.InTable(cell) || !mMaker.Field.CanSetValue(cell, mcharId))
                continue;

            var side = mData.currentSide;
            foreach (var other in mMaker.mCharacterHeroList)
            {
                if (other == this || other.IsDead || other.mData.originSide == side)
                    continue;
                if (Int2.GetDistance(cell, other.mData.selfCenterGrid) is var distance && distance < shortest)
                    (best, shortest) = (cell, distance);
            }
        }

        return best;
    }

    bool TryRevive(BuffRow buff, int level, BEXScriptBaseCharacter giver)
    {
        // Training lifts the limit on revivals, but not the need for a revival formula.
        if (!buff.Revives || !buff.RevivalPercent.IsSet || (mData.resurrectionsNumber > 1 && !mMaker.IsTrain)
            || giver.mData.mBuffController?.HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_RESURRECTION) == true)
            return false;

        // A unit revived by its first side keeps its place in the team. Another side must find one
        // for it, and a negative number means there is none.
        var slot = giver.mData.originSide == mData.rootOriginSide ? mData.loc : mMaker.GetResurrectionPos(giver.mData.originSide);
        var percent = buff.RevivalPercent.Value(new()
        {
            Unit = mData,
            SkillLevel = giver.mData.ComboFactor * level,
            HeroLevel = mData.level,
            ProfileLevel = mData.profileLevel,
        });
        // Written as a negation so that NaN is refused as well.
        if (slot < 0 || !(percent > 0))
            return false;

        Resurrection(percent, giver, slot);
        return true;
    }

    void Resurrection(float percent, BEXScriptBaseCharacter giver, int slot)
    {
        // With 40 percent of 2000, the unit returns with 800 HP. From here on IsDead is false,
        // while currentAction stays DEAD until Idle below.
        mData.hp = percent / 100 * mData.GetAttr(HeroAttr.MaxHp);
        mData.loc = slot;
        mData.comboLevel = 0; // a combo that he fell in would promise its discount to the next cast
        mBuffController.ClearBuff();
        // Recorded as a heal from the unit to itself, hence the negative amount.
        AddDamageFlag(true, BATTLEEX_DAMAGETYPE.N, mcharId, -mData.hp);
        // The unit now fights for the side that raised it. rootOriginSide is left alone, so its
        // first side stays known.
        if (giver.mData.originSide != mData.rootOriginSide)
        {
            mData.originSide = giver.mData.originSide;
            mData.IsPuppet = true;
        }

        mMaker.RefreshFocusHero(); // a team that had quite fallen has nobody yet whom its enemies aim at
        mData.resurrectionsNumber++;
        // Must precede Idle and the record of the revival, which both report the cell the unit
        // stands on.
        ReturnToField(giver);
        // Skills triggered before the fall are dropped.
        mData.mTriggerAttackOrderList.Clear();
        // Ends the DEAD action, which lets the unit act and die again and stops the loop in
        // CastDeathSkills.
        Idle(LongPause);
        // A team has no facing, so a unit revived by one keeps its own.
        Turn((giver as BEXScriptCharacter)?.faceDir ?? faceDir);
        mMaker.AddAction(new BEXScript_ActionResurrection { mCode = { a = mcharId, d = mData.hp, p = mData.selfCenterGrid } });
    }

    /// <summary>Next to the one who revived it, if there is room; else where it fell, if that is still free.</summary>
    void ReturnToField(BEXScriptBaseCharacter giver)
    {
        // A unit that revives itself goes straight to the cell where it fell.
        if (giver != this)
        {
            foreach (var cell in mMaker.Field.GetRangePoint(giver.mData.selfCenterGrid, 1))
            {
                if (!mMaker.Field.CanSetValue(cell, mcharId))
                    continue;
                StandOn(cell);
                return;
            }
        }

        if (mMaker.Field.CanSetValue(mData.selfCenterGrid, mcharId))
            StandOn(mData.selfCenterGrid);
    }
}
