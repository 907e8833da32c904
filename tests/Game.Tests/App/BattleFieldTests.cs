using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.App;

public sealed class BattleFieldTests : IDisposable
{
    const float Frame = 1 / 30f;

    readonly TestGame game = new TestGame().Start();
    readonly BattleComponent field;

    public BattleFieldTests() => field = new Node("BattleComponent", game.Stage.Root).Add(new BattleComponent());

    public void Dispose() => game.Dispose();

    [Fact]
    public void What_is_shown_agrees_with_the_fight_through_all_waves()
    {
        var fight = Fight(100106, 5, 10106, 10119, 10026, 10139, 10104);
        Await(field.Load(fight, []));
        for (; ; )
        {
            Await(field.WalkIn());
            Assert.All(field.Characters.Values.Where(static c => !c.IsDead), static c => Assert.InRange(c.Node.Position.X, -Screen.Width / 2, Screen.Width / 2));
            while (!fight.Advance(Frame, field.Show))
            {
                game.Stage.Step(Frame);
                Assert.All(field.Characters.Values, shown =>
                {
                    var unit = fight.UnitOf(shown.charId)!;
                    Assert.Equal((unit.IsDead, unit.mData.hp), (shown.IsDead, shown.mCharaData.Hp));
                });
            }

            if (!fight.GoOn())
                break;
            Await(field.LoadWave(fight));
            Assert.All(Living(BATTLE_SIDE.B), enemy => Assert.True(enemy.Node.Position.X > Screen.Width / 2));
        }

        Assert.Equal((BATTLE_SIDE.A, 2), (fight.Winner, fight.Wave));
        field.Celebrate(BATTLE_SIDE.A);
        for (var left = 5f; left > 0; left -= Frame)
            game.Stage.Step(Frame);
        Assert.All(field.Characters.Values, shown => Assert.Equal(!shown.IsDead, shown.Node.Active));
        Assert.Equal((1, false), (field.Clock.Pace, field.Clock.IsHeld));

        var figures = field.Characters.Values.GroupBy(static c => GameCommon.GetModelResource(c.Hero.contentID, c.Hero.skinID)).Select(static g => (g.Key, Count: g.Count())).ToList();
        field.Clear();
        Assert.All(figures, figure => Assert.True(CachePoolManager.Instance.GetCacheCount(figure.Key) >= figure.Count));
        Assert.Empty(field.Stand.Children);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_replay_shows_the_health_of_its_records_however_the_system_writes_numbers()
    {
        System.Globalization.CultureInfo.CurrentCulture = new("de-DE");
        var hero = new BattleUnits(GameTables.Current).Hero(10106, 0, 10);
        hero.lParams = [new() { paramHash = (int)HeroAttr.MaxHp, paramValue = "1234.5" }];
        Await(field.Load(new ReplayFight(new() { heroAInit = [hero], heroBInit = [hero.With(static enemy => enemy.charid = 1)], levelA = 10, levelB = 10 }, []), []));
        Assert.All(field.Characters.Values, static shown => Assert.Equal(1234.5f, shown.mCharaData.MaxHp));
    }

    [Fact]
    public void Everybody_stands_where_he_can_be_seen()
    {
        var places = Enumerable.Range(0, 9).SelectMany(static slot => new[] { (slot, BATTLE_SIDE.A), (slot, BATTLE_SIDE.B) }).ToList();
        var units = new BattleUnits(GameTables.Current);
        var heroes = Enumerable.Range(0, 9).Select(slot => units.Hero(10106, slot, 10)).ToList();
        Await(field.Load(new OwnFight(new(new() { teamAHeroList = heroes }, [heroes]) { Seed = 1 }), []));
        Await(field.WalkIn());
        var feet = field.Characters.Values.Select(static c => c.Goal).ToList();
        Assert.Equal(places.Count, feet.Count);
        Assert.All(feet, place => Assert.InRange(place.X, 50 - Screen.Width / 2, Screen.Width / 2 - 50));
        Assert.All(feet, place => Assert.Equal(1, feet.Count(other => (other - place).Length() < 60)));
    }

    [Fact]
    public void Scripts_find_fighters_on_the_canvas()
    {
        Await(field.Load(Fight(101106, 1, 10106), []));
        Await(field.WalkIn());
        Assert.All(field.Characters.Values.Select(static c => c.Node.WorldPosition), static place =>
            Assert.InRange((GameCommon.WorldToUICameraPositionBattle(place) - place).Length(), 0, 0.01f));
    }

    [Fact]
    public void Whoever_finds_no_way_past_the_others_waits_for_them()
    {
        var fight = Fight(101102, 1, 10106);
        Await(field.Load(fight, []));
        Await(field.WalkIn());
        var enemy = Living(BATTLE_SIDE.B).First();
        var here = fight.UnitOf(enemy.charId)!.mData.selfCenterGrid;
        var beside = here - new Int2(0, 1);
        Walk(here, beside);
        var place = enemy.Goal;
        for (var i = 0; i < 3; i++)
        {
            Walk(beside, here);
            Assert.Equal(place, enemy.Goal);
            Walk(here, beside);
            Assert.Equal(place, enemy.Goal);
        }

        Walk(beside, beside - new Int2(1, 0));
        Assert.True(enemy.Goal.X < place.X);

        void Walk(Int2 from, Int2 to) => field.Show(new BEXScript_ActionMove { mCode = { i = enemy.charId, s = from, e = to, t = 0.2f } });
    }

    [Fact]
    public void Fighters_look_at_whom_they_shoot()
    {
        // Many meet at close quarters there, and change sides.
        var fight = Fight(201106, 3, 10106, 10003, 10101, 10112, 10026, 10119);
        Await(field.Load(fight, []));
        Await(field.WalkIn());
        var (shots, backwards) = (new List<(BattleExCharacter By, BattleExCharacter At)>(), 0);
        for (var seen = 0; !fight.Advance(Frame, Show); seen = shots.Count)
        {
            game.Stage.Step(Frame);
            backwards += shots.Skip(seen).Count(static shot => shot.By.Body.Scale.X < 0 != shot.At.Node.Position.X > shot.By.Node.Position.X);
        }

        Assert.InRange((float)backwards / shots.Count, 0, 0.02f);

        void Show(BEXScript_ActionBase record)
        {
            field.Show(record);
            if (record is BEXScript_ActionFlyItem { mCode: var shot })
                shots.Add((field.Characters[shot.a], field.Characters[shot.b]));
        }
    }

    [Fact]
    public void Faces_stay_in_view_in_close_combat()
    {
        // In a single fight one knot of people in a corner would decide.
        var (hidden, seen, aside, frames) = (0, 0, 0, 0);
        for (var seed = 1; seed <= 4; seed++)
        {
            var fight = Fight(101106, seed, 10106, 10003, 10101, 10112, 10026, 10119);
            Await(field.Load(fight, []));
            Await(field.WalkIn());
            while (!fight.Advance(Frame, field.Show))
            {
                game.Stage.Step(Frame);
                var living = field.Characters.Values.Where(static c => !c.IsDead).ToList();
                hidden += living.Count(face => living.Exists(other => other != face && Covers(other, face)));
                seen += living.Count;
                aside += Math.Abs(living.Average(static c => c.Node.WorldPosition.X)) > Screen.Width / 5 ? 1 : 0;
                frames++;
            }
        }

        Assert.InRange((float)hidden / seen, 0, 0.008f);
        Assert.InRange((float)aside / frames, 0, 0.05f);

        // The upper half of a figure is its face.
        static bool Covers(BattleExCharacter front, BattleExCharacter behind)
        {
            var (feet, other) = (behind.Node.Position, front.Node.Position);
            return other.Y <= feet.Y && Math.Abs(other.X - feet.X) < 36 && front.Top.Y > feet.Y + (behind.Top.Y - feet.Y) * 0.7f;
        }
    }

    IEnumerable<BattleExCharacter> Living(BATTLE_SIDE side) => field.Characters.Values.Where(c => c.Side == side && !c.IsDead);

    void Await(IEnumerator<Wait> steps)
    {
        var routine = field.Run(steps);
        game.Until(() => !routine.IsRunning);
    }

    static OwnFight Fight(int stage, int seed, params int[] team)
    {
        var units = new BattleUnits(GameTables.Current);
        return new(new(new() { teamAHeroList = [.. team.Select((id, slot) => units.Hero(id, slot, 14))] }, units.Waves(GameTables.Current.PVEStage.GetElement(stage)!)) { Seed = seed }) { IsAutomatic = true };
    }
}
