/*
 * Picks the units that an effect works on; OnAct calls it when the effect's target list is still
 * empty. GetTargetList1 settles which units and which side to search, filters them into the
 * caller's list, narrows that to a row and, if too many remain, sorts them and cuts off the rest.
 * Besides filling the list it can change the effect's sortType and the sortvalue of units, and a
 * random choice draws from the battle's shared Random.
 */
using Shared.Battle.Characters;
using Shared.Model;

namespace Shared.Battle.Skills;

/// <summary>Chooses the targets of a skill effect.</summary>
public static class BEXScript_SkillHelper
{
    /// <param name="candidates">Empty before, the targets afterwards.</param>
    public static void GetTargetList1(BEXScript_EffectBase effect, List<BEXScriptCharacter> candidates)
    {
        var row = effect.Row;
        var attacker = effect.mAttacker;
        var unit = attacker as BEXScriptCharacter;
        var maker = attacker.mMaker;
        var source = maker.mCharacterHeroList;
        var inherits = row.Target is SKILL_TARGET_TYPE.Inherit or SKILL_TARGET_TYPE.InheritSummon;

        if (inherits)
        {
            // The first effect of a cast has no parent, so inheriting finds nobody there.
            if (effect.parentEffect is not { } parent)
                return;
            var inherited = row.Target == SKILL_TARGET_TYPE.Inherit ? parent.mTargetList : parent.summonTargetList;
            // Without a filter the inherited units are taken over as they are: only the dead drop
            // out, and neither side, charm, row nor count is looked at.
            if (row.Filter == FilterTargetType.None)
            {
                foreach (var target in inherited)
                    if (!target.IsDead)
                        candidates.Add(target);
                return;
            }

            // When nothing was inherited, source remains the list of all units, and the search
            // goes on there.
            if (inherited.Count > 0)
                source = inherited;
        }
        else if (row.Target == SKILL_TARGET_TYPE.Self)
        {
            // Self returns before the charm and the filters are looked at, so they do not affect
            // it. A caster that is no BEXScriptCharacter gets no target.
            if (unit != null)
                candidates.Add(unit);
            return;
        }

        // Inherited units are searched on the side of the first one; units of the other side drop
        // out below if that side has a team.
        var side = inherits ? source.Count > 0 ? source[0].mData.originSide : BATTLE_SIDE.NONE
            : row.Target == SKILL_TARGET_TYPE.Enymy ? BEXScriptCharacterData.Opposite(attacker.mData.originSide)
            : attacker.mData.originSide;

        // The skills of a charmed unit go to the other team than usual, and never to itself.
        var charmed = unit is { mBuffController.HasCharm: true };
        if (charmed)
            side = BEXScriptCharacterData.Opposite(side);

        // This filter turns the test for the living around: only the dead can then be chosen.
        var fallen = row.Filter == FilterTargetType.DeathHero;
        // Friendly leaves the caster out, while FriendlyAll may choose it, unless it is charmed or
        // the fallen are sought.
        var excluded = charmed || fallen || row.Target == SKILL_TARGET_TYPE.Friendly ? unit : null;
        // A charmed caster's attack lands on its own side, so the focus filter is dropped and lets
        // everyone through.
        var ignoresFocus = row.Filter == FilterTargetType.FocusHero && charmed && row.Target == SKILL_TARGET_TYPE.Enymy;
        var team = maker.GetTeam(side);

        // Without a team for the side, neither the side nor the excluded caster is checked.
        // Candidates keep the order of source, which later decides between equals.
        foreach (var target in source)
            if ((fallen ? target.IsDead && target.mData.resurrectionsNumber <= 1 : !target.IsDead)
                && (team == null || (target.mData.originSide == side && target != excluded))
                && (ignoresFocus || Passes(target, row.Filter, team, effect.filterParameter)))
                candidates.Add(target);

        // Comes before the count, so that the limit applies to the units of the row that is left.
        PreferRow(candidates, row.Scope, maker.mCharacterHeroList, side);

        var count = effect.targetCount;
        // If all fit there is nothing to choose: no sorting, no random draw and no change of
        // sortType.
        if (count == 0 || count >= candidates.Count)
            return;

        // The remembered unit replaces the whole choice. It need not be among the candidates, and
        // it stays the only target even if the count is higher.
        if (effect.sortType == SKILL_TARGET_SORT_TYPE.LASTATTACK && row.Target is SKILL_TARGET_TYPE.Enymy or SKILL_TARGET_TYPE.FriendlyAll)
        {
            var last = row.Target == SKILL_TARGET_TYPE.Enymy ? unit?.lastAttartCharacter : unit?.lastMyAttartCharacter;
            if (last is BEXScriptCharacter { IsDead: false } found)
            {
                candidates.Clear();
                candidates.Add(found);
                return;
            }

            effect.sortType = SKILL_TARGET_SORT_TYPE.RANDOM;
        }

        // Also true for a caster that is no BEXScriptCharacter, as it has no such list.
        if (effect.sortType == SKILL_TARGET_SORT_TYPE.LASTATTACKS && unit is not { lastAttackCharid.Count: > 0 })
            effect.sortType = SKILL_TARGET_SORT_TYPE.RANDOM;
        // Drawn before sorting, so that each unit keeps one value through all comparisons. They
        // are whole numbers from 1 to 99, and equal ones stay in list order.
        if (effect.sortType == SKILL_TARGET_SORT_TYPE.RANDOM)
            foreach (var target in candidates)
                target.sortvalue = maker.Random.Next(1, 100);

        candidates.StableSort(new Order(effect.sortType, unit));
        // The best ranks are in front now, so the surplus is cut from the end.
        candidates.RemoveRange(count, candidates.Count - count);
    }

