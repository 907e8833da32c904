/*
 * Checks the weighted and distinct picks of ApiRandom and the number ranges of SeededRandom. Tests
 * that judge by frequency draw many times from a generator with a fixed seed, so they give the
 * same result on each run. Items numbers its objects in arg, by which a pick is recognized.
 */
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class ApiRandomTests
{
    readonly SeededRandom random = new(7);

    /// <summary>
    /// Shares are weight by total, so 3 of 4 gives 0.75. If all weights are 0, the items are
    /// equally likely instead of barred.
    /// </summary>
    [Theory]
    [InlineData(new[] { 3, 0, 1 }, new[] { 0.75, 0, 0.25 })]
    [InlineData(new[] { 0, 0 }, new[] { 0.5, 0.5 })]
    public void Picks_by_weight(int[] weights, double[] shares)
    {
        const int rounds = 20000;
        var items = Items(weights);
        var counts = new int[weights.Length];
        for (var i = 0; i < rounds; i++)
            counts[ApiRandom.RandomOne(items, random).arg]++;

        // Chance alone strays by about 0.0035 in 20000 rounds, well within 0.02.
        Assert.All(counts.Zip(shares), pair => Assert.Equal(pair.Second, pair.First / (double)rounds, 0.02));
        Assert.Throws<ArgumentOutOfRangeException>(() => ApiRandom.RandomOne(Items()));
    }

    [Fact]
    public void Picks_distinct_items()
    {
        // Item 1 has weight 0. Whether it can be picked depends on the method and its flag, as the
        // differing results below show.
        var items = Items(5, 0, 1, 1);
        for (var i = 0; i < 100; i++)
        {
            Assert.Equal(3, ApiRandom.GetRandomList(items, 3, false, random)!.Distinct().Count());
            // One of the four can never be picked; this must still come to an end.
            Assert.Equal([0, 2, 3], ApiRandom.RandomList(items, 4, true, random).Select(item => item.arg).Order());
            // Asking for 9 of 4 gives all four, without an error.
            Assert.Equal(4, ApiRandom.Old_RandomList(items, 9, random).Distinct().Count());
            Assert.Equal(2, ApiRandom.RandomFromList(items, 2, random).Distinct().Count());
            // Of 1 to 5 without 3 just four numbers are left, so asking for four must give them
            // all, and asking for five throws.
            Assert.Equal([1, 2, 4, 5], ApiRandom.GetRandom(1, 5, 4, 3, random).Order());
        }

        Assert.Throws<ArgumentOutOfRangeException>(() => ApiRandom.GetRandom(1, 5, 5, 3));
    }

    [Fact]
    public void Gives_the_list_itself_when_all_is_asked_for()
    {
        // The very same list comes back, not a copy, so a caller that changes the result changes
        // its source. For GetRandomList a count of 0 does this too, as does one beyond the length.
        var items = Items(1, 1);
        Assert.Same(items, ApiRandom.GetRandomList(items, 0, true));
        Assert.Same(items, ApiRandom.GetRandomList(items, 2, false));
        Assert.Same(items, ApiRandom.GetRandomList(items, 3, true));
        Assert.Same(items, ApiRandom.RandomList(items, 2, false));
        Assert.Same(items, ApiRandom.RandomFromList(items, 3));
    }

    [Fact]
    public void A_seed_fixes_the_sequence()
    {
        // Recorded fights must come out the same on every machine and runtime.
        var numbers = new SeededRandom(42);
        // These numbers pin the algorithm: another formula, or one more draw inside Next, would
        // change them.
        Assert.Equal([74, 15, 27, 34], Enumerable.Range(0, 4).Select(_ => numbers.Next(100)));
    }

    [Fact]
    public void Numbers_stay_in_range_and_fill_it()
    {
        // An empty range gives its lower end, while a negative or reversed one throws.
        Assert.Equal(0, random.Next(0));
        Assert.Equal(5, random.Next(5, 5));
        Assert.Throws<ArgumentOutOfRangeException>(() => random.Next(-1));
        Assert.Throws<ArgumentOutOfRangeException>(() => random.Next(2, 1));
        // The upper end is left out. With 200 draws over four values, missing one is next to
        // impossible.
        Assert.Equal([-2, -1, 0, 1], Enumerable.Range(0, 200).Select(_ => random.Next(-2, 2)).Distinct().Order());
        Assert.Equal([-2, -1, 0, 1], Enumerable.Range(0, 200).Select(_ => random.NextInt64(-2, 2)).Distinct().Order());
        // This range is wider than an int can count, so a width computed as int would overflow.
        Assert.All(Enumerable.Range(0, 1000), _ => Assert.InRange(random.Next(int.MinValue, int.MaxValue), int.MinValue, int.MaxValue - 1));
        Assert.Equal(0.5, Enumerable.Range(0, 10000).Average(_ => random.NextDouble()), 0.02);
        Assert.Equal(0.5, Enumerable.Range(0, 10000).Average(_ => random.NextSingle()), 0.02);
    }

    static List<RandomObject> Items(params int[] weights) =>
        [.. weights.Select((weight, i) => new RandomObject { Weight = weight, arg = i })];
}
