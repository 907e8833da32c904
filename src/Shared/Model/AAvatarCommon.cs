using System.Collections.Immutable;
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>
/// The player's avatar. Its state is the parameters of parameters.schema; the members here derive caps, costs and waiting
/// times from them. What the client writes changes its own copy only, until the server sends the parameter again.
/// </summary>
public partial class AAvatarCommon : ACreatureBase
{
    public enum ECombatState { None = 0, CommonPvp = 1, MultiPvp = 2, WorldBoss = 3, League = 4, Arena = 5 }

    const int RestoreEnergySeconds = (int)InitValueDefs.cRestoreEnergySeconds;

    // First and last hour, each counted whole.
    static readonly ImmutableArray<(int Start, int End)> times = [(0, 2), (8, 10), (16, 18)];

    // By kind of draw; two kinds share a counter.
    static readonly ImmutableArray<string> CouponMustDropParams =
    [
        ParamNameDefs.CouponMustDrop0, ParamNameDefs.CouponMustDrop1, ParamNameDefs.CouponMustDrop2, ParamNameDefs.CouponMustDrop2,
        ParamNameDefs.CouponMustDrop3, ParamNameDefs.CouponMustDrop4, ParamNameDefs.CouponMustDrop5,
    ];

    readonly GameRules rules;

    public AAvatarCommon(GameRules rules)
    {
        this.rules = rules;
        BagComponent = RegistComponent(new ABagComponent(this));
        randomShopComponent = RegistComponent(new ARandomShopComponent(this));
        RegistAllParams();
    }

    public GameRules Rules => rules;

    public ABagComponent BagComponent { get; }

    public ARandomShopComponent randomShopComponent { get; }

    public string AvatarID
    {
        get => stringID;
        set => stringID = value is { Length: > 0 } ? value : throw new ArgumentException("Cannot set AvatarID with null value");
    }

    public ECombatState combatState { get; set; }

    public override bool InPVP => combatState is not (ECombatState.None or ECombatState.WorldBoss);

    /// <summary>Whether the program plays this avatar.</summary>
    public bool bAI { get; set; }

    /// <summary>Where the avatar stands.</summary>
    public AMapData mapData { get; internal set; } = new();

    /// <summary>Where the avatar stood before.</summary>
    public AMapData orignalMapData { get; } = new();

    /// <summary>The privileges of the VIP level; an empty row, granting nothing, for a level without one.</summary>
    public ZOR_Data_VIPData vipData => rules.Tables.VIPData.GetElement(VipLevel) ?? new();

    public ZOR_Data_ExpData? expData => rules.Tables.ExpData.GetElement(Level);

    public int MaxHeroLevel => expData?.MaxHeroLevel ?? 0;

    public int GetRealVipLevel() => GetIntParamValue(ParamNameDefs.VipLevel);

    /// <summary>The level that counts, which a monthly card or a trial may raise.</summary>
    public int VipLevel
    {
        get => Math.Max(GetRealVipLevel(), TempVIP);
        set => SetParamValue(ParamNameDefs.VipLevel, value, false);
    }

    public bool VipMonthCardValid =>
        OnGetPayCoupon((int)EPaymentType.MonthlyCard3) > 0 && GetIntParamValue(ParamNameDefs.TempVIP) < 2;

    public int TempVIP
    {
        get => VipMonthCardValid ? InitValueDefs.MonthlyCardVIPLevel : GetIntParamValue(ParamNameDefs.TempVIP);
        set => SetParamValue(ParamNameDefs.TempVIP, value, false);
    }

    public long TempVIPValidTime
    {
        get => VipMonthCardValid ? rules.Now : GetInt64ParamValue(ParamNameDefs.TempVIPValidTime);
        set => SetParamValue(ParamNameDefs.TempVIPValidTime, value, false);
    }

    /// <summary>When <see cref="TempVIP"/> ends. The server keeps the check time of a monthly card one month before its end, a trial has its own.</summary>
    public long TempVIPEndTime => VipMonthCardValid
        ? GetMonthSubscriptionReceiptCheckTime((int)EPaymentType.MonthlyCard3) + InitValueDefs.MonthlyCardSeconds
        : TempVIPValidTime;

