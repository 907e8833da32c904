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

    public static int Run(GameTables tables, TextWriter output)
    {
        var diaries = Habits.AsParallel().AsOrdered().Select(habit => Captain.Play(tables, habit, Days)).ToList();
        var standsStill = false;
        foreach (var (habit, diary) in Habits.Zip(diaries))
        {
            output.WriteLine($"=== {habit.Name} ===");
            standsStill |= diary.Write(output);
            output.WriteLine();
        }

        return standsStill ? 1 : 0;
    }
}
