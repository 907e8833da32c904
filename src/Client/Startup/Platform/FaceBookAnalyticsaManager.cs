/*
 * Turns what players do into named events and hands them to the platform. The methods choose an
 * event name and its parameters and pass both to LogAppEvent, which writes the values as text,
 * packs them into JSON and calls onLogData; only LogBucketEvent goes another way, to
 * onLogLoginSucced. Nothing is kept between calls, and whatever concerns the avatar is read at the
 * moment of the call. The names reach the platform exactly as written here, odd spellings
 * included, so correcting one starts a separate count.
 */
using System.Globalization;
using System.Text.Json;
using Client.Api;
using Client.Modules;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Startup.Platform;

/// <summary>
/// What players do, for those who improve the game: the platform's service counts it, and a platform without one drops it.
/// Names and values are those that earlier counts were made with.
/// </summary>
public static class FaceBookAnalyticsaManager
{
    /// <summary>
    /// LogPullEvent sends this many hero parameters whatever was pulled. The first is
    /// Parameter_Pulled_Hero without a number, then come Parameter_Pulled_Hero2 to
    /// Parameter_Pulled_Hero7. Two heroes fill the first two and leave "null" in the other five; an
    /// eighth hero is left out, though the count and the rarities may still include it.
    /// </summary>
    const int MostPulledHeroes = 7;
    /// <summary>
    /// The queue event has this many slots, Parameter_slt1Skill to Parameter_slt10Skill, with 0 in
    /// the empty ones. Skills beyond them are missing from the slots but still count in
    /// Parameter_QueueSize.
    /// </summary>
    const int MostQueuedSkills = 10;

    /// <summary>Spent and earned currencies, each with the avatar's parameter that sums it up.</summary>
    static readonly (string Name, string Parameter)[] Currencies =
    [
        ("Parameter_Spent_IAP_Money", "scm"), ("Parameter_Spent_PVP_Money", "scp"), ("Parameter_Spent_Coins", "scg"),
        ("Parameter_Spent_Friend_Money", "scf"), ("Parameter_Spent_Guild_Money", "scgg"),
        ("Parameter_Earned_IAP_Money", "rcm"), ("Parameter_Earned_PVP_Money", "rcp"), ("Parameter_Earned_Coins", "rcg"),
        ("Parameter_Earned_Friend_Money", "rcf"), ("Parameter_Earned_Guild_Money", "rcgg"),
    ];

    /// <summary>The player comes into the game.</summary>
    public static void LogBucketEvent()
    {
        // Needs a loaded avatar, since its ID and name are all that is sent; without one the
        // platform hears nothing.
        if (AClientApis.myAvatar is { } avatar)
            RuntimePlugin.CallFunctionNoReturn("onLogLoginSucced", avatar.AvatarID, avatar.AvatarName);
    }

    /// <summary>
    /// The panel goes out under its enum name, such as "UI_Login", so renaming a member of UITYPE
    /// also changes what is counted.
    /// </summary>
    public static void LogView_PageEvent(UITYPE panel) => LogAppEvent("Event_View_Page", ("Parameter_UIType", panel));

    /// <summary>The player is refused something.</summary>
    /// <param name="creditType">What was missing; -1 if nothing was.</param>
    public static void LogUser_ErrorEvent(string description, int creditType) =>
        LogAppEvent("Event_User_Error", ("Parameter_Error_Desc", description), ("Parameter_Credit_Type", creditType));

    public static void LogCustom_EventEvent(string description) => LogAppEvent("Event_Custom", ("Parameter_Event_Desc", description));

    /// <summary>Something was told and the player did not want to hear it.</summary>
    public static void OnEvent_Skip(string type, string location) => LogAppEvent("Event_Skip", ("Parameter_Type", type), ("Parameter_Location", location));

