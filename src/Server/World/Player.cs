using System.Globalization;
using System.Reflection;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>An avatar with everything it owns. Commands change it; afterwards it tells what its client and the store must learn.</summary>
public sealed partial class Player
{
    // The client waits for these before its city opens, and reads a list only up to the level.
    static readonly string[] First = ["Ncs", "csdc", "ia"];
    const string Last = ParamNameDefs.Level;

    // Whoever adds a list to a player has it stored and told.
    static readonly FieldInfo[] Lists = [.. typeof(Player).GetFields(BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public).Where(static field => field.FieldType.IsAssignableTo(typeof(IRecords)))];

    readonly GameRules rules;
    readonly IRecords[] records;
    readonly List<ItemInfo> received = [];
    readonly HashSet<string> usedUp = [];

    public Player(GameRules rules, string id)
    {
        this.rules = rules;
        Avatar = new Captain(rules, this) { AvatarID = id };
        records = [.. Lists.Select(list => (IRecords)list.GetValue(this)!)];
    }

    public AAvatarCommon Avatar { get; }
    public string Id => Avatar.AvatarID;
    public GameTables Tables => rules.Tables;
    AAvatarParamManager Attributes => new(rules.Tables);

    /// <summary>The chores that the player wishes for a guild that is still to be founded.</summary>
    public int GuildDifficulty { get; set; }

    /// <summary>When the player may speak in the lobby again.</summary>
    public long LobbyOpens { get; set; }

    (long Second, int Count) calls;

    /// <summary>Takes note that the player turns to others at no cost, which goes for a handful of times a second.</summary>
    public bool MayCall(int most = 5)
    {
        calls = calls.Second == rules.Now ? (rules.Now, calls.Count + 1) : (rules.Now, 1);
        return calls.Count <= most;
    }

    public Records<PktLevelInfo> Stages { get; } = new("stage", r => r.levelID, (all, list) =>
        new GCLevelInfoUpdate { eOp = all ? GCLevelInfoUpdate.EOp.Init : GCLevelInfoUpdate.EOp.Update, lLevelInfo = list });

    public Records<PktPVEStarRewardInfo> StarRewards { get; } = new("starReward", r => r.id, (all, list) =>
        new GCPVEStarRewardInfoUpdate { eOp = all ? GCPVEStarRewardInfoUpdate.EOp.Init : GCPVEStarRewardInfoUpdate.EOp.Update, lRewardInfo = list });

    public Records<PktPVEWorldEventInfo> WorldEvents { get; } = new("worldEvent", r => r.eventID, (all, list) =>
        new GCPVEWorldEventInfoUpdate { eOp = all ? GCPVEWorldEventInfoUpdate.EOp.Init : GCPVEWorldEventInfoUpdate.EOp.Update, lInfo = list });

    public Records<GCDailyTaskInfo> DailyTasks { get; } = new("dailyTask", r => r.dailyTaskID, (all, list) =>
        new GCDailyTasksInform { eOp = all ? GCDailyTasksInform.EOp.Set : GCDailyTasksInform.EOp.Update, lDailyTasks = list });

    public Records<GCAssignmentInfo> Assignments { get; } = new("assignment", r => r.assignmentID, (_, list) => new GCAssignmentsInform { lAssignments = list });

    public Records<ExploreInfo> Explored { get; } = new("explored", r => r.dataID, (all, list) =>
        new GCExploreUpdateInform { eOp = all ? GCExploreUpdateInform.EOp.Init : GCExploreUpdateInform.EOp.Update, linfos = list });

    public Records<ExploreInfo> SoulMines { get; } = new("soulMine", r => r.dataID, (all, list) =>
        new GCSoulMineUpdateInform { eOp = all ? GCSoulMineUpdateInform.EOp.Init : GCSoulMineUpdateInform.EOp.Update, linfos = list });

    public Records<SkillInfo> UltimateSkills { get; } = new("ultimateSkill", r => r.skillID, (_, list) => new USkillInfoInform { lSkills = list });

    public Records<MailItemInfo> Mails { get; } = new("mail", r => int.Parse(r.mailID, CultureInfo.InvariantCulture));

    /// <summary>Letters have come of which the client does not know yet.</summary>
    public bool HasNewMail { get; set; }

    /// <summary>News that the client has not yet asked for.</summary>
    public Records<GCGetTriggerResult> Reminders { get; } = new("reminder", r => r.eTrigger);

    public Records<PktAreneLog> ArenaLogs { get; } = new("arenaLog", r => r.logID);

