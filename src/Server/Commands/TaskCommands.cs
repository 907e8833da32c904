/*
 * Pays out what a player has earned through daily tasks, task boxes, assignments and star chests.
 * Register ties the four requests to handlers that look up the row or box named by the request and
 * hand it to the Claim overload for its type. A Claim tests whether the reward is due, marks it as
 * taken in the player's records and then grants it; when a test fails it returns false and grants
 * nothing. CloseFestival shares Open with the chest claim, so a chest counts as taken whichever
 * way it is paid.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.Commands;

/// <summary>What waits for those who have done something: tasks, the boxes for many of them, achievements and the stars of a chapter.</summary>
static class TaskCommands
{
    public static void Register(CommandTable on)
    {
        on.On<CGDailyTaskRewardRequest, GCDailyTaskRewardResult>((player, request, answer) =>
        {
            answer.iRewardID = request.iRewardID;
            // An unknown id yields null, fails the pattern and is answered like a claim that was
            // refused.
            answer.eResult = player.Tables.DailyTask.GetElement(request.iRewardID) is { } task && Claim(player, task)
                ? GCDailyTaskRewardResult.EDTRewardResult.Success
                : GCDailyTaskRewardResult.EDTRewardResult.Failed;
        });
        // The task type serves as an index into the boxes, and ElementAtOrDefault keeps one
        // outside the list from throwing.
        on.On<CGReceiveDailyTasksRewardRequest, GCReceiveDailyTasksRewardResult>((player, request, answer) =>
            answer.eResult = TaskRules.Boxes.ElementAtOrDefault(request.taskType) is { } box && Claim(player, box)
                ? GCReceiveDailyTasksRewardResult.EResult.Success
                : GCReceiveDailyTasksRewardResult.EResult.Failed);
        on.On<CGAssignmentReceiveRewardsRequest, GCAssignmentReceiveRewardsResult>((player, request, answer) =>
        {
            answer.assignmentID = request.assignmentID;
            answer.bSuccess = player.Tables.Assignment.GetElement(request.assignmentID) is { } row && Claim(player, row);
        });
        on.On<CGReceivePVEStarRewardRequest, GCReceivePVEStarRewardResult>((player, request, answer) =>
            answer.bSuccess = player.Tables.PVEStarRewards.GetElement(request.id) is { } row && Claim(player, row));
    }

    static bool Claim(Player player, ZOR_Data_DailyTask task)
    {
        var avatar = player.Avatar;
        // As && binds tighter than ||, the energy bottle alone gets the further test, and only
        // after level and state have passed.
        if (avatar.Level < task.validLevel || avatar.GetTaskState(task, player.DailyTasks[task.ID]) != TaskState.Clam
            || task.ID == (int)EDailyTaskType.EnergyBottle && !avatar.TestDailyEnergyBottle(bFetch: true))
            return false;
        // A task without a record gets a new one, so that there is something to carry the mark
        // that its reward is taken.
        var record = player.DailyTasks[task.ID] ?? new() { dailyTaskID = task.ID };
        record.bRewardReceived = true;
        player.DailyTasks.Put(record);
        if (task.ID == (int)EDailyTaskType.RaidTickets)
            player.Grant(InitValueDefs.RushLevelItem, avatar.vipData.raidTickets);
        player.Grant(InitValueDefs.ID_EXP, task.exp);
        player.Grant(InitValueDefs.ID_GOLD, task.coins);
        player.Grant(task.itemRewards);
        // Tasks of type 0 move this counter by 1; other types pay out without it.
        if (task.TaskType == 0)
            player.Avatar.AddParamValue(ParamNameDefs.LDailyTaskCount, 1, true);
        return true;
    }

    static bool Claim(Player player, TaskBox box)
    {
        // Limit stands last because it also uses up the single claim of the box: asked first, it
        // would spend it on a box that is not ready.
        if (player.Avatar.GetBoxState(box, id => player.DailyTasks[id]) != TaskState.Clam || !player.Limit(box.Received, 1))
            return false;
        player.Grant(player.Tables.RewardConfig.GetElement(box.RewardRow)?.reward ?? []);
        if (box.TaskType == 0)
            player.Count(EDailyTaskType.ClaimDailyBox);
        return true;
    }

    static bool Claim(Player player, ZOR_Data_Assignment row)
    {
        const int paid = 2;
        // Rows of type 2 need a pay score of at least 1 besides the right state.
        if (player.StateOf(row) != TaskState.Clam || row.Type == paid && player.Avatar.TotalPayScore < 1)
            return false;
        // There is no null check because the state has just been found to be Clam, which is taken
        // to mean that a record exists.
        var record = player.Assignments[row.ID]!;
        (record.receivedRewards, record.completeTime) = (true, player.Avatar.Rules.Now);
        player.Assignments.Put(record);
        player.Grant(InitValueDefs.ID_EXP, row.RewardExp);
        player.Grant(InitValueDefs.ID_GOLD, row.RewardCoins);
        player.Grant(InitValueDefs.ID_MONEY, row.RewardMoney);
        player.Grant(row.RewardItem);
        player.EarnFrames();
        return true;
    }

    static bool Claim(Player player, ZOR_Data_PVEStarRewards row)
    {
        if (!Open(player, row))
            return false;
        player.Grant(row.rewards);
        return true;
    }

    /// <summary>Opens a chest that the player has the stars for, unless it is empty.</summary>
    static bool Open(Player player, ZOR_Data_PVEStarRewards chest)
    {
        // A chest without a record passes the second test, since null does not match the pattern.
        if (!player.Avatar.IsFull(chest) || player.StarRewards[chest.ID] is { receivedRewards: 1 })
            return false;
        player.StarRewards.Put(new() { id = chest.ID, receivedRewards = 1 });
        return true;
    }

    /// <summary>Nobody gets to the chests of a festival that is over, so a letter brings what the player has earned and not taken.</summary>
    internal static void CloseFestival(Player player)
    {
        // Collects the rewards of the chests that Open lets through. Open marks them as taken at
        // once, so another run adds none of them to a second letter.
        var missed = new List<Int2>();
        foreach (var chest in player.Tables.PVEStarRewards)
            if (player.Tables.PVEMap.GetElement(chest.ChapterId) is { Type: (int)StageMapType.ActivityStage } && Open(player, chest))
                missed.AddRange(chest.rewards);
        PresentCommands.SendMissed(player, missed, "Mail_Festival_Subject", "Mail_Festival_Content");
    }
}