    /// <param name="stars">A number, or "null".</param>
    public static void OnEvent_Rate(bool rated, string stars) => LogAppEvent("Event_Rate", ("Parameter_Rated", rated), ("Parameter_Value", stars));

    public static void LogEvent_DownloadAssets(string type, string point) => LogAppEvent("Event_Download_Assets", ("Parameter_Type", type), ("Parameter_Point", point));

    // Purchases and exchanges

    public static void LogSpentCreditsEvent(int item, int currency, int price, int count) => LogAppEvent(
        "EventSpendVirtualCurrency",
        ("ParameterItemName", currency switch { 1 => "金币", 2 => "光影币", 3 => "工会钱币", _ => currency }),
        ("ParameterVirtualCurrencyName", item), ("ParameterValue", price), ("parameter_number_item", count));

    /// <summary>
    /// The price is written with a point whatever the player's language: 4.99 arrives as "4.99".
    /// </summary>
    public static void LogInitiatedCheckoutEvent(string goods, string kind, int count, string currency, double price, string payType) => LogAppEvent(
        "EventBeginCheckout",
        ("ParameterItemName", goods), ("ParameterVirtualCurrencyName", kind), ("ParameterQuantity", count), ("ParameterCurrency", currency),
        ("PayType", payType), ("ParameterValue", price));

    public static void LogInitiated_AdEvent(string description) => LogAppEvent("Event_Initiated_Ad", ("Parameter_Ad_Desc", description));

    public static void LogCompleted_AdEvent(string description) => LogAppEvent("Event_Completed_Ad", ("Parameter_Ad_Desc", description));

    public static void LogExchangeEvent(int count) => LogAppEvent("Event_Convert_Money", ("Parameter_Nmbr_Converted", count));

    /// <summary>
    /// Takes no amount from the caller: it sends the avatar's count as it stands, so it matters
    /// whether the avatar has been updated before the call. Without an avatar it sends 0.
    /// </summary>
    public static void OnEvent_Convert_Energy() =>
        LogAppEvent("Event_Convert_Energy", ("Parameter_Nmbr_Converted", AClientApis.myAvatar?.TotalExchangeEnergyCount ?? 0));

    /// <param name="rarities">How many came of each rarity.</param>
    public static void LogPullEvent(string type, int count, IReadOnlyList<int> heroes, IReadOnlyDictionary<int, int> rarities) => LogAppEvent(
        "Event_Pull",
        [
            ("Parameter_Pull_Type", type), ("Parameter_Pull_Number", count),
            .. Enumerable.Range(0, MostPulledHeroes).Select(i => ($"Parameter_Pulled_Hero{(i == 0 ? "" : i + 1)}", i < heroes.Count ? (object)heroes[i] : "null")),
            ("Parameter_Pulled_Rare", rarities.GetValueOrDefault(3)), ("Parameter_Pulled_Epic", rarities.GetValueOrDefault(4)),
            ("Parameter_Pulled_Legendary", rarities.GetValueOrDefault(5)),
        ]);

    // Tasks and rewards

    public static void LogClaim_AchievementEvent(int achievement) => LogAppEvent("Event_Claim_Achievement", ("Parameter_Achievement_ID", achievement));

    /// <summary>
    /// Shares Parameter_Daily_Task_ID with the claim event, by which the two can be matched for a
    /// task.
    /// </summary>
    public static void LogUnlocked_Daily_TaskEvent(int task) => LogAppEvent("Event_Unlocked_Daily_Task", ("Parameter_Daily_Task_ID", task));

    public static void LogClaim_Daily_TaskEvent(int task) => LogAppEvent("Event_Claim_Daily_Task", ("Parameter_Daily_Task_ID", task));

    public static void LogClaim_Daily_RewardEvent(int check) => LogAppEvent("Event_Claim_Daily_Reward", ("Parameter_Monthly_Daily_Check_ID", check));

    public static void LogEvent_Claimed_Online_Gift(int gift) => LogAppEvent("Event_Claimed_Online_Gift", ("Parameter_Gift_ID", gift));

