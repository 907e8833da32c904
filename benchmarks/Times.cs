namespace Bench;

/// <summary>Counts times in steps of a tenth of a millisecond, from all threads.</summary>
sealed class Times
{
    readonly int[] counts = new int[600_000];

    public long Count => counts.Sum(count => (long)count);

    public void Add(TimeSpan time) => Interlocked.Increment(ref counts[Math.Min((int)(time.TotalMilliseconds * 10), counts.Length - 1)]);

    public double Percentile(double share)
    {
        var rest = (long)(Count * share);
        var step = 0;
        while (step < counts.Length - 1 && (rest -= counts[step]) >= 0)
            step++;
        return step / 10.0;
    }
}