    /// <summary>Only the asked row stays, unless nobody of that team stands in it any more.</summary>
    static void PreferRow(List<BEXScriptCharacter> candidates, SKILLSCOPE_TYPE scope, List<BEXScriptCharacter> all, BATTLE_SIDE side)
    {
        if (scope is not (SKILLSCOPE_TYPE.FRONT or SKILLSCOPE_TYPE.BACK))
            return;

        var row = scope == SKILLSCOPE_TYPE.FRONT ? StationType.Front : StationType.Back;
        // The first check also finds fallen candidates, which the second would not count. If a
        // living unit of the side holds the row but failed the filter, the other row is still
        // removed and the list can end up empty.
        if (!IsManned(candidates, row, null) && !IsManned(all, row, side))
            return;
        // Runs backwards, because a removal shifts the units behind it.
        for (var i = candidates.Count - 1; i >= 0; i--)
            if (candidates[i].mData.currentStationType != row)
                candidates.RemoveAt(i);
    }

    /// <param name="side">Counts only the living of this side; without one everybody counts.</param>
    static bool IsManned(List<BEXScriptCharacter> units, StationType row, BATTLE_SIDE? side)
    {
        foreach (var unit in units)
            if (unit.mData.currentStationType == row && (side is null || (!unit.IsDead && unit.mData.originSide == side)))
                return true;
        return false;
    }

    static bool Passes(BEXScriptCharacter target, FilterTargetType filter, BattleTeam? team, float parameter)
    {
        var data = target.mData;
        var school = Schools.FamilyOf(data.roleType);
        // The two ranges tie the order of the enums together: Output matches heroOrientation 1 and
        // the next filter 2, while Wu matches countryType 2. Inserting a value in one enum shifts
        // the matches. LossBloodPercent compares lost HP, so 300 of 1000 left gives 70 and passes
        // a parameter of 50. Without a team nobody is in focus, and a filter not listed lets
        // everyone pass.
        return filter switch
        {
            FilterTargetType.FocusHeroOutSide => team?.IsFocus(data.loc) != true,
            FilterTargetType.FocusHero => team?.IsFocus(data.loc) == true,
            FilterTargetType.Physics => data.damageType == HeroDamageType.Physics,
            FilterTargetType.Magic => data.damageType == HeroDamageType.Magic,
            FilterTargetType.Blend => data.damageType == HeroDamageType.Blend,
            >= FilterTargetType.Output and <= FilterTargetType.Tank => (int)data.heroOrientation == filter - FilterTargetType.Output + 1,
            FilterTargetType.SupremePower => school == ROLETYPE.NATURALMAGIC,
            FilterTargetType.TechnologicalCapability => school == ROLETYPE.TECHNOLOGYENERGY,
            FilterTargetType.DarkSpell => school == ROLETYPE.ANCIENTMAGIC,
            FilterTargetType.NostalgicSchool => school == ROLETYPE.NOSTALGIA,
            FilterTargetType.NewSchool => school == ROLETYPE.NEWSCHOOL,
            >= FilterTargetType.Wu and <= FilterTargetType.Celestials => (int)data.countryType == filter - FilterTargetType.Wu + 2,
            FilterTargetType.DivineType => school is ROLETYPE.NATURALMAGIC or ROLETYPE.TECHNOLOGYENERGY or ROLETYPE.ANCIENTMAGIC,
            FilterTargetType.FactionsType => school is ROLETYPE.NOSTALGIA or ROLETYPE.NEWSCHOOL,
            FilterTargetType.Man => data.sex == Sex.Man,
            FilterTargetType.Woman => data.sex == Sex.Woman,
            FilterTargetType.Robot => data.sex == Sex.Robot,
            FilterTargetType.Human => data.sex != Sex.Robot,
            FilterTargetType.SkillBuffLevelTwo => data.mskillOrderList.Exists(static skill => skill.skillLevel >= 2 && !skill.Row.Buffs.IsEmpty),
            FilterTargetType.SkillBuffLevelOne => data.mskillOrderList.Exists(static skill => !skill.Row.Buffs.IsEmpty),
            FilterTargetType.SkillBuffLimitActionsThree => data.mskillOrderList.Exists(static skill => skill.Row.Buffs.Any(static buff => buff.Stuns)),
            FilterTargetType.HaveResurrectionSkill => data.HasResurrectionSkill,
            FilterTargetType.HaveCallHero => data.HasSummonSkill,
            FilterTargetType.WeakenedBuff => target.mBuffController.HasWeakening,
            FilterTargetType.GainBuff => target.mBuffController.HasGain,
            FilterTargetType.VertigoBuff => target.mBuffController.HasLimit(BATTLE_LIMITACTION.STOP_VERTIGO),
            FilterTargetType.ResurrectionHero => data.heroType == BattleHeroType.Hero && data.resurrectionsNumber > 0,
            FilterTargetType.CallHero => data.heroType == BattleHeroType.Summoned,
            FilterTargetType.LossBloodPercent => (1 - data.hp / data.GetAttr(HeroAttr.MaxHp)) * 100 >= parameter,
            _ => true,
        };
    }