    // Heroes and items

    public static void LogClaim_HeroEvent(int hero) => LogAppEvent("Event_Claim_Hero", ("Parameter_Hero_ID", hero));

    public static void LogHero_ManagementEvent(int hero, string type) =>
        LogAppEvent("Event_Hero_Management", ("Parameter_Hero_ID", hero), ("Parameter_Hero_Mngmnt_Type", type));

    public static void LogItem_ManagementEvent(int item, string type, int hero, int enhanceLevel, int count) => LogAppEvent(
        "Event_Item_Management",
        ("Parameter_Item_ID", item), ("Parameter_Item_Mngmnt_Type", type), ("Parameter_Hero_ID", hero),
        ("Parameter_Enhance_Level", enhanceLevel), ("Parameter_Item_Number", count));

    public static void LogEvent_StarUp(int hero, int star, int ownPieces, int friendPieces, int factionPieces) => LogAppEvent(
        "Event_Star_Up",
        ("Parameter_Hero_ID", hero), ("Parameter_New_Star_Lvll", star), ("Parameter_Org_Pieces", ownPieces),
        ("Parameter_Frnd_Pieces", friendPieces), ("Parameter_Fctn_Pieces", factionPieces));

    // Battles

    /// <param name="speed">"x1" to "x4".</param>
    public static void LogStage_AttemptEvent(int stage, BattleReport battle, string speed) =>
        LogAppEvent("Event_Stage_Attempt", [("Parameter_Stage_ID", stage), .. battle.Parameters, ("Parameter_Speed", speed)]);

    /// <summary>
    /// Carries the same battle parameters as a stage attempt but no speed, and names its stage
    /// Parameter_Grid_ID.
    /// </summary>
    public static void LogGridStage_AttemptEvent(int stage, BattleReport battle) =>
        LogAppEvent("Event_Grid_Attempt", [("Parameter_Grid_ID", stage), .. battle.Parameters]);

    public static void LogPVP_ManagementEvent(string type) => LogAppEvent("Event_PVP_Management", ("Parameter_PVP_Mngmnt_Type", type));

    public static void LogPVP_BattleEvent(int bracket, int rank, bool won, int stars) => LogAppEvent(
        "Event_PVP_Battle",
        ("Parameter_PVP_Bracket", bracket), ("Parameter_Challenge_Rank", rank), ("Parameter_Results", won), ("Parameter_Stars", stars));

    /// <summary>How a player orders the skills of a team. A combo counts when another one, or a skill without any, follows it.</summary>
    public static void OnLogGuild_QueueManagment(string type, IReadOnlyList<HeroSkillQueue> queue)
    {
        // Indexed by the kind of combo, of which 2 to 5 are reported. The condition in the loop
        // lets only these indexes through, so the six places are enough whatever values the queue
        // holds.
        var combos = new int[6];
        // A value of 0 means no combo. Starting with it keeps the first entry from closing a run
        // that never began.
        int last = 0, length = 1;
        foreach (var combo in queue.Select(static entry => entry.bCombo))
        {
            // A run of equal values is counted when a different value ends it. A run of exactly
            // two counts as a 2-combo whatever its value; any other length counts under its value
            // if that is 3, 4 or 5. So 3, 3, 3, 0 adds a 3-combo, 3, 3, 0 a 2-combo, and 1, 1, 1,
            // 0 nothing. A run that reaches the end of the queue is not counted, as nothing
            // follows it.
            if (last != 0 && combo != last && (length == 2 || last is 3 or 4 or 5))
                combos[length == 2 ? 2 : last]++;
            // Must come after the check above, which still needs the length of the run that has
            // just ended.
            length = last != 0 && combo == last ? length + 1 : 1;
            last = combo;
        }

        LogAppEvent(
            "Event_Qu_Mngmt",
            [
                ("Parameter_Type", type), ("Parameter_2Combo", combos[2]), ("Parameter_3Combo", combos[3]), ("Parameter_4Combo", combos[4]),
                ("Parameter_5Combo", combos[5]), ("Parameter_QueueSize", queue.Count), ("Parameter_NmbSpecal", Count(4)), ("Parameter_Nmbawaken", Count(5)),
                ("Parameter_NmbHeroes", queue.CountBy(static entry => entry.heroID).Count(static hero => hero.Value == 1)),
                .. Enumerable.Range(0, MostQueuedSkills).Select(i => ($"Parameter_slt{i + 1}Skill", (object)(i < queue.Count ? queue[i].skillID : 0))),
            ]);

        // Looks up each entry's skill in the current tables. An entry without a row there has no
        // type and is not counted; a skill queued twice counts twice.
        int Count(int skillType) => queue.Count(entry => GameTables.Current.SkillBase.GetElement(entry.skillID)?.Type == skillType);
    }

