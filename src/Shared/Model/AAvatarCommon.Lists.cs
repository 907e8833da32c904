/*
 * Keeps sets of ids, lists of names and counts per id inside text parameters of the avatar.
 * Reading splits the stored text anew and returns a fresh collection, and writing puts the whole
 * text back, so changing a returned list stores nothing by itself. The private helpers at the end
 * do the splitting and appending, and the public members bind them to a parameter name. Entries
 * are compared as text, so whatever writes an id and whatever looks it up must format it the same
 * way. The monthly reset and the login count also change number parameters that belong with the
 * lists.
 */
using Shared.Tables;

namespace Shared.Model;

// Ids, names and counts packed into text parameters.
public partial class AAvatarCommon
{
    public bool CheckParamList(string name, int id) => Contains(name, PackedText.Format(id));

    /// <summary>The first id follows an empty piece, which no reader minds.</summary>
    public void AddToParamList(string name, int id)
    {
        // The check keeps an id from being listed twice, which DeleteToParamList relies on because
        // it takes out a single piece.
        if (!CheckParamList(name, id))
            SetParamValue(name, $"{GetStringParamValue(name)},{PackedText.Format(id)}", false);
    }

    public void DeleteToParamList(string name, int id)
    {
        // Split keeps the empty first piece, so deleting 5 from ",5,7" leaves ",7". Nothing is
        // written when the id is not listed.
        var pieces = GetStringParamValue(name).Split(',').ToList();
        if (pieces.Remove(PackedText.Format(id)))
            SetParamValue(name, PackedText.Join(pieces), false);
    }

    /// <summary>Adds to the count that a text such as "7=2,9=1" holds for the key.</summary>
    public void AddToParamDictionary(string name, int key, int value)
    {
        var counts = ParamDictionary(name);
        // A missing key counts as 0 and goes to the end: adding 3 for key 7 turns "7=2,9=1" into
        // "7=5,9=1", adding 3 for key 4 turns it into "7=2,9=1,4=3".
        counts[key] = counts.GetValueOrDefault(key) + value;
        SetParamValue(name, PackedText.JoinPairs(counts, '='), false);
    }

    public int GetParamDictionaryValue(string name, int id) => ParamDictionary(name).GetValueOrDefault(id);

    public bool CheckLoginTaskRewardReceived(int id) => CheckParamList(ParamNameDefs.ReceivedLoginTaskRewards, id);
    public void AddLoginTaskRewardReceived(int id) => AddToParamList(ParamNameDefs.ReceivedLoginTaskRewards, id);

    public bool CheckDoubleTaskCompleted(int id) => CheckParamList(ParamNameDefs.DoubleTaskComplete, id);
    public void AddDoubleTaskCompleted(int id) => AddToParamList(ParamNameDefs.DoubleTaskComplete, id);
    public void DeleteDoubleTaskCompleted(int id) => DeleteToParamList(ParamNameDefs.DoubleTaskComplete, id);

    public bool CheckDoubleTaskRewardReceived(int id) => CheckParamList(ParamNameDefs.ReceivedDoubleTaskRewards, id);
    public void AddDoubleTaskRewardReceived(int id) => AddToParamList(ParamNameDefs.ReceivedDoubleTaskRewards, id);
    public void DeleteDoubleTaskRewardReceived(int id) => DeleteToParamList(ParamNameDefs.ReceivedDoubleTaskRewards, id);

    /// <summary>
    /// Kept apart from the list above although both hold ids of the same reward table, so one
    /// reward can be received once in each.
    /// </summary>
    public bool CheckPaiedDoubleTaskRewardReceived(int id) => CheckParamList(ParamNameDefs.ReceivedPaiedDoubleTaskRewards, id);
    public void AddPaiedDoubleTaskRewardReceived(int id) => AddToParamList(ParamNameDefs.ReceivedPaiedDoubleTaskRewards, id);
    public void DeletePaiedDoubleTaskRewardReceived(int id) => DeleteToParamList(ParamNameDefs.ReceivedPaiedDoubleTaskRewards, id);

