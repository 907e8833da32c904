namespace Shared.Tables;

/// <summary>The game's fixed numbers that are not in the data tables. Items of the tables bear the ids given here.</summary>
public static class InitValueDefs
{
    // Item ids of currencies and points
    public const int ID_EXP = 1000; // experience
    public const int ID_GOLD = 1001;
    public const int ID_MONEY = 1002;
    public const int ID_FRIENDGIFT = 1003;
    public const int ID_GuildGold = 1004;
    public const int ID_PVPScore = 1005;
    public const int ID_MonthSubscriptionHeroPiece = 1006;
    public const int ID_ExplorePoint = 1007;
    public const int ID_LoginTaskScore = 1009;
    public const int ID_BasicKey = 1010;
    public const int ID_AdvancedKey = 1011;
    public const int ID_YuanZhengCoin = 1012;
    public const int ID_TrialHero3 = 1013;
    public const int ID_BlackHero = 1014;
    public const int ID_DoubleTaskHero = 1015;
    public const int ID_TowerScore = 1016;
    public const int ID_XianshikcHero = 1018;
    public const int ID_DoubleTaskScore1 = 1021;
    public const int ID_DoubleTaskScore2 = 1022;
    public const int ID_DoubleTaskScore3 = 1023;
    public const int ID_DoubleTaskScore4 = 1024;
    public const int ID_DoubleTaskScore5 = 1025;
    public const int ID_SkillPoint = 1031;
    public const int ID_VIP_EXP = 1032;
    public const int ID_MinerRobCount = 10008;

    // Item ids of special items
    public const int ID_ENERGY = 100027;
    public const int RushLevelItem = 100026;
    public const int EnergyItem = 110120;
    public const int ID_UltimateSkillItem = 110127;
    public const int ID_TrialHero_Fragment = 39013;
    public const int ID_WANNENG_QUALITY3 = 320001;
    public const int ID_WANNENG_QUALITY4 = 320002;
    public const int ID_WANNENG_QUALITY5 = 320003;
    public const int ID_WANNENG_STAR1 = 320101;
    public const int ID_WANNENG_STAR2 = 320102;
    public const int ID_WANNENG_STAR3 = 320103;

    /// <summary>What stands in for keepsakes of this quality; 0 where nothing does.</summary>
    public static int UniversalFragment(int quality) => quality switch
    {
        3 => ID_WANNENG_STAR1,
        4 => ID_WANNENG_STAR2,
        5 => ID_WANNENG_STAR3,
        _ => 0,
    };

    // Lucky-draw tickets
    public const int BaseTickPullID = 110121;
    public const int AdvanceTickPullID = 110122;
    public const int FocusedTickPullID = 110123;
    public const int BlackTickPullID = 110134;

    // Heroes and skills
    public const int FirstHero = 10106;
    public const int DefaultSuperSkillID = 300301;
    public const int MiniHeroLevelLimit = 0;
    public const int SkillUpCost = 1;
    public const int BuySkillPointPerTime = 10;
    public const int cGainSkillPointSeconds = 300;
    public const int EveryEnhancePointCost = 1500;

    // Kinds of hero lineups
    /// <summary>Heroes that a team may have; there is one place more.</summary>
    public const int TeamHeroCount = 5;

    public const int PveHeroQueueType = 0;
    public const int ArenaHeroQueueType = 1;
    public const int GuildMateHeroQueueType = 2;
    public const int GuildRaidHeroQueuType = 3;
    public const int ExploreHeroQueuType = 4;
    public const int RealtimeBattleHeroQueueType = 5;
    public const int ExplorerPVPHeroQueueType1 = 6;
    public const int ExplorerPVPHeroQueueType2 = 7;
    public const int ExplorerPVPHeroQueueType3 = 8;
    public const int YuanZhengHeroQueueType = 9;
    public const int RealtimeBattleEnqueuedHeroQueueType = 10;
    public const int Pvp3V3QueueType_1 = 11;
    public const int Pvp3V3QueueType_2 = 12;
    public const int Pvp3V3QueueType_3 = 13;
    public const int ConditionalPVEQueueType = 14;
    public const int WorldBossHeroQueueType = 15;
    public const int TowerHeroQueueType = 16;
    public const int HeroSlotType = 17;

