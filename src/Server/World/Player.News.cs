using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

// The news that wait for a player, named by what brought them.
public sealed partial class Player
{
    // Modes that the player may not have noticed to be open, with the buildings that lead there.
    static readonly (BuildingType Building, ETriggers News)[] Openings =
    [
        (BuildingType.Airport, ETriggers.UnlockResourceGridAndNotEntry),
        (BuildingType.Pagoda, ETriggers.UnlockPVEFarmAndNotEntry),
        (BuildingType.Call, ETriggers.UnlockRealtimeAndNotEntry),
        (BuildingType.Fortune, ETriggers.UnlockPVPAndNotEntry),
    ];

    static readonly ETriggers[] DayNews = [ETriggers.MonthlyFirstDay, ETriggers.MonthlySecondDay, ETriggers.MonthlySecondMonday, ETriggers.MonthlyFourthFriday];

    /// <summary>Keeps news for the client to ask for, if there is a message for them.</summary>
    public void Remind(int news)
    {
        if (Tables.Messages.Contains(news) && Reminders[news] is null)
            Reminders.Put(new() { eTrigger = news });
    }

    /// <summary>What is new today. Older days have passed.</summary>
    internal void RemindOfDay()
    {
        var today = rules.Clock.Now;
        var news = (today.Day, today.DayOfWeek, rules.Clock.CurWeekOfMonth) switch
        {
            (1, _, _) => ETriggers.MonthlyFirstDay,
            (2, _, _) => ETriggers.MonthlySecondDay,
            (_, DayOfWeek.Monday, 2) => ETriggers.MonthlySecondMonday,
            (_, DayOfWeek.Friday, 4) => ETriggers.MonthlyFourthFriday,
            _ => ETriggers.None,
        };
        foreach (var past in DayNews)
            Reminders.Remove((int)past);
        Remind((int)news);
    }

    void RemindOfOpenings(int oldLevel)
    {
        foreach (var (building, news) in Openings)
            if (Tables.Building.GetElement((int)building) is { MinPlayerLevel: var level } && level > oldLevel && level <= Avatar.Level)
                Remind((int)news);
        if (Tables.FunctionOpenLevel.GetElement((int)FunctionOpenType.Forging) is { Playerlevel: var forging } && forging > oldLevel && forging <= Avatar.Level)
            Remind((int)ETriggers.UnlockEnhanceEquipAndNotEntry);
    }
}
