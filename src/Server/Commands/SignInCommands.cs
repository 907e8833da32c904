/*
 * Hands out the monthly sign-in presents and the gifts for time spent online. Both keep their
 * progress on the avatar as a number that rises by one with each present, together with the time
 * of the last one.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;

namespace Server.Commands;

/// <summary>Presents for coming by each day and for staying a while.</summary>
static class SignInCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGMonthlyCheckRequest, GCMonthlyCheckResult>((player, _, answer) =>
        {
            var avatar = player.Avatar;
            var clock = world.Rules.Clock;
            // The count of presents taken is also the index of the next: after 4,
            // ElementAtOrDefault(4) finds the month's fifth row. Past the last row it finds null
            // and nothing is given.
            var signed = answer.rewardTimes = avatar.MonthlyCheckRewardTimes;
            if (!clock.IsNewDaySince(avatar.MonthlyCheckTime)
                || world.Rules.Tables.MonthlyDailyCheck.Where(row => row.Month == clock.Now.Month).ElementAtOrDefault(signed) is not { } day)
                return;
            player.Grant(day.ItemNumber, day.AmountFor(avatar.VipLevel));
            avatar.MonthlyCheckTime = world.Rules.Now;
            avatar.MonthlyCheckRewardTimes = answer.rewardTimes = signed + 1;
            answer.bSuccess = true;
        });
        on.On<CGOnlineGiftRequest, GCOnlineGiftResult>((player, request, answer) =>
        {
            var avatar = player.Avatar;
            // A stored ID below zero counts as none, so the first gift is 1. Gifts go strictly in
            // order; a request for another number finds none.
            var next = Math.Max(avatar.OnlineGiftID, 0) + 1;
            var gift = request.onlineGiftID == next ? world.Rules.Tables.OnlineGift.GetElement(next) : null;
            answer.eResult = gift is null ? GCOnlineGiftResult.EResult.NoMoreRewards
                : avatar.OnlineGiftSeconds < gift.onlineMinutes * 60L ? GCOnlineGiftResult.EResult.NotEnoughTime
                : GCOnlineGiftResult.EResult.Success;
            if (answer.eResult != GCOnlineGiftResult.EResult.Success)
                return;
            player.Grant(gift!.rewards);
            avatar.OnlineGiftID = next;
            avatar.OnlineGiftStartTime = world.Rules.Now;
        });
    }
}