    // Durations in seconds
    public const int OneHourSeconds = 3600;
    public const int ThreeHourSeconds = 10800;
    public const int FourHourSeconds = 14400;
    public const int EightHourSeconds = 28800;
    public const int TwelveHourSeconds = 43200;
    public const int OneDaySeconds = 86400;
    public const int TwoDaySeconds = 172800;
    public const int ThreeDaySeconds = 259200;
    public const int FiveDaySeconds = 432000;

    // Energy and stamina
    public const double cRestoreEnergySeconds = 345;
    public const int ReceivedEnergy = 60;
    public const int BuyEnergyCount = 120;
    public const int cRestoreEnergyBottleValue = 60;
    public const int ViewADAddEnergy = 10;
    public const int MinViewADSeconds = 0;
    public const int MaxSP = 10000;
    public const float dReduceRatio = 0.01f;

    // Arena
    /// <summary>Diamonds for fighting on at once.</summary>
    public const int ArenaRestPrice = 10;

    public const int RankCount = 20;
    public const int ArenaDailyChallengeCount = 5;
    public const int ArenaChallengeColdSecond = 600;
    public const int ArenaChallengeColdSecondClearMoney = 100;
    public const int ArenaDailyBoughtCount = 1;
    public const int ArenaDailyBoughtCost = 10;
    public const int PVPRoundSeconds = 150;

    // Real-time PVP
    public const int BattleStartMaxDelaySecond = 20;

    /// <summary>How long the loser of a round may take to change the team.</summary>
    public const int WaitingMaxSecond = 60;
    public const int LoserIsAIWaitingSecond = 15;
    public const int RealtimeHeroLevel = 65;
    public const int RealtimeHeroStar = 8;
    public const int RealtimeHeroQuality = 8;

    /// <summary>Row of SceneList.</summary>
    public const int RealtimeScene = 25;

    /// <summary>After so long somebody from the house plays against whoever does not insist on a player.</summary>
    public const int RealtimeRobotSeconds = 8;

    // Explore grid
    public const int ExplorePointBuyCount = 5;
    public const int cRestoreExplorePointSeconds = 1200;
    public const int MaxExploreCountPerPage = 140;
    public const int MinimumExploreLevel = 1;
    public const int ExploreResourceCount = 3;
    public const int MaxExploredSeconds = 43200;
    public const int ExploreRankCount = 15;

    // Expedition
    public const int RefreshYuanzhengDiceCount = 5;
    public const int YuanZhengInfoCount = 14;

    // Soul mines and miners
    public const int SoulMineExploreHeroCount = 1;
    public const int MaxWaitForRobTime = 60;
    public const int MinerRobPerCost = 2;
    public const int MinerHeroMinLevel = 1;
    public const int MaxBuyMinerRobCount = 12;
    public const int MaxMinerRobCount = 30;

    // PVE
    public const int MaxPVEWorldEventTypeCount = 6;
    public const int MaxPVEWorldEventLastHours = 4;
    public const int MaxPVEWorldEventCount = 3;
    public const int FarmType = 4;
    public const int FarmDailyExtraRewardCount = 2;
    public const int SpecialLevelType_TimeHole = 3;
    public const int SpecialLevelType_HeroTrain = 4;
    public const int cDungeonStartID = 100000000;
    public const int DropItemDuration = 60;
    public const int NoviceLevel = 10000;

    // Tasks, sign-in and cards
    public const int CompleteDailyTaskCount = 10;
    public const int CompleteWeeklyTaskCount = 5;
    public const int CompleteDailyTaskReward = 70;
    public const int ReceiveDailyTaskRewardLevel = 25;
    public const int MontylyActivityID = 16;
    public const int BuyMonthlyCheckRetrospect = 10;
    public const int MonthlyCardVIPLevel = 1;
    public const int MonthlyCardSeconds = 30 * 24 * 3600;
    public const int MinEnsurance = 60;

    // Names, chat and mail
    public const int ChangeNameCold = 172800;
    public const int WorldChatCold = 10;
    public const int cGainChatPointSeconds = 300;
    public const int SUBJECT_MAX_LENGTH = 40;
    public const int CONTENT_MAX_LENGTH = 400;
    public const int MAX_MAIL_NUM = 30;
    public const int MAX_MAIL_TIME = 864000;

