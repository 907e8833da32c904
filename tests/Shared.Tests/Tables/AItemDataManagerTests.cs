/*
 * Checks the answers of AItemDataManager against small tables written out in each test. Ask builds
 * the manager from those tables, a clock set to noon on May 1, 2024, and the draws that its random
 * choices shall get. With date and draws fixed, the tests can name the exact row, order or number
 * expected. Many cases hold a row that must not be chosen, so removing one that looks idle weakens
 * the test.
 */
using Shared.Tables;
using Shared.Util;

namespace Shared.Tests.Tables;

public class AItemDataManagerTests
{
    /// <summary>
    /// The farm test expects a SucExp with this value to be answered as 0.
    /// </summary>
    const int Absent = int.MaxValue;

    /// <summary>Deals out the given numbers as draws.</summary>
    sealed class Dealt(params int[] draws) : Random
    {
        /// <summary>
        /// Position of the next draw. Asking for more draws than were given runs past the array and
        /// throws, so a test also limits how often the code may draw.
        /// </summary>
        int next;

        /// <summary>
        /// A draw must lie below the maxValue the code asks for, which makes a wrong range fail
        /// instead of passing by luck.
        /// </summary>
        public override int Next(int maxValue) => draws[next++] is var draw && draw < maxValue ? draw : throw new InvalidOperationException($"{draw} is not below {maxValue}");
    }

    static AItemDataManager Ask(GameTables tables, params int[] draws) => new(tables, ClockAt(2024, 5, 1), new Dealt(draws));

    /// <summary>
    /// The clock runs on from the time set. Noon is hours away from midnight, so the time a test
    /// takes doesn't change the day.
    /// </summary>
    static GameClock ClockAt(int year, int month, int day)
    {
        var clock = new GameClock(TimeProvider.System);
        clock.SetTime((int)GameClock.SecondsFromBegin(new DateTime(year, month, day, 12, 0, 0)));
        return clock;
    }

    /// <summary>
    /// The numbers in lMaxExps are totals from level 0, not steps: 29 points pass 10 but not 30,
    /// giving level 1 with 29 - 10 = 19 left. Beyond the last total the rest is kept, so 100 points
    /// leave 70.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(9, 0, 9)]
    [InlineData(10, 1, 0)]
    [InlineData(29, 1, 19)]
    [InlineData(30, 2, 0)]
    [InlineData(100, 2, 70)]
    public void Enhancement_levels_follow_from_all_points_together(int points, int level, int left)
    {
        var ask = Ask(new() { EquipEnhance = [new() { id = 3, lMaxExps = [10, 30] }], ItemEquipment = [new() { Id = 200001, _Quality = 3 }] });

        // Tuple items are evaluated from left to right, so lastPoint is set by the call before it
        // is read.
        Assert.Equal((level, left), (ask.OnGetMultiPlusLevel(3, points, out var lastPoint), lastPoint));
        Assert.Equal(0, ask.OnGetMultiPlusLevel(4, points, out _));
        Assert.Equal((2, 30, 0), (ask.OnGetMultiPlusMaxLevel(200001), ask.OnGetMultiPlusMaxPoint(200001), ask.OnGetMultiPlusMaxLevel(5)));
        // Here the answer is the size of one step: 10 from level 0 and 30 - 10 = 20 from level 1.
        // At the top level 2 there is no further step, and the flag decides between 0 and the last
        // step.
        Assert.Equal((10, 20, 0, 20), (ask.OnGetMultiPlusMaxPoint(3, 0, true), ask.OnGetMultiPlusMaxPoint(3, 1, true), ask.OnGetMultiPlusMaxPoint(3, 2, false), ask.OnGetMultiPlusMaxPoint(3, 2, true)));
    }

