namespace Client.Api;

/// <summary>The brackets of the guild leaderboard, each named by its first rank.</summary>
public enum EGuildBracket { EGolden = 1, ESilver = 11, EIron = 111 }