    // Guilds
    public const int cMinLevelToJoinGuild = 1;
    public const int cMaxJoinGuildRequestCount = 5;
    public const int cMaxGuildJoinListCount = 20;
    public const int CreateGuildCostMoney = 100;
    public const int GuildWelcomeLength = 140;
    public const int GuildAnnounceLength = 250;
    public const int GuildNameLength = 16;
    public const int MaxGuildBattleSlotCount = 10;
    public const int MaxGuildBattleResultSlotCount = 10;
    public const int GuildChallengeGold = 100;
    public const int GuildChallengeCold = 3600;
    public const int GuildDailyChallengeCount = 3;
    public const int DailyGuildEnterLevelMaxCount = 2;

    /// <summary>The highest level that a guild may ask of newcomers.</summary>
    public const int HighestGuildMinLevel = 100;

    /// <summary>Guild coins for each fight of the guild's voyage, won or lost.</summary>
    public const int GuildEnterLevelCoins = 15;
    public const int ResetGuildEnterCost = 100;
    public const int MaxGuildMateCount = 30;

    /// <summary>Of a guild's name as players may choose it, in narrow letters; Chinese ones count twice.</summary>
    public const int ShortestGuildName = 6, LongestGuildName = 12;

    // Draws, coupons and exchange
    public const int CouponFetchLastCost = 30;
    public const int CouponLevel = 1;
    public const int MoneyCouponFreeCountRestoreTime = 86400;
    public const int GoldCouponFreeCountColdTime = 300;
    public const int DailyFreeCouponCount = 2;
    public const int CouponProtectGoldDropID = 399998;
    public const int CouponProtectMoneyDropID = 399999;
    public const int CouponProtectLevel = 10;
    public const int PayCouponCount = 30;

    /// <summary>The savings jar can be opened once it holds so much.</summary>
    public const int FullSavings = 60;

    public const int GoldExchange = 50000;

    // Shops and friends
    public const int RandomShopMaxGoods12 = 12;
    public const int MaxPendingFriend = 5;
    public const int MaxFriendRequest = 100;

    /// <summary>How many of those who ask to become a friend are shown at a time.</summary>
    public const int ShownFriendRequests = 15;
    public const int FriendWithoutRobotCount = 18;

    /// <summary>Generated default names start with it and need not pass the word filter.</summary>
    public const string RandomNamePrefix = "Zorov30";

    public const int ChatPointCost = 1;
    public const int HeroWeaponSlotCount = 6;
    public const int BuyLevelCount = 3;
    public const int ArenaEnterLevel = 1;
    public const int ShortestNameLength = 2;
    public const int LongestNameLength = 12;
    public const float ArenaBattleTimeScale = 0.25f;

    /// <summary>Purchases that the avatar keeps a set of parameters for.</summary>
    public static IReadOnlyList<EPaymentType> NeedReceiptPayments { get; } =
    [
        EPaymentType.WeeklyCard, EPaymentType.MonthlyCard1, EPaymentType.MonthlyCard2, EPaymentType.MonthlyCard3,
        EPaymentType.SectionCard, EPaymentType.YearlyCard,
        .. Enumerable.Range((int)EPaymentType.HeroMonthlyCard1, 12).Select(type => (EPaymentType)type),
    ];

    /// <summary>The experience potions, largest first.</summary>
    public static IReadOnlyList<int> poisons { get; } = [100005, 100004, 100003, 100002, 100001];

    public static IReadOnlyList<int> tickes { get; } = [BaseTickPullID, AdvanceTickPullID, FocusedTickPullID];
    public static IReadOnlyList<int> RealtimeBracketSep { get; } = [2, 3, 4, 5];
    public static IReadOnlyList<int> RealtimeBattleHeroSkillLevels { get; } = [70, 70, 50, 30];

    /// <summary>Guild ranks, with the name and the most members of each.</summary>
    public static IReadOnlyList<int> MaxGuildPrioritiers { get; } = [0, 1, 2];
    public static IReadOnlyList<string> GuildPriorityNames { get; } = ["员工", "CEO", "总监"];
    public static IReadOnlyList<int> MaxGuildPriorityCounts { get; } = [29, 1, 4];

    public static int OnGetBuyMinerBreadCost(int count) => count / 2 * 50 + 50;

    /// <summary>Doubles with every third purchase, up to 3200.</summary>
    public static int GetSublevelCost(int iCount) => iCount >= 18 ? 3200 : 50 << (iCount / 3);

    public static int RandomShopMaxGoods(ERandomShopType type) =>
        type is ERandomShopType.NormalShop or ERandomShopType.FriendShop ? 10 : 9;
}
