/*
 * Pins down rules that depend on time, counters or tables: energy, shops, purchase limits, logins,
 * VIP levels, monthly tasks and weekdays. Where time matters, a test sets Game.Now, calls the
 * avatar and moves the clock on as needed. Counters are often written straight through
 * SetParamValue, which spares the test the calls that would lead to them. The parameter names used
 * there are therefore part of what is tested.
 */
using Shared.Model;
using Shared.Tables;

namespace Shared.Tests.Model;

public class AvatarRulesTests
{
    /// <summary>
    /// The windows start at 0, 8 and 16 o'clock, and one bottle may be taken in each. At 09:30 with
    /// the last one at 08:10 the next window is 16:00, which is 6.5 hours or 23400 seconds away.
    /// After the evening window the next start is 0, so 19:00 leaves 5 hours or 18000 seconds. A
    /// last time that is no date counts as never taken.
    /// </summary>
    [Theory]
    [InlineData("2024/05/15 09:30:00", "2024/05/15 08:10:00", false, 16, 23400)]
    [InlineData("2024/05/15 09:30:00", "2024/05/14 09:00:00", true, 8, 0)]
    [InlineData("2024/05/15 10:59:59", "2024/05/15 02:00:00", true, 8, 0)]
    [InlineData("2024/05/15 05:00:00", "", false, 8, 10800)]
    [InlineData("2024/05/15 19:00:00", "", false, 0, 18000)]
    [InlineData("2024/05/15 18:10:00", "2024/05/15 16:00:00", false, 0, 21000)]
    [InlineData("2024/05/15 16:00:00", "2024/99/99 16:00:00", true, 16, 0)]
    public void An_energy_bottle_waits_in_each_of_three_windows(string now, string last, bool available, int nextStart, int seconds)
    {
        var game = new Game { Now = now };
        var avatar = game.Avatar();
        avatar.lastDailyEnergyBottleTime = last;

        // With false the method only looks, and with true below it takes the bottle, so the second
        // true must fail.
        Assert.Equal((available, nextStart), (avatar.TestDailyEnergyBottle(false, out var next), next.Start));
        Assert.Equal(seconds, avatar.LastDailyEnergyBottleSecond);

        Assert.Equal(available, avatar.TestDailyEnergyBottle(true));
        Assert.False(avatar.TestDailyEnergyBottle(true));
        // Only a successful attempt writes the time, and a refused one leaves the old text as it
        // was.
        Assert.Equal(available ? now : last, avatar.lastDailyEnergyBottleTime);
    }

    /// <summary>
    /// Periods are counted from midnight. Exactly at a change, such as 21:00, the full 10800
    /// seconds remain and not 0.
    /// </summary>
    [Theory]
    [InlineData("2024/05/15 20:59:59", 1)]
    [InlineData("2024/05/15 21:00:00", 10800)]
    [InlineData("2024/05/15 00:00:00", 10800)]
    public void The_normal_shop_gets_new_goods_every_three_hours(string now, int seconds) =>
        Assert.Equal(seconds, new Game { Now = now }.Avatar().NormalShopLastRefreshTime);

    /// <summary>The limits 1 to 3 stand for a day, a week from Monday and a month.</summary>
    [Theory]
    [InlineData(1, "2024/05/15 23:59:59", "2024/05/16 00:00:00", 1)]
    [InlineData(1, "2024/05/15 00:00:00", "2024/05/15 23:59:59", 3)]
    [InlineData(2, "2024/05/13 00:00:00", "2024/05/19 23:59:59", 3)]
    [InlineData(2, "2024/05/19 23:59:59", "2024/05/20 00:00:00", 1)]
    [InlineData(3, "2024/02/01 00:00:00", "2024/02/29 23:59:59", 3)]
    [InlineData(3, "2024/05/31 23:59:59", "2024/06/01 00:00:00", 1)]
    [InlineData(0, "2020/01/01 00:00:00", "2024/05/15 00:00:00", 3)]
    public void Purchases_are_counted_by_period(int period, string before, string now, int count)
    {
        // Two purchases are made at the first time and one at the second: 3 means the same period,
        // 1 that the count began anew. Period 0 has no end, so even years later it gives 3.
        var game = new Game(new() { Payment = [new() { id = 7, TimeLimit = period }] }) { Now = before };
        var avatar = game.Avatar();
        avatar.OnAddPayLimits(7);
        avatar.OnAddPayLimits(7);
        game.Now = now;
        avatar.OnAddPayLimits(7);

        // The stored time is that of the latest purchase, not of the first in the period.
        Assert.Equal((Game.Seconds(now), count), avatar.OnGetPayLimits()[7]);
        // True only when the limit of 3 is reached within a running period, so period 0 never
        // blocks.
        Assert.Equal(period > 0 && count == 3, avatar.OnCheckIsInPayCycle(Game.Seconds(before), period, count, 3));
    }