    // Friends and guilds

    public static void LogFriend_ManagementEvent(bool sent, bool accepted, bool rejected, bool deleted) => LogAppEvent(
        "Event_Friend_Management",
        ("Parameter_Send_Request", sent), ("Parameter_Accept_Request", accepted), ("Parameter_Reject_Request", rejected), ("Parameter_Delete_Friend", deleted));

    public static void LogFriend_GiftEvent(int count) => LogAppEvent("Event_Friend_Gift", ("ParameterValue", count));

    /// <summary>Counted under the name of a raid.</summary>
    public static void LogGuild_JoinEvent(string guild, int size, int bracket, int rank, int level) => LogAppEvent(
        "Event_Guild_Raid",
        ("Parameter_Guild_ID", guild), ("Parameter_Guild_Size", size), ("Parameter_Guild_Bracket", bracket), ("Parameter_Guild_Rank", rank), ("Parameter_User_Level", level));

    public static void LogGuild_LeaveEvent() => LogAppEvent("Event_Guild_Leave", ("ParameterValue", -1));

    /// <summary>Counted under the name of a joining.</summary>
    public static void LogGuild_CreateEvent(int level, int vipLevel, int bracket, int rank) => LogAppEvent(
        "Event_Guild_Join",
        ("Parameter_User_Level", level), ("Parameter_VIP_Level", vipLevel), ("Parameter_PVP_Bracket", bracket), ("Parameter_PVP_Rank", rank));

    /// <summary>
    /// Shares the event name Event_Guild_Raid with LogGuild_JoinEvent. Only the parameters tell
    /// them apart: a raid has Parameter_Stage_ID, a joining has Parameter_Guild_Size.
    /// </summary>
    public static void LogGuild_RaidEvent(string guild, int stage, int damageRank, bool won) => LogAppEvent(
        "Event_Guild_Raid",
        ("Parameter_Guild_ID", guild), ("Parameter_Stage_ID", stage), ("Parameter_Damage_Rank", damageRank), ("Parameter_Result", won));

    /// <summary>
    /// The outcome is Parameter_Results here and in LogPVP_BattleEvent, but Parameter_Result for
    /// raids and stages. These are separate names to the platform.
    /// </summary>
    public static void LogGuild_BattleEvent(string guild, int bracket, int rank, bool won, int survivingTeams) => LogAppEvent(
        "Event_Guild_Battle",
        ("Parameter_Guild_ID", guild), ("Parameter_Guild_Bracket", bracket), ("Parameter_Challenge_Rank", rank), ("Parameter_Results", won),
        ("Parameter_Surviving_Teams", survivingTeams));

    /// <param name="type">"Start", "Claim" or "Abandon".</param>
    public static void OnEvent_Mine(string type, string resource, int most, int claimed, int miners) => LogAppEvent(
        "Event_Mine",
        ("Parameter_Type", type), ("Parameter_Res_Type", resource), ("Parameter_Max_Res", most), ("Parameter_Claim_Amnt", claimed), ("Parameter_Nmb_Miners", miners));

