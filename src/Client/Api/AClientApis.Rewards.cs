/*
 * Callbacks for the trail hero, daily checks, tasks, assignments, logins, activities and double
 * rewards. Each brings the server's answer into the client's state, nearly always myAvatar, and
 * then passes it to Tell, so a listener that reads the state in reaction finds it current. A
 * refused reward changes nothing but is still told.
 */
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Api;

/// <summary>What was collected is noted on the avatar before anybody hears of it, and only if the server agreed.</summary>
public static partial class AClientApis
{
    static void MonthHeroCb(GCMonthHeroResult answer)
    {
        // Kept in the shared item data manager, so it is stored even while there is no avatar.
        AItemDataManager.Instance.TrailHero3 = answer.heroID;
        Tell(answer);
    }

    static void receiveDailyTasksInform(GCDailyTasksInform message)
    {
        myAvatar?.OnReceiveDailyTask(message.eOp, message.lDailyTasks);
        Tell(message);
    }

    static void receiveAssignmentsInform(GCAssignmentsInform message)
    {
        myAvatar?.OnReceiveAssignments(message.lAssignments);
        Tell(message);
    }

    static void DailyCheckCb(GCDailyCheckResult answer)
    {
        // Takes the server's count instead of adding one, so a repeated answer cannot count twice.
        if (answer.bSuccess && myAvatar is { } avatar)
            avatar.DailyCheckNum = answer.checkNum;
        Tell(answer);
    }

    static void DailyTaskRewardCb(GCDailyTaskRewardResult answer)
    {
        if (answer.eResult == GCDailyTaskRewardResult.EDTRewardResult.Success)
        {
            // Without an avatar or a known task the callback ends here and the listener is not
            // told.
            if (myAvatar?.OnGetDailyTask(answer.iRewardID) is not { } task)
                return;
            // The changed task goes in by the same method as the server's own task messages, as an
            // update of just this one.
            myAvatar.OnReceiveDailyTask(GCDailyTasksInform.EOp.Update, [task.With(changed => changed.bRewardReceived = true)]);
        }

        Tell(answer);
    }

    static void AssignmentReceiveRewardsCb(GCAssignmentReceiveRewardsResult answer)
    {
        if (answer.bSuccess)
        {
            // As with daily tasks, an assignment the avatar does not know ends the callback
            // untold.
            if (myAvatar?.OnGetAssignment(answer.assignmentID) is not { } assignment)
                return;
            myAvatar.OnReceiveAssignments([assignment.With(changed => changed.receivedRewards = true)]);
        }

        Tell(answer);
    }

    static void ReceiveLoginTaskRewardCb(GCReceiveLoginTaskRewardResult answer)
    {
        if (answer.bSuccess)
            myAvatar?.AddLoginTaskRewardReceived(answer.id);
        Tell(answer);
    }

    static void ReceiveActivityRewardCb(GCReceiveActivityRewardResult answer)
    {
        if (answer.eResult == GCReceiveActivityRewardResult.EResult.Success)
            myAvatar?.ReceiveActivity(answer.activityID);
        Tell(answer);
    }

    static void ReceiveDoubleRewardsCb(GCReceiveDoubleRewardsResult answer)
    {
        // The two ids are independent, and one that is not positive is skipped: ID 3 with paiedID
        // 0 notes only the first, while two positive ids note both.
        if (answer is { bSuccess: true, ID: > 0 })
            myAvatar?.AddDoubleTaskRewardReceived(answer.ID);
        if (answer is { bSuccess: true, paiedID: > 0 })
            myAvatar?.AddPaiedDoubleTaskRewardReceived(answer.paiedID);
        Tell(answer);
    }
}
