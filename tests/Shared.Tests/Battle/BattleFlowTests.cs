/*
 * Checks how a battle runs from start to finish: waves, the casting order of ultimates, their
 * price and cooldown, victory, and the reading of battle scripts. Most cases build an Arena,
 * change its state directly, advance it in ticks of 0.1 seconds and look at the energy or at the
 * actions in currentList. Units are addressed by id, where side A comes first: with two units on
 * A, the first enemy is 2. The first case uses the real tables instead, and the last two need no
 * battle.
 */
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Shared.Tests.Battle;

public class BattleFlowTests
{
    [Fact]
    public void Survivors_go_on_through_three_waves()
    {
        var units = new BattleUnits(Content.Tables);
        var waves = units.Waves(Content.Tables.PVEStage.GetElement(100106)!);
        Assert.Equal(3, waves.Count);

        var maker = new BEX_ScriptMaker(Content.Tables, 5);
        maker.StartManualInit(
            new() { teamAHeroList = [.. new[] { 10106, 10119, 10026, 10139, 10104 }.Select((id, slot) => units.Hero(id, slot, 10))], teamBHeroList = waves[0] }, BATTLE_TYPE.PVE);
        maker.isAutoSkill = true;
        // The loop has no condition of its own and ends at the break once the third wave is
        // beaten.
        for (var wave = 0; ; wave++)
        {
            // ManualDoNext returns true when the fight is decided, so the empty body just ticks
            // until then.
            while (!maker.ManualDoNext(out _, out _, 0.1f))
            {
            }

            Assert.Equal(BATTLE_SIDE.A, maker.lastWinSide);
            if (wave == 2)
                break;

            // The five heroes hold the ids 0 to 4. Their health is noted before the next wave
            // enters, to show below that the change neither heals, removes nor renumbers them.
            var before = maker.mCharacterHeroList.Where(unit => unit.mcharId < 5).Select(unit => (unit.mcharId, unit.mData.hp)).ToList();
            var result = maker.InitiaLizeEnemyData(waves[wave + 1], BATTLE_SIDE.B, false);
            Assert.Equal(before, maker.mCharacterHeroList.Where(unit => unit.mData.rootOriginSide == BATTLE_SIDE.A).Select(unit => (unit.mcharId, unit.mData.hp)));
            Assert.Equal(waves[wave + 1].Count, maker.mCharacterHeroList.Count(unit => unit.mData.originSide == BATTLE_SIDE.B));
            Assert.All(result.heroBInit, enemy => Assert.Equal(enemy.rawPosition, maker.GetCharacterData(enemy.charid)!.selfCenterGrid.ToString()));
            // A living unit must own the cell it stands on: the field stores its id there. The
            // dead are exempt, since their cell may be empty or taken.
            Assert.All(maker.mCharacterHeroList, unit => Assert.True(unit.IsDead || maker.Field.GetValue(unit.mData.selfCenterGrid) == unit.mcharId));
        }

        // A last health of 0 has to mean dead and nothing else, in both directions.
        Assert.All(maker.GetManualFinalData().finalTeamA, hero => Assert.Equal(maker.GetCharacter(hero.charid)!.IsDead, hero.lastHp == 0));
    }

