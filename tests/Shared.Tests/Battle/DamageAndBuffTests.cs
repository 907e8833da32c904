/*
 * Checks what buffs do to damage, attributes, energy and death, using numbers small enough to work
 * out by hand. Duel starts an Arena with one unit on side A, id 0, against two on side B, ids 1
 * and 2, and a table holding the buffs named by the constants. BuffCase describes such a buff
 * briefly and converts itself to a table row. The cases then give buffs and deal damage directly,
 * mostly without letting time pass.
 */
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Tables;

namespace Shared.Tests.Battle;

public class DamageAndBuffTests
{
    /// <summary>
    /// Ids of the buffs that Duel defines. They also serve as group ids unless a case names another
    /// group.
    /// </summary>
    const int Shield = 1, SmallShield = 2, SourHeals = 3, SweetPain = 4, Invincible = 5, NoNostalgia = 6, Attack = 7, Slow = 8, Stun = 9, SeaLegs = 10,
        NoGains = 11, Costly = 12, Chill = 13, Frost = 14, Revival = 15, Poison = 16, OtherAttack = 17;

    /// <summary>
    /// The school sets the role of the attacker, who has 100 physical attack. His ultimate has no
    /// consume point, so energy lost in a case comes from a buff.
    /// </summary>
    static Arena Duel(int school = 1, params int[] skills) => new Arena
    {
        Skills = [new() { Id = 1, Type = (int)SKILL_TYPE.ACTIVE, CoolTime = "", AnimationTime = 1 }],
        Buffs =
        [
            Buff(Shield, 2) with { Shield = "150" }, Buff(SmallShield, 2) with { Shield = "60" },
            Buff(SourHeals, 1) with { Immunity = 12, Hp = "40" }, Buff(SweetPain, 2) with { Immunity = 13, Hp = "40" },
            Buff(Invincible, 2) with { Limit = 4 }, Buff(NoNostalgia, 2) with { Immunity = 10 },
            Buff(Attack, 2) with { Change = "10:50", Stack = 3 }, Buff(Slow, 1) with { Change = "2002:0-1" }, Buff(Stun, 1) with { Limit = 3 },
            Buff(SeaLegs, 2) with { ImmuneTo = 3 }, Buff(NoGains, 1) with { Immunity = 9 },
            Buff(Costly, 1) with { State = 4, Change = "10:50", Hp = "100", Energy = "60" },
            Buff(Chill, 1) with { Life = "0.5", Next = Frost }, Buff(Frost, 1), Buff(Revival, 2) with { State = 1, Revival = "50" },
            Buff(Poison, 1) with { Hp = "30", Life = "1.5" }, Buff(OtherAttack, 2) with { Change = "10:7", Group = Attack },
        ],
    }.Add(BATTLE_SIDE.A, 1, school: school, skills: skills, attributes: (HeroAttr.PhyAtk, 100)).Add(BATTLE_SIDE.B, 1).Add(BATTLE_SIDE.B, 0).Start();

    static BuffCase Buff(int id, int type) => new(id, type);

    [Theory]
    [InlineData(Shield, 100, 0, 1000, 50)] // taken whole
    [InlineData(SmallShield, 80, 20, 900, 0)] // broken, and no help at all
    [InlineData(SmallShield, -50, 0, 1000, 60)]
    [InlineData(SourHeals, -50, 0, 980, 0)] // 40 % of the heal hurts
    [InlineData(SweetPain, 100, 0, 1000, 0)]
    [InlineData(Invincible, 100, 50, 1000, 0)]
    [InlineData(NoNostalgia, 100, 0, 1000, 0)] // the attacker is of its magic branch
    [InlineData(Slow, 100, 50, 850, 0)]
    public void A_blow_meets_the_buffs_of_its_target(int buff, float damage, float extra, float hp, float shield)
    {
        // The attacker takes the role that NoNostalgia guards against; the other buffs have to
        // work regardless of it.
        var arena = Duel(school: (int)ROLETYPE.NOSTALGIAMGC);
        arena.Give(1, buff);
        arena[1].GetDamage(new(arena[0]) { Damage = damage, Extra = extra });
        // A shield of 60 against 80 and 20 extra breaks and absorbs nothing, so the full 100 is
        // lost. Slow is the control: 100 and 50 both land, leaving 850.
        Assert.Equal((hp, shield), (arena[1].mData.hp, arena[1].mBuffController.shield));
    }

    [Fact]
    public void Buffs_stack_give_way_and_run_out()
    {
        var arena = Duel();
        float PhyAtk() => arena[0].mData.GetAttr(HeroAttr.PhyAtk);

        // The fourth helping must change nothing: 100 + 3 * 50 = 250.
        for (var i = 0; i < 4; i++)
            arena.Give(0, Attack);
        Assert.Equal(250, PhyAtk()); // three stacks at most
        // It shares the group of Attack under another id, so it replaces all three stacks: 100 +
        // 7.
        arena.Give(0, OtherAttack);
        Assert.Equal(107, PhyAtk());
        // It cancels the remaining gain and brings the attack back to its base.
        arena.Give(0, NoGains);
        Assert.Equal(100, PhyAtk());

        arena.Give(1, SeaLegs);
        // The stun forbids action 3, the very one that the buff given before it protects, so order
        // matters here.
        arena.Give(1, Stun);
        Assert.True(arena[1].mBuffController.CanMove);

        arena.Give(2, Chill);
        arena.Give(2, Poison);
        // Two seconds outlast the chill of 0.5, which turns into frost, and the poison of 1.5. The
        // frost itself lasts 60.
        arena.Steps(2);
        Assert.Equal([Frost], arena[2].mBuffController.Buffs.Select(buff => buff.Row.Id));
        Assert.Equal(940, arena[2].mData.hp); // one tick at once and one after a second
    }