    [Fact]
    public void Items_that_stand_for_a_hero_become_that_heros_fragment_once_known()
    {
        var ask = Ask(new()
        {
            HeroBase = [new() { Id = 10106, HeroFragmentId = 300106 }],
            MonthSubscriptionHeroes = [new() { id = 5, heroID = 10106 }, new() { id = 6, heroID = 1 }],
        });

        // In May the row with id 5 names hero 10106, whose fragment is 300106. Item 39013 stays as
        // it is until TrailHero3 is set, and 7 stands for nothing else.
        Assert.Equal((39013, 300106, 7), (ask.ItemTranslation(39013), ask.ItemTranslation(1006), ask.ItemTranslation(7)));
        ask.TrailHero3 = 10106;
        Assert.Equal((300106, 10106), (ask.ItemTranslation(39013), ask.ItemTranslation(1013)));
        // In June the hero is 1, which has no HeroBase row, so the id comes back unchanged.
        Assert.Equal(1006, new AItemDataManager(ask.Tables, ClockAt(2024, 6, 1)).ItemTranslation(1006));
    }

    [Fact]
    public void Item_ids_are_looked_up_in_all_item_tables()
    {
        // Id 10106 is both a material and a hero, and the material must win. Id 10107 shows that
        // the hero table is still searched after that.
        var ask = Ask(new()
        {
            ItemMaterial = [new() { Id = 10106, _SellPrice = 5, EnhancePoint = 2 }],
            HeroBase = [new() { Id = 10106 }, new() { Id = 10107 }],
            ItemParams = [new() { id = 1001 }],
        });

        Assert.IsType<ZOR_Data_ItemMaterial>(ask.OnGetItemData(10106));
        Assert.IsType<ZOR_Data_HeroBase>(ask.OnGetItemData(10107));
        Assert.IsType<ZOR_Data_ItemParams>(ask.OnGetItemData(1001));
        Assert.Null(ask.OnGetItemData(9));
        Assert.Equal((5, 2, 0), (ask.OnGetItemSellPrice(10106), ask.OnGetEquipEnhancePoint(10106), ask.OnGetItemSellPrice(1001)));
    }

    [Fact]
    public void Arguments_fall_back_on_their_tags_default_and_then_on_zero()
    {
        // Rows 1 and 3 share tag and index, and the first one counts. Index -1 holds the default
        // of a tag: "Price" 5 gives 90, but "Size" 2 has no such row and gives 0.
        var ask = Ask(new()
        {
            CommonIntArguments =
            [
                new() { id = 1, ArgumentTagPre = "Price", ArgumentTagIndex = 1, Value = 10 },
                new() { id = 2, ArgumentTagPre = "Price", ArgumentTagIndex = -1, Value = 90 },
                new() { id = 3, ArgumentTagPre = "Price", ArgumentTagIndex = 1, Value = 11 },
                new() { id = 4, ArgumentTagPre = "Size", ArgumentTagIndex = 1, Value = 7 },
            ],
            CommonArguments = [new() { id = 4, ArgumentTag = "Ticket", Values = [110128] }],
        });

        Assert.Equal((10, 90, 0, 0), (ask.OnGetCommonIntArgument("Price", 1), ask.OnGetCommonIntArgument("Price", 5), ask.OnGetCommonIntArgument("Size", 2), ask.OnGetCommonIntArgument("x", 1)));
        Assert.Equal((110128, 0, 0, 110128), (ask.GetCommonArgumentIdx("Ticket", 0), ask.GetCommonArgumentIdx("Ticket", 1), ask.GetCommonArgumentIdx("x", 0), ask.GetRefreshTicketID()));
    }

    [Fact]
    public void World_events_suit_their_level_the_next_or_every_one()
    {
        // The ids are the positions 0 to 4. For level 5 the rows with 5, the next level 6 and -1
        // are left, in table order; 4 and 7 are out.
        var tables = new GameTables { PVEWorldEvent = [.. new[] { 4, -1, 5, 6, 7 }.Select((lvl, id) => new ZOR_Data_PVEWorldEvent { id = id, Type = 2, lvl = lvl })] };

        // A manager is made anew for each draw, because its Dealt holds just that one number.
        Assert.Equal([-1, 5, 6], Enumerable.Range(0, 3).Select(draw => Ask(tables, draw).OnGetRandomPVEWorldEvent(2, 5)!.lvl));
        // No draws are dealt here, so null must come back without asking for a random number.
        Assert.Null(Ask(tables).OnGetRandomPVEWorldEvent(1, 5));
    }

