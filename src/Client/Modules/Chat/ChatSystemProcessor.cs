/*
 * Sorts incoming chat into static stores that screens read directly: one list for each group of
 * channels, and one list per partner for private talk. Single messages pass through Add, which
 * limits growth, while a channel's history replaces its store whole. The processor also runs the
 * real-time chat cooldown, which ChatCb starts, OnUpdate counts down and ResourcesUpdate sets the
 * length of. The stores outlive the processor object, so OnRemove has to empty them.
 */
using System.Globalization;
using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EResult = Shared.Net.Packets.EPktChatResult.EResult;

namespace Client.Modules.Chat;

/// <summary>Remembers what was said lately, each store from old to new, for whichever screen shows it.</summary>
public sealed class ChatSystemProcessor(Module module) : BaseProcessor(module)
{
    const int maxInfoQueueNum = 20, LobbyLengthRow = 19, UsualLobbyLength = 50;

    public static List<PktChat> worldChatInfo { get; } = [];
    public static List<PktChat> tradeChatInfo { get; } = [];
    public static List<PktChat> realTimeChatInfos { get; } = [];

    /// <summary>Private talks by whom the player has them with.</summary>
    public static Dictionary<string, List<PktChat>> privateChatInfo { get; } = [];

    /// <summary>Whoever was talked with last.</summary>
    public static string LastPartner { get; private set; } = "";

    /// <summary>
    /// Read from the table at each use. A missing row or a value that is no whole number gives 50.
    /// </summary>
    static int realTimeChatMaxCount =>
        int.TryParse(GameTables.Current.GameConfig.GetElement(LobbyLengthRow)?.Value, CultureInfo.InvariantCulture, out var length) ? length : UsualLobbyLength;

    static string Me => AClientApis.myAvatar?.AvatarID ?? "";

    protected override void OnInit()
    {
        Listen<ChatHistoryEvent>(ChatHistoryCb);
        Listen<PrivateChatEvent>(PrivateChatCb);
        Listen<ChatEvent>(ChatCb);
        Listen<ExchangeChatPointEvent>(static answer => ExchangeChatPointCb(answer.eResult));
        Listen<PrivateChatHistoryEvent>(static answer => PrivateChatHistory(answer.lPrivateChats));
        Listen<ResourcesUpdateEvent>(static update => ResourcesUpdate(update.lParamList));
        Listen<FriendOperationEvent>(ForgetBlocked);
    }

    /// <summary>Whoever plays here next reads nothing of what was said to somebody else.</summary>
    protected override void OnRemove()
    {
        worldChatInfo.Clear();
        tradeChatInfo.Clear();
        realTimeChatInfos.Clear();
        privateChatInfo.Clear();
        LastPartner = "";
    }

    protected internal override void OnUpdate()
    {
        var player = DataManager.Instance.platerData;
        // Counts only while above zero, so the last step may leave a value slightly below it: 0.01
        // left and a step of 0.02 end at -0.01.
        if (player.realTimeChatTime > 0)
            player.realTimeChatTime -= CoroutineManagerMonoBehaviour.Stage.Time.Unscaled;
    }

    static void ResourcesUpdate(List<ParamUpdate> changes)
    {
        // What is said at one fire stays there.
        if (changes.Exists(static change => ParamNameDefs.GetDef(change.paramHash) == ParamNameDefs.CurGuildID))
        {
            // Emptied even if the player has joined no new guild; only a member asks for the
            // history of the guild they are in now.
            tradeChatInfo.Clear();
            if (AClientApis.myAvatar is { IsInGuild: true })
                AClientApis.OnChatHistory(PktChat.EChannel.EGuild);
        }

        // Runs on any resource update, whichever parameter changed. Without an avatar the row of
        // level 0 counts, and a missing row leaves the earlier cooldown length in place.
        if (GameTables.Current.VIPData.GetElement(AClientApis.myAvatar?.VipLevel ?? 0) is { } vip)
            DataManager.Instance.platerData.realTimeChatMaxTime = vip.realtimeChatColdSeconds;
    }

    static void ChatCb(ChatEvent said)
    {
        if (said.eResult != EResult.Success)
        {
            // Results that are not listed, whatever their cause, are told as an offline target.
            GameCommon.Refuse(said.eResult switch
            {
                EResult.ColdTime => "CommonTaklTooMuch",
                EResult.Fobidden => "RealTimeChat_Error02",
                EResult.NotInGuild => "CommonDontJoinGuide",
                EResult.NotEnoughPoint => "Chat_NoPoints",
                _ => "Chat_TargetOffline",
            });
            return;
        }

        // The channel picks both the store and its limit. The time is that of arrival, since it is
        // taken here and not from the event.
        Add(StoreOf(said.channelID), said.channelID == PktChat.EChannel.ERealtime ? realTimeChatMaxCount : maxInfoQueueNum, new()
        {
            channelID = said.channelID, content = said.content, senderAvartarID = said.senderAvartarID, senderName = said.senderName, level = said.level,
            senderHeadImage = said.senderHeadImage, senderHeadImageBorder = said.senderHeadImageBorder, serverName = said.serverName, sendTime = ApiDateTime.SecondsFromBegin(),
        });
        // The cooldown starts when the player's own message comes back accepted, not when it is
        // sent, and only while the real-time battle screen is open. A refused message has returned
        // above and costs no waiting time.
        var player = DataManager.Instance.platerData;
        if (said.channelID == PktChat.EChannel.ERealtime && said.senderAvartarID == Me && UIManager.Instance.IsOpen(UITYPE.UI_RealTimeBattle))
            player.realTimeChatTime = player.realTimeChatMaxTime;
    }

