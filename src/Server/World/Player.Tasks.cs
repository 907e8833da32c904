using Server.Commands;
using Shared.Model;
using Shared.Tables;

namespace Server.World;

// What a player does, as tasks and achievements count it.
public sealed partial class Player
{
    // The tasks of the first seven days read these.
    static readonly Dictionary<EDailyTaskType, string> Counters = new()
    {
        [EDailyTaskType.WinStage] = ParamNameDefs.LPVECount,
        [EDailyTaskType.UsePotion] = ParamNameDefs.LUsePoisonCount,
        [EDailyTaskType.FightArena] = ParamNameDefs.LArenaCount,
        [EDailyTaskType.DrawHero] = ParamNameDefs.LCouponCount,
        [EDailyTaskType.TrainSkill] = ParamNameDefs.LHeroSkillUpCount,
        [EDailyTaskType.Forge] = ParamNameDefs.LMultiPlusCount,
        [EDailyTaskType.GiveFriend] = ParamNameDefs.LGiftCount,
        [EDailyTaskType.RaiseClass] = ParamNameDefs.LHeroUpgradeCount,
        [EDailyTaskType.RaiseStar] = ParamNameDefs.LStarUpCount,
    };

    // So do the golden tasks of the passes, each month anew.
    static readonly Dictionary<EDailyTaskType, string> MonthlyCounters = new()
    {
        [EDailyTaskType.FightArena] = ParamNameDefs.DoubleTaskPVPNumber,
        [EDailyTaskType.Forge] = ParamNameDefs.DoubleTaskForgeLvl,
        [EDailyTaskType.DrawHero] = ParamNameDefs.DoubleTaskPullNumber,
        [EDailyTaskType.ClaimDailyBox] = ParamNameDefs.DoubleTaskDailyTask,
        [EDailyTaskType.GiveFriend] = ParamNameDefs.DoubleTaskFriendGifts,
        [EDailyTaskType.RaiseStar] = ParamNameDefs.DoubleTaskStarLvl,
        [EDailyTaskType.RaiseClass] = ParamNameDefs.DoubleTaskHeroLvl,
    };

    readonly List<(EDailyTaskType Deed, int Times)> deeds = [];

    /// <summary>What was counted since the last call; the player's guild counts it too.</summary>
    internal List<(EDailyTaskType Deed, int Times)> TakeDeeds()
    {
        if (deeds.Count == 0)
            return [];
        List<(EDailyTaskType, int)> taken = [.. deeds];
        deeds.Clear();
        return taken;
    }

    /// <summary>Takes note of something that tasks may ask for.</summary>
    public void Count(EDailyTaskType deed, int times = 1)
    {
        if (Avatar.CurGuildID.Length > 0)
            deeds.Add((deed, times));
        var kind = (int)(deed + (int)EDailyTaskType.Weekly);
        foreach (var id in new[] { (int)deed, kind })
            if (DailyTasks[id] is { } task)
            {
                task.dailyTaskArg += times;
                DailyTasks.Put(task);
            }

        foreach (var row in rules.Items.OnGetTypedAssignment(kind))
            if (Assignments[row.ID] is { receivedRewards: false } assignment)
            {
                assignment.arg1 += times;
                Assignments.Put(assignment);
            }

        if (Counters.TryGetValue(deed, out var counter))
            Avatar.AddParamValue(counter, times, true);
        if (MonthlyCounters.TryGetValue(deed, out var monthly))
        {
            Avatar.AddParamValue(monthly, times, true);
            PayGoldenTasks();
        }
    }

    /// <summary>Points for what was done this month, for those who have bought the pass.</summary>
    public void PayGoldenTasks()
    {
        foreach (var task in Tables.DoubleTasks.Where(task => !Avatar.CheckDoubleTaskCompleted(task.ID)
            && Avatar.IfPayTypeBought(task.PassIn(Tables)) && Avatar.GetIntParamValue(task.ParamName) >= task.Count))
        {
            Avatar.AddDoubleTaskCompleted(task.ID);
            foreach (var points in task.Rewards)
                this.AddPassPoints(points.field1, points.field2);
        }
    }

    /// <summary>
    /// The client can claim only what it has a record of; raid tickets only while it has none. What is done before a task is
    /// offered counts for it too.
    /// </summary>
    public void OpenTasks()
    {
        foreach (var task in Tables.DailyTask.Where(task => task.ID != (int)EDailyTaskType.RaidTickets && DailyTasks[task.ID] is null))
            DailyTasks.Put(new() { dailyTaskID = task.ID });
        foreach (var row in Tables.Assignment.Where(row => Assignments[row.ID] is null))
            Assignments.Put(new() { assignmentID = row.ID });
        FinishCalls();
        EarnFrames();
    }

    /// <summary>Most heroes come by boat. Once all are here nobody is left to call with keepsakes, and the feats that ask for it are done.</summary>
    void FinishCalls()
    {
        if (!Tables.HeroBase.All(hero => hero.Enable != 1 || Heroes.ContainsKey(hero.Id)))
            return;
        foreach (var row in rules.Items.OnGetTypedAssignment((int)(EDailyTaskType.CallHero + (int)EDailyTaskType.Weekly)))
            if (Assignments[row.ID] is { receivedRewards: false } feat && feat.arg1 < row.argumentCount)
            {
                feat.arg1 = row.argumentCount;
                Assignments.Put(feat);
            }
    }

    /// <summary>Some feats bring a frame for the portrait as well.</summary>
    public void EarnFrames()
    {
        const int earnedFrames = 1;
        var row = Tables.CommonArguments.GetElement(earnedFrames);
        foreach (var (feat, frame) in (row?.Values ?? []).Zip(row?.strValues ?? []))
            if (Assignments[feat] is { receivedRewards: true })
                Avatar.OnUnlockHeadBorder(frame);
    }

    public TaskState StateOf(ZOR_Data_Assignment row) => Avatar.GetTaskState(row, Assignments[row.ID], hero => Heroes.GetValueOrDefault(hero)?.Level ?? 0);
}