    /// <summary>How far a player has come, with each new level.</summary>
    public static void LogProfile_LevelEvent(HeroSummary heroes, int daysLoggedIn, int timeLoggedIn)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // Hero figures and login times come from the caller, the rest from the avatar. Each of the
        // Currencies adds one parameter with the sum the avatar keeps for it. Gaps are sent as 0
        // rather than left out: the rank of a player without a guild, a missing friends list, or a
        // number of initial stars that no hero has.
        LogAppEvent(
            "EventLevelUp",
            [
                ("ParameterHeroAvgLvl", heroes.AverageLevel), ("ParameterHeroCount", heroes.Count), ("ParameterHeroMdnLvl", heroes.MedianLevel),
                .. Currencies.Select(currency => (currency.Name, (object)avatar.GetIntParamValue(currency.Parameter))),
                ("Parameter_PVP_Bracket", GameCommon.GetPvpBrackeIndex(avatar.Bracket)), ("Parameter_Guild_Rank", avatar.IsInGuild ? avatar.CurGuildPriority : 0),
                ("Parameter_Hero_Avg_Star", heroes.AverageStar), ("Parameter_Hero_Mdn_Star", heroes.MedianStar),
                ("Parameter_Hero_Avg_Gear", heroes.AverageGear), ("Parameter_Hero_Mdn_Gear", heroes.MedianGear),
                ("Parameter_Nmbr_Friends", avatar.lFriends?.Count ?? 0), ("Parameter_VIP_Lvl", avatar.VipLevel), ("ParameterLevel", avatar.Level),
                .. Enumerable.Range(1, 3).Select(star => ($"Parameter_Org_Nmbr_{star}_star", (object)heroes.InitialStars.GetValueOrDefault(star))),
                ("Parameter_Days_Logged_In", daysLoggedIn), ("Parameter_Time_logged_in", timeLoggedIn),
            ]);
    }

    /// <summary>Something else that is worth counting.</summary>
    public static void LogAppEvent(string name, params IReadOnlyList<(string Name, object Value)> parameters)
    {
        // Keeps the parameters in the caller's order. A name given twice keeps its first place and
        // takes the later value.
        var texts = new OrderedDictionary<string, string>();
        // Numbers and truth values become text too, independent of the player's language: true is
        // "True" and 1.5 is "1.5". A null value becomes an empty text.
        foreach (var (key, value) in parameters)
            texts[key] = Convert.ToString(value, CultureInfo.InvariantCulture)!;
        // An event without parameters gets an empty text, not "{}". The serializer escapes
        // characters such as those of the Chinese currency names, and reading the JSON restores
        // them.
        RuntimePlugin.CallFunctionNoReturn("onLogData", name, texts.Count > 0 ? JsonSerializer.Serialize(texts) : "");
    }
}

/// <summary>How a battle went. Combos count by their length.</summary>
public sealed record BattleReport(bool Won, int Stars, int Heroes, bool IsManual, int Specials, int Awakenings, int Combos2, int Combos3, int Combos4, int Combos5)
{
    /// <summary>
    /// Both battle events spread this list after their own ID, so a parameter added or renamed here
    /// changes both.
    /// </summary>
    internal IEnumerable<(string, object)> Parameters =>
    [
        ("Parameter_Result", Won), ("Parameter_Enter_Heroes", Heroes), ("Parameter_Stars", Stars), ("Parameter_AutoSetup", IsManual ? "Manual" : "Auto"),
        ("Parameter_1special", Specials), ("Parameter_1awaken", Awakenings), ("Parameter_2Combo", Combos2), ("Parameter_3Combo", Combos3),
        ("Parameter_4Combo", Combos4), ("Parameter_5Combo", Combos5),
    ];
}