    [Fact]
    public void Who_waited_to_cast_when_a_wave_ended_casts_in_the_next()
    {
        // A consume point costs 150 energy, so an ultimate costs 300 here. The starting 300 pays
        // for one of the two heroes, and the other has to wait in the queue.
        var arena = new Arena { Skills = [new() { Id = 1, Type = 4, ConsumePoint = 2, AnimationTime = 1 }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.A, 1, [1], school: 2).Add(BATTLE_SIDE.B, 0).Start(request => request.mpA = 300);
        arena.Maker.isAutoSkill = true;
        arena.Steps(0.5f);
        Assert.Single(arena.Maker.mCharacterHeroList, unit => unit.mData.mSuperSkill is { isInQueue: true });

        // The new enemy arrives while one hero still waits; his place in the queue must not block
        // him in the next wave.
        arena.Maker.InitiaLizeEnemyData([new() { contentID = 1, level = 1, lastHp = 1000 }], BATTLE_SIDE.B, false);
        // Enough for both ultimates at full price, so lack of energy can't hide a hero who is
        // stuck.
        arena.Maker.teamAmp.value = 600;
        // A set, because in six seconds a hero may cast more than once, and it matters just that
        // both did.
        var casters = new HashSet<int>();
        for (var i = 0; i < 60; i++)
            casters.UnionWith(arena.Steps(0.1f).Maker.currentList.OfType<BEXScript_ActionSuperSkill>().Select(cast => cast.mCode.a));
        Assert.Equal([0, 1], casters.Order());
    }

    [Fact]
    public void Who_waited_to_cast_and_fell_casts_again_though_the_player_took_over_meanwhile()
    {
        var arena = new Arena
        {
            Skills = [new() { Id = 1, Type = 4, ConsumePoint = 2, AnimationTime = 1 }],
            Buffs = [new() { Id = 1, BuffType = 2, GroupID = 1, lifeTime = "9", StateLimit = [1], RezHp = "50" }],
        }.Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.A, 1, [1], school: 2).Add(BATTLE_SIDE.B, 0).Start(static request => request.mpA = 300);
        arena.Maker.isAutoSkill = true;
        arena.Steps(0.1f);
        // Whichever hero was left waiting is the one to strike down, so the case doesn't depend on
        // who casts first.
        var waiting = arena.Maker.mCharacterHeroList.Find(static unit => unit.mData.mSuperSkill is { isInQueue: true })!;
        waiting.GetDamage(new(arena[2]) { Damage = 5000 });
        // Automatic casting is off while he lies dead and when he is raised, so the queue must be
        // put right without its help.
        arena.Maker.isAutoSkill = false;
        arena.Steps(3);
        // The heroes have the ids 0 and 1, so 1 minus the id is the comrade. Raised by him, the
        // fallen hero stays on side A.
        arena.Give(waiting.mcharId, 1, giver: 1 - waiting.mcharId);
        arena.Maker.isAutoSkill = true;
        arena.Maker.teamAmp.value = 600;
        var casters = new HashSet<int>();
        for (var i = 0; i < 60; i++)
            casters.UnionWith(arena.Steps(0.1f).Maker.currentList.OfType<BEXScript_ActionSuperSkill>().Select(static cast => cast.mCode.a));
        Assert.Contains(waiting.mcharId, casters);
    }

    [Theory]
    [InlineData("10:2", 20)]
    [InlineData("10:2,10:3", 30)] // of a repeated attribute the last counts
    [InlineData("10:much", 0)]
    [InlineData("10:NaN", 0)]
    [InlineData("99:5", 0)]
    public void Odd_attributes_of_a_peer_do_not_stop_a_battle(string attributes, float attack)
    {
        // A value of one character gets a zero appended: "10:2" becomes 20 for attribute 10, while
        // "much" and "NaN" go in unchanged.
        var arena = new Arena().Add(BATTLE_SIDE.A, 0).Add(BATTLE_SIDE.B, 0).Start(request => request.teamAHeroList[0].lParams.AddRange(
            attributes.Split(',').Select(pair => pair.Split(':')).Select(pair => new ParamUpdate { paramHash = int.Parse(pair[0]), paramValue = pair[1] + (pair[1].Length == 1 ? "0" : "") })));
        // Attribute 10 is the physical attack, which the plain unit lacks. A value that is no
        // number must leave it at 0, and so must an entry for the unknown attribute 99.
        Assert.Equal(attack, arena[0].mData.GetAttr(HeroAttr.PhyAtk));
    }

