/*
 * Plays the task, login and pass windows against a server, to see that they follow news that
 * arrive while they are open, covered or left. A test changes the server's state with OnServer or
 * by using a window, waits with Expect until the client has heard of it, and then steps the screen
 * so that the windows catch up. AClientApis.myAvatar and DataManager.Instance hold the client's
 * copy of that state. Reading a window before Expect has returned would show the old state.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.Hero;
using Client.Ui.Hero;
using Client.Ui.Shop;
using Client.Ui.Tasks;
using Engine.Ui;
using Game.Tests.Api;
using Shared.Model;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class TasksOnServerTests
{
    [Fact]
    public void A_quest_that_is_done_in_a_window_in_front_of_the_list_can_be_claimed_right_after()
    {
        // Using declarations are disposed in reverse order, so the screen goes before the client
        // that it plays on.
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Changer");
        client.GiveDiamonds(100);
        var quests = screen.Windows.Open<UI_DailyTaskProgress>()!;
        screen.Step(2);
        // This row is kept and read again at the end, so the open list has to update it in place:
        // nobody reopens or refreshes the list in between.
        var quest = quests.dailyTaskPrefab.Shown.Single(static row => row.taskId == (int)EDailyTaskType.ExchangeGold);
        Assert.Equal(TaskState.Go, quest.taskState);

        screen.Windows.Open<UI_ExchangeMoneyProgress>();
        screen.Step(2);
        screen.Windows.GetUIScript<UI_ExchangeMoneyProgress>()!.BuyOne();
        client.Expect(UEvents.ExchangeGoldEvent);
        screen.Windows.CloseUI(UITYPE.UI_ExchangeMoney);
        screen.Step(2);
        Assert.Equal(TaskState.Clam, quest.taskState);
    }

    [Fact]
    public void Whoever_was_led_away_to_do_a_quest_finds_it_at_the_top_when_they_are_back()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Runner");
        client.OnServer("level 20");
        // The condition matters, because ResourcesUpdateEvent may also bring other news; only a
        // level of 20 ends the wait.
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.Level == 20);
        var (quests, week) = (screen.Windows.Open<UI_DailyTaskProgress>()!, screen.Windows.Open<UI_SevenLoginTask>()!);
        screen.Step(2);

        // News alone move nothing away from whoever is reading.
        quests.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.Achievement);
        screen.Step(2);
        // A scroll position of 0 is the bottom and 1 the top, so a list that jumped to its top at
        // the news would show up as 1 here.
        quests.achievementScroll.Position = default;
        client.OnServer($"deed {(int)EDailyTaskType.WinStage} 1");
        client.Expect(UEvents.DailyTasksEvent);
        Assert.Equal(0, quests.achievementScroll.Position.Y);
        quests.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.DailyTask);
        screen.Step(2);
        // Both lists are put at their bottom before they are pushed aside. The final (1, 1) can
        // therefore only come from the news that arrived while the panels were away.
        quests.scrollView.Position = week.taskScroll.Position = default;
        foreach (var panel in new UIBase[] { quests, week })
            panel.Push();
        screen.Step(30);
        client.OnServer($"deed {(int)EDailyTaskType.DrawHero} 1");
        client.Expect(UEvents.DailyTasksEvent);
        Assert.Equal((1, 1), (quests.scrollView.Position.Y, week.taskScroll.Position.Y));
    }

    [Fact]
    public void The_way_to_a_feat_lights_up_with_the_level_that_opens_it()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Boxer");
        var quests = screen.Windows.Open<UI_DailyTaskProgress>()!;
        quests.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.Achievement);
        Assert.Equal(Look.Grey, WayAt(9));
        Assert.Equal(Look.Normal, WayAt(10));

        // Sets the level on the server, waits until the client has it and returns the look of the
        // button that leads to UI_PvpMain. The button has to be active at both levels, so only its
        // look tells 9 from 10. Single also demands exactly one such row.
        Look WayAt(int level)
        {
            client.OnServer($"level {level}");
            client.Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.Level == level);
            quests.Refresh();
            screen.Step(2);
            var feat = quests.achievementPrefab.Shown.Single(static row => row.uitype == UITYPE.UI_PvpMain);
            Assert.True(feat.goBN.Node.ActiveInTree);
            return feat.goBN.Node.AllBelow<Image>().First().Look;
        }
    }

    [Fact]
    public void Whoever_is_to_train_skills_is_led_to_somebody_who_can_still_learn()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Teacher", new HeroModule());
        var heroes = DataManager.Instance.heroTeamData.havaHeroList;
        client.OnServer("train 5 1 1");
        // Heroes and their levels can arrive in several updates, so this waits until there are two
        // heroes and none is below level 5. With one hero there would be nobody else to be led to.
        while (heroes.Count < 2 || heroes.Values.Any(static hero => hero.heroLevel < 5))
            client.Expect(UEvents.HeroInfoUpdateEvent);
        var page = screen.Windows.Open<UI_HeroInfo>()!;
        screen.Step(2);
        var strongest = page.mHeroinfodata!;
        // Raising each skill to the hero's own level leaves this hero nothing to learn. It happens
        // only in the client's data, and the keys are copied first because the loop writes to the
        // collection that they come from.
        foreach (var skill in strongest.mSkillList.Keys.ToList())
            strongest.mSkillList[skill] = strongest.heroLevel;
        screen.Windows.CloseUI(UITYPE.UI_HeroInfo);

        // The tab is chosen in the callback given to Open, so the achievements are in place by the
        // time the rows are looked up.
        var quests = screen.Windows.Open<UI_DailyTaskProgress>(static panel => panel.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.Achievement))!;
        screen.Step(2);
        // The type of a training achievement is the daily type TrainSkill shifted by the value of
        // Weekly, hence the sum of two enum members.
        quests.achievementPrefab.Shown.Single(static row => GameTables.Current.Assignment.GetElement(row.taskId)!.AssignmentType == (int)(EDailyTaskType.TrainSkill + (int)EDailyTaskType.Weekly)).GoBn();
        screen.Step(2);
        // The page was closed above and is still the same object when GoBn opens it again, so the
        // old reference shows the new hero.
        Assert.True(page.skillTogle.IsOn);
        Assert.NotEqual(strongest.heroId, page.mHeroinfodata!.heroId);
    }

    [Fact]
    public void Patrons_find_their_feats_right_after_the_first_purchase()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Patron");
        var quests = screen.Windows.Open<UI_DailyTaskProgress>()!;
        screen.Step(2);
        Assert.False(quests.payAchievementToggle.Node.Active);
        client.OnServer("pay 1");
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.TotalPayScore > 0);
        // No frame is stepped after the event, so the toggle has to appear while the event is
        // being handled.
        Assert.True(quests.payAchievementToggle.Node.Active);
    }

    [Fact]
    public void Whoever_waits_at_the_end_of_a_road_is_on_show_though_the_answer_was_lost()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Gambler");
        var (week, passes) = (screen.Windows.Open<UI_SevenLoginTask>()!, screen.Windows.Open<UI_QualificationsSystem>()!);
        screen.Step(2);
        var avatar = AClientApis.myAvatar!;
        // The hero differs from both heroes that are on show now, so the names below can only
        // match if both windows have changed.
        var hero = GameTables.Current.HeroBase.First(row => row.Enable == 1 && row.Id != avatar.SevenDayHero && row.Id != avatar.DoubleTaskHero);
        // Each parameter is pushed and awaited by itself. No reward is claimed on the way, so the
        // windows have to follow the plain resource update.
        foreach (var name in new[] { ParamNameDefs.SevenDayHero, ParamNameDefs.DoubleTaskHero })
        {
            client.OnServer($"push {name} {hero.Id}");
            client.Expect(UEvents.ResourcesUpdateEvent, _ => avatar.GetIntParamValue(name) == hero.Id);
        }

        Assert.Equal(LanguageManager.GetValue(hero.NameKey), week.heroNameText.Text);
        Assert.Equal(LanguageManager.GetValue(hero.NameKey), passes.heroNameText.Text);
    }

    [Fact]
    public void Whoever_clicks_gifts_away_agrees_to_no_hero_by_that()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Hasty");
        client.OnServer($"give {InitValueDefs.ID_LoginTaskScore} 300");
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.LoginScore >= 300);
        screen.Windows.Open<UI_SevenLoginTask>();
        screen.Step(2);
        // The gifts are asked for without a tap, and five answers have to be in before the
        // clicking starts.
        for (var gifts = 0; gifts < 5; gifts++)
            client.Expect(UEvents.CmdReceiveLoginTaskReward);
        screen.Step(2);

        // Where the question about the hero has its first answer.
        screen.Stage.Pointer.Move(new(570, 355));
        // Ten hasty clicks fall where the question's first answer will be. If the question opened
        // between them, the next click would agree to the hero unread.
        for (var clicks = 0; clicks < 10; clicks++)
        {
            screen.ClickHere();
            Assert.False(screen.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        }

        // The question is only put off: once the clicks have stopped, it has to be open within 60
        // frames.
        screen.Step(60);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void The_crown_gives_way_when_a_new_month_begins_all_passes_anew()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Climber");
        // All the step IDs joined by commas mark every pass as climbed to its end, which brings up
        // the text in the summary.
        Claim(string.Join(',', GameTables.Current.DoubleTaskRewards.Select(static step => step.ID)));
        var passes = screen.Windows.Open<UI_QualificationsSystem>()!;
        screen.Step(2);
        passes.summaryButton.Click();
        Assert.True(passes.qualificationsItem.Shown.First().showContentText.Node.ActiveInTree);

        // The list "0" takes the place of the earlier one, as at the start of a month, while the
        // window stays open.
        Claim("0");
        screen.Step(2);
        Assert.False(passes.qualificationsItem.Shown.First().showContentText.Node.ActiveInTree);

        // Waits for the exact string, so a resource update about something else does not end the
        // wait early.
        void Claim(string steps)
        {
            client.OnServer($"push {ParamNameDefs.ReceivedDoubleTaskRewards} {steps}");
            client.Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.GetStringParamValue(ParamNameDefs.ReceivedDoubleTaskRewards) == steps);
        }
    }

    [Fact]
    public void Whoever_has_climbed_far_finds_the_next_gift_of_a_pass_in_sight()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Climber");
        var ladder = GameTables.Current.DoubleTaskRewards.Where(static step => step.PayType == (int)EPaymentType.DoubleTask2).ToList();
        // All steps but the last two count as taken, so the next gift lies far down the ladder, at
        // ladder[^2]. The score given below is just what this step needs.
        var (taken, next) = (string.Join(',', ladder.SkipLast(2).Select(static step => step.ID)), ladder[^2]);
        client.OnServer($"push {ParamNameDefs.ReceivedDoubleTaskRewards} {taken}");
        client.OnServer($"give {next.NeedScoreType} {next.NeedScoreCount}");
        client.Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.CanClaim(next));
        var passes = screen.Windows.Open<UI_QualificationsSystem>()!;
        screen.Step(2);
        passes.pveButton.Click();
        screen.Step(2);

        // Single holds only if one receive button is active, so the last step must still be out of
        // reach. The button's world position is then turned into the view's own coordinates to see
        // whether it lies inside.
        var (view, gift) = (passes.stepScroll.Node.Rect!, passes.qualificationsItem.Shown.Single(static row => row.receiveButton.Node.ActiveInTree).receiveButton.Node.WorldPosition);
        Assert.True(view.Holds(view.ToLocal(new(gift.X, gift.Y))));
    }
}
