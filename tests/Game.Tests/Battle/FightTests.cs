/*
 * Checks the rules of fights without showing them: fights worked out here, replays of given steps,
 * records that arrive live, and the stars for a victory. Fights are moved on by calling Advance
 * with a frame length, so no battle scene is opened. Most tests still start a whole client first,
 * whose tables and singletons the fights rely on.
 */
using Client.Battle.Flow;
using Game.Tests.App;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Battle;

public sealed class FightTests
{
    /// <summary>Whoever plays on a slow machine or at four times the speed wins the same fights.</summary>
    [Fact]
    public void Frame_rate_and_speed_do_not_change_who_wins()
    {
        using var game = new TestGame().Start();
        // The last two lengths stand for four times the speed at 30 and 11 frames a second; 4 / 11
        // is about 0.36 s in one go.
        var results = new[] { 1 / 60f, 1 / 144f, 4 / 30f, 4 / 11f }.Select(static frame =>
        {
            var units = new BattleUnits(GameTables.Current);
            var team = new[] { 10106, 10003, 10026 }.Select((id, place) => units.Hero(id, place, 6)).ToList();
            // The fixed seed leaves the frame length as the one thing that differs between the
            // runs.
            var fight = new OwnFight(new(new() { teamAHeroList = team }, units.Waves(GameTables.Current.PVEStage.GetElement(100105)!)) { Seed = 7 }) { IsAutomatic = true };
            // The inner loop runs until Advance reports an end, the outer one for as long as GoOn
            // has more to fight.
            do
                while (!fight.Advance(frame, static _ => { }));
            while (fight.GoOn());
            // The remaining health is joined to a text so that the tuples compare by content.
            return (fight.Winner, fight.Wave, Left: string.Join(' ', fight.Teams.finalTeamA.Select(static hero => hero.lastHp)));
        }).ToList();
        Assert.All(results, result => Assert.Equal(results[0], result));
    }

    /// <summary>The frame in which they were shown would last as long.</summary>
    [Fact]
    public void Endless_steps_from_a_server_are_not_walked_through()
    {
        using var game = new TestGame().Start();
        List<HeroInfo> team = [new() { contentID = 10106 }];
        var start = new GCPVPBattleResult { timeScale = 1e-6f, heroAInit = team, heroBInit = team };
        // A thousand steps of a millionth are far shorter than the frame, yet one call must not
        // run through to the end.
        Assert.False(new ReplayFight(start, [new BEXScript_ActionIdle { t = 1000 }]).Advance(1 / 30f, static _ => { }));

        var records = new LiveRecords(start, 0);
        // 5 + int.MaxValue would overflow an int; the second record must add nothing to what is
        // waiting.
        records.Add(BattleScript.Write([new BEXScript_ActionIdle { t = 5 }, new BEXScript_ActionIdle { t = int.MaxValue }]));
        Assert.Equal(5, records.Waiting);
    }

    [Fact]
    public void Energy_and_captains_of_a_replay_rest_but_not_while_an_ultimate_is_called_out()
    {
        using var game = new TestGame().Start();
        List<HeroInfo> team = [new() { contentID = 10106 }];
        // No captain's skill is given for side B, so that side has no captain.
        var fight = new ReplayFight(
            new() { timeScale = 0.1f, heroAInit = team, heroBInit = team, levelA = 10, levelB = 10, superSkillA = 300301, superSkillALevel = 1 },
            [new BEXScript_ActionSuperSkill { t = 10, mCode = { h = 2, p = 1 } }, new BEXScript_ActionSuperSkill { t = 10, mCode = { h = 1, p = 1 } }, new BEXScript_ActionIdle { t = 100 }]);
        (float Energy, float Wait)[] seconds = [.. Enumerable.Range(0, 4).Select(_ =>
        {
            fight.Advance(1.05f, static _ => { });
            return (fight.EnergyOf(BATTLE_SIDE.A).value, fight.CaptainOf(BATTLE_SIDE.A)!.mData.mSuperSkill!.coolTime);
        })];
        // The first two samples fall while ultimates are called out. The last is taken in the idle
        // time, where energy rises and the wait gets shorter.
        Assert.Equal(seconds[0], seconds[1]);
        Assert.True(seconds[3].Energy > seconds[1].Energy && seconds[3].Wait < seconds[1].Wait);
        Assert.Null(fight.CaptainOf(BATTLE_SIDE.B));
    }

    /// <summary>
    /// In kind 1 the pairs are stars and seconds, in whatever order: 20 s is within 70 and earns 3,
    /// 85 s is within 100 and earns 2, and 130 s is beyond them all but still earns 1. An unknown
    /// kind must give a result too.
    /// </summary>
    [Theory]
    [InlineData(1, "1:120,2:100,3:70", 20, 0, 3)]
    [InlineData(1, "3:70,2:100,1:120", 20, 0, 3)]
    [InlineData(1, "1:120,2:100,3:70", 85, 0, 2)]
    [InlineData(1, "1:120,2:100,3:70", 130, 0, 1)]
    [InlineData(4, "1:120,2:100,3:70", 20, 1, 2)]
    [InlineData(0, "", 110, 0, 3)]
    [InlineData(int.MaxValue, "", 20, 3, 1)]
    public void Stars_follow_the_condition(int kind, string parameter, float seconds, int fallen, int stars) =>
        Assert.Equal(stars, StarConditions.Of(kind, parameter)(new(BATTLE_SIDE.A, 0, fallen, seconds, 0, new GCPVPBattleResult())));
}
