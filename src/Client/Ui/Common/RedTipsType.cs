namespace Client.Ui.Common;

/// <summary>The red dots that have a name; others go by a number or an activity's id.</summary>
public enum RedTipsType
{
    None,
    SevenTaskOne, SevenTaskTwo, SevenTaskThree, SevenTaskFour, SevenTaskFive, SevenTaskSix, SevenTaskSeven,
    Acitivity,
    QualificationsPvp, QualificationsPve, QualificationsRealTime, QualificationsExpedition, QualificationsSummary,
    MemorySpace, ExploreGrid, RealTime, Expedition, Tower,
    SignIn, LoginAward,
    Tasks, HeroToCall, Chat, StarBoxes, GuildDoor, FreeBoat,
}