    /// <summary>Values less than 1 apart count as equal.</summary>
    readonly struct Order(SKILL_TARGET_SORT_TYPE order, BEXScriptCharacter? attacker) : IComparer<BEXScriptCharacter>
    {
        /// <summary>
        /// Subtracts a from b to put the higher rank first: 5 against 8.5 gives 3, so b leads.
        /// MINHP_FIRST ranks by missing HP, not by what is left: 900 of 1000 comes before 50 of 60.
        /// With LASTATTACKS the units later in the caster's list lead, and those not in it get -1
        /// and come last.
        /// </summary>
        public int Compare(BEXScriptCharacter? a, BEXScriptCharacter? b) => (int)(Rank(b!, order, attacker) - Rank(a!, order, attacker));
    }

    /// <summary>The highest rank comes first; rules without an order leave all equal.</summary>
    static float Rank(BEXScriptCharacter target, SKILL_TARGET_SORT_TYPE order, BEXScriptCharacter? attacker) => order switch
    {
        SKILL_TARGET_SORT_TYPE.MINHP_FIRST => target.mData.GetAttr(HeroAttr.MaxHp) - target.mData.hp,
        SKILL_TARGET_SORT_TYPE.MAXHP_FIRST => target.mData.hp - target.mData.GetAttr(HeroAttr.MaxHp),
        SKILL_TARGET_SORT_TYPE.MAXPHYDEF_FIRST => target.mData.GetAttr(HeroAttr.PhyDef),
        SKILL_TARGET_SORT_TYPE.MINPHYDEF_FIRST => -target.mData.GetAttr(HeroAttr.PhyDef),
        SKILL_TARGET_SORT_TYPE.MAXMAGIC_FIRST => target.mData.GetAttr(HeroAttr.MagicDef),
        SKILL_TARGET_SORT_TYPE.MINMAGIC_FIRST => -target.mData.GetAttr(HeroAttr.MagicDef),
        SKILL_TARGET_SORT_TYPE.MAXPHYATTACK_FIRST => target.mData.GetAttr(HeroAttr.PhyAtk),
        SKILL_TARGET_SORT_TYPE.MINPHYATTACK_FIRST => -target.mData.GetAttr(HeroAttr.PhyAtk),
        SKILL_TARGET_SORT_TYPE.MAXMAGICATTACK_FIRST => target.mData.GetAttr(HeroAttr.MagicAttack),
        SKILL_TARGET_SORT_TYPE.MINMAGICATTACK_FIRST => -target.mData.GetAttr(HeroAttr.MagicAttack),
        SKILL_TARGET_SORT_TYPE.MAXBATTLELEVELT => target.mData.battlevalue,
        SKILL_TARGET_SORT_TYPE.MINBATTLELEVELT => -target.mData.battlevalue,
        SKILL_TARGET_SORT_TYPE.RANDOM => target.sortvalue,
        SKILL_TARGET_SORT_TYPE.FOCUSHERO => IsFocus(target) ? 1 : 0,
        SKILL_TARGET_SORT_TYPE.FOCUSHEROOUTSIDE => IsFocus(target) ? 0 : 1,
        SKILL_TARGET_SORT_TYPE.LASTATTACKS => attacker?.lastAttackCharid.IndexOf(target.mcharId) ?? 0,
        _ => 0,
    };

    /// <summary>
    /// Asks the target's own team, whichever side the caster is on; without a team the answer is
    /// false.
    /// </summary>
    static bool IsFocus(BEXScriptCharacter target) => target.mMaker.GetTeam(target.mData.originSide)?.IsFocus(target.mData.loc) == true;
}