    [Fact]
    public void Both_kinds_of_farms_answer_alike()
    {
        // Id 1 is in both tables and must come from PVEStageFarm, as its boost of 3 shows. Id 2 is
        // found only among the endless ones, and id 3 in neither, which gives 0 experience and a
        // boost of 1.
        var ask = Ask(new()
        {
            PVEStageFarm = [new() { id = 1, SucExp = Absent, validTimes = [1, 2], DailyBoostAmount = 3 }],
            PVEStageFarmEndless = [new() { id = 1, SucExp = 5 }, new() { id = 2, SucExp = 6, DailyBoostMultipler = 2 }],
        });
        var (farm, ground, none) = (ask.OnGetFarmData(1), ask.OnGetFarmData(2), ask.OnGetFarmData(3));

        Assert.Equal((0, 6, 0), (ask.OnGetFarmSucExp(farm), ask.OnGetFarmSucExp(ground), ask.OnGetFarmSucExp(none)));
        Assert.Equal((3, 2, 1), (ask.OnGetFarmBoostReward(farm), ask.OnGetFarmBoostReward(ground), ask.OnGetFarmBoostReward(none)));
        Assert.Equal([1, 2], ask.OnGetFarmValidTimes(farm));
    }

    [Theory]
    [InlineData(3, 3, true)] // May 1, 2024 is a Wednesday.
    [InlineData(3, 4, false)]
    [InlineData(4, 7, true)]
    public void Activities_open_on_their_weekday_and_the_tower_every_day(int type, int weekday, bool open)
    {
        // Type 3 needs the weekday to match, while type 4 is open on a Wednesday although its row
        // says 7. Asking by id and by type must agree.
        var ask = Ask(new() { Activities = [new() { Id = 1, ActivityType = type, validWeekDay = weekday }] });
        Assert.Equal((open, open), (ask.IsActivityInTime(1), ask.IsActivityTypeInTime((EActivity)type)));
    }

    /// <summary>
    /// The time is 12:00:00 on May 1. An end at that very second is still open, and a start nine
    /// seconds later is not yet. An empty start sets no limit, but an empty end leaves the dungeon
    /// closed. Dashes and slashes are both read, with or without a time.
    /// </summary>
    [Theory]
    [InlineData("2024-05-01", "2024/5/1 12:00:00", true)]
    [InlineData("", "2024-05-02", true)]
    [InlineData("2024-04-01", "", false)]
    [InlineData("2024-05-01 12:00:09", "2024-06-01", false)]
    public void Dungeons_are_open_from_start_to_end_both_included(string start, string end, bool open)
    {
        // The first case ends at the very second that is set, so a clock that runs on could pass
        // it during the test.
        var clock = new GameClock(new StoppedTime());
        clock.SetTime((int)GameClock.SecondsFromBegin(new DateTime(2024, 5, 1, 12, 0, 0)));
        Assert.Equal(open, new AItemDataManager(new(), clock).IsEndlessDoungeonInTime(new() { StartTimeTmp = start, EndTimeTmp = end }));
    }

    /// <summary>
    /// Time passed is measured by timestamps, and a constant one means that none has passed since
    /// SetTime.
    /// </summary>
    sealed class StoppedTime : TimeProvider
    {
        public override long GetTimestamp() => 0;
    }

    [Fact]
    public void Skills_are_learned_by_class_and_star()
    {
        // The answer keeps the order of SkillList. Skill 9 has no row and falls out, skill 2 needs
        // star 3 where the hero has 2, and skill 1 just meets its quality of 2.
        var ask = Ask(new()
        {
            HeroBase = [new() { Id = 1, SkillList = [3, 9, 1, 2] }],
            SkillBase = [new() { Id = 1, hero_Quality_lv = 2 }, new() { Id = 2, hero_Starclass_lv = 3 }, new() { Id = 3 }],
        });

        Assert.Equal([3, 1], ask.OnGetSkillDataByHeroID(1, heroQuality: 2, heroStar: 2).Select(skill => skill.Id));
    }

