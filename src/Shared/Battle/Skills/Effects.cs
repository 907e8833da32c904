/*
 * Implements what skill effects do when they act: strike or launch projectiles, fly to a target,
 * carry the caster, or summon units. Each class hooks into BEXScript_EffectBase through OnAct and
 * reads its settings from the shared EffectRow. An effect with projectiles creates its fly items
 * in OnAct, starts them after the launch delay and from then on updates them itself; its own base
 * update resumes only when they have all finished. Flights and summons are also reported as
 * actions through mMaker.
 */
using System.Runtime.InteropServices;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Util;

namespace Shared.Battle.Skills;

/// <summary>Strikes at once, or launches projectiles that strike when they land.</summary>
public sealed class BEXScript_Effect(BEXScript_SkillActionController cast, EffectRow row, float delay, BEXScript_EffectBase? parent) : BEXScript_EffectBase(cast, row, delay, parent)
{
    /// <summary>
    /// Stays empty for an effect without projectiles or without targets, so the loops and the
    /// TrueForAll check below need no special case.
    /// </summary>
    BEXScript_EffectFlyItem[] flyItems = [];
    /// <summary>
    /// Counted down by this effect alone; the row is shared and keeps the full delay.
    /// </summary>
    float launchDelay = row.LaunchDelay;

    public override void OnUpdate(float deltaTime)
    {
        // With a delay of 0.25 and updates of 0.1, the delay falls to 0.15, then 0.05, and the
        // third update launches. A delay of 0 launches on the first update in this state.
        if (mState == EffectState.ON_PASS)
        {
            if (deltaTime < launchDelay)
                launchDelay -= deltaTime;
            else
                Launch();
        }
        else if (mState != EffectState.FINISHED || Array.TrueForAll(flyItems, static item => item.mState >= EffectState.FINISHED))
        {
            // Skipped while any projectile is unfinished, which keeps the effect from moving on
            // before the last one lands. With no projectiles the condition holds at once.
            base.OnUpdate(deltaTime);
        }

        // Runs after the launch, so items started in this update already receive its whole
        // deltaTime.
        foreach (var item in flyItems)
            item.OnUpdate(deltaTime);
    }

    internal override void ReturnTargets()
    {
        base.ReturnTargets();
        // Each item has a target list of its own, filled in its constructor, so returning only
        // this effect's targets would leave those out.
        foreach (var item in flyItems)
            item.ReturnTargets();
    }

    protected override void OnAct()
    {
        base.OnAct();
        if (!Row.HasProjectiles)
            return;
        // Reached only with projectiles; an effect that strikes at once keeps the base's setting
        // and state.
        connectWithCharacter = false;
        mState = EffectState.ON_PASS;
        flyItems = CreateProjectiles();
    }

    void Launch()
    {
        // Set while the projectiles are still to fly: OnUpdate reads this state together with
        // theirs to hold back the base update.
        mState = EffectState.FINISHED;
        foreach (var item in flyItems)
            item.OnStart();
    }

    BEXScript_EffectFlyItem[] CreateProjectiles()
    {
        if (mTargetList.Count == 0)
            return [];
        // One item carries all targets, whatever ProjectileCount says, and the gap serves as its
        // delay. The span is copied by the constructor before mTargetList can change.
        if (Row.Filter == FilterTargetType.EnemyAllheroCenter)
            return [new(Cast, Row, Row.ProjectileGap, CollectionsMarshal.AsSpan(mTargetList))];

        // Items are grouped by target. With 2 targets, 3 projectiles each and a gap of 0.2, items
        // 0 to 2 go to the first target with delays 0, 0.2 and 0.4, and items 3 to 5 to the second
        // with the same delays.
        var items = new BEXScript_EffectFlyItem[mTargetList.Count * Row.ProjectileCount];
        for (var i = 0; i < items.Length; i++)
            items[i] = new(Cast, Row, Row.ProjectileGap * (i % Row.ProjectileCount), mTargetList[i / Row.ProjectileCount]);
        return items;
    }
}

/// <summary>A projectile on its way to one target, or to a whole team.</summary>
public sealed class BEXScript_EffectFlyItem : BEXScript_EffectBase
{
    public BEXScript_EffectFlyItem(BEXScript_SkillActionController cast, EffectRow row, float delay, params ReadOnlySpan<BEXScriptCharacter> targets) : base(cast, row, delay, null)
    {
        connectWithCharacter = false;
        mTargetList.AddRange(targets);
    }

    protected override void OnAct()
    {
        // Sets the state itself instead of calling base.OnAct; the targets are those given to the
        // constructor. If all of them are dead by now, no flight is reported and lifeTime stays as
        // it was.
        mState = EffectState.ON_ACT;
        if (Row.Filter == FilterTargetType.EnemyAllheroCenter)
            Fly(TeamCenter(-1, 3), -1);
        else if (mTargetList.Find(static target => !target.IsDead) is { } target)
            Fly(target.mData.selfCenterGrid, target.mcharId);
    }

