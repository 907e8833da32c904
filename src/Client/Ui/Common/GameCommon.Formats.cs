using System.Globalization;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Times, dates, sizes and prices as players read them.</summary>
public static partial class GameCommon
{
    const int Hour = 3600;
    const int Day = 24 * Hour;

    static readonly string[] Weekdays = ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"];

    /// <summary>Minutes and seconds, with hours in front only when there are any.</summary>
    public static string GetTimeString(long seconds) => seconds switch
    {
        < 60 => Text($"00:{seconds:00}"),
        < Hour => Text($"{seconds / 60:00}:{seconds % 60:00}"),
        _ => GetTimeFormat(seconds),
    };

    /// <summary>Hours, minutes and seconds; there may be more than 99 hours.</summary>
    public static string GetTimeFormat(long seconds) => Text($"{seconds / Hour:00}:{seconds / 60 % 60:00}:{seconds % 60:00}");

    /// <summary>Days and hours, or hours and minutes on the last day.</summary>
    public static string GetTimeDayString(long seconds)
    {
        // The last minute counts as a whole one: "0 h 0 min" would say nothing.
        seconds = Math.Max(seconds, 60);
        return seconds < Day
            ? Format("CommonTime_Hour", seconds / Hour, seconds / 60 % 60)
            : Format("CommonTime_Day", seconds / Day, seconds / Hour % 24);
    }

    /// <summary>When someone was last seen; before the first second they are online.</summary>
    public static string GetTimeFormatSeconds(long stamp) =>
        stamp < 1 ? LanguageManager.GetValue("CommonOn-line") : ApiDateTime.TimeFromSeconds(stamp).ToString("MM-dd", CultureInfo.InvariantCulture);

    public static DateTime ConverIntToDataTime(long seconds) => DateTime.UnixEpoch.AddSeconds(seconds);

    /// <summary>Time of day, with the date when that is not today.</summary>
    public static string ConverIntDataTime(long seconds)
    {
        var time = ConverIntToDataTime(seconds);
        var hours = Text($"{time.Hour} : {time.Minute}");
        return time.Date == TimeProvider.System.GetLocalNow().Date ? hours : Text($"{time.Year}/{time.Month}/{time.Day}/ {hours}");
    }

    public static int GetTodaySurplusTime() => ApiDateTime.SecondsToTomorrow;

    public static TimeSpan GetOffLineTime(long stamp) => ApiDateTime.Now - ApiDateTime.TimeFromSeconds(stamp);
    public static TimeSpan GetContraryOffLineTime(long stamp) => -GetOffLineTime(stamp);
    public static string GetContraryOffLineTimeValue(long stamp) => GetTimeString((long)GetContraryOffLineTime(stamp).TotalSeconds);

    /// <summary>Monday is 1, Sunday is 7.</summary>
    public static int GetNowDayOfWeek() => ApiDateTime.NowDayOfWeek;

    /// <param name="weekday">As the platform counts: Sunday is 0.</param>
    public static int GetDayofWeek(int weekday) => weekday switch { 0 => 7, >= 1 and <= 6 => weekday, _ => 0 };

    public static string WeekDateTransformation(int day) => Known(Weekdays, day) is { } name ? LanguageManager.GetValue($"Common_{name}") : "";

    /// <summary>Length in narrow letters; Chinese ones count twice.</summary>
    public static int GetStringLength(string text) => Names.Width(text);

    /// <param name="size">In kilobytes; it also chooses the unit.</param>
    /// <param name="second">How much of it is there already.</param>
    public static string GetFileSize(float size, float second = float.MaxValue)
    {
        var (unit, divisor) = size switch { >= 1 << 20 => ("GB", 1 << 20), >= 1 << 10 => ("MB", 1 << 10), _ => ("KB", 1) };
        var whole = Text($"{size / divisor:0.00}{unit}");
        return second == float.MaxValue ? whole : Text($"{second / divisor:0.00}{unit}/{whole}");
    }

    /// <summary>Cuts an amount into random parts.</summary>
    public static List<int> SplitNumber(int total, int count)
    {
        if (count < 1)
            return [];
        int[] cuts = [0, .. Enumerable.Range(1, count - 1).Select(_ => Random.Shared.Next(total)).Order(), total];
        return [.. cuts.Skip(1).Select((cut, i) => cut - cuts[i])];
    }

    /// <param name="values">In order.</param>
    public static int SeekMedian(IReadOnlyList<int> values) => values.Count switch
    {
        0 => 0,
        var count when count % 2 == 1 => values[count / 2],
        var count => (values[count / 2 - 1] + values[count / 2]) / 2,
    };

    /// <summary>In cents; 0 for what is not sold.</summary>
    public static int GetChannelPayMentPrice(int payment) => GameTables.Current.Payment.GetElement(payment)?.price ?? 0;

    public static void SetChannelPayMentPrice(Label? text, int cents)
    {
        var amount = (cents / 100m).ToString("0.##", CultureInfo.InvariantCulture);
        text?.Text = IsGlobalChannel ? LanguageManager.GetValue("CurrencySymbol") + amount : amount + LanguageManager.GetValue("Common_CurrencyRMB");
    }

    /// <summary>A text with its numbers filled in.</summary>
    internal static string Format(string key, params object[] values) => string.Format(CultureInfo.InvariantCulture, LanguageManager.GetValue(key), values);

    /// <summary>A name that players chose, safe to stand within a text with tags.</summary>
    internal static string Plain(string name) => name.Replace('<', '‹').Replace('>', '›');

    static string Text(FormattableString text) => FormattableString.Invariant(text);
}
