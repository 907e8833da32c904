/*
 * Rebuilds the HP of units from battle records and asserts on the way that the records make sense.
 * Start must come first, as it enters both teams with their HP, and Play then takes records in
 * order, either a whole script or one frame's list after another. The HP table and the current
 * step carry over between calls, so a battle needs its own instance.
 */
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Shared.Tests.Battle;

/// <summary>Follows a battle by its records alone, as a screen does, and refuses records that cannot be.</summary>
sealed class Recorder
{
    readonly Dictionary<int, float> hp = [];
    int step;

    /// <summary>
    /// An unknown character gives NaN, for which comparisons such as &lt;= 0 are false.
    /// </summary>
    public float Hp(int character) => hp.GetValueOrDefault(character, float.NaN);

    public Recorder Start(GCPVPBattleResult result)
    {
        // HP carried over from before is used from 1 upwards, otherwise the parameter with hash 7
        // supplies it.
        foreach (var hero in result.heroAInit.Concat(result.heroBInit))
            hp[hero.charid] = hero.lastHp >= 1 ? hero.lastHp : float.Parse(hero.lParams.Find(value => value.paramHash == 7)!.paramValue);
        return this;
    }

    public Recorder Play(IEnumerable<BEXScript_ActionBase> actions)
    {
        foreach (var action in actions)
        {
            // Time may stand still or advance by one step, never jump or run back.
            Assert.InRange(action.t, step, step + 1);
            step = action.t;
            Play(action);
        }

        return this;
    }

    void Play(BEXScript_ActionBase action)
    {
        switch (action)
        {
            case BEXScript_ActionDamage { mCode: var hit }:
                // One sum tests four numbers, since a single NaN or infinity makes it non-finite.
                Assert.True(hit.g >= 0 && float.IsFinite(hit.d + hit.e + hit.g + hit.h));
                hp[hit.b] = hit.g;
                break;
            case BEXScript_ActionDie { mCode: var death }:
                Assert.Equal(0, hp[death.a]);
                break;
            case BEXScript_ActionBeckons { mCode: var call }:
                // No HP is taken from this record, so infinity lets the unit count as standing
                // until a damage record sets a number.
                hp[call.b] = float.PositiveInfinity;
                break;
            case BEXScript_ActionMove { mCode.i: var unit }:
                AssertStands(unit, action);
                break;
            case BEXScript_ActionIdle { mCode.i: var unit }:
                AssertStands(unit, action);
                break;
            // Negative numbers match no case and pass unchecked.
            case BEXScript_ActionNormalSkill { mCode.a: >= 0 and var unit }:
                AssertStands(unit, action);
                break;
            case BEXScript_ActionSuperSkill { mCode.a: >= 0 and var unit }:
                AssertStands(unit, action);
                break;
            case BEXScript_ActionSkillMove { mCode.a: var unit }:
                AssertStands(unit, action);
                break;
            case BEXScript_ActionCP { mCode: var energy }:
                Assert.True(energy.a >= 0 && energy.b >= 0 && energy.e >= 0 && energy.f >= 0);
                break;
        }
    }

    void AssertStands(int unit, BEXScript_ActionBase action) => Assert.True(hp[unit] > 0, $"{unit} has fallen, but {action.k} at step {action.t}");
}