    /// <summary>Whom the arena has shown on which rank. Nobody else can be challenged, nor a stranger who has come there since.</summary>
    public Dictionary<int, string> Rivals { get; } = [];

    /// <summary>Whom the arena of three teams has shown.</summary>
    public HashSet<string> TrioRivals { get; } = [];

    /// <summary>The contested cell whose holders were shown last, with the best first.</summary>
    public (int Cell, IReadOnlyList<string> Holders) ShownCell { get; set; } = (0, []);

    /// <summary>What the battles of the logs were fought with, to see them again.</summary>
    public Records<LiveBout> ArenaBattles { get; } = new("arenaBout", r => (int)r.createTime);

    /// <summary>The fights that decided the last live matches.</summary>
    public Records<LiveBout> LiveBouts { get; } = new("liveBout", r => (int)r.createTime);

    public Records<ExploreLog> ExploreLogs { get; } = new("exploreLog", r => r.number);

    public Records<Voyage> Voyages { get; } = new("voyage", _ => 0);

    public Records<TrioLog> TrioLogs { get; } = new("trioLog", r => r.number);

    public Records<FriendChallengeEnd> FriendBattles { get; } = new("friendBattle", r => (int)r.startTime);

    /// <summary>What the client was told when the last live match was over. One that has lost the link meanwhile asks after it.</summary>
    public IReadOnlyList<PacketBase> DuelEnd { get; set; } = [];

    /// <summary>With whom a friendly fight goes on, which is told of once.</summary>
    public string? ChallengedFriend { get; set; }

    public Records<PurchaseOrder> Orders { get; } = new("order", r => r.number);

    /// <summary>Experience for the avatar, with the levels that it brings.</summary>
    public void AddExp(long amount)
    {
        var (exp, level) = (Avatar.Exp + amount, Avatar.Level);

        // The last row is no level of its own; only battles look that far.
        while (Tables.ExpData.GetElement(level) is { AvatarMaxExp: > 0 and var needed } && exp >= needed && Tables.ExpData.Contains(level + 2))
        {
            exp -= needed;
            level++;
        }

        Avatar.Exp = exp;
        SetLevel(level);
    }

    /// <summary>Points that lead to the next VIP level, which nothing takes away again.</summary>
    public void AddVipExp(int amount)
    {
        Avatar.VipExp += amount;
        var level = Tables.VIPData.Where(row => row.vipExp <= Avatar.VipExp).Max(row => row.id);
        if (level > Avatar.GetRealVipLevel())
            Avatar.VipLevel = level;
    }

    /// <summary>Brings the avatar to a level, with the energy, tasks and news that belong to it.</summary>
    public void SetLevel(int level)
    {
        var oldLevel = Avatar.Level;
        if (level == oldLevel)
            return;
        Avatar.Energy += Tables.ExpData.Where(row => row.id > oldLevel && row.id <= level).Sum(static row => row.EnergyPerLevel);
        Avatar.Level = level;
        Avatar.SetParamValue(ParamNameDefs.MaxExp, Avatar.expData?.AvatarMaxExp ?? 0, false);
        OpenTasks();
        RemindOfOpenings(oldLevel);
    }

    /// <summary>All that a client with a fresh avatar has to know.</summary>
    public List<PacketBase> DescribeAll()
    {
        TakeUpdates();
        return
        [
            new GCParamUpdateList { lParamList = Ordered(WithAwaited(Avatar.mParamSet.TakeAllForClient())) },
            new GCHeroListInform { lHeroes = [.. Heroes.Values.Select(Describe)] },
            new GCBagUpdateNotify { bags = [.. DescribeBag()] },
            .. records.Select(record => record.Describe()).OfType<PacketBase>(),
        ];
    }

    /// <summary>A client that comes back may still show what was used up meanwhile, so that is listed too.</summary>
    IEnumerable<BagItemInfo> DescribeBag()
    {
        var cells = Avatar.BagComponent.AllCells();
        return cells.Select(cell => new BagItemInfo { itemID = cell.ItemID, itemCount = cell.ItemCount, receivingTime = cell.receivingTime })
            .Concat(usedUp.Except(cells.Select(cell => cell.ItemID)).Select(item => new BagItemInfo { itemID = item }));
    }

    /// <summary>Has the client tell what was received, where no screen does.</summary>
    public void Announce(int item, int count) => received.Add(new() { contentID = item, num = count });

