using Shared.Tables;

namespace Shared.Model;

/// <summary>For whom modes are open and when, for the screens that show it and the server that decides.</summary>
public static class Openings
{
    /// <summary>Expeditions take nobody below it along.</summary>
    public const int ExpeditionHeroLevel = 15;

    const int LastTowerDay = 14;
    const int Week = 7;

    // Of the settings, each followed by those of the harder expeditions.
    const int FirstPointsRow = 22, FirstBracketRow = 26;

    /// <summary>A level that nobody reaches.</summary>
    const int Never = -1;

    /// <summary>The tower is open for the first half of each month.</summary>
    public static bool IsTowerOpen(DateTime now) => now.Day <= LastTowerDay;

    /// <summary>The moment at which this month's tower closes.</summary>
    public static DateTime TowerCloses(DateTime now) => new DateTime(now.Year, now.Month, 1).AddDays(LastTowerDay);

    /// <summary>The moment at which the next tower opens.</summary>
    public static DateTime TowerOpens(DateTime now) => new DateTime(now.Year, now.Month, 1).AddMonths(1);

    /// <param name="days">Monday is 1, Sunday is 7.</param>
    public static bool IsFarmOpen(IEnumerable<int> days, DateTime now) => days.Contains(DayOfWeek(now));

    /// <summary>How long an open farm stays open, or until a closed one opens; null where nothing ever changes.</summary>
    public static TimeSpan? UntilFarmChanges(IReadOnlyCollection<int> days, DateTime now)
    {
        var isOpen = IsFarmOpen(days, now);
        for (var later = 1; later <= Week; later++)
            if (IsFarmOpen(days, now.Date.AddDays(later)) != isOpen)
                return now.Date.AddDays(later) - now;
        return null;
    }

    /// <summary>The hours in which players meet for live duels.</summary>
    /// <param name="plan">Each part of the world has one, named by a channel; null for all of them together.</param>
    public static OpeningHours Duels(GameTables tables, string? plan = null) =>
        Hours(tables.RealTimeOpenHours.Where(row => plan is null || row.Game_Channel == plan).Select(static row => (row.Server_Time_Open, row.OpenDuration, row.validTimes.AsEnumerable())));

    /// <summary>The hours in which expeditions set out.</summary>
    /// <param name="plan">As for duels.</param>
    public static OpeningHours Expeditions(GameTables tables, string? plan = null) =>
        Hours(tables.YuanZhengOpenHours.Where(row => plan is null || row.Game_Channel == plan).Select(static row => (row.Server_Time_Open, row.OpenDuration, row.validTimes.AsEnumerable())));

    /// <summary>What an expedition takes of the day's points, and the bracket that it asks for.</summary>
    public static (int Points, EBracket Bracket) ExpeditionTerms(GameTables tables, ExpeditionDifficulty difficulty)
    {
        // Where no price is set nobody has enough, or a voyage would bring points.
        return (Setting(FirstPointsRow) is >= 0 and var points ? points : int.MaxValue, (EBracket)Setting(FirstBracketRow));

        int Setting(int first) => PackedText.Int(tables.BattleConfig.GetElement(first + difficulty - ExpeditionDifficulty.Normal)?.Value);
    }

    /// <summary>How long a guild rests after it has challenged another.</summary>
    /// <param name="last">When that was; 0 for never. A time to come is a clock's fault.</param>
    public static long GuildRest(long last, long now) => last > 0 && last <= now ? Math.Max(last + InitValueDefs.GuildChallengeCold - now, 0) : 0;

    extension(AAvatarCommon avatar)
    {
        /// <summary>The avatar's level has opened a building of the city, and what it leads to.</summary>
        public bool IsBuilt(BuildingType building) => avatar.Rules.Tables.Building.GetElement((int)building) is { MinPlayerLevel: not Never and var needed } && avatar.Level >= needed;

        /// <summary>A level opens a function for everyone, whatever VIP level stands beside it.</summary>
        public bool IsOpen(FunctionOpenType function) => avatar.Rules.Tables.FunctionOpenLevel.GetElement((int)function) is not { } row
            || row.Playerlevel != Never && (TABLE.IsInvalid(row.Playerlevel) ? TABLE.IsInvalid(row.Viplevel) || avatar.VipLevel >= row.Viplevel : avatar.Level >= row.Playerlevel);

        /// <summary>The avatar has come far enough for an event.</summary>
        public bool IsOpen(ZOR_Data_Activities activity) => avatar.Level >= activity.OpenPlayerLevel && avatar.VipLevel >= activity.OpenLevelVipLevel;

        /// <summary>How many wins a day a kind of farm pays better.</summary>
        public int MostExtraRewards(FarmType kind) => kind switch
        {
            FarmType.CorporateFactions => avatar.vipData.farmDailyCount1,
            FarmType.RestraintRelationship => avatar.vipData.farmDailyCount2,
            _ => avatar.vipData.farmDailyCount3,
        };

        /// <summary>The stage before a farm is won.</summary>
        public bool IsReached(IFarmRow farm) => TABLE.IsInvalid(farm.ParentStageID) || farm.ParentStageID <= 0 || avatar.GetLevelInfo(farm.ParentStageID) is not null;

        /// <summary>The memory before it is won.</summary>
        public bool IsReached(ZOR_Data_SoulMine memory) => !avatar.Rules.Tables.SoulMine.Contains(memory.ParentStageID) || avatar.GetLevelInfo(memory.ParentStageID) is not null;
    }

    static OpeningHours Hours(IEnumerable<(string Start, string Length, IEnumerable<int> Days)> windows)
    {
        var hours = new OpeningHours();
        foreach (var (start, length, days) in windows)
            hours.Add(start, length, days);
        return hours;
    }

    static int DayOfWeek(DateTime day) => ((int)day.DayOfWeek + Week - 1) % Week + 1;
}
