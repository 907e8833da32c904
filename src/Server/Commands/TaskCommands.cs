using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>What waits for those who have done something: tasks, the boxes for many of them, achievements and the stars of a chapter.</summary>
static class TaskCommands
{
    public static void Register(CommandTable on)
    {
        on.On<CGDailyTaskRewardRequest, GCDailyTaskRewardResult>((player, request, answer) =>
        {
            answer.iRewardID = request.iRewardID;
            answer.eResult = player.Tables.DailyTask.GetElement(request.iRewardID) is { } task && Claim(player, task)
                ? GCDailyTaskRewardResult.EDTRewardResult.Success
                : GCDailyTaskRewardResult.EDTRewardResult.Failed;
        });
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
        if (avatar.Level < task.validLevel || avatar.GetTaskState(task, player.DailyTasks[task.ID]) != TaskState.Clam
            || task.ID == (int)EDailyTaskType.EnergyBottle && !avatar.TestDailyEnergyBottle(bFetch: true))
            return false;
        var record = player.DailyTasks[task.ID] ?? new() { dailyTaskID = task.ID };
        record.bRewardReceived = true;
        player.DailyTasks.Put(record);
        if (task.ID == (int)EDailyTaskType.RaidTickets)
            player.Grant(InitValueDefs.RushLevelItem, avatar.vipData.raidTickets);
        player.Grant(InitValueDefs.ID_EXP, task.exp);
        player.Grant(InitValueDefs.ID_GOLD, task.coins);
        player.Grant(task.itemRewards);
        if (task.TaskType == 0)
            player.Avatar.AddParamValue(ParamNameDefs.LDailyTaskCount, 1, true);
        return true;
    }

    static bool Claim(Player player, TaskBox box)
    {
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
        if (player.StateOf(row) != TaskState.Clam || row.Type == paid && player.Avatar.TotalPayScore < 1)
            return false;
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
        if (!player.Avatar.IsFull(row) || player.StarRewards[row.ID] is { receivedRewards: 1 })
            return false;
        player.StarRewards.Put(new() { id = row.ID, receivedRewards = 1 });
        player.Grant(row.rewards);
        return true;
    }
}