    /// <summary>What has changed for the client since the last call.</summary>
    public List<PacketBase> TakeUpdates()
    {
        List<PacketBase> updates = [.. TakeHeroUpdates()];
        if (Avatar.BagComponent.TakeClientUpdates() is { bags.Count: > 0 } bag)
            updates.Add(bag);
        if (received.Count > 0)
            updates.Add(new GCReceiveItemNotify { items = [.. received] });
        received.Clear();
        if (HasNewMail)
            updates.Add(new GCSelectMailListResult { mails = [.. Mails.All.Reverse()] });
        HasNewMail = false;
        foreach (var record in records)
            if (record.TakeUpdate() is { } update)
                updates.Add(update);
        if (Avatar.mParamSet.TakeClientUpdates() is { Count: > 0 } parameters)
            updates.Add(new GCParamUpdateList { lParamList = Ordered(parameters) });
        return updates;
    }

    /// <summary>Whether a command that failed has left changes. They are lost with this call; the player has to be read anew.</summary>
    internal bool HasUnsaved() => Avatar.mParamSet.TakeUnsaved().Count > 0 || Avatar.BagComponent.TakeUnsaved().Count > 0
        || Heroes.Values.Any(hero => hero.mParamSet.TakeUnsaved().Count > 0) || records.Any(record => record.TakeUnsaved().Count > 0);

    public void Load(Store store)
    {
        // A hero whom an update has dropped stays stored, and is back with the next one that knows him.
        foreach (var hero in store.LoadParams(Id).GroupBy(p => p.Hero).Where(hero => hero.Key == 0 || Tables.HeroBase.Contains(hero.Key)))
        {
            AGameObj target = hero.Key == 0 ? Avatar : CreateHero(hero.Key);
            target.mParamSet.Load(hero.Select(p => KeyValuePair.Create(p.Name, p.Value)));
        }

        var bag = store.LoadBag(Id);
        Avatar.BagComponent.OnReceiveBagUpdateNotify(new() { bags = [.. bag.Select(i => new BagItemInfo { itemID = i.Item, itemCount = i.Count, receivingTime = i.Time })] });
        usedUp.UnionWith(bag.Where(item => item.Count == 0).Select(item => item.Item));
        foreach (var stored in store.LoadRecords(Id))
            Array.Find(records, r => r.Kind == stored.Kind)?.Load(stored);
    }

    /// <summary>Writes what has changed; the caller's transaction keeps it together.</summary>
    /// <returns>Whether others see something new.</returns>
    public bool Save(Store store)
    {
        var isSeen = ArenaLogs.HasUnsaved;
        foreach (var (name, value) in Avatar.mParamSet.TakeUnsaved())
        {
            store.SaveParam(Id, new(0, name, value));
            isSeen |= !Private.Contains(name);

            // Whoever searches goes by another list, which also sees to it that no two have one name.
            if (name == ParamNameDefs.AvatarNickName)
                store.RenameAvatar(Id, value);
        }

        foreach (var (id, hero) in Heroes)
            foreach (var (name, value) in hero.mParamSet.TakeUnsaved())
            {
                store.SaveParam(Id, new(id, name, value));
                isSeen |= !Private.Contains(name);
            }

        if (isSeen)
            Cards.Put(DrawCard());
        foreach (var item in Avatar.BagComponent.TakeUnsaved())
        {
            store.SaveItem(Id, item.itemID, item.itemCount, item.receivingTime);
            if (item.itemCount == 0)
                usedUp.Add(item.itemID);
        }

        foreach (var record in records.SelectMany(r => r.TakeUnsaved()))
            store.SaveRecord(Id, record);
        return isSeen;
    }

    // Values that are 0 are sent as well where the client waits for them.
    List<ParamUpdate> WithAwaited(List<ParamUpdate> list)
    {
        foreach (var name in First.Append(Last))
            if (Avatar.mParamSet.GetParam(name) is { } parameter && list.TrueForAll(p => p.paramHash != parameter.nameHash))
                list.Add(new() { paramHash = parameter.nameHash, paramValue = parameter.getStringValue() is { Length: > 0 } text ? text : "0" });
        return list;
    }

    static List<ParamUpdate> Ordered(List<ParamUpdate> list) => [.. list.OrderBy(p => Rank(ParamNameDefs.GetDef(p.paramHash)))];

    static int Rank(string? name) => name == Last ? 2 : First.Contains(name) ? 0 : 1;

    /// <summary>The rules of what is open look up here what the player has done.</summary>
    sealed class Captain(GameRules rules, Player player) : AAvatarCommon(rules)
    {
        public override PktLevelInfo? GetLevelInfo(int id) => player.Stages[id];
        public override ExploreInfo? OnGetExploreInfo(int id) => player.Explored[id];
    }
}