    [Theory]
    [InlineData]
    [InlineData(2)] // a skill that the hero has left at home
    [InlineData(2, 1)]
    public void An_order_that_nobody_can_follow_holds_nobody_back(params int[] order)
    {
        // The hero has skill 1 alone, though the table knows both. The order is empty, names just
        // the missing skill 2, or names it before skill 1.
        var arena = new Arena { Skills = [new() { Id = 1, Type = 4, AnimationTime = 1 }, new() { Id = 2, Type = 4, AnimationTime = 1 }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.B, 0).Start(request =>
                (request.enableTeamASkillQueue, request.teamAHeroSkillQueues) = (true, [.. order.Select(skill => new HeroSkillQueue { heroID = 1, skillID = skill, type = 1 })]));
        arena.Maker.isAutoSkill = true;
        // One tick must be enough: an entry that can't be carried out is skipped at once rather
        // than waited for.
        Assert.Contains(arena.Steps(0.1f).Maker.currentList, record => record is BEXScript_ActionSuperSkill { mCode.i: 1 });
    }

    [Fact]
    public void A_combo_costs_less_for_each_member_and_the_clock_waits_for_it()
    {
        var arena = new Arena { Skills = [new() { Id = 1, Type = 4, ConsumePoint = 1, AnimationTime = 1, CoolTime = "50" }, new() { Id = 2, Type = 4, ConsumePoint = 1, AnimationTime = 1, CoolTime = "50" }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.A, 1, [2], school: 2).Add(BATTLE_SIDE.B, 0)
            .Start(request =>
            {
                request.mpA = 300;
                request.enableTeamASkillQueue = true;
                // Both entries share combo number 1, which makes them one combo.
                request.teamAHeroSkillQueues = [new() { heroID = 1, skillID = 1, bCombo = 1, type = 1 }, new() { heroID = 2, skillID = 2, bCombo = 1, type = 1 }];
            });
        arena.Maker.isAutoSkill = true;
        // The clock is read after the tick in which the combo begins, so that the later comparison
        // covers the time of the animations.
        var start = arena.Steps(0.1f).Maker.timeLeft;

        Assert.Equal([0, 1], arena.Maker.currentList.OfType<BEXScript_ActionSuperSkill>().Select(cast => cast.mCode.c));
        // The first member pays 150 and the second 5 % less, 142.5, which leaves 7.5 of 300. The
        // tolerance of 5 leaves room for energy gained in the tick.
        Assert.Equal(300 - 150 - 150 * 0.95f, arena.Maker.teamAmp.value, 5f);
        arena.Steps(2);
        // Two animations of one second each are covered by these two seconds, and the clock must
        // not have moved at all.
        Assert.Equal(start, arena.Maker.timeLeft);
        // With the combo over, the clock has to run again.
        arena.Steps(2);
        Assert.True(arena.Maker.timeLeft < start);
        Assert.Equal(1, arena.Maker.teamAComboCount[2]);
    }

    [Theory]
    [InlineData(BATTLE_SIDE.A, 1, 2)]
    [InlineData(BATTLE_SIDE.B)] // against a player who gives the orders himself
    public void Who_has_fallen_is_passed_in_the_order_and_nobody_else(BATTLE_SIDE side, params int[] combo)
    {
        // Hero, skill and slot share one number, so the list of skills cast can be read as the
        // list of heroes.
        int[] heroes = [1, 2, 3, 4];
        // In the first case heroes 1 and 2 form a combo, so the death of 1 also breaks a combo. In
        // the second nobody belongs to one.
        var order = heroes.Select(id => new HeroSkillQueue { heroID = id, skillID = id, bCombo = combo.Contains(id) ? 1 : 0, type = 1 }).ToList();
        var arena = new Arena { Skills = [.. heroes.Select(static id => new ZOR_Data_SkillBase { Id = id, Type = 4, AnimationTime = 1, CoolTime = "50" })] };
        foreach (var hero in heroes)
            arena.Add(side, hero, [hero], school: hero);
        arena.Add(BEXScriptCharacterData.Opposite(side), 0, school: 5).Start(request =>
        {
            (request.enableTeamASkillQueue, request.teamAHeroSkillQueues) = (side == BATTLE_SIDE.A, order);
            (request.enableTeamBSkillQueue, request.teamBHeroSkillQueues) = (side == BATTLE_SIDE.B, order);
        });
        // For side B automatic casting stays off, which shows that B follows its order even when A
        // is played by hand.
        arena.Maker.isAutoSkill = side == BATTLE_SIDE.A;
        // Hero 1 falls before the first tick, so the very first entry of the order has nobody to
        // carry it out.
        arena.Maker.mCharacterHeroList.Find(static unit => unit.mData.tableID == 1)!.Die(DIE_TYPE.NORMAL, 0, Int2.Zero);
        // A list and not a set, since order and repetition count. The cooldown of 50 outlasts the
        // eight seconds played, so a hero shows up once at most.
        var casts = new List<int>();
        for (var step = 0; step < 80; step++)
            casts.AddRange(arena.Steps(0.1f).Maker.currentList.OfType<BEXScript_ActionSuperSkill>().Select(static cast => cast.mCode.i));
        Assert.Equal([2, 3, 4], casts);
    }

    [Fact]
    public void Who_comes_back_after_guests_casts_combos_again()
    {
        var arena = new Arena { Skills = [new() { Id = 1, Type = 4, ConsumePoint = 1, AnimationTime = 1 }, new() { Id = 2, Type = 4, ConsumePoint = 1, AnimationTime = 1 }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.A, 1, [2], school: 2).Add(BATTLE_SIDE.B, 0);
        List<HeroInfo> team = [];
        arena.Start(request =>
        {
            // Copied, so that the team can be sent in again after the battle has replaced its
            // units.
            team = [.. request.teamAHeroList];
            request.enableTeamASkillQueue = true;
            request.teamAHeroSkillQueues = [new() { heroID = 1, skillID = 1, bCombo = 1, type = 1 }, new() { heroID = 2, skillID = 2, bCombo = 1, type = 1 }];
        });
        arena.Maker.isAutoSkill = true;
        // A guest takes the place of the whole team, then the team returns. The combo order must
        // still find its heroes after both changes.
        foreach (var next in new[] { [new() { contentID = 3, level = 1, lastHp = 1000 }], team })
            arena.Maker.InitiaLizeEnemyData(next, BATTLE_SIDE.A, isRemoveAll: true);
        arena.Maker.InitiaLizeEnemyData([new() { contentID = 4, level = 1, lastHp = 1000 }], BATTLE_SIDE.B, isRemoveAll: false);
        // The combo costs 150 and 142.5, so 300 is enough for both members in a single tick.
        arena.Maker.teamAmp.value = 300;
        arena.Steps(0.1f);
        // Compared by table id, because units brought in anew need not have the ids they began
        // with.
        Assert.Equal([1, 2], arena.Maker.currentList.OfType<BEXScript_ActionSuperSkill>().Select(cast => arena.Maker.GetCharacter(cast.mCode.a)?.mData.tableID));
    }

    [Fact]
    public void The_fight_does_not_wait_for_an_ultimate_whose_price_a_curse_has_taken()
    {
        var arena = new Arena
        {
            Skills = [new() { Id = 1, Type = 4, ConsumePoint = 2, AnimationTime = 1 }],
            Buffs = [new() { Id = 1, BuffType = 1, GroupID = 1, lifeTime = "9", StateLimit = [4], ChangeMpNumber = "60" }],
        }.Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.B, 0).Start(static request => request.mpA = 310);
        // This buff takes 60 energy when its bearer uses an ultimate: 310 falls to 250, below the
        // price of 300.
        arena.Give(0, 1);
        Assert.True(arena.Maker.ActSkill(0, SKILL_TYPE.ACTIVE, -1));
        arena.Steps(0.1f);
        // Just the 60 are gone and the price is not charged; the upper bound allows for energy
        // gained in the tick.
        Assert.InRange(arena.Maker.teamAmp.value, 250, 260);
        // Without this the battle could stand still for a cast that never comes.
        Assert.False(arena.Maker.IsComboSkillEffectAct());
    }

    [Fact]
    public void Who_fell_in_a_combo_pays_the_full_price_when_he_is_back()
    {
        var arena = new Arena
        {
            Skills = [new() { Id = 1, Type = 4, ConsumePoint = 2, AnimationTime = 1 }],
            Buffs = [new() { Id = 1, BuffType = 2, GroupID = 1, lifeTime = "9", StateLimit = [1], RezHp = "50" }],
        }.Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.A, 1).Add(BATTLE_SIDE.B, 0).Start(static request => request.mpA = 310);
        // Position 1 in a combo earns the 5 % discount, so the price is 285 instead of 300.
        Assert.True(arena[0].Skill(SKILL_TYPE.ACTIVE, 1));
        arena[0].GetDamage(new(arena[2]) { Damage = 5000 });
        arena.Give(0, 1, giver: 1);
        // 290 lies between the two prices: a discount left over from before his death would let
        // the cast through.
        arena.Maker.teamAmp.value = 290;
        Assert.False(arena[0].Skill(SKILL_TYPE.ACTIVE, -1));
    }

    [Fact]
    public void In_a_real_time_battle_each_side_gives_its_own_orders()
    {
        var arena = new Arena { Type = BATTLE_TYPE.REALTIMEPVP, Skills = [new() { Id = 1, Type = 4, AnimationTime = 1, CoolTime = "50" }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.B, 0, [1]).Start();
        arena.Maker.isAutoSkill = true;
        // Automatic casting speaks for side A here, so a manual order for its unit is refused
        // while unit 1 on side B still obeys.
        Assert.False(arena.Maker.ActSkill(0, SKILL_TYPE.ACTIVE, -1));
        Assert.True(arena.Maker.ActSkill(1, SKILL_TYPE.ACTIVE, -1));
    }

    [Theory]
    [InlineData(false, 9)]
    [InlineData(true, 8)]
    public void Ultimates_cool_down_twice_as_fast_in_training(bool training, float left)
    {
        var arena = new Arena { Training = training, Skills = [new() { Id = 1, Type = 4, AnimationTime = 1, CoolTime = "10" }] }
            .Add(BATTLE_SIDE.A, 0, [1]).Add(BATTLE_SIDE.B, 0).Start();
        // Starts the cooldown directly, without a cast whose animation would blur the measurement.
        arena[0].mData.mSuperSkill!.ActSkill();
        arena.Steps(1);
        Assert.Equal(left, arena[0].mData.mSuperSkill!.coolTime, 0.001f);
    }

    [Theory]
    [InlineData(false, BATTLE_SIDE.A)] // what was still in the air strikes the winner down
    [InlineData(true, BATTLE_SIDE.B)]
    public void Who_wins_when_both_sides_fall(bool together, BATTLE_SIDE winner)
    {
        var arena = new Arena().Add(BATTLE_SIDE.A, 0).Add(BATTLE_SIDE.B, 0).Start();
        arena[1].GetDamage(new(arena[0]) { Damage = 5000 });
        // Checked here, the victory of A is already settled and the later fall of its last unit
        // must not overturn it. Left out, both sides are found dead in one check, and B wins.
        if (!together)
            Assert.True(arena.Maker.CheckIsFinish());
        arena[0].GetDamage(new(arena[1]) { Damage = 5000 });
        Assert.True(arena.Maker.CheckIsFinish());
        Assert.Equal(winner, arena.Maker.lastWinSide);
    }

    [Fact]
    public void A_wipe_out_in_the_last_moment_is_a_win()
    {
        var arena = new Arena().Add(BATTLE_SIDE.A, 0).Add(BATTLE_SIDE.B, 0).Start();
        // Stops about one tick short of the time limit, so that the wipe-out and the end of the
        // clock nearly coincide.
        while (arena.Maker.timeLeft > 0.15f)
            arena.Steps(0.1f);
        arena[1].GetDamage(new(arena[0]) { Damage = 5000 });
        // Less than one point of health must be reported as 1, since a reported 0 stands for dead.
        arena[0].mData.hp = 0.5f;
        arena.Steps(0.2f);

        Assert.Equal(BATTLE_SIDE.A, arena.Maker.lastWinSide);
        Assert.Equal(1, arena.Maker.GetManualFinalData().finalTeamA[0].lastHp); // alive, if barely
    }

    [Theory]
    [InlineData("")]
    [InlineData("{}")]
    [InlineData("[{\"k\":\"M\",\"t\":1,\"s\":\"{\\\"i\\\":\"}]")]
    [InlineData("[{\"k\":\"M\",\"t\":1,\"s\":\"{i:3}\"}]")]
    [InlineData("[{\"k\":\"M\",\"t\":1,\"s\":\"{\\\"i\\\":\\\"x\\\"}\"}]")]
    [InlineData("[{\"k\":\"M\",\"t\":1}]")]
    public void A_broken_script_is_refused(string text) => Assert.Throws<InvalidDataException>(() => BattleScript.Read(text));

    [Fact]
    public void A_script_is_read_whatever_its_layout()
    {
        // Keys come in another order, with spaces, an escaped line break, an unknown key and a
        // null, and the second entry is of an unknown kind.
        var actions = BattleScript.Read("""
            [ { "t" : 12, "s" : "{ \"t\" : 0.25,\n \"new\" : [1], \"e\":\"13:5\", \"s\":\"14:5\", \"i\":null }", "k" : "M" }, { "k" : "Z", "t" : 12, "s" : "" } ]
            """);
        // The entry of the unknown kind is dropped without an error, unlike the broken texts
        // above, which are refused.
        var move = Assert.IsType<BEXScript_ActionMove>(Assert.Single(actions));
        Assert.Equal((12, 0, 14, 13, 0.25f), (move.t, move.mCode.i, move.mCode.s.field1, move.mCode.e.field1, move.mCode.t));
        // Writing uses one compact layout with a fixed order of keys. The unknown key is gone and
        // the null has become 0.
        Assert.Equal("""[{"k":"M","t":12,"s":"{\"i\":0,\"s\":\"14:5\",\"e\":\"13:5\",\"t\":0.25}"}]""", BattleScript.Write(actions));
    }
}
