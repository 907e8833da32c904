/*
 * Fills a row with a daily or weekly task, or with an achievement from a chain. The setters fetch
 * the avatar's record, derive state and progress from it, and set the target screen and the claim
 * after the shared Show has cleared them. Ordinary and paid achievements share ShowAchievement and
 * differ in kind and in how progress is written. After a claim, SetSwitchEffectState can replace
 * an achievement by its successor.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>Tasks of the day and of the week, and achievements.</summary>
public sealed partial class DailyTaskPrefab
{
    const int PaidKind = 2;
    const float SwitchSeconds = 0.6f;

    /// <summary>
    /// Remembers the achievement on show, so that AssignmentList can open its chain.
    /// </summary>
    ZOR_Data_Assignment? assignmentData;

    public void SetTaskInfo(ZOR_Data_DailyTask row)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        showAgain = () => SetTaskInfo(row);
        var record = avatar.OnGetDailyTask(row.ID);
        Show(row.TaskType == 1 ? TaskRowKind.WeeklyTask : TaskRowKind.DailyTask, row.ID, GetTaskState(row, record),
            LanguageManager.GetValue(row.TaskName), GameCommon.Format(row.desc, row.count));
        (uitype, uiTypeParameter, claim) = (TABLE.IsInvalid(row.UIType) ? UITYPE.NONE : (UITYPE)row.UIType, row.UITypeParameter, () => AClientApis.OnDailyTaskReward(row.ID));
        ShowProgress(record?.dailyTaskArg ?? 0, row.count);
        // The raid ticket task takes its number of items from the avatar's VIP data instead of the
        // table.
        ShowRewards(GameCommon.RewardsOf(row.exp, row.coins,
            row.ID == (int)EDailyTaskType.RaidTickets ? [new(InitValueDefs.RushLevelItem, avatar.vipData.raidTickets)] : row.itemRewards));
        // While the energy bottle cannot be claimed, the row counts down, and at the end showAgain
        // works out the state anew. This must come after Show, which hides the time.
        if (row.ID == (int)EDailyTaskType.EnergyBottle && taskState != TaskState.Clam)
        {
            time.Node.Active = true;
            Countdown.Start(time, () => avatar.LastDailyEnergyBottleSecond, ended: showAgain);
        }

        SetBnState();
    }

    public void SetTaskInfo(ZOR_Data_Assignment row) => ShowAchievement(row, TaskRowKind.Achievement);

    /// <summary>The achievements of those who have paid for something tell their progress in percent.</summary>
    public void SetPayTaskInfo(ZOR_Data_Assignment row) => ShowAchievement(row, TaskRowKind.PayAchievement);

    /// <summary>
    /// The target comes from PlaceOf: the main map for the account level chain, the screen of the
    /// daily task that matches the chain's type, or else the hero team.
    /// </summary>
    void ShowAchievement(ZOR_Data_Assignment row, TaskRowKind kind)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        showAgain = () => ShowAchievement(row, kind);
        assignmentData = row;
        var record = avatar.OnGetAssignment(row.ID);
        Show(kind, row.ID, GetTaskState(row, record), LanguageManager.GetValue(row.Name), LanguageManager.GetValue(row.desc));
        ((uitype, uiTypeParameter), claim) = (PlaceOf(row), () => AClientApis.OnAssignmentReceiveRewards(row.ID));
        var (done, needed) = avatar.GetProgress(row, record, HeroLevel);
        // 50 of 200 gives "25.00%", more than needed stays at 100, and a need of 0 counts as
        // complete, which also avoids dividing by zero. For other achievements null lets
        // ShowProgress write done and needed.
        ShowProgress(done, needed, kind == TaskRowKind.PayAchievement ? FormattableString.Invariant($"{(needed > 0 ? Math.Min(100, done * 100f / needed) : 100):0.00}%") : null);
        ShowRewards(RewardsOf(row));
        // The chain can be opened only while this row is not claimable and an unclaimed
        // achievement of the same chain exists.
        listButton.Node.Active = taskState != TaskState.Clam && GameCommon.Unclaimed(row.Type).Any(other => other.AssignmentType == row.AssignmentType);
        SetBnState();
    }

    /// <summary>Most achievements count what the tasks of the day ask for as well; the others are about heroes.</summary>
    static (UITYPE Screen, int Page) PlaceOf(ZOR_Data_Assignment row) => row.AssignmentType == TaskRules.AccountLevelChain ? (UITYPE.UI_PveMainMap, 0)
        : GameTables.Current.DailyTask.GetElement(row.AssignmentType - (int)EDailyTaskType.Weekly) is { UIType: var place } task && !TABLE.IsInvalid(place) ? ((UITYPE)place, task.UITypeParameter)
        : (UITYPE.UI_HeroTeam, 0);

    /// <summary>
    /// The money is put in front of the table's items as one more pair of item and count.
    /// </summary>
    internal static List<Shared.Net.Packets.ItemInfo> RewardsOf(ZOR_Data_Assignment row) =>
        GameCommon.RewardsOf(row.RewardExp, row.RewardCoins, [new(InitValueDefs.ID_MONEY, row.RewardMoney), .. row.RewardItem]);

    /// <summary>Shines for a moment and then shows what follows in the chain.</summary>
    public void SetSwitchEffectState(ZOR_Data_Assignment next)
    {
        (claim, switchEffect.Node.Active) = (null, true);
        // The old achievement stays in place while the effect shines; its successor is filled in
        // only after 0.6 seconds.
        After(SwitchSeconds, () =>
        {
            switchEffect.Node.Active = false;
            ShowAchievement(next, next.Type == PaidKind ? TaskRowKind.PayAchievement : TaskRowKind.Achievement);
            // What is not done yet makes way: the next tap on the same spot claims instead of leading away.
            if (taskState != TaskState.Clam)
                Home?.Refresh();
        });
    }

    /// <summary>What follows in the chain.</summary>
    public void AssignmentList()
    {
        if (assignmentData is { } row)
            UIManager.Instance.Open<UI_AssignmentList>(panel => panel.SetData(row.Type, row.ID));
    }
}