    static void PrivateChatCb(PrivateChatEvent said)
    {
        if (said.eResult != EResult.Success)
        {
            GameCommon.Refuse(said.eResult == EResult.ColdTime ? "CommonTaklTooMuch" : "Chat_TargetOffline");
            return;
        }

        Keep(new()
        {
            content = said.content, senderAvartarID = said.senderAvartarID, senderName = said.senderName, targetAvatarID = said.targetAvatarID,
            senderHeadImage = said.senderHeadImage, senderHeadImageBorder = said.senderHeadImageBorder, sendTime = ApiDateTime.SecondsFromBegin(),
        });
        // The player's own messages come through here too and must not list the player as a
        // caller.
        if (said.senderAvartarID != Me)
            DataManager.Instance.friendsData.AddCaller(said.senderAvartarID);
    }

    /// <summary>What was said before the player came takes the place of what is stored.</summary>
    static void ChatHistoryCb(ChatHistoryEvent answer)
    {
        var store = StoreOf(answer.channelID);
        // The list object stays the same, so a screen that holds it sees the new content. Messages
        // without a sender name or text are left out, and no length limit applies here.
        store.Clear();
        store.AddRange(answer.lChat.Where(static message => message.senderName.Length > 0 && message.content.Length > 0));
    }

    /// <summary>All private talk of earlier days. It arrives with each login, also after a lost connection.</summary>
    static void PrivateChatHistory(List<CGPrivateChatRequest> messages)
    {
        // Without this, each new login would append the same messages again. The talks get new
        // lists afterwards, so a list taken from here earlier is no longer updated.
        privateChatInfo.Clear();
        foreach (var said in messages)
            Keep(new()
            {
                content = said.content, senderAvartarID = said.senderAvartarID, senderName = said.senderName, targetAvatarID = said.targetAvatarID,
                senderHeadImage = said.senderHeadImage, senderHeadImageBorder = said.senderHeadImageBorder, sendTime = ApiDateTime.SecondsFromBegin(),
            });
        // Has to follow the refill, because the test that is handed over asks which partners have
        // a stored talk now.
        DataManager.Instance.friendsData.RecallCallers(privateChatInfo.ContainsKey);
    }

    static void ExchangeChatPointCb(GCExchangeChatPointResult.EResult result)
    {
        if (result != GCExchangeChatPointResult.EResult.Success)
            GameCommon.Refuse(result == GCExchangeChatPointResult.EResult.LowVip ? "CommonLowVip" : "CommonDiamondNotEnought");
    }

    static void ForgetBlocked(FriendOperationEvent answer)
    {
        // Goes on only for a successful move to the blacklist; other friend operations and
        // refusals change nothing here. The pattern also yields the blocked avatar's ID.
        if (answer is not { eResult: GCFriendOperationResult.EResult.Success, eOp: CGFriendOperationRequest.EOp.ToBlackList, avatarID: var blocked })
            return;
        // Shared channels lose just the messages this avatar sent, while the private talk below
        // goes as a whole, the player's own lines included.
        foreach (var store in new[] { worldChatInfo, tradeChatInfo, realTimeChatInfos })
            store.RemoveAll(message => message.senderAvartarID == blocked);
        privateChatInfo.Remove(blocked);
        DataManager.Instance.friendsData.RemoveCaller(blocked);
        // Otherwise the last partner would name somebody whose talk has just been removed.
        if (LastPartner == blocked)
            LastPartner = "";
        AClientApis.myAvatar?.OnRemoveChatHistory(blocked);
    }

    /// <summary>
    /// A channel without a case of its own lands in the world store.
    /// </summary>
    static List<PktChat> StoreOf(PktChat.EChannel channel) => channel switch
    {
        PktChat.EChannel.EGuild => tradeChatInfo,
        PktChat.EChannel.ERealtime => realTimeChatInfos,
        _ => worldChatInfo,
    };

    static void Keep(PktChat message)
    {
        // Files both directions under the other person: if the player is "7", a message from "7"
        // to "9" and the reply from "9" to "7" both go to talk "9".
        var partner = message.senderAvartarID == Me ? message.targetAvatarID : message.senderAvartarID;
        if (!privateChatInfo.TryGetValue(partner, out var talk))
            privateChatInfo.Add(partner, talk = []);
        Add(talk, maxInfoQueueNum, message);
        LastPartner = partner;
    }

    /// <summary>A history may be longer: it stays as long as it is, so that nothing vanishes under a reader.</summary>
    static void Add(List<PktChat> store, int length, PktChat message)
    {
        // Drops one message at most for each one added, so a history of 60 under a limit of 20
        // stays at 60 and merely moves on.
        if (store.Count > length)
            store.RemoveAt(0);
        store.Add(message);
    }
}
