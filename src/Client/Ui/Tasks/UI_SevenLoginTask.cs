using Client.Api;
using Engine.Motion;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The first seven days: small tasks for each, points for all of them, and a hero at the end of the road.</summary>
[Panel(UITYPE.UI_SevenLoginTask, "Game/UI/SevenLoginTask/UI_SevenLoginTask", Bar = PanelBar.Standard)]
public sealed partial class UI_SevenLoginTask : HeroRoadPanel<ZOR_Data_LoginTasks>
{
    readonly HashSet<UI_SevenIntegralItem> offered = [];
    int curSelectDay;

    private protected override HeroOffer NewOffer() => new(heroNameText, heroObejct.Node, AClientApis.OnRefreshSevenDayHero);

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        randomHeroButton.Clicked = offer.Exchange;
        foreach (var (place, button) in new[] { oneDayButton, twoDayButton, threeDayButton, fourDayButton, fiveDayButton, sixDayButton, sevenDayButton }.Index())
            button.Clicked = () => SwitchDayTask(place + 1);
        foreach (var (gift, row) in integralItems.Zip(ScoreRewards()))
            gift.SetData(row, Claim);
        if (curSelectDay == 0)
            curSelectDay = Math.Clamp(AClientApis.myAvatar?.CreatedDay ?? 1, 1, dayButtonImages.Length);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdReceiveLoginTaskReward>(answer => OnAnswer(answer.bSuccess, RewardsOf));
        Listen<CmdRefreshSevenDayHero>(_ => offer.Forget());

        // They come anew with each day, which opens the next page here.
        Listen<DailyTasksEvent>(_ => Refresh());
        offered.Clear();
    }

    public override void Refresh()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        for (var i = 0; i < dayButtonImages.Length; i++)
            (dayButtonImages[i].Node.Active, dayButtonLockImage[i].Node.Active) = (i + 1 == curSelectDay, avatar.CreatedDay < i + 1);
        taskItem.Fill([.. GameTables.Current.LoginTasks.Where(task => task.Day == curSelectDay && !task.IsScoreReward).OrderByDescending(task => WeightOf(avatar.GetTaskState(task)))],
            (row, task) => row.SetData(task, this, Claim));

        // Whoever went elsewhere to do one comes back to a list that begins with it.
        if (!Node.ActiveInTree && taskItem.Shown.Any(static row => row.mytaskState == TaskState.Clam))
            taskScroll.ToStart();
        remainingTimeText.Text = GameCommon.Format("SevenLoginTask_SurplusTime", Math.Max(GameTables.Current.LastLoginTaskDay - avatar.CreatedDay, 0));
        if (offer.Show(avatar.SevenDayHero))
            integralItems[^1].SetLastReward(avatar.SevenDayHero);
        RefreshScoreReward(avatar);
    }

    internal override Action WayBack()
    {
        var day = curSelectDay;
        return () => UIManager.Instance.Open<UI_SevenLoginTask>(panel => panel.curSelectDay = day);
    }

    void SwitchDayTask(int day)
    {
        curSelectDay = day;
        Refresh();
        taskScroll.ToStart();
    }

    static IEnumerable<ZOR_Data_LoginTasks> ScoreRewards() => GameTables.Current.LoginTasks.Where(static task => task.IsScoreReward);

    /// <summary>What can be taken stands above what can be done.</summary>
    static int WeightOf(TaskState state) => state switch { TaskState.Clam => 5, TaskState.Go => 4, TaskState.Lock => 2, _ => 1 };

    /// <summary>Points pay by themselves, and for the hero the player is asked: once with each visit. What was refused then waits for a tap.</summary>
    void RefreshScoreReward(AAvatarClient avatar)
    {
        totalIntegralText.Text = GameCommon.Count(avatar.LoginScore);
        integralSlider.Value = avatar.LoginScore / (float)Math.Max(ScoreRewards().Select(static row => row.NeedScore).DefaultIfEmpty().Max(), 1);
        foreach (var gift in integralItems)
        {
            gift.RefreshScoreInfo();
            if (gift.mytaskState == TaskState.Clam && offered.Add(gift))
                Run(Offer(gift));
        }

        randomHeroButton.Node.Active = integralItems[^1].mytaskState != TaskState.Finish;
    }

    /// <summary>Other gifts join those on show, but nobody should have to answer a question meanwhile.</summary>
    IEnumerator<Wait> Offer(UI_SevenIntegralItem gift)
    {
        if (gift.islastReward)
            yield return Wait.Until(() => !IsCelebrating && Stage.Pointer.IsCalm);
        gift.ReceiveEvent();
    }

    void Claim(ZOR_Data_LoginTasks task) => Ask(task, () => AClientApis.OnReceiveLoginTaskReward(task.ID));

    static IEnumerable<Int2> RewardsOf(ZOR_Data_LoginTasks task) => task.Rewards.Length > 0
        ? task.Rewards.Where(static reward => reward.field1 != InitValueDefs.ID_LoginTaskScore)
        : [new Int2(AClientApis.myAvatar!.SevenDayHero, 1)];
}
