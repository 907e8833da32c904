using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Drawing.Lettering;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.App;

public sealed class BattleSkillTests : IDisposable
{
    const float Frame = 1 / 60f;
    const int Archer = 10139, Knight = 10106;

    readonly TestGame game = new TestGame().Start();
    readonly BattleComponent field;

    public BattleSkillTests() => field = new Node("BattleComponent", game.Stage.Root).Add(new BattleComponent());

    public void Dispose() => game.Dispose();

    [Fact]
    public void Arrows_land_when_they_hurt_and_nothing_is_left_flying()
    {
        var units = new BattleUnits(GameTables.Current);
        var fight = new OwnFight(new(new() { teamAHeroList = [units.Hero(Archer, 0, 10)] }, [[units.Hero(Knight, 0, 20)]]) { Seed = 3 }) { IsAutomatic = true };
        Await(field.Load(fight, []));
        Await(field.WalkIn());

        var (seconds, shots, hits) = (0f, 0, new List<(BattleExCharacter Victim, float At)>());
        field.Shown += record =>
        {
            if (record is BEXScript_ActionFlyItem)
                shots++;
            else if (record is BEXScript_ActionDamage { mCode: { a: 0, i: true, k: BATTLEEX_DAMAGETYPE.N } hit } && field.GetCharacter(hit.b) is { } victim)
                hits.Add((victim, seconds));
        };
        for (var seen = 0; seconds < 8; seconds += Frame)
        {
            fight.Advance(Frame, field.Show);
            game.Stage.Step(Frame);
            for (; seen < hits.Count && seconds - hits[seen].At >= 0.05f; seen++)
                Assert.Contains(hits[seen].Victim.Before.Children, static node => node.Name.Contains("/hit_", StringComparison.Ordinal));
        }

        Assert.True(hits.Count > 2 && shots >= hits.Count, $"{shots} shots, {hits.Count} hits");
        for (var left = 3f; left > 0; left -= Frame)
            game.Stage.Step(Frame);
        Assert.Empty(field.Over.Children);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Quiet_frames_of_a_fight_leave_no_more_garbage_than_an_empty_stage()
    {
        var units = new BattleUnits(GameTables.Current);
        int[] team = [Knight, 10003, 10026, Archer, 10104, 10119];
        var heroes = team.Select((id, slot) => units.Hero(id, slot, 10)).ToList();
        var fight = new OwnFight(new(new() { teamAHeroList = heroes }, [heroes]) { Seed = 3 }) { IsAutomatic = true };
        var empty = Enumerable.Range(0, 60).Min(_ => Garbage());
        Await(field.Load(fight, []));
        Await(field.WalkIn());

        var isQuiet = true;
        var garbage = new List<long>();
        field.Shown += record => isQuiet &= record is BEXScript_ActionTime;
        for (var seconds = 0f; seconds < 15; seconds += Frame, isQuiet = true)
        {
            fight.Advance(Frame, field.Show);
            if (Garbage() is var bytes && isQuiet)
                garbage.Add(bytes);
        }

        // Buffers still grow now and then.
        garbage.Sort();
        Assert.Equal(empty, garbage[garbage.Count * 95 / 100]);

        long Garbage()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            game.Stage.Step(Frame);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    /// <summary>Records tell who gets a buff, not when it runs out, nor when an ultimate is ready again.</summary>
    [Fact]
    public void Without_a_simulator_buffs_and_rests_run_out_by_themselves()
    {
        const int Dazed = 1001, LongerDazed = 1002, Burning = 1028, Ultimate = 101065;
        LoadDuel();
        var shown = field.GetCharacter(0)!.mCharaData;

        Pass(10);
        Assert.Equal((0, true), (shown.RestOf(SKILL_TYPE.ACTIVE), shown.HasSkill(SKILL_TYPE.ACTIVE)));
        field.Show(new BEXScript_ActionNormalSkill { mCode = { a = 0, i = Ultimate } });
        Give(Burning);
        Give(Burning);
        Give(Dazed);
        Give(LongerDazed); // of the same group
        Assert.Equal([(LongerDazed, 1), (Burning, 2)], shown.Buffs.Select(static buff => (buff.Id, buff.Count)).Order());
        Assert.False(shown.CanCast(SKILL_TYPE.ACTIVE));
        Pass(2.6f);
        Assert.Equal([Burning], shown.Buffs.Select(static buff => buff.Id));
        Pass(4);
        Assert.Empty(shown.Buffs);

        field.Show(new BEXScript_ActionSuperSkill { mCode = { a = 0, i = Ultimate, h = 1, p = 1 } });
        Assert.Equal(1, shown.RestOf(SKILL_TYPE.ACTIVE));
        Pass(8);
        Assert.InRange(shown.RestOf(SKILL_TYPE.ACTIVE), 0.1f, 0.8f);
        Assert.Empty(game.Errors);

        void Give(int buff) => field.Show(new BEXScript_ActionBuff { mCode = { a = 0, i = buff, l = 1, m = 1, c = 1, o = 1, b = 1 } });
    }

    [Theory]
    [InlineData(1, "-100 -100")]
    [InlineData(4, "-200")]
    public void Blows_that_nobody_could_read_one_by_one_show_as_their_sum(float speed, string expected)
    {
        LoadDuel();
        field.Clock.Speed = speed;
        for (var blow = 0; blow < 2; blow++)
        {
            Pass(0.1f);
            field.Show(new BEXScript_ActionDamage { mCode = { a = 0, b = 1, d = 100, g = 500, i = true, k = BATTLEEX_DAMAGETYPE.N } });
            field.Show(new BEXScript_ActionDamage { mCode = { a = 0, b = 1, d = 0.4f, g = 500, i = true, k = BATTLEEX_DAMAGETYPE.N } });
        }

        Assert.Equal(expected, string.Join(' ', field.Node.AllBelow<Label>(inactiveToo: false).Select(static label => label.Text).Where(static text => text != "")));
        Assert.Empty(game.Errors);
    }

    void LoadDuel()
    {
        var units = new BattleUnits(GameTables.Current);
        var (hero, enemy) = (units.Hero(Knight, 0, 10), units.Hero(Knight, 0, 10));
        (enemy.charid, hero.rawPosition, enemy.rawPosition) = (1, "7:3", "13:3");
        Await(field.Load(new ReplayFight(new GCPVPBattleResult { heroAInit = [hero], heroBInit = [enemy], levelA = 10, levelB = 10, timeLimit = 120 }, []), []));
    }

    void Pass(float seconds)
    {
        for (; seconds > 0; seconds -= Frame)
            game.Stage.Step(Frame);
    }

    void Await(IEnumerator<Wait> steps)
    {
        var routine = field.Run(steps);
        game.Until(() => !routine.IsRunning);
    }
}
