/*
 * Pins down how tasks, achievements and guild tasks are judged as Go, Clam or Finish, and how the
 * task windows lead on and claim gifts. The state cases hand made-up rows straight to
 * DailyTaskPrefab; the others open windows in the TestGame and advance it with Step or Until,
 * while dispatched events play the server's answers. The avatar is reached through a static, so
 * the game must be started and logged in before a case touches it.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Tasks;
using Engine.Ui;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class TaskStateTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so LogIn meets a game that has started.
    /// xUnit makes a new instance for each case, which gives each its own game.
    /// </summary>
    readonly TestGame game = new TestGame().Start();

    public TaskStateTests() => TestGame.LogIn("7");

    public void Dispose() => game.Dispose();

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>
    /// A null done passes no progress at all, which counts like 0: with 3 needed that is Go, with 0
    /// needed it is already Clam. 3 of 3 stays Clam until the reward is received.
    /// </summary>
    [Theory]
    [InlineData(7, 3, null, false, TaskState.Go)]
    [InlineData(7, 0, null, false, TaskState.Clam)]
    [InlineData(7, 3, 2, false, TaskState.Go)]
    [InlineData(7, 3, 3, false, TaskState.Clam)]
    [InlineData(7, 3, 3, true, TaskState.Finish)]
    // Raid tickets are a gift: nothing has to be done for them.
    [InlineData(10, 5, null, false, TaskState.Clam)]
    [InlineData(10, 5, 0, false, TaskState.Finish)]
    public void Daily_task(int id, int count, int? done, bool isReceived, TaskState expected) =>
        Assert.Equal(expected, DailyTaskPrefab.GetTaskState(
            new ZOR_Data_DailyTask { ID = id, count = count },
            done is { } progress ? new GCDailyTaskInfo { dailyTaskArg = progress, bRewardReceived = isReceived } : null));

    /// <summary>
    /// The needed number goes into both argumentCount and neededAccountLevel, so a case holds
    /// whichever of them its chain reads.
    /// </summary>
    [Theory]
    [InlineData(1, 5, 5, TaskState.Clam)]
    [InlineData(1, 5, 4, TaskState.Go)]
    // The hero whose level counts is not owned.
    [InlineData(3, 1, 99, TaskState.Go)]
    public void Achievement(int chain, int needed, int done, TaskState expected) =>
        Assert.Equal(expected, DailyTaskPrefab.GetTaskState(
            new ZOR_Data_Assignment { AssignmentType = chain, argumentID = 10003, argumentCount = needed, neededAccountLevel = needed },
            new GCAssignmentInfo { arg1 = done }));

    [Fact]
    public void Guild_tasks_count_what_all_members_did()
    {
        var task = new ZOR_Data_GuildWeeklyTask { ID = 2, DifficultlyCounts = [10, 20] };
        Assert.Equal(0, DailyTaskPrefab.GetGuildTaskCompleteTotalCount(task));

        Avatar.SetParamValue(ParamNameDefs.CurGuildID, "g1", false);
        // The progress is a comma-separated list in which task ID 2 takes the second entry, and
        // difficulty 1 picks the second count, 20. So 19 is one short, although it is past the
        // first count, 10.
        Avatar.myGuildInfo = new GCGuildInfo { weeklyTaskProcess = "4,19", thisWeekDiffculty = 1 };
        Assert.Equal(TaskState.Go, DailyTaskPrefab.GetGuildTaskState(task));

        Avatar.myGuildInfo.weeklyTaskProcess = "4,20";
        Assert.Equal(TaskState.Finish, DailyTaskPrefab.GetGuildTaskState(task));
        // A task ID beyond the two entries gives 0 and does not throw.
        Assert.Equal(0, DailyTaskPrefab.GetGuildTaskProcess(3));
    }

    [Fact]
    public void A_task_about_heroes_leads_to_the_page_that_it_names()
    {
        Avatar.Level = 2;
        UIManager.Instance.OpenUIWindow(UITYPE.UI_DailyTask);
        game.Step(2);
        var row = UIManager.Instance.GetUIScript<UI_DailyTaskProgress>()!.dailyTaskPrefab.Shown.First();
        row.SetTaskInfo(new ZOR_Data_DailyTask { ID = 7, count = 3, UIType = (int)UITYPE.UI_HeroInfo, UITypeParameter = (int)HeroPage.StarUp });
        row.GoBn();
        Assert.Equal(HeroPage.StarUp, UIManager.Instance.GetUIScript<UI_HeroInfo>()!.page);
    }

    /// <summary>What the first week's points have earned is asked for by itself, but only once.</summary>
    [Fact]
    public void A_refused_gift_waits_for_a_tap()
    {
        var requests = 0;
        // An attempt to claim surfaces here as ServerDisconnectedEvent, so counting that event
        // counts the requests.
        using var counting = UEventListener.Instance.Listen(UEvents.ServerDisconnectedEvent, _ => requests++);
        var gift = GameTables.Current.LoginTasks.First(static task => task.IsScoreReward);
        Avatar.SetParamValue(ParamNameDefs.LoginScore, gift.NeedScore, false);
        UIManager.Instance.OpenUIWindow(UITYPE.UI_SevenLoginTask);
        game.Until(() => requests == 1);
        // Each refusal gets two frames, in which a window that asked again by itself would raise
        // the count to 2.
        for (var refusals = 0; refusals < 3; refusals++)
        {
            UEventListener.Instance.DispatchEvent(UEvents.CmdReceiveLoginTaskReward, false);
            game.Step(2);
        }

        Assert.Equal(1, requests);
        UIManager.Instance.GetUIScript<UI_SevenLoginTask>()!.integralItems[0].ReceiveEvent();
        game.Until(() => requests == 2);
    }

    /// <summary>The hero at the end of the first week may have been summoned meanwhile.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_hero_who_was_here_already_is_shown_as_the_keepsakes_that_come_instead(bool wasHere)
    {
        const int hero = 10101;
        DataManager.Instance.heroTeamData.AddHero(hero);
        // The hero is on the team in both cases; only the entry in Strangers makes the difference
        // between a new hero and one who turns into fragments.
        if (!wasHere)
            DataManager.Instance.heroTeamData.Strangers.Add(hero);
        Avatar.SevenDayHero = hero;
        var gifts = GameTables.Current.LoginTasks.Where(static task => task.IsScoreReward).ToList();
        // With the gifts before it marked as received, the last one is left alone to be claimed
        // once the score reaches its NeedScore.
        foreach (var gift in gifts.SkipLast(1))
            Avatar.AddLoginTaskRewardReceived(gift.ID);
        Avatar.SetParamValue(ParamNameDefs.LoginScore, gifts[^1].NeedScore, false);

        UIManager.Instance.OpenUIWindow(UITYPE.UI_SevenLoginTask);
        game.Until(static () => UIManager.Instance.GetShown<UI_SecondConfirm>() is not null);
        UIManager.Instance.GetShown<UI_SecondConfirm>()!.Node.AllBelow<Button>(inactiveToo: false).First().Clicked!();
        UEventListener.Instance.DispatchEvent(UEvents.CmdReceiveLoginTaskReward, true);
        game.Until(static () => UIManager.Instance.GetShown<UI_GetAwardProcessors>() is not null);

        var shown = Assert.Single(UIManager.Instance.GetShown<UI_GetAwardProcessors>()!.grid.AllBelow<UI_GetAwardPrefab>());
        Assert.Equal(wasHere ? GameTables.Current.HeroBase.GetElement(hero)!.HeroFragmentId : hero, shown.item.tableId);
    }
}
