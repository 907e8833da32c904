/*
 * Plays fights that are really simulated and checks what the display over them does with taps,
 * lessons, windows and pauses. Most tests call Begin, which enters the city, stages a fight and
 * returns in the phase Battle; the tests of the first training start FirstTraining instead. They
 * then act through widgets or the pointer, let frames pass with Step or Until, and compare the
 * fight's time, energy and phase with what the display shows. Battle and Display look up the
 * current scene and window at each use, so they are of use only while a battle scene is there. The
 * last test needs no fight and asks RoundClock alone.
 */
using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Hud;
using Client.Battle.Modes;
using Client.Battle.View;
using Engine.Ui;
using Game.Tests.App;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

/// <summary>What lies over a fight, over a fight that is really simulated.</summary>
public sealed class BattleDisplayTests : IDisposable
{
    const int Stage = 100107;

    /// <summary>
    /// xUnit creates the class anew for each test case, so no case meets the windows or the fight
    /// of another through this field.
    /// </summary>
    readonly TestGame game = new TestGame().Start();

    static SceneAI_BattleAuto Battle => SceneManager.Instance.mSceneAI!;
    static UI_BattleMain Display => UIManager.Instance.GetUIScript<UI_BattleMain>()!;

    public void Dispose() => game.Dispose();

    void Until(Func<bool> condition) => game.Until(condition);

    /// <summary>Six heroes with all the energy that they could wish for, under the player's orders.</summary>
    void Begin(int energy = 1200, int lesson = 0, bool isLive = false, int level = 1)
    {
        game.EnterCity();
        // Has to stand before the fight starts, because the level decides which lesson comes, as
        // the cases for levels 5 and 6 show.
        AClientApis.myAvatar!.Level = level;
        var units = new BattleUnits(GameTables.Current);
        // The index in the array becomes the slot: 10106 stands in slot 0, 10119 in slot 5. Side A
        // has level 90 against level 1, and energy is the one value here that tests vary.
        var request = new CGPVPBattleRequest { mpA = energy, levelA = 90, levelB = 1, superSkillA = 300301, superSkillALevel = 1, teamAHeroList = [.. new[] { 10106, 10003, 10026, 10139, 10104, 10119 }.Select((id, slot) => units.Hero(id, slot, 10, 5, 10))] };
        var waves = units.Waves(GameTables.Current.PVEStage.GetElement(Stage)!);
        var look = new HudLook { CanChooseSpeed = true, CanChooseAuto = true, Lessons = Lessons.AsTheyCome, OwnLesson = lesson };
        // The look and the bout are passed as functions, so the fight is made when StagedBattle
        // calls them and not on this line. The fixed seed keeps the course of the fight the same
        // from run to run.
        SceneManager.Instance.StartBattle(new StagedBattle(() => new() { Bouts = [() => new OwnFight(new(request, waves) { Seed = 3 })], Hud = look, IsLive = isLive }));
        // The pattern is also false while mSceneAI is null, so the wait can begin before the scene
        // exists.
        Until(() => SceneManager.Instance.mSceneAI is { BattlePhash: BattlePhase.Battle });
    }

    static bool IsReady(UI_BattleHeroItem card) => card.readyTag.Node.Active;

