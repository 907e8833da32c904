/*
 * Runs battles from random seeds in the two ways the maker offers: whole at once, or frame by
 * frame with skills cast in between. The first way is checked by reading the script back and
 * letting a Recorder rebuild the HP from it, the second by feeding the records of each frame to a
 * Recorder while the live units are inspected. A failing seed is enough to repeat a case, since
 * request, maker and random choices all derive from it.
 */
using CsCheck;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Model;

namespace Shared.Tests.Battle;

public class RandomBattleTests
{
    [Fact]
    public void Whole_battles_end_and_their_scripts_replay_to_the_same_result() => Gen.Int[0, int.MaxValue].Sample(seed =>
    {
        var request = Content.RandomRequest(seed);
        var maker = new BEX_ScriptMaker(Content.Tables, seed);
        var result = maker.StartMakeScript(request, 1, (BATTLE_TYPE)(seed % 3));

        var replay = new Recorder().Start(result).Play(BattleScript.Read(result.actions));
        foreach (var (team, side) in new[] { (result.finalTeamA, 1), (result.finalTeamB, 2) })
            foreach (var hero in team)
            {
                // Recorded HP may exceed the maximum, and is infinite for a summoned unit that was
                // never hit, so it is capped first.
                var hp = Math.Min(replay.Hp(hero.charid), maker.GetCharacterData(hero.charid)!.GetAttr(HeroAttr.MaxHp));
                // A side beaten before time ran out is reported with 0 HP, whatever its units had
                // left.
                var lost = result.winSide != side && result.timeLeft > 0;
                // Survivors are rounded down but never to 0: 0.4 HP is reported as 1.
                Assert.Equal(hp <= 0 || lost ? 0 : Math.Max(1, (int)hp), hero.lastHp);
            }

        Assert.True(result.winSide != 0 || result.timeLeft <= 0);
        // The request must stay untouched, because the next line runs it again and expects the
        // same script.
        Assert.All(request.teamAHeroList, hero => Assert.Equal(0, hero.charid));
        Assert.Equal(result.actions, new BEX_ScriptMaker(Content.Tables, seed).StartMakeScript(request, 1, (BATTLE_TYPE)(seed % 3)).actions);
    }, iter: 1500);

    [Fact]
    public void Every_step_of_a_battle_on_screen_keeps_its_units_and_energy_within_bounds() => Gen.Int[0, int.MaxValue].Sample(seed =>
    {
        var random = new Random(seed);
        var maker = new BEX_ScriptMaker(Content.Tables, seed) { IsTrain = seed % 20 == 0 };
        var recorder = new Recorder().Start(maker.StartManualInit(Content.RandomRequest(seed), BATTLE_TYPE.PVE));
        maker.isAutoSkill = seed % 3 != 0;

        var frame = random.NextSingle() * 0.15f + 0.01f;
        var (highest, steps) = (maker.teamAmp.value, 0);
        while (!maker.ManualDoNext(out var cpA, out var maximum, frame))
        {
            recorder.Play(maker.currentList);
            highest = Math.Max(maximum, highest); // energy above a maximum that has just sunk stays until it changes
            Assert.InRange(cpA, 0, highest);
            foreach (var unit in maker.mCharacterHeroList)
            {
                Assert.True(unit.mData.hp >= 0);
                Assert.True(unit.IsDead || maker.Field.InTable(unit.mData.selfCenterGrid));
                // A fallen unit must have given up its cell, or it would block the field for
                // others.
                Assert.False(unit.IsDead && maker.Field.GetValue(unit.mData.selfCenterGrid) == unit.mcharId);
            }

            if (random.Next(20) == 0 && maker.mCharacterHeroList[random.Next(maker.mCharacterHeroList.Count)] is var caster)
                maker.ActSkill(caster.mcharId, random.Next(2) == 0 ? SKILL_TYPE.ACTIVE : SKILL_TYPE.AWAKEN, -1);
            // Ends a battle that hangs: at the shortest frame of 0.01 this allows just under
            // 100000 steps.
            Assert.True(++steps * frame < 1000, "The battle does not end");
        }
    }, iter: 1500);
}
