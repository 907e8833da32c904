using System.Globalization;
using Shared.Net.Packets;

namespace Client.Modules.SystemFunction;

/// <summary>Says for which answers the player has to wait, and shows what the server has to say.</summary>
public sealed class SystemFunctionProcessprs(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<receiveServerPushedInform>(OnReceiveServerPushedInform);
        RegisterConnection();
    }

    static void OnReceiveServerPushedInform(receiveServerPushedInform news)
    {
        if (news.serverMessage is { Length: > 0 } message)
            UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(message), TipsType.Error);
    }

    static void RegisterConnection()
    {
        Wait(new CGArenaChallengeRequest());
        Wait(new CGCouponRequest());
        Wait(new CGSelectArenaListRequest());
        Wait(new CGGetRankRequest());
        Wait(new CGSetHeroQueueRequest());
        Wait(new CGEnterLevelRequest());
        Wait(new CGSetGuildPriorityRequest());
        Wait(new CGKickGuildMateRequest());
        Wait(new CGEnterGuildLevelRequest());
        Wait(new CGGuildChallengeRequest());
        Wait(new CGIncludeBattleRequest());
        Wait(new CGGuildBattleOrderRequest());
        Wait(new CGGuildChallengeReplayRequest());
        Wait(new CGGuildChallengeHistoryRequest());
        Wait(new CGUsePropRequest());
        Wait(new CGExchangeEnergyRequest());
        Wait(new CGDailyTaskRewardRequest());
        Wait(new CGAssignmentReceiveRewardsRequest());
        Wait(new CGExtractMailAttachmentRequest());
        Wait(new CGReceiveDailyTasksRewardRequest());
        Wait(new CGMonthlyCheckRequest());
        Wait(new CGOnlineGiftRequest());
        Wait(new CGOnekeyLevelUpRequest());
        Wait(new CGGetExploreRanksRequest());
        Wait(new CGReceivePVEStarRewardRequest());
        Wait(new CGFriendOperationRequest());
        Wait(new CGReceiveLoginTaskRewardRequest());
        Wait(new CGRefreshSevenDayHeroRequest());
        Wait(new CGUSkillUpRequest());
        Wait(new CGCompositeRequest());
        Wait(new CGYuanzhengDiceRequest());
        Wait(new CGChangeSkinRequest());
        Wait(new CGAppleVerifyRequest(), 20);
        Wait(new CGRefreshPendingFriendsRequest(), 20);
        Wait(new CGSelectAvatarRequest(), 20);
        Wait(new CGGet3v3ForChallengeRequest());
        Wait(new CGGet3v3RankRequest());
        Wait(new CGChallengePvpBeginRequest());
        Wait(new CGExploreSetHeroesRequest(), 5);
    }

    /// <param name="seconds">The longest that an answer is waited for.</param>
    static void Wait<TAnswer>(IRequest<TAnswer> request, float seconds = 8) where TAnswer : PacketBase, new() =>
        NetPromptManager.RegisterConnectionTrigger(NetPromptManager.SERVER_TYPE.GAME, IdOf((PacketBase)request), IdOf(new TAnswer()), timeout: seconds);

    static string IdOf(PacketBase packet) => packet.packetDefs.ToString(CultureInfo.InvariantCulture);
}
