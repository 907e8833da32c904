/*
 * Holds the common part of a reward row; the setters for each subject build on it. A setter stores
 * itself in showAgain, calls Show to reset the row, then adds target, claim, progress and rewards,
 * and ends with SetBnState, which sets buttons and colours from the result. The row keeps no copy
 * of its progress: a refresh, a claim and a stamp all run showAgain to read the present state
 * again.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>What a row of <see cref="DailyTaskPrefab"/> is about.</summary>
public enum TaskRowKind
{
    None = 0, DailyTask = 1, Achievement = 2, Mail = 3, FriendGifts = 4, DailyBox = 5,
    WeeklyTask = 6, WeeklyBox = 7, GuildTask = 8, GuildSummary = 9, PayAchievement = 10,
}

/// <summary>A row that pays: a task, an achievement, a letter, or the chest for many tasks. Its rules also serve the red dots.</summary>
public sealed partial class DailyTaskPrefab : LayoutScript
{
    const float StampSeconds = 0.12f;

    /// <summary>
    /// Repeats the last setter with the same arguments. It starts as an empty action, so a row that
    /// was not filled yet can be refreshed without a null check.
    /// </summary>
    Action showAgain = static () => { };
    /// <summary>
    /// What a claim sends. Null on rows that have nothing to collect, such as guild tasks.
    /// </summary>
    Action? claim;

    public TaskRowKind taskType { get; private set; }
    public TaskState taskState { get; private set; } = TaskState.Go;
    public int taskId { get; private set; }

    /// <summary>Where the task is done.</summary>
    public UITYPE uitype { get; private set; }
    public int uiTypeParameter { get; private set; }
    public IReadOnlyList<ItemInfo> rewards { get; private set; } = [];

    /// <summary>The panel that the row stands on.</summary>
    public UIBase? Home { get; set; }

    /// <summary>
    /// These rows add up other tasks: they have no button that leads away, keep their own
    /// background and are not part of claiming all.
    /// </summary>
    bool IsBox => taskType is TaskRowKind.DailyBox or TaskRowKind.WeeklyBox or TaskRowKind.GuildSummary;

    /// <summary>
    /// Without a table row or an avatar the state is Go, so nothing can be claimed.
    /// </summary>
    public static TaskState GetTaskState(ZOR_Data_DailyTask? row, GCDailyTaskInfo? record) =>
        row is null ? TaskState.Go : AClientApis.myAvatar?.GetTaskState(row, record) ?? TaskState.Go;

    public static TaskState GetTaskState(ZOR_Data_Assignment? row, GCAssignmentInfo? record) =>
        row is null ? TaskState.Go : AClientApis.myAvatar?.GetTaskState(row, record, HeroLevel) ?? TaskState.Go;

    /// <summary>
    /// A hero that the player does not have counts as level 0.
    /// </summary>
    static int HeroLevel(int id) => DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(id)?.heroLevel ?? 0;

    protected override void Created()
    {
        completedBN.Clicked = CompleteBn;
        goBN.Clicked = GoBn;
        listButton.Clicked = AssignmentList;
    }

    /// <summary>Shows what has changed about the same thing since.</summary>
    public void OnEnableUpdate() => showAgain();

    public void CompleteBn()
    {
        // On the task panel the button of an ordinary row claims everything at once; a chest, or a
        // row on another panel, claims only itself.
        if (Home is UI_DailyTaskProgress tasks && !IsBox)
            tasks.ClaimAll();
        else
            Claim();
    }

    /// <summary>Takes what the row pays, if it does.</summary>
    public void Claim()
    {
        // Time may have ended what the row still offers.
        showAgain();
        if (taskState == TaskState.Clam)
            claim?.Invoke();
    }

    public void GoBn()
    {
        // A task whose target is the daily task screen only changes the tab, as the player is on
        // that panel already.
        if (Home is UI_DailyTaskProgress tasks && uitype == UITYPE.UI_DailyTask)
            tasks.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.DailyTask);
        else if (Home is not null)
            GameCommon.GoTo(Home, uitype, uiTypeParameter);
    }

    /// <summary>The stamp comes down on what was just claimed.</summary>
    public void Stamp()
    {
        // Must run before the stamp is shown, since SetBnState hides it unless the state is
        // Finish.
        showAgain();
        finishImage.Node.Active = true;
        finishImage.Node.Spring(2, StampSeconds);
    }

    void Show(TaskRowKind kind, int id, TaskState state, string name, string description)
    {
        (taskType, taskId, taskState) = (kind, id, state);
        (taskName.Text, taskDes.Text) = (name, description);
        (uitype, uiTypeParameter, claim) = (UITYPE.NONE, 0, null);
        // Rows are used again for other subjects, so the optional parts are hidden here, and a
        // setter turns on what it needs afterwards.
        listButton.Node.Active = time.Node.Active = dailyRewardTime.Node.Active = notItemText.Node.Active = false;
    }

    void ShowProgress(int done, int needed, string? text = null)
    {
        // The bar stops at full while the text does not: 7 of 5 fills the bar and still reads 7/5.
        // A need of 0 gives a full bar.
        slider.Value = needed > 0 ? Math.Min(done / (float)needed, 1) : 1;
        scheduleText.Text = text ?? $"{GameCommon.Count(done)}/{GameCommon.Count(needed)}";
    }

    void ShowRewards(IReadOnlyList<ItemInfo> items)
    {
        rewards = items;
        reward.Fill(items);
        scrollView.Node.Active = items.Count > 0;
        scrollView.ToStart();
    }

    /// <summary>
    /// Call it last: it reads taskType, taskState and uitype, and with an older uitype the button
    /// that leads away would be wrong.
    /// </summary>
    void SetBnState()
    {
        var isOver = taskState is TaskState.Finish or TaskState.Lock;
        completedBN.Node.Active = taskState == TaskState.Clam;
        goBN.Node.Active = taskState == TaskState.Go && !IsBox && uitype != UITYPE.NONE;
        GameCommon.ShowOpen(goBN, GameCommon.FunctionuiIsOpen(uitype));
        finishImage.Node.Active = taskState == TaskState.Finish;
        lockBn.Node.Active = taskState == TaskState.Lock;
        sliderGo.Active = taskState == TaskState.Go;
        scrollView.Node.IsGrey = isOver;

        // A chest keeps its night sky.
        if (!IsBox)
            GameCommon.SetSprite(backImage, isOver ? "ui/card-done" : taskState == TaskState.Clam ? "ui/card-ready" : "ui/card");
    }
}