    [Fact]
    public void Random_enemies_are_five_of_both_rows()
    {
        // Even heroes have StationType 1, odd ones 2. Hero 8 is not enabled, so monster 108 must
        // not turn up.
        var tables = new GameTables
        {
            HeroBase = [.. Enumerable.Range(1, 8).Select(id => new ZOR_Data_HeroBase { Id = id, Enable = id == 8 ? 0 : 1, StationType = id % 2 + 1 })],
            PVEMonster = [.. Enumerable.Range(1, 8).Select(id => new ZOR_Data_PVEMonster { Id = 100 + id, HeroId = id, HeroLevel = 10, EnableRandom = 1 })],
        };

        // The first draw settles the split: 0 gives three of station 1 and two of station 2, 1
        // gives two and three. The five draws after it pick the monsters, and a 0 takes the first
        // one left.
        Assert.Equal([102, 104, 106, 101, 103], Ask(tables, 0, 0, 0, 0, 0, 0).OnGetMonsters(10));
        Assert.Equal([102, 104, 101, 103, 105], Ask(tables, 1, 0, 0, 0, 0, 0).OnGetMonsters(10));
        Assert.Empty(Ask(tables, 0).OnGetMonsters(11));
    }

    [Theory]
    [InlineData(1, 5, new[] { 2 })] // made for this slot
    [InlineData(2, 5, new[] { 1 })]
    [InlineData(1, 9, new[] { 2, 4 })]
    public void Goods_made_for_a_slot_replace_goods_for_any(int slot, int level, int[] goods)
    {
        // Row 5 is shut out by the list passed in, and row 3 belongs to another shop. Row 4 needs
        // level 8, so it joins row 2 at level 9 but not at 5. Slot 2 has no goods of its own and
        // falls back on row 1.
        var ask = Ask(new()
        {
            RandomShop =
            [
                new() { id = 1, shopType = 1 }, new() { id = 2, shopType = 1, sellPos = 1 }, new() { id = 3, shopType = 2 },
                new() { id = 4, shopType = 1, sellPos = 1, sellLevel = 8 }, new() { id = 5, shopType = 1 },
            ],
        });
        Assert.Equal(goods, ask.OnGetRandomGoods(1, slot, level, [5]).Select(row => row.id));
    }

    /// <summary>
    /// With weights 5 and 5, draws 0 to 4 mean the first and 5 to 9 the second. In the last case
    /// draw 0 would fall to the first by weight, yet the second is taken.
    /// </summary>
    [Theory]
    [InlineData(5, 5, 4, 1)]
    [InlineData(5, 5, 5, 2)]
    [InlineData(5, 0, 0, 2)] // weight 0 is taken at once
    public void Goods_are_picked_by_weight(int first, int second, int draw, int picked) => Assert.Equal(picked,
        Ask(new(), draw).OnGetOneRandomGoods([new() { id = 1, appearWeight = first }, new() { id = 2, appearWeight = second }])!.id);

    /// <summary>
    /// A section number is the last rank of its section, so rank 5 belongs to row 2, which ends at
    /// 10. Rank 500 is past that and gets row 11, which has no number, rather than 5001. Rank -1
    /// goes to row 5001.
    /// </summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(5, 2)]
    [InlineData(500, 11)]
    [InlineData(-1, 5001)]
    public void Arena_rewards_go_by_sections_of_ranks(int rank, int row)
    {
        var ask = Ask(new()
        {
            ArenaRankReward = [new() { id = 1, rankSection = 1 }, new() { id = 2, rankSection = 10 }, new() { id = 11 }, new() { id = 5001, rankSection = 5001 }],
        });
        Assert.Equal(row, ask.OnGetArenaRankRewards(rank)!.id);
    }