    [Fact]
    public void Taps_call_out_ultimates_that_join_to_a_combo_while_the_fight_waits()
    {
        Begin();
        // Two cards have to be ready, since the loop below taps twice.
        Until(() => Display.heroHeadList.Count(IsReady) > 1);
        var time = Battle.Fight.TimeLeft;
        for (var joined = 1; joined <= 2; joined++)
        {
            // The ready card is looked up again in each round, because the tap before may have
            // changed which cards are ready.
            Display.heroHeadList.First(IsReady).Node.Get<Button>()!.Click();
            game.Step(3);
            Assert.Equal(joined, Display.GetSideComboLevelCount(BATTLE_SIDE.A));

            // The call itself, without the click of a button over it.
            Assert.Equal((joined, 0), (TestGame.Heard("special"), TestGame.Heard("diananniu")));
        }

        Assert.True(Display.comboPanel.Node.Active);
        // Six frames have passed since the time was taken, yet no more than 0.1 may be gone from
        // it.
        Assert.Equal(time, Battle.Fight.TimeLeft, 0.1f);
        // The order matters: the effects have to be over before the panel is asked for the damage
        // of the combo.
        Until(() => !Display.IsSkillEffectAct);
        Until(() => Display.comboPanel.comboMaxHurt > 0);

        // What is reported is what the player has seen.
        game.Step(60);
        // The cast cuts the fraction off before the comparison, so 1234.9 on the panel would match
        // a reported 1234.
        Assert.Equal((int)Display.comboPanel.comboMaxHurt, Battle.Fight.Casts.BestCombo);

        // Who fights by himself takes no orders.
        Display.autoButton.Click();
        Assert.True(Battle.Fight.IsAutomatic);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void No_word_calls_for_skills_before_the_lesson_about_them()
    {
        // At 300 energy a card already lights its superSkillEffect, but its ready tag has to stay
        // dark. The tag is expected once the energy is at 1200 and the guide has begun.
        Begin(energy: 300);
        Until(() => Display.heroHeadList.Any(static card => card.superSkillEffect.Active));
        Assert.DoesNotContain(Display.heroHeadList, IsReady);
        Battle.Fight.EnergyOf(BATTLE_SIDE.A).value = 1200;
        Until(() => Display.mGuide.isDoing);
        // One more frame, so that the cards can follow the guide that has just begun.
        game.Step();
        Assert.Contains(Display.heroHeadList, IsReady);
    }

    [Fact]
    public void Cards_tell_what_holds_their_heroes_back_until_they_are_immune_to_it()
    {
        const int Dazed = 1002, Steadfast = 1009;
        Begin();
        var card = Display.heroHeadList[0];
        Give(Dazed);
        Assert.True(card.BuffRoot.Active);
        // The test does not take the first buff away; the mark has to go although it was the
        // second one that was added.
        Give(Steadfast);
        Assert.False(card.BuffRoot.Active);
        Assert.Empty(game.Errors);

        // Finds the simulated unit behind the card by its charId and gives it the buff there, not
        // in the display. The three frames let the card catch up before it is checked.
        void Give(int buff)
        {
            var unit = Battle.Fight.UnitOf(card.Hero!.charId)!;
            unit.mBuffController.AddBuff(BattleTables.Of(GameTables.Current).FindBuff(buff)!, 1, 1, unit);
            game.Step(3);
        }
    }

    [Fact]
    public void The_fight_waits_until_the_last_window_over_it_is_closed()
    {
        Begin();
        // With no window over the fight, going back opens the settings, which hold the fight. The
        // same call further down closes them again.
        Assert.True(UIManager.Instance.GoBack());
        game.Step(2);
        UIManager.Instance.GetUIScript<UI_BattleSettings>()!.buffdesButton.Click();
        game.Step(2);
        // Taken while two windows lie over the fight. Closing the upper one must not start the
        // clock, so the comparison after 60 frames allows no tolerance.
        var time = Battle.Fight.TimeLeft;
        UIManager.Instance.GetUIScript<UI_BuffDescribe>()!.closeButton.Click();
        game.Step(60);
        Assert.Equal(time, Battle.Fight.TimeLeft);

        // Whoever has looked up the buttons is back in the pause.
        UIManager.Instance.GetUIScript<UI_BattleSettings>()!.guideButton.Click();
        game.Step(2);
        // Closing one page may bring up the next, so the loop goes on until no guide is shown. The
        // range check ends a guide that never stops: pages 0 to 9 may be closed, an eleventh fails
        // the test.
        for (var pages = 0; UIManager.Instance.GetShown<UI_FunctionIntroduceGuide>() is { } guide; pages++)
        {
            Assert.InRange(pages, 0, 9);
            guide.closeButton.Click();
            game.Step(2);
        }

        game.Step(60);
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_BattleSetting));
        Assert.Equal(time, Battle.Fight.TimeLeft);