    [Fact]
    public void A_login_is_noted_once_a_day()
    {
        var game = new Game { Now = "2024/05/15 23:00:00" };
        var avatar = game.Avatar();
        foreach (var time in new[] { "2024/05/15 23:00:00", "2024/05/15 23:59:00", "2024/05/16 00:01:00" })
        {
            game.Now = time;
            avatar.OnAddLoginDailyRecords(game.Rules.Now);
        }

        // The date decides, not the time elapsed: 23:59 adds nothing, while 00:01, two minutes
        // later, does.
        Assert.Equal([Game.Seconds("2024/05/15 23:00:00"), Game.Seconds("2024/05/16 00:01:00")], avatar.OnGetLoginDailyRecords());
        Assert.Equal(2, avatar.TotalLoginCount);
    }

    [Fact]
    public void Energy_comes_back_from_the_moment_it_stops_being_full()
    {
        // The maximum is 90 from the level plus 10 from VIP level 0, so 100 is exactly full.
        var game = new Game(new() { ExpData = [new() { id = 1, MaxEnergy = 90 }], VIPData = [new() { id = 0, maxEnergyInc = 10 }] });
        var avatar = game.Avatar();
        avatar.Level = 1;
        avatar.SetParamValue("Energy", 100, false);

        // The first point below the maximum starts the clock at 12:00:00.
        avatar.Energy = 99;
        game.Now = "2024/05/15 12:01:40";
        // Spending again 100 seconds later must not restart it. A point takes 345 seconds, so 245
        // remain for the first, and full energy needs another 345 for the second.
        avatar.Energy = 98;
        Assert.Equal((245, 345 + 245), (avatar.LastEnergyRestoreSeconds, avatar.EnergyRestoreFullSeconds));
    }

    [Fact]
    public void A_monthly_card_lends_a_VIP_level()
    {
        var avatar = new Game().Avatar();
        // The card raises the effective level only, and the real one stays 0.
        avatar.SetParamValue("cpp_43", 1, false);
        Assert.Equal((1, 0), (avatar.VipLevel, avatar.GetRealVipLevel()));

        avatar.TempVIP = 5;
        Assert.Equal(5, avatar.VipLevel);
    }

    /// <summary>
    /// Prices rise in steps and then stay at the last one: 18 refreshes cost 3200, and so does a
    /// count near int.MaxValue, which must not overflow.
    /// </summary>
    [Theory]
    [InlineData(ERandomShopType.ArenaShop, 0, 100)]
    [InlineData(ERandomShopType.ArenaShop, 2, 200)]
    [InlineData(ERandomShopType.ArenaShop, 18, 3200)]
    [InlineData(ERandomShopType.ArenaShop, int.MaxValue - 2, 3200)]
    [InlineData(ERandomShopType.YuanZhengShop, 1, 10)]
    [InlineData(ERandomShopType.YuanZhengShop, 5, 100)]
    [InlineData(ERandomShopType.NormalShop, 9, 1)]
    [InlineData(ERandomShopType.TowerShop, 0, 1000000)]
    public void New_goods_cost_more_each_time(ERandomShopType shop, int refreshed, int cost)
    {
        var avatar = new Game().Avatar();
        avatar.SetParamValue(AAvatarCommon.GetRandomShopRefreshCountParamName(shop), refreshed, false);
        Assert.Equal(cost, avatar.OnGetRandomShopRefreshCost(shop));
    }

    [Fact]
    public void The_monthly_tasks_start_anew_except_those_of_an_activity()
    {
        // An ActivityID of 0 or int.MaxValue means that the row belongs to no activity. So entry 1
        // is cleared from both lists and entry 2, of activity 16, survives.
        var avatar = new Game(new()
        {
            DoubleTasks = [new() { id = 1, ActivityID = 0 }, new() { id = 2, ActivityID = 16 }, new() { id = 3, ActivityID = 16 }],
            DoubleTaskRewards = [new() { id = 1, ActivityID = int.MaxValue }, new() { id = 2, ActivityID = 16 }],
        }).Avatar();
        foreach (var id in new[] { 1, 2 })
        {
            avatar.AddDoubleTaskCompleted(id);
            avatar.AddDoubleTaskRewardReceived(id);
        }

        avatar.MonthlyScore = 70;
        avatar.SetParamValue("ptp_106", 1, false);
        avatar.OnResetDoubleTaskParams();

        Assert.Equal(("2", "2", "", 0, false), (avatar.GetStringParamValue("dtc"), avatar.GetStringParamValue("rdtr"), avatar.GetStringParamValue("rpdtr"), avatar.MonthlyScore, avatar.IfPayTypeBought(106)));
    }

    /// <summary>
    /// 14 May 2024 is a Tuesday, yet at 02:59 it still counts as Monday, 1. Sunday is 0, which the
    /// early hours of Monday 13 May show.
    /// </summary>
    [Theory]
    [InlineData("2024/05/14 02:59:00", 1)]
    [InlineData("2024/05/14 03:00:00", 2)]
    [InlineData("2024/05/12 02:59:00", 6)]
    [InlineData("2024/05/13 02:59:00", 0)]
    public void Weekdays_change_at_three(string now, int weekday)
    {
        var time = new AServerTimeManager(new Game { Now = now }.Rules.Clock);
        // Tries -7 to 13 to prove that just one number matches, so 7 is not accepted for Sunday.
        Assert.Equal([weekday], Enumerable.Range(-7, 21).Where(time.TestIsWeeklyDay));
    }
}
