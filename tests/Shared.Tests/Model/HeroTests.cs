/*
 * Tests what a hero gains from experience, potions, skills and enhancement. One static Game
 * supplies the tables to all tests, while the Hero helper makes a new hero with an avatar of its
 * own, so bags and levels do not mix. Two of the methods tested only plan or try out, and those
 * tests also check that the hero is left as it was.
 */
using Shared.Model;
using Shared.Tables;

namespace Shared.Tests.Model;

public class HeroTests
{
    const int Helmet = 200001;

    // The avatar's level 5 allows hero level 4. Levels need 10, 20, 30 ... experience.
    static readonly Game Game = new(new()
    {
        ExpData = [.. Enumerable.Range(1, 100).Select(level => new ZOR_Data_ExpData { id = level, HeroMaxExp = level * 10, MaxHeroLevel = level - 1 })],
        ItemMaterial = [new() { Id = 100001, paramValue = 5, EnhancePoint = 6 }, new() { Id = 100004, paramValue = 30 }],
        ItemEquipment = [new() { Id = Helmet, _Quality = 2, EnhanceConsume = 3 }],
        EquipEnhance = [new() { id = 2, lMaxExps = [10, 30] }],
        SkillBase = [new() { Id = 1, SkillPointsCost = 2 }, new() { Id = 2, SkillPointsCost = 3 }],
    });

    /// <summary>
    /// The owner's level is set because it limits the hero's, here to one less.
    /// </summary>
    static AHeroCommon Hero(int level, long exp, int avatarLevel = 5)
    {
        var avatar = Game.Avatar();
        avatar.Level = avatarLevel;
        return new(Game.Rules) { owner = avatar, Level = level, Exp = exp };
    }

    /// <summary>
    /// From level 1, 35 experience pays 10 and 20 and leaves 5 at level 3. At the highest level
    /// experience stops at the 40 that level asks for, and the rest is lost. A negative amount
    /// changes nothing.
    /// </summary>
    [Theory]
    [InlineData(1, 4, 5, 1, 9)]
    [InlineData(1, 4, 6, 2, 0)]
    [InlineData(1, 0, 35, 3, 5)]
    [InlineData(3, 0, 1000, 4, 40)]
    [InlineData(4, 40, 5, 4, 40)]
    [InlineData(2, 3, -5, 2, 3)]
    public void Experience_brings_levels_up_to_what_the_avatar_allows(int level, int exp, int added, int newLevel, int newExp)
    {
        var hero = Hero(level, exp);
        hero.OnAddExp(added);
        Assert.Equal((newLevel, newExp), (hero.Level, hero.Exp));
        Assert.Equal(newLevel == 4 && newExp == 40, hero.CanNotExpUp);
    }

    [Fact]
    public void Potions_are_planned_largest_first_without_using_them()
    {
        // The large potion gives 30 of the 60 needed, and six small ones of 5 give the rest,
        // though 50 are at hand.
        var hero = Hero(1, 0);
        hero.owner!.BagComponent.AddItemByNum(100004, 1);
        hero.owner.BagComponent.AddItemByNum(100001, 50);

        // 60 experience lead from level 1 to the highest one, level 4.
        Assert.Equal([new(100004, 1), new(100001, 6)], hero.owner.GetPoisons(hero));
        Assert.Equal((1, 0), (hero.Level, hero.Exp));
        Assert.Empty(hero.owner.GetPoisons(Hero(4, 40)));
    }

    [Fact]
    public void Skills_are_equipped_beside_those_the_server_sent()
    {
        var hero = Hero(1, 0);
        // Writes the list as the server would. Equipping skill 2 twice must add it once, for a
        // cost of 2 + 3 = 5.
        hero.SetParamValue("ske", "1", true);
        hero.OnEquipSkill(2);
        hero.OnEquipSkill(2);
        Assert.Equal(("1,2", 5), (hero.GetStringParamValue("ske"), hero.SkillTotalCost));

        // The hero must follow this new list and not one it remembers, or removing 2 would not
        // leave just 1.
        hero.SetParamValue("ske", "2,1", true);
        hero.OnUnequipSkill(2);
        Assert.Equal([1], hero.equipedSkills);
    }

    /// <summary>
    /// The limits 10 and 30 are totals, not steps: 5 + 5 * 6 = 35 points reach level 2 and leave 5.
    /// The cost covers only the points added, 30 * 3 = 90, and not the 5 already there.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0, 6, 18, false)]
    [InlineData(5, 1, 1, 1, 18, false)]
    [InlineData(5, 5, 2, 5, 90, true)]
    public void Enhancement_can_be_tried_out(int points, int fed, int level, int rest, int cost, bool highest)
    {
        var hero = Hero(1, 0);
        hero.SetParamValue("wp_3", Helmet, true);
        hero.SetParamValue("emp_3", points, true);

        Assert.Equal(highest, hero.OnTestMultiPlus(3, [new() { contentID = 100001, num = fed }], out var newLevel, out var newPoints, out var newCost));
        Assert.Equal((level, rest, cost), (newLevel, newPoints, newCost));
        // The trial has not enhanced the item itself, even where it reported the highest level.
        Assert.False(hero.IsMultiPlusMaxLevel(3));
        // Nothing is worn in slot 0, which gives false and no exception.
        Assert.False(hero.OnTestMultiPlus(0, [], out _, out _, out _));
    }
}
