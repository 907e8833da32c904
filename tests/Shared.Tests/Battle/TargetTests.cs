/*
 * Checks which units an effect picks, and in what order, for combinations of target type, count,
 * filter and sort rule. A small arena is built with one skill and one effect made from the test's
 * arguments, and some blows are struck to give the units different histories. The target search is
 * then called directly on a new effect, without running the battle on, and the chosen ids are
 * compared as text.
 */
using Shared.Battle;
using Shared.Battle.Skills;
using Shared.Model;

namespace Shared.Tests.Battle;

/// <summary>Units 0 to 2 stand on side A, 3 to 6 on side B; unit 0 looks for targets.</summary>
public class TargetTests
{
    /// <summary>
    /// Charm and Taunt are buff ids, Wounded and Fallen are unit ids.
    /// </summary>
    const int Charm = 1, Taunt = 2, Wounded = 4, Fallen = 6;

    /// <summary>
    /// Without a count all matching living units are returned in the order of their ids. Count 2
    /// with MAXPHYATTACK_FIRST gives 5,4: unit 6 has the highest attack but has fallen. Filter 1 is
    /// the exception that finds unit 6.
    /// </summary>
    [Theory]
    [InlineData("Enymy", "", 0, "NONE", "3,4,5")]
    [InlineData("Enymy", "9", 0, "MINHP_FIRST", "3,4,5")] // nobody to choose among: no order
    [InlineData("Enymy", "2", 0, "NONE", "3,4")]
    [InlineData("Enymy", "1", 0, "MINHP_FIRST", "4")]
    [InlineData("Enymy", "2", 0, "MAXPHYATTACK_FIRST", "5,4")]
    [InlineData("Enymy", "1", 0, "LASTATTACK", "5")]
    [InlineData("Enymy", "1", 0, "LASTATTACKS", "4")]
    [InlineData("Enymy", "0.4+RELEASED*0.2", 0, "MAXPHYATTACK_FIRST", "5")]
    [InlineData("Enymy", "", 4, "NONE", "3")] // the focus is the first slot of its order that is taken
    [InlineData("Enymy", "", 3, "NONE", "4,5")]
    [InlineData("Enymy", "", 1, "NONE", "6")]
    [InlineData("Enymy", "", 42, "NONE", "4")]
    [InlineData("FriendlyAll", "", 0, "NONE", "0,1,2")]
    [InlineData("Friendly", "", 0, "NONE", "1,2")]
    [InlineData("Self", "", 0, "NONE", "0")]
    [InlineData("Inherit", "", 0, "NONE", "")] // nothing to take over
    [InlineData("Enymy", "", 0, "NONE", "1,2", Charm)]
    [InlineData("Enymy", "", 4, "NONE", "1,2", Charm)]
    [InlineData("FriendlyAll", "", 0, "NONE", "3,4,5", Charm)]
    [InlineData("Enymy", "", 4, "NONE", "5", Taunt)]
    [InlineData("Enymy", "1", 0, "FOCUSHERO", "5", Taunt)] // plain attacks go for who taunts
    public void A_skill_finds_its_targets(string target, string count, int filter, string sort, string expected, int buff = 0)
    {
        var arena = new Arena
        {
            Skills = [new() { Id = 1, Type = 1, EffectList = [1] }],
            Effects =
            [
                new()
                {
                    Id = 1, EffectType = 1, TargetType = (int)Enum.Parse<SKILL_TARGET_TYPE>(target), ScopeCount = count, FilterTargetType = filter,
                    SortRule = (int)Enum.Parse<SKILL_TARGET_SORT_TYPE>(sort), FilterTargetType42Param = "50",
                },
            ],
            Buffs = [new() { Id = Charm, GroupID = 1, lifeTime = "9", StateLimit = [2] }, new() { Id = Taunt, GroupID = 2, lifeTime = "9", StateLimit = [3] }],
        };
        arena.Add(BATTLE_SIDE.A, 0).Add(BATTLE_SIDE.A, 1).Add(BATTLE_SIDE.A, 2);
        // Units 3 to 6 get attacks of 0, 10, 20 and 30, so sorting by attack has one clear answer.
        for (var slot = 0; slot < 4; slot++)
            arena.Add(BATTLE_SIDE.B, slot == 0 ? 1 : slot + 1, attributes: (HeroAttr.PhyAtk, slot * 10));
        arena.Start();
        // These three blows set up the sort rules: unit 4 has the least HP among the living and is
        // the one unit 0 struck, unit 6 falls, and unit 5 is the one that struck unit 0.
        arena[Wounded].GetDamage(new(arena[0]) { Damage = 600 });
        arena[Fallen].GetDamage(new(arena[1]) { Damage = 1000 });
        arena[0].GetDamage(new(arena[5]) { Damage = 1 });
        if (buff != 0)
            arena.Give(buff == Taunt ? 5 : 0, buff);

        var effect = new BEXScript_Effect(new(arena[0], arena.Maker.Tables.FindSkill(1)!, 1), arena.Maker.Tables.FindEffect(1)!, 0, null);
        BEXScript_SkillHelper.GetTargetList1(effect, effect.mTargetList);
        Assert.Equal(expected, string.Join(',', effect.mTargetList.Select(unit => unit.mcharId)));
    }
}
