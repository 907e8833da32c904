/*
 * Checks how a hero's attributes are summed up from formulas, class items, equipment, passive
 * skills and boosts, and how fight points and ranks follow from them. One small set of tables
 * serves nearly all tests, with numbers chosen so that each source leaves its own trace in HP or
 * attack. Builds are variations of Plain, so an expected value can be read as its 366 HP and 23
 * attack plus a difference. Changing a table row therefore shifts many expectations at once.
 */
using Shared.Model;
using Shared.Tables;

namespace Shared.Tests.Model;

public class HeroAttributeTests
{
    const int Hero = 10, Sword = 200001, Ring = 200002;

    /// <summary>
    /// The growth of 1.5 comes from paramMulti 150 of star 3, and the hero's own PowerGrowth of 99
    /// must not show. The upgrade rows are numbered hero * 100 plus class, and the row for class 1
    /// is left out on purpose to make a gap.
    /// </summary>
    static readonly GameTables Tables = new()
    {
        HeroAttrType =
        [
            new() { Id = (int)HeroAttr.PowerGrowth, AttrName = "PowerGrowth" },
            new() { Id = (int)HeroAttr.Power, AttrName = "Power", AttrConversion = "Power*2" },
            new() { Id = (int)HeroAttr.MaxHp, AttrName = "MaxHp", AttrConversion = "0", BattleValuePerPoint = 0.5f },
            new() { Id = (int)HeroAttr.PhyAtk, AttrName = "PhyAtk", AttrConversion = "PhyAtk+Power*PowerGrowth", BattleValuePerPoint = 2 },
            new() { Id = (int)HeroAttr.MaxHp_Ratio, AttrName = "", NumberScale = 1000 },
        ],
        HeroBase = [new() { Id = Hero, PowerGrowth = "99", Power = "hero_lv+hero_class_lv", MaxHp = "100*Hero_star_lv+Power", PhyAtk = "PhyAtk+5" }],
        PVEMonster = [new() { Id = 1, HeroId = Hero, MaxHp = "7000", PhyAtk = "1" }],
        HeroStarUp = [new() { id = 3, paramMulti = 150 }],
        HeroUpgrade = [new() { id = Hero * 100, Equip = new(Ring, Ring, Ring, Ring, Ring, Ring) }, new() { id = Hero * 100 + 2, Equip = new(Ring, Ring, Ring, Ring, Ring, Sword) }],
        ItemEquipment =
        [
            new()
            {
                // Enhancing raises only what BaseAttrs already holds: the 1000 MaxHp per level
                // must never reach a result.
                Id = Sword, _Quality = 4, BaseAttrs = [new((int)HeroAttr.PhyAtk, 50), new((int)HeroAttr.Dodge, 9)],
                UpgradeAttrIncrementsPerLevel = [new((int)HeroAttr.PhyAtk, 5), new((int)HeroAttr.MaxHp, 1000)],
            },
            new() { Id = Ring, BaseAttrs = [new((int)HeroAttr.MaxHp, 10)] },
        ],
        EquipEnhance = [new() { id = 4, lMaxExps = [10, 30, 60] }],
        SkillBase =
        [
            new() { Id = 1, PassiveAttrs = ["7:hero_skill_lv*2.5+profile_lv", "1001:500"] },
            new() { Id = 2, PassiveAttrs = ["7:0-0.5", "10:hero_lv"] },
        ],
        StatBoost =
        [
            new() { id = 1, Type = 1, Level = 1, MaxHp = 50, PhyAtk = float.MaxValue, PhyDef = 10 },
            new() { id = 2, Type = 2, Level = 3, MaxHp = 100, PhyAtk = float.MaxValue },
        ],
    };

    /// <summary>
    /// Must stay below Tables, because static fields are initialised in the order of the text and
    /// this one reads it.
    /// </summary>
    static readonly AAvatarParamManager Attributes = new(Tables);

    // Level 5 and class 1: power (5+1)*2 = 12, growth 1.5, HP 100*3 + 6, attack 5 + 12*1.5; the class ring adds 6 times 10 HP.
    static readonly HeroBuild Plain = new(Hero, 1, 5, 3);