    public int GetGold() => GetIntParamValue(ParamNameDefs.Gold);

    public int Energy
    {
        get => GetIntParamValue(ParamNameDefs.Energy);
        set
        {
            // Energy is restored from the moment at which it stops being full.
            if (Energy >= MaxEnergy)
                RestoreEnergyTime = rules.Now;
            SetParamValue(ParamNameDefs.Energy, value, false);
        }
    }

    public int MaxEnergy => expData is { } level ? level.MaxEnergy + vipData.maxEnergyInc : 0;

    public int LastEnergyRestoreSeconds => SecondsLeft(RestoreEnergyTime, RestoreEnergySeconds);

    public int EnergyRestoreFullSeconds =>
        Energy >= MaxEnergy ? 0 : (MaxEnergy - Energy - 1) * RestoreEnergySeconds + LastEnergyRestoreSeconds;

    public int SkillPointRestoreTime =>
        SkillPointLastTime == 0 ? 0 : SecondsLeft(SkillPointLastTime, InitValueDefs.cGainSkillPointSeconds);

    public int ChatPointRestoreTime =>
        ChatPointLastTime == 0 ? 0 : SecondsLeft(ChatPointLastTime, InitValueDefs.cGainChatPointSeconds);

    public int MaxChatPoint => vipData.chatPoints + 5;

    public int MaxSkillPoint => vipData.HeroPoints;

    public int BuySkillPointCost => Math.Min(50 * DailyBuySkillPointCount + 50, 250);

    public int LastRestoreExplorePointSeconds => SecondsLeft(RestoreExplorePointTime, InitValueDefs.cRestoreExplorePointSeconds);

    public int MaxExplorePoint => vipData.maxExplorePoint;

    // What is left for today; below 0 once a privilege has shrunk.
    public int DailyExploreChallengeLastCount => vipData.dailyExplorePvpCount - DailyExploreChallengeCount;
    public int LastYuanZhengPoints => vipData.dailyYuanZhengCount - YuanZhengPoints;
    public int LastFriendGiftCount => vipData.friendGiftCount - DailyFriendGiftCount;
    public int ArenaDailyLastBoughtChallengeCount => vipData.pvpBoughtCount - ArenaDailyBoughtChallengeCount;
    public int ArenaDailyLastChallengeCount => vipData.pvpReplay - ArenaDailyChallengeCount;

    public int ArenaChallengeColdTime => SecondsLeft(ArenaDailyChallengeColdEndTime, InitValueDefs.ArenaChallengeColdSecond);

    public int MaxDialyBuyArenaCount => Level * 10;

    /// <summary>Below 0 once the name may be changed again.</summary>
    public long NextCanChangeNameSeconds => LastChangeNameTime + InitValueDefs.ChangeNameCold - rules.Now;

    public int ChangeNameCost => Math.Min(100 * ChangeNameCount, 800);

    public int DailyViewAdSecond => SecondsLeft(DailyViewAdLastTime, 0);

    public long OnlineGiftSeconds => OnlineGiftStartTime == 0 ? 0 : rules.Now - OnlineGiftStartTime;

    /// <summary>Below 0 once the free draw is back.</summary>
    public long MoneyCouponFreeCountRestoreLastTime =>
        GetInt64ParamValue(ParamNameDefs.MoneyCouponFreeCountRestoreTime) + InitValueDefs.MoneyCouponFreeCountRestoreTime - rules.Now;

    /// <summary>Below 0 once the free draw is back.</summary>
    public long GoldCouponFreeCountColdLastTime =>
        GetInt64ParamValue(ParamNameDefs.GoldCouponFreeCountColdTime) + InitValueDefs.GoldCouponFreeCountColdTime - rules.Now;

    public int BuyMinerRobCountCost => Doubled(50, MinerRobCountBuyTime / 3);

    public int MinerRobFindCost => Math.Min(50 * MinerRobFindCount + 100, 1000);

    /// <summary>The day of creation is day 1.</summary>
    public int CreatedDay => (int)((rules.Now - GetInt64ParamValue(ParamNameDefs.CreateDay)) / InitValueDefs.OneDaySeconds) + 1;