    void Fly(Int2 end, int target)
    {
        // A team has no place on the field: what it throws starts where it lands.
        var start = mAttacker is BEXScriptCharacter ? mAttacker.mData.selfCenterGrid : end;
        mMaker.AddAction(new BEXScript_ActionFlyItem
        {
            mCode = { a = mAttacker.mcharId, d = (int)mAttacker.mData.originSide, b = target, i = Row.Id, s = start, e = end },
        });
        // The item lives exactly as long as its flight. Without a speed, lifeTime is left alone.
        if (Row.ProjectileSpeed > 0)
            lifeTime = Row.FlightTime(start, end);
    }
}

/// <summary>Carries the caster to its target for a while.</summary>
public sealed class BEXScript_EffectMoveSkill : BEXScript_EffectBase
{
    public BEXScript_EffectMoveSkill(BEXScript_SkillActionController cast, EffectRow row, float delay, BEXScript_EffectBase? parent) : base(cast, row, delay, parent) => connectWithCharacter = false;

    protected override bool OutlivesCaster => false;

    protected override void OnAct()
    {
        base.OnAct();
        if (mTargetList.Count == 0 || mAttacker is not BEXScriptCharacter attacker)
            return;

        // Only the first target decides where the caster goes. It stops two cells from the target
        // along the first coordinate: beside a target of side A at (10, 4) that is (12, 4), for
        // the other side (8, 4).
        var target = mTargetList[0].mData;
        var destination = Row.Filter == FilterTargetType.EnemyAllheroCenter
            ? TeamCenter(1, 5)
            : target.selfCenterGrid + new Int2(target.originSide == BATTLE_SIDE.A ? 2 : -2, 0);
        attacker.SkillMove(Row.Id, destination, Row.MoveTime);
    }
}

/// <summary>Calls units to the side of its targets.</summary>
public sealed class BEXScript_EffectSummonSkill : BEXScript_EffectBase
{
    const int Reach = 5;

    readonly List<BEXScriptCharacter> summoned = [];

    public BEXScript_EffectSummonSkill(BEXScript_SkillActionController cast, EffectRow row, float delay, BEXScript_EffectBase? parent) : base(cast, row, delay, parent) => connectWithCharacter = false;

    public override List<BEXScriptCharacter> summonTargetList => summoned;

    protected override bool OutlivesCaster => false;

    protected override void OnAct()
    {
        base.OnAct();
        // A missing summon row ends the effect without units, as does the caster's damage limit. A
        // caster without a buff controller is not held back.
        if (mMaker.Tables.Game.SkillSummon.GetElement(Row.Data.Summonid) is not { } summon
            || mAttacker.mData.mBuffController?.HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_RESURRECTION) == true)
            return;

        // Applies to each target, not to the whole cast. MathF.Round takes halves to the even
        // number, so 2.5 gives 2 and 3.5 gives 4.
        var count = (int)MathF.Round(Row.SummonCount.Value(new() { SkillLevel = Cast.Level }));
        foreach (var target in mTargetList)
        {
            // Sorted once per target, nearest first; whether a cell is free is asked again for
            // each unit.
            var cells = mMaker.Field.GetRangePoint(target.mData.selfCenterGrid, Reach)
                .OrderBy(cell => Int2.GetDistance(cell, target.mData.selfCenterGrid)).ToList();
            for (var i = 0; i < count; i++)
            {
                var slot = mMaker.GetResurrectionPos(mAttacker.mData.originSide);
                // Ends the loop for this target only; the next target asks for a slot again.
                if (slot < 0)
                    break;
                // A cell is free when its value is -1. If none is, the unit is put on the target's
                // own cell.
                var free = cells.FindIndex(cell => mMaker.Field.GetValue(cell) == -1);
                Summon(summon, free < 0 ? target.mData.selfCenterGrid : cells[free], slot);
            }
        }
    }

    void Summon(Tables.ZOR_Data_SkillSummon summon, Int2 cell, int slot)
    {
        var data = new BEXScriptCharacterSummonData(mAttacker.mData, summon, Row, Cast.Level, slot);
        // The unit must be added first, because the action needs its mcharId.
        var unit = mMaker.AddSummonHero(data, cell);
        summoned.Add(unit);
        mMaker.AddAction(new BEXScript_ActionBeckons
        {
            mCode =
            {
                a = mAttacker.mcharId, b = unit.mcharId, i = Row.Id, s = mAttacker.mData.selfCenterGrid, e = cell, l = slot, v = Cast.Level,
            },
        });
    }
}
