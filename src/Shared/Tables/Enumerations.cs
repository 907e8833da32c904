namespace Shared.Tables;

/// <summary>Whom the game is distributed by. Tables name channels by value or by name.</summary>
public enum Channel
{
    AndroidTest = 0, AppleUSA = 1, TencentYYB = 2, AppleCHN = 3, TapTap = 4, Qihoo360 = 5,
    YiJie = 6, BiliBili = 7, HuaWei = 8, XiaoMi = 9, OPPO = 10, Google = 11,
}

public enum MaterialType
{
    Nono = 0, ExpBottle = 1, DesignChart = 2, DesignChartFragment = 3, HeroFragment = 4, GoodsItem = 5, SynthesisItem = 6, Tape = 7,
}

/// <summary>Num counts the kinds.</summary>
public enum ERandomShopType
{
    NormalShop = 1, ArenaShop = 2, FriendShop = 3, GuildShop = 4, CouponShop = 5, YuanZhengShop = 6, TowerShop = 7, SkinShop = 8, Num = 9,
}

public enum EPaymentType
{
    Diamond = 1, GiftPackage = 2, WeeklyCard = 3, MonthlyCard1 = 4, SectionCard = 5, YearlyCard = 6, Ensurance = 7, LevelPackage = 8,
    MonthlyCard2 = 42, MonthlyCard3 = 43,
    DoubleTask1 = 101, DoubleTask2, DoubleTask3, DoubleTask4, DoubleTask5, DoubleTask6,
    HeroMonthlyCard1 = 201, HeroMonthlyCard2, HeroMonthlyCard3, HeroMonthlyCard4, HeroMonthlyCard5, HeroMonthlyCard6,
    HeroMonthlyCard7, HeroMonthlyCard8, HeroMonthlyCard9, HeroMonthlyCard10, HeroMonthlyCard11, HeroMonthlyCard12,
}

public enum EActivity { ReceiveGift = 3, Tower = 4 }

/// <summary>The buildings of the city, each the way to something that opens with it. The value is the row in the table.</summary>
public enum BuildingType
{
    None, MainCity, Airport, Pagoda, Temple, Wharf, Laboratory, Floor, Call, Elevator, Fortune, Tower,
}

/// <summary>The functions that open by level, the rows of FunctionOpenLevel.</summary>
public enum FunctionOpenType
{
    Friends = 1, Guild = 2, Forging = 3, SkillQueue = 4, DailyTasksReward = 5, Chat = 6, WeeklyTasksReward = 7,
    OpenApplicationInNews = 8, PVP3v3 = 9, Tower = 10,
}

/// <summary>
/// What daily tasks ask for; the value is the id of the task. The weekly task of the same kind and the chain of achievements
/// bear that number plus <see cref="EDailyTaskType.Weekly"/>.
/// </summary>
public enum EDailyTaskType
{
    WinStage = 1, EnergyBottle = 2, UsePotion = 3, FightArena = 4, DrawHero = 5, TrainSkill = 6, Forge = 7, GiveFriend = 8, BuyGoods = 9, RaidTickets = 10,
    ExchangeGold = 11, WearEquipment = 12, Chat = 13, ClaimDailyBox = 14, RaiseClass = 15, RaiseStar = 16, CallHero = 17,
    Weekly = 100,
}

public enum StageMapType
{
    None = 0, PveStage = 1, GuildStage = 2, SecondaryLineOne = 3, SecondaryLineTwo = 4, SecondaryLineThree = 5, ActivityStage = 6,
}

public enum StageType
{
    Explore = 1, Recruit = 2, Nightmare = 3,
    SecondaryLineOneExplore = 4, SecondaryLineOneRecruit = 5, SecondaryLineOneNightmare = 6,
    SecondaryLineTwoExplore = 7, SecondaryLineTwoRecruit = 8, SecondaryLineTwoNightmare = 9,
    SecondaryLineThreeExplore = 10, SecondaryLineThreeRecruit = 11, SecondaryLineThreeNightmare = 12,
    ActivityExplore = 110, ActivityRecruit = 111, ActivityNightmare = 112,
}

public enum FarmType { CorporateFactions = 1, RestraintRelationship = 2, GoldCoin = 3 }

/// <summary>The tiers of the training grounds; the value is also the number of teams.</summary>
public enum TrainingGroundType { Group = 1, Department = 2, Company = 3 }

public enum ExpeditionDifficulty { Normal = 1, Hard = 2, Hell = 3 }

public enum EBracket { Novel = 0, Growth = 1, Breakout = 2, SaWW100000 = 3, SaWW10000 = 4 }

public enum ERealtimeBattleBracket { B5 = 0, B4 = 1, B3 = 2, B2 = 3, B1_Highest = 4 }

/// <summary>What conditions of a day ask of a team.</summary>
public enum ConditionGroupType
{
    LimitMaxHero = 1, TypeAllow = 2, HeroOrientationFilter = 3, SexFilter = 4, RoleTypeAllow = 5,
    AllySideSkillBase = 6, AllySideSkillBase2 = 7, DamageTypeFilter = 8,
}
