/*
 * Plans reminders on the device for the time the player is away. ReSendNotification clears the old
 * plan through ResetNotificationChannel and, for a connected player with an avatar, lets the
 * Refresh methods add activities, battle hours, expeditions and the tower. Each works out a number
 * of days, and Send turns it into a date and hands it to the platform.
 */
using System.Globalization;
using Client.Api;
using Shared.Model;
using Shared.Net;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>
/// Reminds players who are away of what is on in the game. The whole plan is made anew whenever they leave, and dropped when
/// they come back.
/// </summary>
public static class MyLocalNotification
{
    const int MonthlyEvent = 16, MoreGold = 12, ItemDrops = 10;
    const int MiddleOfMonth = 15;
    const int TowerDayRow = 24;
    const int Week = 7;
    const string Channel = "channel_id";

    // As the platform numbers them.
    const int HighImportance = 4, Public = 1;

    /// <summary>
    /// Send gives each reminder the next number. Starting again at 1 goes with cancelling the old
    /// ones.
    /// </summary>
    static int _notificationId = 1;

    /// <summary>The player is here: nobody needs to be reminded.</summary>
    public static void ResetNotificationChannel()
    {
        _notificationId = 1;
        RuntimePlugin.CallFunctionNoReturn("CancelNotifications");
        RuntimePlugin.CallFunctionNoReturn("RegisterNotificationChannel", Channel, "Default Channel", "Generic notifications",
            HighImportance, /* through silence: */ false, /* badge: */ true, /* lights: */ true, /* vibration: */ false, Public);
    }

    /// <summary>The player leaves.</summary>
    public static void ReSendNotification()
    {
        // Comes before the check, so a player who leaves without a connection loses the old plan
        // and gets no new one. It also registers the channel that Send names.
        ResetNotificationChannel();
        if (AClientApis.myAvatar is null || !AConnections.Instance.Gateway.connected)
            return;
        RefreshActivities();
        RefreshRealTime();
        RefreshYuanZheng();
        RefreshTower();
    }

    static void RefreshActivities()
    {
        var avatar = AClientApis.myAvatar!;
        foreach (var activity in GameTables.Current.Activities)
        {
            if (!avatar.IsOpen(activity))
                continue;
            switch (activity.ID)
            {
                case MonthlyEvent:
                    // NextMonth is a first, so 14 days more make the 15th. Before this month's
                    // 15th that day counts instead: on the 10th it is 15 - 10 = 5 days away.
                    var (now, next) = (ApiDateTime.Now, NextMonth.AddDays(MiddleOfMonth - 1));
                    Send("Notification_FebEventTitle", "Notification_FebEventText", now.Day < MiddleOfMonth ? MiddleOfMonth - now.Day : (next - now).Days);
                    break;
                case MoreGold or ItemDrops:
                    var (title, text) = activity.ID == MoreGold ? ("Notification_MoreGoldTitle", "Notification_MoreGoldText") : ("Notification_DropItemTitle", "Notification_DropItemText");
                    // DaysTo gives 1 to 7, so a weekday two days ahead is announced for 2, 9 and
                    // 16 days from now, and today's own for 7, 14 and 21.
                    for (var week = 0; week < 3; week++)
                        Send(title, text, DaysTo(activity.validWeekDay) + week * Week);
                    break;
            }
        }
    }

    static void RefreshRealTime()
    {
        if (GameCommon.FunctionuiIsOpen(UITYPE.UI_RealTimeBattle))
            foreach (var row in GameTables.Current.RealTimeOpenHours)
                SendOpenings("Notification_RealTimeTitle", "Notification_RealTimeText", row.Game_Channel, row.Server_Time_Open, row.validTimes);
    }

    static void RefreshYuanZheng()
    {
        if (GameCommon.FunctionuiIsOpen(UITYPE.UI_Expedition))
            foreach (var row in GameTables.Current.YuanZhengOpenHours)
                SendOpenings("Notification_YuanZhenTitle", "Notification_YuanZhenText", row.Game_Channel, row.Server_Time_Open, row.validTimes);
    }

    /// <summary>The tower begins anew on the first of a month, or on the first such weekday after it.</summary>
    static void RefreshTower()
    {
        // Without a number from 1 to 7 there is no tower reminder, and the loop below would find
        // no matching day.
        var weekday = typeParser.intParse(GameTables.Current.GameConfig.GetElement(TowerDayRow)?.Value, 0);
        if (weekday is < 1 or > Week)
            return;
        var day = NextMonth;
        // Here 1 stands for the first of the month itself. Any other weekday is sought from the
        // second on: if the first already falls on it, the 8th is taken.
        if (weekday != 1)
            do
                day = day.AddDays(1);
            while (GameCommon.GetDayofWeek((int)day.DayOfWeek) != weekday);
        Send("Notification_Toweitle", "Notification_ToweText", (day - ApiDateTime.Now).Days);
    }

    /// <summary>
    /// Counted from the first, so December leads to January of the next year.
    /// </summary>
    static DateTime NextMonth => new DateTime(ApiDateTime.Now.Year, ApiDateTime.Now.Month, 1).AddMonths(1);

    /// <summary>Today's own chance has been seen.</summary>
    static int DaysTo(int weekday) => (weekday - GameCommon.GetNowDayOfWeek() + Week - 1) % Week + 1;

    /// <summary>
    /// Only rows of the current opening plan count. The time has to read like "20:30", as
    /// ParseExact throws on anything else.
    /// </summary>
    static void SendOpenings(string title, string text, string plan, string time, IEnumerable<int> weekdays)
    {
        if (plan == GameCommon.OpeningPlan)
            foreach (var weekday in weekdays)
                Send(title, text, DaysTo(weekday), TimeSpan.ParseExact(time, @"h\:m", CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// Without a time the reminder falls on midnight of the device's local date.
    /// </summary>
    static void Send(string title, string text, int days, TimeSpan time = default) => RuntimePlugin.CallFunctionNoReturn(
        "SendNotification", Channel, _notificationId++, LanguageManager.GetValue(title), LanguageManager.GetValue(text),
        (TimeProvider.System.GetLocalNow().Date.AddDays(days) + time).ToString("s", CultureInfo.InvariantCulture));
}