        Assert.True(UIManager.Instance.GoBack());
        game.Step(60);
        Assert.True(Battle.Fight.TimeLeft < time);
    }

    [Fact]
    public void A_live_fight_goes_on_while_its_signs_are_explained()
    {
        // The counterpart to the test above: in a live fight the window with the signs is open
        // too, but the time has to go on falling.
        Begin(isLive: true);
        Display.buffdesButton.Click();
        game.Step(2);
        var time = Battle.Fight.TimeLeft;
        game.Step(60);
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_BuffDescribe) && Battle.Fight.TimeLeft < time);
    }

    [Fact]
    public void Nobody_gets_ahead_to_the_next_wave_while_the_fight_is_held()
    {
        Begin();
        (Battle.Fight.IsAutomatic, Battle.Clock.Speed) = (true, 4);
        // Waits for the moment between two waves, when the phase is still ExitScene but living
        // fighters of side B are already in the field.
        Until(() => Battle.BattlePhash == BattlePhase.ExitScene && Battle.Field.Characters.Values.Any(static c => c is { Side: BATTLE_SIDE.B, IsDead: false }));
        game.Step(5);
        // The hold is tied to the object passed here, so the release below has to name the same
        // one.
        Battle.Clock.Hold(this);
        // One frame passes before the places are noted, so that they are taken with the hold in
        // effect.
        game.Step(1);
        // ToList is needed: a lazy query would read the positions again at the comparison and
        // would match itself even if everybody had moved.
        var places = Battle.Field.Characters.Values.Select(static c => c.Node.Position).ToList();
        game.Step(240);
        Assert.Equal(places, Battle.Field.Characters.Values.Select(static c => c.Node.Position));
        Assert.Equal(BattlePhase.ExitScene, Battle.BattlePhash);

        Battle.Clock.Release(this);
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        Assert.Equal(1, Battle.Fight.Wave);
        Assert.Empty(game.Errors);
    }

    /// <param name="isHasty">The player never leaves energy for more than one skill.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_first_training_leads_through_two_combos_and_ends(bool isHasty)
    {
        const float OneSkill = 310;
        game.EnterCity();
        SceneManager.Instance.StartBattle(new FirstTraining());
        Until(static () => SceneManager.Instance is { sceneType: SceneType.Battle, isChangeScene: false });
        // Five guided presses in all. After the third, at step 2, side A has to reach a combo of
        // three; the other two follow it.
        for (var step = 0; step < 5; step++)
        {
            // This condition also acts on each poll. It closes the story, and for a hasty player
            // it sets the energy back to 310, but only while the guide is idle with no next step
            // and the phase is Battle.
            Until(() =>
            {
                UIManager.Instance.CloseUI(UITYPE.UI_Story);
                if (isHasty && Display.mGuide is { isDoing: false, Next: null } && Battle.BattlePhash == BattlePhase.Battle)
                    Battle.Fight.EnergyOf(BATTLE_SIDE.A).value = OneSkill;
                return Display.mGuide.isDoing;
            });
            // The guide accepts certain cards only, so the press goes to the first card whose
            // place it allows.
            Display.heroHeadList.First(static card => Display.mGuide.Allows(card.Place)).Node.Get<Button>()!.Click();
            if (step == 2)
                Until(static () => Display.GetSideComboLevelCount(BATTLE_SIDE.A) == 3);
        }

        // Nothing ends behind a pause.
        Until(static () => !Display.IsSkillEffectAct);
        UIManager.Instance.OpenUIWindow(UITYPE.UI_BattleSetting);
        // The training has 180 frames in which it could end. If it did, the settings would not be
        // open any more; the return to the city may come only after they are closed.
        game.Step(180);
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_BattleSetting));
        UIManager.Instance.CloseUI(UITYPE.UI_BattleSetting);

        Until(static () => SceneManager.Instance is { sceneType: SceneType.CityMain, isChangeScene: false });
        Assert.Empty(game.Errors);
    }

    /// <summary>A press on anything else would do nothing.</summary>
    [Fact]
    public void The_first_training_offers_what_its_heroes_have_learnt()
    {
        const int Odile = 10026;
        game.EnterCity();
        SceneManager.Instance.StartBattle(new FirstTraining());
        Until(static () => SceneManager.Instance.mSceneAI is { BattlePhash: BattlePhase.Battle });
        // The panel is shown directly for this one hero, so no lesson has to be played first. It
        // needs the fight as OwnFight, hence the cast.
        Display.trainSkillPanel.Show(Battle.Field.Characters.Values.First(static hero => hero.Hero.contentID == Odile), (OwnFight)Battle.Fight, default);
        // Hidden items are left out, so the list holds what a player could press.
        var offered = Display.trainSkillPanel.Node.AllBelow<UI_TrainSkillItem>(inactiveToo: false).Select(static item => item.skillNameText.Text).ToList();
        Assert.Contains("Mending Verse", offered);
        Assert.DoesNotContain("Unsent Letter", offered);
    }

    [Fact]
    public void Whoever_does_all_but_what_a_lesson_asks_spends_nothing_and_can_still_follow_it()
    {
        Begin();
        // Each poll holds the energy at 0 until the captain's skill has cooled down. The poll that
        // finds it ready sets 590 and ends the wait, so that value is not written again and later
        // spending shows.
        Until(static () =>
        {
            // The captain needs some time until there is anything to lose.
            var isRested = Battle.Fight.CaptainOf(BATTLE_SIDE.A)!.mData.mSuperSkill!.coolTime <= 0;
            Battle.Fight.EnergyOf(BATTLE_SIDE.A).value = isRested ? 590 : 0;
            return isRested;
        });
        for (var step = 0; step < 2; step++)
        {
            Until(static () => Display.mGuide.isDoing);
            // Noted while the guide holds the fight, so both values can be compared exactly after
            // the wrong presses.
            var (time, energy) = (Battle.Fight.TimeLeft, Battle.Fight.EnergyOf(BATTLE_SIDE.A).value);
            Assert.True(Display.teamRightSkillItem.IsReady);
            Display.teamRightSkillItem.skillButton.Click();
            // Presses all cards but the allowed one, after the captain's skill that is ready but
            // not asked for.
            foreach (var other in Display.heroHeadList.Where(static card => !Display.mGuide.Allows(card.Place)))
                other.Node.Get<Button>()!.Click();
            game.Step(30);
            Assert.True(Display.mGuide.isDoing);
            Assert.Equal((time, energy), (Battle.Fight.TimeLeft, Battle.Fight.EnergyOf(BATTLE_SIDE.A).value));
            // The right press still has to work after the wrong ones. Two rounds of it make the
            // combo of two awaited below.
            Display.heroHeadList.First(static card => Display.mGuide.Allows(card.Place)).Node.Get<Button>()!.Click();
        }

        Until(static () => Display.GetSideComboLevelCount(BATTLE_SIDE.A) == 2);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_lesson_whose_next_step_has_become_impossible_lets_the_fight_go_on(int steps)
    {
        Begin();
        // Follows the lesson for one step fewer than given: with 1 no card is pressed and the
        // first step becomes impossible, with 2 one card is pressed and the second step does.
        for (var step = 1; step < steps; step++)
        {
            Until(static () => Display.mGuide.isDoing);
            Display.heroHeadList.First(static card => Display.mGuide.Allows(card.Place)).Node.Get<Button>()!.Click();
        }

        Until(static () => Display.mGuide.isDoing);
        // Without energy the card that the guide waits for cannot be played. The lesson has to
        // give up, or the time would stand still and the wait below would not end.
        Battle.Fight.EnergyOf(BATTLE_SIDE.A).value = 0;
        var time = Battle.Fight.TimeLeft;
        Until(() => Battle.Fight.TimeLeft < time - 1);
        Assert.False(Display.mGuide.isDoing);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_lesson_of_a_stage_stops_the_fight_until_the_right_fighter_is_touched()
    {
        // Takes the first stage that has a lesson, so the test depends on no particular id but
        // needs one such stage in the tables.
        var lesson = GameTables.Current.PVEStage.First(static stage => !TABLE.IsInvalid(stage.TutorialId)).TutorialId;
        Begin(energy: 0, lesson);
        Until(static () => Display.mGuide.isDoing);
        // The lesson asks for the fighter on side B that is in focus. Touching one of side A must
        // therefore change nothing, neither the guide nor the time.
        var wanted = Battle.Field.FocusOf(BATTLE_SIDE.B)!;
        var time = Battle.Fight.TimeLeft;
        Touch(Battle.Field.Characters.Values.First(static hero => hero.Side == BATTLE_SIDE.A));
        game.Step(30);
        Assert.True(Display.mGuide.isDoing);
        Assert.Equal(time, Battle.Fight.TimeLeft);
        Assert.False(IsKnown());

        Touch(wanted);
        Assert.Equal(wanted, Battle.Field.Selected);
        Until(() => Battle.Fight.TimeLeft < time);
        Assert.False(Display.mGuide.isDoing);
        // The key is written only once the lesson has been followed; it was still missing after
        // the wrong touch.
        Assert.True(IsKnown());
        Assert.Empty(game.Errors);

        // Whoever closes the game before that gets the lesson again.
        bool IsKnown() => PlayerPrefsManager.HasAvatarKey($"ActStageKey{lesson}");
    }

    /// <summary>The captain's skill is taught below level 6, automatic fights at it.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(6)]
    public void No_lesson_stops_a_fight_for_what_the_player_has_found(int level)
    {
        // The log-in comes before the keys, because they are stored for an avatar.
        TestGame.LogIn("7");
        PlayerPrefsManager.SetAvatarInt("ActAwakenSkillKey", 1);
        // The first fight is where the player finds things out unasked: he uses the captain's
        // skill and presses the automatic button twice, which switches it on and off again.
        Begin(energy: 0);
        Until(static () => Display.teamRightSkillItem.IsReady);
        Display.teamRightSkillItem.skillButton.Click();
        Display.autoButton.Click();
        Display.autoButton.Click();

        PlayerPrefsManager.SetAvatarInt("ActComboSkillKey", 1);
        // Starts a second fight in the same game, so what was found in the first is still known.
        // At level 5 the captain's skill would be taught, at level 6 automatic fights; neither may
        // come.
        Begin(level: level);
        Until(static () => Display.teamRightSkillItem.IsReady);
        game.Step(30);
        Assert.False(Display.mGuide.isDoing);
    }

    [Fact]
    public void A_lesson_that_a_press_has_made_needless_ends_with_its_story()
    {
        TestGame.LogIn("7");
        PlayerPrefsManager.SetAvatarInt("ActAwakenSkillKey", 1);
        // Level 6 brings the lesson about automatic fights, which opens with a story.
        Begin(level: 6);
        Until(static () => UIManager.Instance.IsOpen(UITYPE.UI_Story));

        // The finger was down before the story came.
        Display.autoButton.Click();
        // Once the time falls again the lesson no longer holds the fight, and its story must be
        // gone as well.
        var time = Battle.Fight.TimeLeft;
        Until(() => Battle.Fight.TimeLeft < time);
        Assert.False(UIManager.Instance.IsOpen(UITYPE.UI_Story));
    }

    [Fact]
    public void Who_has_awoken_for_the_first_time_is_to_be_dragged_not_tapped()
    {
        TestGame.LogIn("7");
        // The lessons about combos and the captain's skill count as had, which leaves the one
        // about the awoken hero.
        PlayerPrefsManager.SetAvatarInt("ActComboSkillKey", 1);
        PlayerPrefsManager.SetAvatarInt("ActTeamSkillKey", 1);
        Begin();
        Until(static () => Display.mGuide.isDoing);
        Assert.True(Display.mGuide.touchSprite2.Active);
        var card = Display.heroHeadList.First(static card => Display.mGuide.Allows(card.Place, isDragged: true));
        // A plain click has to leave the guide as it is; the card is allowed only with isDragged.
        card.Node.Get<Button>()!.Click();
        Assert.True(Display.mGuide.isDoing);

        var pointer = game.Stage.Pointer;
        pointer.Move(card.Node.Middle(game.Stage.Screen));
        pointer.Press();
        game.Step();
        // Five moves of 20 with a frame after each, 100 to the right in all, so that the stage
        // sees a drag and not a tap.
        for (var way = 0; way < 5; way++)
        {
            pointer.Move(pointer.Position + new Vector2(20, 0));
            game.Step();
        }

        pointer.Release();
        game.Step();
        Assert.False(Display.mGuide.isDoing);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// OnScreen counts from the middle of the screen, the pointer from its corner, so half the
    /// screen is added: on 1000 by 600, a fighter at (0, 0) is touched at (500, 300). Press and
    /// release get a frame each, so that both are noticed.
    /// </summary>
    void Touch(BattleExCharacter fighter)
    {
        game.Stage.Pointer.Move(Battle.Field.OnScreen(fighter) + new Vector2(Screen.Width, Screen.Height) / 2);
        game.Stage.Pointer.Press();
        game.Step();
        game.Stage.Pointer.Release();
        game.Step();
    }

    /// <summary>
    /// The limits are 60 for three stars, 120 for two and 180 for one; the result is the time left
    /// to the next limit and the stars still held. At 61 the first limit is missed, so 120 - 61 =
    /// 59 remain for two stars. Past 180 the time stays at 0 and one star is kept.
    /// </summary>
    [Theory]
    [InlineData(0, 60, 3)]
    [InlineData(61, 59, 2)]
    [InlineData(121, 59, 1)]
    [InlineData(200, 0, 1)]
    public void Stars_melt_away_with_time(float elapsed, int left, int stars) =>
        Assert.Equal((left, stars), RoundClock.Next([(180, 1), (120, 2), (60, 3)], elapsed));
}