    [Fact]
    public void A_buff_that_waits_for_ultimates_strikes_with_each_and_leaves_no_trace()
    {
        var arena = Duel(skills: 1);
        var energy = arena.Maker.teamAmp.value;
        arena.Give(0, Costly);
        Assert.True(arena[0].Skill(SKILL_TYPE.ACTIVE, -1));
        // The ultimate sets off all three effects at once: 100 health, 50 attack and 60 energy are
        // taken.
        Assert.Equal((900, 50, energy - 60), (arena[0].mData.hp, arena[0].mData.GetAttr(HeroAttr.PhyAtk), arena.Maker.teamAmp.value));
        arena[0].mBuffController.ClearBuff();
        Assert.Equal(100, arena[0].mData.GetAttr(HeroAttr.PhyAtk));

        // Whom it strikes down casts no more.
        arena = Duel(skills: 1);
        // Less than the 100 that the buff takes, so the ultimate kills its own caster before it
        // begins.
        arena[0].mData.hp = 50;
        arena.Give(0, Costly);
        Assert.False(arena[0].Skill(SKILL_TYPE.ACTIVE, -1));
        Assert.DoesNotContain(arena.Maker.currentList, action => action is BEXScript_ActionSuperSkill);
        Assert.Equal(CHARACTER_ACTION.DEAD, arena[0].currentAction);
    }

    [Fact]
    public void The_fallen_stand_up_for_whoever_raises_them_and_find_a_free_cell()
    {
        var arena = Duel();
        arena[1].GetDamage(new(arena[0]) { Damage = 5000 });
        // An enemy raises the fallen unit, which therefore changes sides: it returns with 50 % of
        // 1000 health as a puppet of A, in place 6.
        arena.Give(1, Revival, giver: 0);

        Assert.Equal((500, BATTLE_SIDE.A, true, 6), (arena[1].mData.hp, arena[1].mData.originSide, arena[1].mData.IsPuppet, arena[1].mData.loc));
        Assert.NotEqual(arena[0].mData.selfCenterGrid, arena[1].mData.selfCenterGrid);
        // The raiser's cell still holds his id 0, so the newcomer has not overwritten it.
        Assert.Equal(0, arena.Maker.Field.GetValue(arena[0].mData.selfCenterGrid));

        // Twice at most.
        for (var revivals = 1; revivals < 4; revivals++)
        {
            // Unit 1 now fights for A, so the blow comes from unit 2 on side B. The second revival
            // works in the first round, and the later ones are refused.
            arena[1].GetDamage(new(arena[2]) { Damage = 5000 });
            arena.Give(1, Revival, giver: 0);
        }

        Assert.True(arena[1].IsDead);
    }

    [Fact]
    public void Enemies_aim_at_the_one_who_comes_back_when_all_had_fallen()
    {
        var arena = Duel();
        foreach (var unit in new[] { 1, 2 })
            arena[unit].GetDamage(new(arena[0]) { Damage = 5000 });
        // Given by itself, the revival keeps the unit on side B, whose focus had nobody left to
        // point at.
        arena.Give(2, Revival);
        Assert.Equal(arena[2].mData.loc, arena.Maker.teamBFocus);
    }

    sealed record BuffCase(int Id, int Type)
    {
        /// <summary>
        /// Longer than any case here plays, so a buff runs out just where a case sets a shorter
        /// life.
        /// </summary>
        public string Life { get; init; } = "60";
        public string Shield { get; init; } = "";
        public string Hp { get; init; } = "";
        public string Energy { get; init; } = "";
        public string Revival { get; init; } = "";
        public string? Change { get; init; }
        public int Immunity { get; init; }
        public int Limit { get; init; }
        public int ImmuneTo { get; init; }
        public int State { get; init; }
        public int Stack { get; init; } = 1;
        public int Next { get; init; }
        /// <summary>
        /// Null means a group of its own, which lets different buffs stand side by side.
        /// </summary>
        public int? Group { get; init; }

        /// <summary>
        /// Lets the table in Duel list cases as if they were rows. Single numbers become lists of
        /// one, and a missing change becomes an empty list.
        /// </summary>
        public static implicit operator ZOR_Data_SkillBuff(BuffCase buff) => new()
        {
            Id = buff.Id, BuffType = buff.Type, GroupID = buff.Group ?? buff.Id, CountMax = buff.Stack, lifeTime = buff.Life, Shield = buff.Shield,
            HpPerSecond = buff.Hp, ChangeMpNumber = buff.Energy, RezHp = buff.Revival, ParamChange = buff.Change is { } change ? [change] : [],
            ImmuneDamageLimit = [buff.Immunity], LimitActions = [buff.Limit], ImmuneLimit = [buff.ImmuneTo], StateLimit = [buff.State], NextBuffID = buff.Next,
        };
    }
}
