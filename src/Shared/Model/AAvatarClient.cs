using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Model;

/// <summary>
/// An avatar as the client knows it: the player's own, or another one in sight. Beside the parameters it keeps the lists of
/// records that the server sends. These arrive on a network worker; what is handed out is a copy of the list, not of its
/// records.
/// </summary>
public sealed class AAvatarClient : AAvatarCommon
{
    /// <summary>In one channel, as many as the server tells.</summary>
    const int MostChat = 50;

    readonly RecordStore<PktLevelInfo> dLevelInfo = new(info => info.levelID);
    readonly RecordStore<PktPVEStarRewardInfo> dPVEStarRewardInfo = new(info => info.id);
    readonly RecordStore<GCAssignmentInfo> dAssignments = new(info => info.assignmentID);
    readonly RecordStore<ExploreInfo> dExplores = new(info => info.dataID);
    readonly RecordStore<GCDailyTaskInfo> dDailyTasks = new(info => info.dailyTaskID);
    readonly RecordStore<PktPVEWorldEventInfo> dPVEWorldEventInfo = new(info => info.eventID);
    readonly Dictionary<PktChat.EChannel, List<PktChat>> dChatHistory = [];
    readonly HashSet<PktChat.EChannel> receivedHistories = [];
    readonly Queue<GCAnnounceInform> qAnnounces = [];

    public AAvatarClient(GameRules rules) : base(rules) => mapManagerClient = RegistComponent(new AMapManagerClient(this));

    public AMapManagerClient mapManagerClient { get; }

    /// <summary>Null until the server has sent the list.</summary>
    public IReadOnlyList<GCFriendInfo>? lFriends { get; set; }

    public GCGuildInfo? myGuildInfo { get; set; }

    /// <summary>What the last assignment update held.</summary>
    public IReadOnlyList<GCAssignmentInfo> lastUpdatedAssignments { get; private set; } = [];

    public bool IsInGuild => CurGuildID.Length > 0;

    public bool ServerCouponOpened => ServerCouponHeroID > 1;

    public int MaxTowerResetCount => 1;

    /// <summary>Makes this the avatar with that id, standing nowhere yet.</summary>
    public void reinit(string avatarID, string avatarName, int contentID)
    {
        AvatarID = avatarID;
        AvatarName = avatarName;
        ContentID = contentID;
        OnClear();

        // Others have talked on while the player was away.
        lock (dChatHistory)
            receivedHistories.Clear();
    }

    public void OnClear() => mapData = new();

    public override PktLevelInfo? GetLevelInfo(int id) => dLevelInfo.Get(id);
    public List<PktLevelInfo> AllLevelInfo => dLevelInfo.All();

    public void OnLevelUpdate(IEnumerable<PktLevelInfo> list, GCLevelInfoUpdate.EOp op) =>
        Update(dLevelInfo, list, op == GCLevelInfoUpdate.EOp.Init, op == GCLevelInfoUpdate.EOp.Update);

    public PktPVEStarRewardInfo? GetPVEStarRewardInfo(int id) => dPVEStarRewardInfo.Get(id);
    public List<PktPVEStarRewardInfo> AllPVEStarRewardInfo => dPVEStarRewardInfo.All();

    /// <summary>A chest of stars waits for the player. Nobody gets to those of a festival that is over.</summary>
    /// <param name="chapter">Where; null for anywhere.</param>
    /// <param name="round">In which round of the chapter; null for any.</param>
    public bool HasFullBox(int? chapter = null, StageType? round = null) => Rules.Tables.PVEStarRewards.Any(chest =>
        (chapter is null || chest.ChapterId == chapter) && (round is null || Chapters.RoundOf(chest.StageType) == round)
        && GetPVEStarRewardInfo(chest.ID) is not { receivedRewards: 1 } && this.IsFull(chest)
        && (this.IsFestivalOn || Rules.Tables.PVEMap.GetElement(chest.ChapterId) is not { Type: (int)StageMapType.ActivityStage }));

    public void OnPVEStarRewardUpdate(IEnumerable<PktPVEStarRewardInfo> list, GCPVEStarRewardInfoUpdate.EOp op) =>
        Update(dPVEStarRewardInfo, list, op == GCPVEStarRewardInfoUpdate.EOp.Init, op == GCPVEStarRewardInfoUpdate.EOp.Update);

    public override ExploreInfo? OnGetExploreInfo(int id) => dExplores.Get(id);
    public List<ExploreInfo> allExplores => dExplores.All();