    /// <summary>Starts the monthly tasks anew. What belongs to an activity keeps its progress.</summary>
    public void OnResetDoubleTaskParams()
    {
        foreach (var name in DoubleTaskIntParams)
            SetParamValue(name, 0, false);

        // Both 0 and int.MaxValue in a row's ActivityID mean that it belongs to no activity.
        static bool OfActivity(int activity) => activity is not (0 or int.MaxValue);
        var rewards = rules.Tables.DoubleTaskRewards.Where(row => OfActivity(row.ActivityID)).Select(row => row.id).ToList();
        // The ids to keep come from the tables, so an id whose row is gone is dropped as well, and
        // the kept ones end up in table order.
        Keep(ParamNameDefs.DoubleTaskComplete, rules.Tables.DoubleTasks.Where(row => OfActivity(row.ActivityID)).Select(row => row.id));
        Keep(ParamNameDefs.ReceivedDoubleTaskRewards, rewards);
        Keep(ParamNameDefs.ReceivedPaiedDoubleTaskRewards, rewards);

        // Clears the flags that IfPayTypeBought reads, so GetPurchaseObstacle no longer reports
        // these passes as owned. The cast matters, as the parameter name ends in the number of the
        // type.
        for (var type = EPaymentType.DoubleTask1; type <= EPaymentType.DoubleTask6; type++)
            SetParamValue($"{ParamNameDefs.PayTypePre}{(int)type}", 0, false);

        // The lazy filter reads the old text while Join runs, which is before SetParamValue
        // replaces it.
        void Keep(string name, IEnumerable<int> ids) =>
            SetParamValue(name, PackedText.Join(ids.Where(id => CheckParamList(name, id))), false);
    }

    public string[] ReceivedActivities => GetStringParamValue(ParamNameDefs.Activities).Split(',');
    public bool IsActivityReceived(int act) => CheckParamList(ParamNameDefs.Activities, act);
    public void ReceiveActivity(int act) => AddToParamList(ParamNameDefs.Activities, act);

    /// <summary>
    /// Names drops the empty piece that AddToParamList leaves in front, so ",5,7" counts as 2 and
    /// an empty text as 0.
    /// </summary>
    public int GetAllBoughtMonthlyCardsCount() => Names(ParamNameDefs.BoughtMonthlyCards).Length;
    public void OnAddBoughtMontlyCards(int id) => AddToParamList(ParamNameDefs.BoughtMonthlyCards, id);

    /// <summary>Whether the product was never bought, so that its first-purchase bonus applies.</summary>
    public bool IsPayIDFirst(int id) => !CheckParamList(ParamNameDefs.PayIDs, id);

    /// <summary>How many limited goods were bought this month; a text that names one twice means both together.</summary>
    public OrderedDictionary<int, int> MonthlyLimit
    {
        get
        {
            var limits = new OrderedDictionary<int, int>();
            foreach (var (id, count) in PackedText.Pairs(GetStringParamValue(ParamNameDefs.MonthlyLimit), ':'))
                limits[PackedText.Int(id)] = limits.GetValueOrDefault(PackedText.Int(id)) + PackedText.Int(count);
            return limits;
        }
    }

    /// <summary>
    /// A product without an entry has not reached its limit, whatever the limit is; with an entry,
    /// a count equal to the limit is enough.
    /// </summary>
    public bool ReachMontylyLimit(int id, int limit) => MonthlyLimit.TryGetValue(id, out var count) && count >= limit;

    public void AddMonthlyLimit(int id, int count)
    {
        var limits = MonthlyLimit;
        // Writing the summed counts back also merges repeated entries: "5:1,5:2" becomes "5:4"
        // after one more purchase of 5.
        limits[id] = limits.GetValueOrDefault(id) + count;
        SetParamValue(ParamNameDefs.MonthlyLimit, PackedText.JoinPairs(limits, ':'), false);
    }

    public string[] lUnlockedBorders => Names(ParamNameDefs.UnlockedBorders);

    public void OnUnlockHeadBorder(string border)
    {
        // Append does not look for duplicates, so the check has to come first.
        if (!Contains(ParamNameDefs.UnlockedBorders, border))
            Append(ParamNameDefs.UnlockedBorders, border);
    }

    /// <summary>Holds -1 while there is none.</summary>
    public List<int> lSoulMineRewards => [.. PackedText.Ints(GetStringParamValue(ParamNameDefs.SoulMineRewards))];
    public bool IsSoulMineRewardReceived(int id) => CheckParamList(ParamNameDefs.SoulMineRewards, id);

