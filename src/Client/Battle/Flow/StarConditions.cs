using System.Collections.Immutable;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.Flow;

/// <summary>What the stars of a won battle depend on.</summary>
public static class StarConditions
{
    const int Time = 1, Heroes = 2, Roles = 3, TimeAndFallen = 4;

    /// <summary>The condition that a row names, as a function of the outcome.</summary>
    /// <param name="kind">A blank cell or 0 counts the fallen.</param>
    public static Func<Outcome, int> Of(int kind, string? parameter) => kind switch
    {
        Time => outcome => Step(Limits(parameter), outcome.Seconds),
        Heroes => outcome => Step(Limits(parameter), outcome.Result.heroAInit.Count),
        Roles => outcome => ByRoles([.. PackedText.Ints(parameter ?? "")], outcome),
        TimeAndFallen => outcome => Math.Min(Step(Limits(parameter), outcome.Seconds), ByFallen(outcome)),
        _ => ByFallen,
    };

    /// <summary>Seconds and the stars for a win within them, the longest first; empty where time does not count.</summary>
    public static IReadOnlyList<(float Seconds, int Stars)> Times(int kind, string? parameter) =>
        kind is Time or TimeAndFallen ? [.. Limits(parameter).Select(static limit => ((float)limit.field2, limit.field1))] : [];

    public static int ByFallen(Outcome outcome) => outcome.Fallen switch { 0 => 3, 1 => 2, _ => 1 };

    /// <summary>Pairs of stars and a limit, the highest limit first whatever their order in the table.</summary>
    static ImmutableArray<Int2> Limits(string? parameter) =>
        [.. (parameter ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(Int2.Parse).OrderByDescending(static limit => limit.field2)];

    /// <summary>The stars of the lowest limit that holds; who keeps none gets those of the highest.</summary>
    static int Step(ImmutableArray<Int2> limits, float value) =>
        limits.LastOrDefault(limit => value <= limit.field2) is { field1: > 0 } kept ? kept.field1 : limits.FirstOrDefault().field1;

    /// <summary>The fewer of the named roles are on the field, the better.</summary>
    static int ByRoles(HashSet<int> named, Outcome outcome) =>
        outcome.Result.heroAInit.Select(static hero => GameTables.Current.HeroBase.GetElement(hero.contentID)?.HeroOrientation ?? 0)
            .Distinct().Count(named.Contains) switch { 0 => 3, 1 => 2, _ => 1 };
}