    public void OnReceiveExploreUpdate(GCExploreUpdateInform.EOp op, IEnumerable<ExploreInfo> records) =>
        Update(dExplores, records, op == GCExploreUpdateInform.EOp.Init, op == GCExploreUpdateInform.EOp.Update);

    public GCDailyTaskInfo? OnGetDailyTask(int id) => dDailyTasks.Get(id);

    public void OnReceiveDailyTask(GCDailyTasksInform.EOp op, IEnumerable<GCDailyTaskInfo> list) =>
        Update(dDailyTasks, list, op == GCDailyTasksInform.EOp.Set, op == GCDailyTasksInform.EOp.Update);

    public PktPVEWorldEventInfo? GetPVEWorldEventInfo(int id) => dPVEWorldEventInfo.Get(id);
    public List<PktPVEWorldEventInfo> AllPVEWorldEventInfo => dPVEWorldEventInfo.All();

    public void OnPVEWorldEventUpdate(IReadOnlyCollection<PktPVEWorldEventInfo> list, GCPVEWorldEventInfoUpdate.EOp op)
    {
        Update(dPVEWorldEventInfo, list, op == GCPVEWorldEventInfoUpdate.EOp.Init, op == GCPVEWorldEventInfoUpdate.EOp.Update);
        if (op == GCPVEWorldEventInfoUpdate.EOp.Delete)
            dPVEWorldEventInfo.Remove(list.Select(info => info.eventID));
    }

    public void OnRemovePVEWorldEventInfo(int id) => dPVEWorldEventInfo.Remove([id]);

    public GCAssignmentInfo? OnGetAssignment(int id) => dAssignments.Get(id);

    public void OnReceiveAssignments(IReadOnlyList<GCAssignmentInfo> list)
    {
        dAssignments.Update(list);
        lastUpdatedAssignments = list;
    }

    /// <summary>The messages of a channel by time, or null if its history was never received.</summary>
    public List<PktChat>? OnGetChatHistory(PktChat.EChannel channel)
    {
        lock (dChatHistory)
            return receivedHistories.Contains(channel) ? [.. dChatHistory.GetValueOrDefault(channel) ?? []] : null;
    }

    public void OnReceiveChatHistory(IEnumerable<PktChat> list, PktChat.EChannel channel)
    {
        lock (dChatHistory)
        {
            receivedHistories.Add(channel);
            foreach (var message in list)
                OnAddChatHistory(message);
        }
    }

    /// <summary>Sorts a message in by its time.</summary>
    /// <returns>False when it is there already: what is said while a history is on its way may arrive with it and by itself.</returns>
    public bool OnAddChatHistory(PktChat message)
    {
        lock (dChatHistory)
        {
            if (!dChatHistory.TryGetValue(message.channelID, out var messages))
                dChatHistory[message.channelID] = messages = [];
            if (messages.Exists(known => (known.sendTime, known.senderAvartarID, known.content) == (message.sendTime, message.senderAvartarID, message.content)))
                return false;
            messages.Insert(messages.FindLastIndex(earlier => earlier.sendTime <= message.sendTime) + 1, message);
            if (messages.Count > MostChat)
                messages.RemoveAt(0);
            return true;
        }
    }

    /// <summary>Forgets what somebody has said.</summary>
    public void OnRemoveChatHistory(string avatarID)
    {
        lock (dChatHistory)
            foreach (var messages in dChatHistory.Values)
                messages.RemoveAll(message => message.senderAvartarID == avatarID);
    }

    public void OnAddAnnounce(GCAnnounceInform announcement)
    {
        lock (qAnnounces)
            qAnnounces.Enqueue(announcement);
    }

    /// <summary>The oldest announcement that nobody has shown, or null.</summary>
    public string? OnPopAnnounce()
    {
        lock (qAnnounces)
            return qAnnounces.TryDequeue(out var announcement) ? announcement.announce : null;
    }

    public int OnGetChapterStarNumber(int chapterID) => AllLevelInfo
        .Where(info => Rules.Tables.PVEStage.GetElement(info.levelID)?.ChapterI == chapterID)
        .Sum(info => info.levelStar);

    static void Update<TRecord>(RecordStore<TRecord> store, IEnumerable<TRecord> list, bool replaceAll, bool update) where TRecord : class
    {
        if (replaceAll)
            store.Reset(list);
        else if (update)
            store.Update(list);
    }
}
