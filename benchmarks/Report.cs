using System.Diagnostics;
using System.Globalization;

namespace Bench;

public sealed class Report(TextWriter output)
{
    public void Add(string name, double value, string unit, string reference, double referenceValue) =>
        output.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{name}\t{value:G4}\t{unit}\t{reference}\t{(referenceValue == 0 ? value : value / referenceValue):0.00}"));

    /// <summary>Something to compare between runs that is no measure.</summary>
    public void Note(string name, string value) => output.WriteLine($"{name}\t{value}");

    /// <summary>Median milliseconds of both actions, run in turns so that a busy machine slows both alike. What runs between them is not counted.</summary>
    public static (double Subject, double Reference) Compare(Action subject, Action reference, int rounds = 31, Action? between = null)
    {
        var times = Measure(subject, reference, rounds, between);
        return (Median(times.Subject), Median(times.Reference));
    }

    /// <summary>The same with the fastest run of each: what needs all cores is slowed by any other work, and one core is not.</summary>
    public static (double Subject, double Reference) CompareBest(Action subject, Action reference, int rounds)
    {
        var times = Measure(subject, reference, rounds, null);
        return (times.Subject.Min(), times.Reference.Min());
    }

    /// <summary>Bytes that the current thread allocates in one run, after a warm-up.</summary>
    public static double AllocatedBytes(Action action, int rounds = 100)
    {
        for (var i = 0; i < 10; i++)
            action();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < rounds; i++)
            action();
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)rounds;
    }

    public static double Median(double[] values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }

    static (double[] Subject, double[] Reference) Measure(Action subject, Action reference, int rounds, Action? between)
    {
        // The runtime optimises code that has run for a while, in the background.
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < 5 || Stopwatch.GetElapsedTime(start).TotalMilliseconds < 500; i++)
        {
            subject();
            between?.Invoke();
            reference();
            between?.Invoke();
        }

        var times = (Subject: new double[rounds], Reference: new double[rounds]);
        for (var i = 0; i < rounds; i++)
        {
            times.Subject[i] = Time(subject);
            between?.Invoke();
            times.Reference[i] = Time(reference);
            between?.Invoke();
        }

        return times;
    }

    static double Time(Action action)
    {
        var start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
