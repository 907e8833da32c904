namespace Shared.Model;

/// <summary>The leagues of the guilds, each named by its first rank.</summary>
public enum EGuildBracket { EGolden = 1, ESilver = 11, EIron = 111 }

public static class GuildLeagues
{
    /// <summary>How many may fight for a guild; nobody for one that is in no league.</summary>
    public static int Fighters(this EGuildBracket league) => league switch { EGuildBracket.EGolden => 10, EGuildBracket.ESilver => 5, EGuildBracket.EIron => 3, _ => 0 };
}
