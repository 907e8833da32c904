using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.Commands;

/// <summary>What waits for those who come back: seven evenings, the first week, passes, and a gift for each weekday.</summary>
static class PresentCommands
{
    const int RareStars = 3;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSevenDayCheckRequest, GCSevenDayCheckResult>((player, _, answer) => SevenDayCheck(world, player, answer));
        on.On<CGReceiveLoginTaskRewardRequest, GCReceiveLoginTaskRewardResult>(ReceiveLoginTaskReward);
        on.On<CGRefreshSevenDayHeroRequest, GCRefreshSevenDayHeroResult>((player, _, answer) => RefreshSevenDayHero(player, answer));
        on.On<CGReceiveDoubleRewardsRequest, GCReceiveDoubleRewardsResult>((player, request, answer) =>
            answer.bSuccess = player.Tables.DoubleTaskRewards.GetElement(request.ID) is { } step && player.Avatar.CanClaim(step) && Claim(player, step, answer));
        on.On<CGRefreshDoubleTaskHeroRequest, GCRefreshDoubleTaskHeroResult>((player, _, answer) => RefreshPassHero(player, answer));
        on.On<CGReceiveActivityRewardRequest, GCReceiveActivityRewardResult>((player, request, answer) => ReceiveActivityReward(world, player, request, answer));
    }

    static void SevenDayCheck(GameWorld world, Player player, GCSevenDayCheckResult answer)
    {
        var avatar = player.Avatar;
        answer.eResult = GCSevenDayCheckResult.EResult.Failed;
        if (!avatar.CanSevenDayCheck || player.Tables.SevenDayCheck.GetElement(avatar.SevenDayCheckCount + 1) is not { } day)
            return;
        player.Grant([day.reward1, day.reward2]);
        (avatar.SevenDayCheckCount, avatar.LastSevenDayCheckTime, avatar.CanSevenDayCheck) = (day.ID, world.Rules.Now, false);
        answer.eResult = GCSevenDayCheckResult.EResult.Success;
    }

    static void ReceiveLoginTaskReward(Player player, CGReceiveLoginTaskRewardRequest request, GCReceiveLoginTaskRewardResult answer)
    {
        answer.id = request.id;
        if (player.Avatar.CreatedDay > player.Tables.LastLoginTaskDay || player.Tables.LoginTasks.GetElement(request.id) is not { } task || player.Avatar.GetTaskState(task) != TaskState.Clam)
            return;
        player.Avatar.AddLoginTaskRewardReceived(task.ID);
        player.Grant(RewardsOf(player, task));
        answer.bSuccess = true;
    }

    static void RefreshSevenDayHero(Player player, GCRefreshSevenDayHeroResult answer)
    {
        if (MayExchangeWeekHero(player))
            player.Avatar.SevenDayHero = Another(player, player.Avatar.SevenDayHero);
        answer.heroid = player.Avatar.SevenDayHero;
    }

    static void RefreshPassHero(Player player, GCRefreshDoubleTaskHeroResult answer)
    {
        if (player.Avatar.MayExchangePassHero)
            player.Avatar.DoubleTaskHero = Another(player, player.Avatar.DoubleTaskHero);
        answer.heroID = player.Avatar.DoubleTaskHero;
    }

    static void ReceiveActivityReward(GameWorld world, Player player, CGReceiveActivityRewardRequest request, GCReceiveActivityRewardResult answer)
    {
        // There is no word for what is over or not yet there.
        (answer.activityID, answer.eResult) = (request.activityID, GCReceiveActivityRewardResult.EResult.LowLevel);
        if (player.Tables.Activities.GetElement(request.activityID) is not { ActivityType: (int)EActivity.ReceiveGift } gift
            || player.Avatar.Level < gift.OpenPlayerLevel || gift.validWeekDay != world.Rules.Clock.NowDayOfWeek)
            return;
        if (!player.Avatar.IsOpen(gift))
        {
            answer.eResult = GCReceiveActivityRewardResult.EResult.LowVipLevel;
        }
        else if (player.Once(ParamNameDefs.Activities, gift.ID))
        {
            player.Grant(gift.Rewards);
            answer.eResult = GCReceiveActivityRewardResult.EResult.Success;
        }
    }

    /// <summary>What the present day opens and closes.</summary>
    internal static void Renew(GameRules rules, Player player)
    {
        var avatar = player.Avatar;
        var isOpen = avatar.SevenDayCheckCount < rules.Tables.SevenDayCheck.Count && rules.Clock.IsNewDaySince(avatar.LastSevenDayCheckTime);
        if (avatar.CanSevenDayCheck != isOpen)
            avatar.CanSevenDayCheck = isOpen;
        if (avatar.SevenDayHero == 0)
            avatar.SevenDayHero = Unknown(player, 0);
        if (avatar.DoubleTaskHero == 0)
            avatar.DoubleTaskHero = Unknown(player, 0);
    }

    /// <summary>Whoever waits at the end of the first week or of the passes and comes another way leaves the place to somebody new.</summary>
    internal static void Joined(Player player, int hero)
    {
        var avatar = player.Avatar;
        if (avatar.SevenDayHero == hero && MayExchangeWeekHero(player))
            avatar.SevenDayHero = Unknown(player, hero);
        if (avatar.DoubleTaskHero == hero && avatar.MayExchangePassHero)
            avatar.DoubleTaskHero = Unknown(player, hero);
    }

    /// <summary>Once the first week is over, a letter brings what the player has earned and not taken.</summary>
    internal static void CloseFirstWeek(GameRules rules, Player player)
    {
        var avatar = player.Avatar;
        if (avatar.CreatedDay <= rules.Tables.LastLoginTaskDay || rules.Tables.LoginTasks.All(task => avatar.CheckLoginTaskRewardReceived(task.ID)))
            return;
        var missed = new List<Int2>();
        foreach (var task in rules.Tables.LoginTasks.OrderBy(static task => task.IsScoreReward))
        {
            if (avatar.GetTaskState(task) == TaskState.Clam)
            {
                var rewards = RewardsOf(player, task);
                player.Grant(rewards.Where(static reward => reward.field1 == InitValueDefs.ID_LoginTaskScore));
                missed.AddRange(rewards.Where(static reward => reward.field1 != InitValueDefs.ID_LoginTaskScore));
            }

            // Nothing of it can be earned any more.
            avatar.AddLoginTaskRewardReceived(task.ID);
        }

        SendMissed(player, missed, "Mail_Week_Subject", "Mail_Week_Content");
    }

    /// <summary>Before the passes begin anew, a letter brings the steps that the player has reached and not taken.</summary>
    internal static void CloseMonth(Player player)
    {
        var missed = new List<Int2>();
        foreach (var step in player.Tables.DoubleTaskRewards)
            while (player.Avatar.CanClaim(step))
                missed.AddRange(Take(player.Avatar, step, out _));
        SendMissed(player, missed, "Mail_Pass_Subject", "Mail_Pass_Content");
        if (player.Heroes.ContainsKey(player.Avatar.DoubleTaskHero))
            player.Avatar.DoubleTaskHero = Unknown(player, player.Avatar.DoubleTaskHero);
    }

    /// <summary>Sends what was earned and not taken before it ended, if there is anything.</summary>
    internal static void SendMissed(Player player, List<Int2> missed, string subject, string content)
    {
        missed.RemoveAll(static reward => TABLE.IsInvalid(reward.field2));
        if (missed.Count > 0)
            MailCommands.Send(player, subject, content, missed.GroupBy(reward => Rewards.Meant(player, reward.field1)).Select(static same => new Int2(same.Key, same.Sum(static reward => reward.field2))));
    }

    static bool Claim(Player player, ZOR_Data_DoubleTaskRewards step, GCReceiveDoubleRewardsResult answer)
    {
        player.Grant(Take(player.Avatar, step, out var isGolden));
        if (isGolden)
            answer.paiedID = step.ID;
        else
            answer.ID = step.ID;
        return true;
    }

    /// <summary>Takes note that the next reward of a step was received.</summary>
    static IReadOnlyList<Int2> Take(AAvatarCommon avatar, ZOR_Data_DoubleTaskRewards step, out bool isGolden)
    {
        isGolden = avatar.CheckDoubleTaskRewardReceived(step.ID);
        if (isGolden)
            avatar.AddPaiedDoubleTaskRewardReceived(step.ID);
        else
            avatar.AddDoubleTaskRewardReceived(step.ID);
        return isGolden ? step.PayRewards : step.Rewards;
    }

    static bool IsHero(ZOR_Data_LoginTasks task) => task.IsScoreReward && task.Rewards.Length == 0;

    /// <summary>The last reward names nothing: it is the hero whom the player has chosen.</summary>
    static IReadOnlyList<Int2> RewardsOf(Player player, ZOR_Data_LoginTasks task) => IsHero(task) ? [new(player.Avatar.SevenDayHero, 1)] : task.Rewards;

    static bool MayExchangeWeekHero(Player player) => !player.Tables.LoginTasks.Any(task => IsHero(task) && player.Avatar.CheckLoginTaskRewardReceived(task.ID));

    static List<int> Rare(Player player) => [.. player.Tables.HeroBase.Where(static row => row.Enable == 1 && row.InitHero_star_lv == RareStars).Select(static row => row.Id)];

    /// <summary>The rare hero after this one whom the player does not have; where there is nobody else, simply the one after it.</summary>
    static int Another(Player player, int hero)
    {
        var rare = Rare(player);
        var place = rare.IndexOf(hero) + 1;
        List<int> others = [.. rare.Skip(place), .. rare.Take(Math.Max(place - 1, 0))];
        return others.Find(id => !player.Heroes.ContainsKey(id)) is > 0 and var unknown ? unknown : others.FirstOrDefault(hero);
    }

    /// <summary>A rare hero whom the player does not have; whoever has them all keeps the present one.</summary>
    static int Unknown(Player player, int present) => Rare(player).Find(id => !player.Heroes.ContainsKey(id)) is > 0 and var unknown ? unknown
        : present > 0 ? present
        : Another(player, 0);
}