    public int MonthlyDoubleTaskLastDay => MonthlyDoubleTaskResetDay - rules.Clock.DaysFromBegin();

    /// <summary>The normal shop gets new goods every three hours, from midnight on.</summary>
    public int NormalShopLastRefreshTime =>
        rules.Clock.Now is var now ? (int)(now.Date.AddHours(now.Hour / 3 * 3 + 3) - now).TotalSeconds : 0;

    public int ExplorePointCost => rules.Items.OnGetCommonIntArgument("ExplorePointPrice", ExplorePointDailyCount + 1);

    public int DoubleTaskCompleteAllNeedMoney =>
        rules.Items.GetCommonArgumentIdx("DoubleTaskCompletePrice", 0) * (rules.Items.OnGetAllDoubleTaskScore() - MonthlyScore);

    /// <summary>Whether the energy bottle was fetched today.</summary>
    public bool TodayReceivedEnergy => LastEnergyBottle.Date == rules.Clock.Now.Date;

    /// <summary>Seconds until the next energy bottle, 0 while one can be fetched.</summary>
    public int LastDailyEnergyBottleSecond
    {
        get
        {
            if (TestDailyEnergyBottle(false, out var next))
                return 0;

            var now = rules.Clock.Now;
            return (int)Math.Ceiling((now.Date.AddDays(next.Start <= now.Hour ? 1 : 0).AddHours(next.Start) - now).TotalSeconds);
        }
    }

    DateTime LastEnergyBottle
    {
        get
        {
            try
            {
                return GameClock.TimeFromString(lastDailyEnergyBottleTime);
            }
            catch (ArgumentOutOfRangeException)
            {
                return DateTime.MinValue;
            }
        }
    }

    public bool TestDailyEnergyBottle(bool bFetch) => TestDailyEnergyBottle(bFetch, out _);

    /// <summary>
    /// Whether the energy bottle of the current hours is still there, fetching it if asked to.
    /// </summary>
    /// <param name="nextTimeSep">First and last hour of the bottle that can be fetched now or next.</param>
    public bool TestDailyEnergyBottle(bool bFetch, out (int Start, int End) nextTimeSep)
    {
        var (now, last) = (rules.Clock.Now, LastEnergyBottle);
        var index = times.TakeWhile(window => window.End < now.Hour).Count();
        var available = index < times.Length && times[index].Start <= now.Hour;
        if (available && last.Date == now.Date && last.Hour >= times[index].Start && last.Hour <= times[index].End)
        {
            available = false;
            index++;
        }

        nextTimeSep = times[index % times.Length];
        if (available && bFetch)
            lastDailyEnergyBottleTime = GameClock.TimeToString(now);
        return available;
    }

    public int GetCouponMustDrop(int type) => GetIntParamValue(CouponMustDropParams[type]);

    public void SetCouponMustDrop(int type, int count) => SetParamValue(CouponMustDropParams[type], count, false);

    public int OnGetDailyFarmRewardCount(int type) => GetIntParamValue($"{ParamNameDefs.DailyFarmRewardCountPre}{type}");

    public void OnSetDailyFarmRewardCount(int type, int count) =>
        SetParamValue($"{ParamNameDefs.DailyFarmRewardCountPre}{type}", count, false);

    public int OnGetComboCount(int combo) => GetIntParamValue($"{ParamNameDefs.ComboCountPre}{combo}");

    public void OnSetComboCount(int combo, int count) => SetParamValue($"{ParamNameDefs.ComboCountPre}{combo}", count, false);

    public int OnAddComboCount(int combo, int add) => (int)AddParamValue($"{ParamNameDefs.ComboCountPre}{combo}", add, false);

    /// <summary>Seconds until so long after a moment, never below 0.</summary>
    int SecondsLeft(long since, int duration) => (int)Math.Clamp(since + duration - rules.Now, 0, int.MaxValue);

    /// <summary>A price that has doubled so many times; it stops growing before it would overflow.</summary>
    static int Doubled(int price, int times) => price << Math.Clamp(times, 0, 20);
}
