namespace Client.Ui.Guides;

/// <summary>What a step of the guide may wait for.</summary>
public enum PlayerGuideType
{
    None = 0,
    ClickScreen = 1,
    ExtractHero = 2,
    PveMapSlide = 3,
    SkillPowerFull = 4,
    UseSkill = 5,
    ExitPveBattle = 6,
    ComposeHero = 7,
    ExitAppointLevel = 8,
    BindAccount = 9,
    GuideEffect = 10,
    BattleArray = 11,
    GuideHeroBattle = 12,
    BattleHeroComplete = 13,
    ForMation_Auto = 14,
    ForMation_Manual = 15,

    /// <summary>Whatever the player likes to touch.</summary>
    FreeEvent = 16,
    ForMation_ComboSkill = 17,
    ForMation_ComboSkillComplete = 18,
    IsOpenOnlyCityMain = 19,
    ExitPveBattleFail = 20,
    WearEquipment = 21,
    AutoGuideWearEquipment = 22,
    AutoGuideWearEquipmentComplete = 23,
    AdvancedHero = 24,
    PlayerUpLevelToCityMain = 25,
    PlayerUpLevelCloseUI = 26,
    LuckyExtractLandmark = 27,
    LuckyShowItemComplete = 28,
    ComposeHeroWearEquipment = 29,
    IsOpenUIType = 30,
    AppointHeroBattle = 31,
    ClickHeroBattle = 32,
    MakeComboQueue = 33,
    MakeComboQueueComplete = 34,
    DragHeroBattle = 35,
    DragHeroBattleComplete = 36,
    TeamSkillBattle = 37,
    TeamSkillBattleComplete = 38,
    PvpSyncMessageComplete = 39,
    Pvp3v3SyncMessageComplete = 40,
}

public enum PlayerGuideModel { None, OrderGuide, LevelGuide }

/// <summary>What has to hold before a step opens.</summary>
public enum NewPlayerGuideCondition { PlayerLevel, BuildingLevel, UIState, Other }
