using Shared.Tables;

namespace Tools.Month;

/// <summary>Plays the first month of three kinds of captains, and tells where it drags and what nobody needs.</summary>
public static class MonthCommand
{
    const int Days = 30;

    static readonly Habit[] Habits =
    [
        new("Twenty minutes a day", [8, 20], 10, IsThorough: true),
        new("Two hours a day", [8, 13, 19, 22], 30, IsThorough: true),
        new("Only the obvious", [8, 20], 20, IsThorough: false),
    ];

    /// <param name="seed">Another one brings other luck.</param>
    public static int Run(GameTables tables, int seed, TextWriter output)
    {
        var standsStill = false;
        foreach (var habit in Habits)
        {
            output.WriteLine($"=== {habit.Name} ===");
            standsStill |= Captain.Play(tables, habit, Days, seed).Write(output);
            output.WriteLine();
        }

        return standsStill ? 1 : 0;
    }
}