    /// <summary>
    /// An end of -1 sets no limit on that side. Rank 50 must therefore be turned away by row 1 for
    /// its right end and by row 3 for its left.
    /// </summary>
    [Theory]
    [InlineData(5, 1)]
    [InlineData(50, 2)]
    [InlineData(5000, 3)]
    public void Sections_open_at_one_end_still_have_the_other(int rank, int row)
    {
        var ask = Ask(new()
        {
            RealtimeBattleRankReward =
            [
                new() { id = 1, bracket = 1, rankSectionLeft = -1, rankSectionRight = 10 },
                new() { id = 2, bracket = 1, rankSectionLeft = 11, rankSectionRight = 100 },
                new() { id = 3, bracket = 1, rankSectionLeft = 101, rankSectionRight = -1 },
            ],
        });
        Assert.Equal(row, ask.OnGetRealtimeBattleRankReward(rank, 1)!.id);
    }

    /// <summary>
    /// The row is the one with the highest ELODif not above the gap: 50 takes score 0.5, 250 takes
    /// 0.8, 1250 takes 0.2. The changes fit 15 * (result - score) with halves rounded up: 7.5
    /// becomes 8, -7.5 becomes -7, 15 * 0.2 is 3 and 15 * 0.8 is 12.
    /// </summary>
    [Theory]
    [InlineData(1000, 1050, true, 8)]
    [InlineData(1000, 1050, false, -7)]
    [InlineData(1000, 1250, true, 3)]
    [InlineData(0, 1250, true, 12)]
    public void Ratings_change_by_how_expected_the_result_was(int own, int other, bool win, int change)
    {
        var ask = Ask(new() { RealtimeELOScore = [new() { id = 1, score = 0.5f }, new() { id = 2, ELODif = 200, score = 0.8f }, new() { id = 13, ELODif = 900, score = 0.2f }] });
        Assert.Equal(change, ask.OnGetELOScore(own, other, win));
    }

    [Fact]
    public void Rewards_of_a_day_are_those_of_the_highest_vip_level_reached()
    {
        var ask = Ask(new()
        {
            MonthSubscriptionRewards = [new() { id = 1, day = 3 }, new() { id = 2, day = 3, vipLevel = 3 }, new() { id = 3, day = 4 }],
            VIPData = [new() { id = 0, IconPack = ["Cat"] }, new() { id = 3, IconPack = ["Crown"] }],
        });

        // Level 2 doesn't reach row 2, which needs 3, so row 1 answers.
        Assert.Equal((1, 2), (ask.OnGetMonthSubscriptionRewards(3, 2)!.id, ask.OnGetMonthSubscriptionRewards(3, 3)!.id));
        Assert.Null(ask.OnGetMonthSubscriptionRewards(5, 9));
        // A picture is open from the level whose pack holds it, so "Cat" of level 0 is also open
        // at 2. "Owl" is in no pack and is open to all.
        Assert.Equal((true, false, true, true), (ask.OnCheckHeadImage(2, "Cat"), ask.OnCheckHeadImage(2, "Crown"), ask.OnCheckHeadImage(3, "Crown"), ask.OnCheckHeadImage(0, "Owl")));
    }

    [Fact]
    public void Real_time_opponents_are_grouped_from_the_lowest_bracket_up()
    {
        // The single draw is used up by the first question, so the empty bracket B3 must give null
        // without drawing.
        var ask = Ask(new() { RealtimeBattleAI = [new() { id = 1, Bracket = 1 }, new() { id = 5, Bracket = 5 }] }, 0);

        Assert.Equal(1, ask.OnGetRandomRealtimeBattleAI(ERealtimeBattleBracket.B1_Highest)!.id);
        Assert.Equal(5, ask.dRealtimeBattleAIs[ERealtimeBattleBracket.B5].Single().id);
        Assert.Null(ask.OnGetRandomRealtimeBattleAI(ERealtimeBattleBracket.B3));
    }
}