    public void AddSoulMineReward(int id)
    {
        if (!IsSoulMineRewardReceived(id))
            Append(ParamNameDefs.SoulMineRewards, PackedText.Format(id));
    }

    /// <summary>
    /// Splitting without removing empty pieces yields one empty string, not an empty array, when
    /// the parameter is empty.
    /// </summary>
    public string[] lUnlockedSkins => GetStringParamValue(ParamNameDefs.UnlockedSkins).Split(',');
    public bool IsSkinUnlocked(int skinID) => CheckParamList(ParamNameDefs.UnlockedSkins, skinID);

    public string[] ReceivedServerGifts => GetStringParamValue(ParamNameDefs.ReceivedServerGifts).Split(',');
    public void AddReceivedServerGift(string id) => Append(ParamNameDefs.ReceivedServerGifts, id);

    public string[] lUsedGiftCodeType => GetStringParamValue(ParamNameDefs.UsedGiftCodeType).Split(',');
    /// <summary>
    /// Types below 1 count as already used without a look at the list. Others are padded to two
    /// digits, so 7 is looked up as "07", just as AddUsedGiftCodeType stores it.
    /// </summary>
    public bool OnDetectedGiftCodeType(int type) => type < 1 || Contains(ParamNameDefs.UsedGiftCodeType, $"{type:D2}");
    public void AddUsedGiftCodeType(int type) => Append(ParamNameDefs.UsedGiftCodeType, $"{type:D2}");

    public string[] lOldNames => Names(ParamNameDefs.OldNames);

    public List<int> lConditionIDs => Ids(ParamNameDefs.ConditionIDs);

    public List<int> lTowerMonsters
    {
        get => Ids(ParamNameDefs.TowerMonsters);
        // Replaces the whole list; to change one entry, alter the list that the getter returned
        // and assign it back.
        set => SetParamValue(ParamNameDefs.TowerMonsters, PackedText.Join(value), false);
    }

    public List<int> lTowerDebuffs
    {
        get => Ids(ParamNameDefs.TowerDebuffs);
        set => SetParamValue(ParamNameDefs.TowerDebuffs, PackedText.Join(value), false);
    }

    public List<long> OnGetLoginDailyRecords() =>
        [.. Names(ParamNameDefs.LoginDailyRecords).Select(text => (long)PackedText.Int(text))];

    /// <summary>Notes one login a day.</summary>
    public void OnAddLoginDailyRecords(long time)
    {
        // The pattern fails on an empty list, so the very first login is recorded too. Otherwise
        // the newest record, which is the last, decides.
        if (OnGetLoginDailyRecords() is not [.., var last] || !rules.Clock.IsSameDay(last))
            SetParamValue(ParamNameDefs.LoginDailyRecords, $"{LoginDailyRecords},{PackedText.Format(time)}", false);

        // The total has its own guard, independent of the records above. The comparison must
        // precede the assignment to LastLoginTime, or the count would never rise.
        if (rules.Clock.IsSameDay(LastLoginTime))
            return;
        LastLoginTime = rules.Now;
        TotalLoginCount++;
    }

    /// <summary>
    /// Compares whole pieces, so 1 is not found in "11,12" as it would be by a search in the text.
    /// </summary>
    bool Contains(string name, string item) => GetStringParamValue(name).Split(',').Contains(item);

    /// <summary>
    /// Puts no comma before the first item, unlike AddToParamList, and accepts an item that is
    /// already there.
    /// </summary>
    void Append(string name, string item) =>
        SetParamValue(name, GetStringParamValue(name) is { Length: > 0 } text ? $"{text},{item}" : item, false);

    string[] Names(string name) => GetStringParamValue(name).Split(',', StringSplitOptions.RemoveEmptyEntries);

    List<int> Ids(string name) => [.. Names(name).Select(PackedText.Int)];

    OrderedDictionary<int, int> ParamDictionary(string name)
    {
        var counts = new OrderedDictionary<int, int>();
        // When a key is repeated the last value wins, whereas MonthlyLimit adds the values up.
        foreach (var (key, value) in PackedText.Pairs(GetStringParamValue(name), '='))
            counts[PackedText.Int(key)] = PackedText.Int(value);
        return counts;
    }
}