    /// <summary>
    /// Class 2 meets the gap, so no rings count: HP is 300 + 7 = 307 and attack 5 + 14 * 1.5 = 26.
    /// Enhancement of 59 passes 10 and 30 but not 60, so the sword adds 50 + 2 * 5. Skill 1 at
    /// level 3 gives 3 * 2.5 + 20 = 27.5, rounded down to 27, and its ratio of 500 in 1000 adds
    /// half of 393. Skill 2 gives -0.5 HP, which becomes -1, or 0 when summoned. Boosts multiply,
    /// and float.MaxValue in them means no change.
    /// </summary>
    public static TheoryData<string, HeroBuild, float, float> Builds => new()
    {
        { "growth formulas, conversions and the items of earlier classes", Plain, 366, 23 },
        { "only class levels without a gap below count", Plain with { ClassLevel = 2 }, 307, 26 },
        { "equipment", Plain with { Equipment = [0, Sword, -1] }, 366, 73 },
        { "enhanced by two levels", Plain with { Equipment = [0, Sword], Enhancement = [99, 59] }, 366, 83 },
        { "not enhanced enough", Plain with { Equipment = [Sword], Enhancement = [9] }, 366, 73 },
        { "a passive skill and its share of HP", Plain with { Skills = [new(1, 3)], AvatarLevel = 20 }, 393 * 1.5f, 23 },
        { "a skill that is not learned", Plain with { Skills = [new(1, 0)] }, 366, 23 },
        { "passive bonuses are rounded down", Plain with { Skills = [new(2, 1)] }, 365, 28 },
        { "those of a summoned unit towards zero, and without its level", Plain with { Skills = [new(2, 1)], Summoned = true }, 366, 23 },
        { "a monster grows by its own formulas", Plain with { Monster = Tables.PVEMonster.GetElement(1) }, 7060, 1 },
        { "boosts from their level on, one upon the other", Plain with { StatBoost1 = 1, StatBoost2 = 3 }, 366 * 1.5f * 2, 23 },
        { "boosts below their level", Plain with { StatBoost2 = 2 }, 366, 23 },
    };

    [Theory]
    [MemberData(nameof(Builds))]
    public void Attributes_follow_from_the_build(string what, HeroBuild build, float hp, float attack)
    {
        var result = Attributes.Calculate(build);
        Assert.True((hp, attack) == (result[HeroAttr.MaxHp], result[HeroAttr.PhyAtk]), $"{what}: {result[HeroAttr.MaxHp]} HP, {result[HeroAttr.PhyAtk]} attack");
        // The ratio has been worked into MaxHp by now and would count twice if it were handed on.
        Assert.False(result.ContainsKey(HeroAttr.MaxHp_Ratio));

        // What only equipment gives belongs to nobody.
        Assert.False(result.ContainsKey(HeroAttr.Dodge));
    }

    [Fact]
    public void Parts_keep_ratios_and_tell_equipment_from_the_hero()
    {
        // Base and Bonus add up to Total, 23 + 50 = 73, and here the ratio is still listed as 500
        // instead of being applied.
        var parts = Attributes.CalculateParts(Plain with { Equipment = [Sword], Skills = [new(1, 2)] });
        Assert.Equal((23, 50, 73, 500), (parts.Base[HeroAttr.PhyAtk], parts.Bonus[HeroAttr.PhyAtk], parts.Total[HeroAttr.PhyAtk], parts.Total[HeroAttr.MaxHp_Ratio]));
    }

    [Fact]
    public void A_missing_row_is_named_and_leaves_no_total()
    {
        (HeroBuild Build, string Fault)[] faults =
        [
            (new(99, 1, 1, 3), "No hero 99"),
            (Plain with { Star = 9 }, "No star level 9"),
            (Plain with { Equipment = [7] }, "No equipment 7"),
            (Plain with { Skills = [new(77, 1)] }, "Cannot find skill data 77"),
        ];
        // The same fault shows in two ways: Calculate throws with the name of the row, while
        // CalculateParts returns with an empty Total.
        foreach (var (build, fault) in faults)
        {
            Assert.Equal(fault, Assert.Throws<InvalidDataException>(() => Attributes.Calculate(build)).Message);
            Assert.Empty(Attributes.CalculateParts(build).Total);
        }
    }

    /// <summary>
    /// An attack of 0.2 counts as one point worth 2. HP of 2.5 counts as 3 points worth 0.5, and
    /// the 1.5 ends up as 2. Power has no weight and Tough no row, so neither adds anything.
    /// </summary>
    [Fact]
    public void Fight_points_count_started_points_of_weighted_attributes() =>
        Assert.Equal(2 + 2, Attributes.CalculateFightPoint(new() { [HeroAttr.PhyAtk] = 0.2f, [HeroAttr.MaxHp] = 2.5f, [HeroAttr.Power] = -4, [HeroAttr.Tough] = 100 }));

    [Fact]
    public void Heroes_rank_by_fight_point_in_spite_of_a_faulty_one()
    {
        // Hero 6 starts with star 44, which has no row, so it comes last in the basic rank without
        // spoiling the others. At level 90 its MaxStar of 3 is found, and its attack of 20 beats
        // the 10 of hero 5. Hero 8 does not exist and gets rank 0.
        var ranks = new AHeroRankManager(new(new()
        {
            HeroAttrType = Tables.HeroAttrType,
            HeroStarUp = Tables.HeroStarUp,
            HeroBase =
            [
                new() { Id = 5, InitHero_star_lv = 3, MaxStar = 3, PhyAtk = "10" },
                new() { Id = 6, InitHero_star_lv = 44, MaxStar = 3, PhyAtk = "20" },
                new() { Id = 7, InitHero_star_lv = 3, MaxStar = 3, PhyAtk = "hero_lv*20" },
            ],
        }));

        Assert.Equal([2, 3, 1, 0], new[] { 5, 6, 7, 8 }.Select(ranks.OnGetHeroBasicRank));
        Assert.Equal([3, 2, 1, 0], new[] { 5, 6, 7, 8 }.Select(ranks.OnGetHeroLevel90Rank));
    }
}
