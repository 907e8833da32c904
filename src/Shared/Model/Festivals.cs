using Shared.Tables;

namespace Shared.Model;

/// <summary>Once a month the islands celebrate for a week, with a tale and a guest of their own.</summary>
public static class Festivals
{
    const int Days = 7;

    /// <summary>The row of activities that says from which level on one takes part.</summary>
    public const int Activity = 16;

    /// <summary>The third Monday of a month, when the tower is closed.</summary>
    public static DateTime Begins(DateTime month)
    {
        var middle = new DateTime(month.Year, month.Month, 15);
        return middle.AddDays((DayOfWeek.Monday - middle.DayOfWeek + Days) % Days);
    }

    public static DateTime Ends(DateTime month) => Begins(month).AddDays(Days);

    /// <summary>Whom the festival's boats look for: one of the rarest heroes, another one each month.</summary>
    public static int Guest(GameTables tables, DateTime month) =>
        DrawKind.Born(tables, DrawKind.Of(DrawKind.Festival)!.Best) is { Count: > 0 } rare ? rare[month.Month % rare.Count] : 0;

    extension(AAvatarCommon avatar)
    {
        /// <summary>There is a festival now, and the avatar has come far enough for it.</summary>
        public bool IsFestivalOn => avatar.Rules.Clock.Now is var now && now >= Begins(now) && now < Ends(now)
            && avatar.Rules.Tables.Activities.GetElement(Activity) is { } row && avatar.IsOpen(row);
    }
}
