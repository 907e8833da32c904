namespace Client.Ui.Pvp;

/// <summary>How many teams a side sends into the arena.</summary>
public enum PvpBattleType { OneBattle = 1, ThreeBattle = 2 }

/// <summary>The pages of the arena.</summary>
public enum PvpShowType { None, Log, Fierce, Challenge, TopVideos }
