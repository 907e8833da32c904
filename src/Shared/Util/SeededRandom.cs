namespace Shared.Util;

/// <summary>
/// Random numbers that follow from the seed alone, on every machine and under every version of the runtime.
/// </summary>
public sealed class SeededRandom(long seed) : Random
{
    ulong state = (ulong)seed;

    /// <summary>A generator with a seed of its own, which <see cref="Seed"/> tells for a later repeat.</summary>
    public SeededRandom() : this(Shared.NextInt64())
    {
    }

    public long Seed { get; } = seed;

    public override int Next() => Next(int.MaxValue);

    public override int Next(int maxValue)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(maxValue);
        return (int)Below((uint)maxValue);
    }

    public override int Next(int minValue, int maxValue)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(minValue, maxValue);
        return (int)(minValue + Below((uint)((long)maxValue - minValue)));
    }

    public override long NextInt64() => NextInt64(long.MaxValue);

    public override long NextInt64(long maxValue) => NextInt64(0, maxValue);

    public override long NextInt64(long minValue, long maxValue)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(minValue, maxValue);
        return (long)((ulong)minValue + Math.BigMul(Draw(), (ulong)maxValue - (ulong)minValue, out _));
    }

    public override double NextDouble() => (Draw() >> 11) * (1.0 / (1L << 53));

    public override float NextSingle() => (Draw() >> 40) * (1f / (1 << 24));

    public override void NextBytes(byte[] buffer) => NextBytes(buffer.AsSpan());

    public override void NextBytes(Span<byte> buffer)
    {
        foreach (ref var value in buffer)
            value = (byte)(Draw() >> 56);
    }

    protected override double Sample() => NextDouble();

    long Below(uint bound) => (long)((Draw() >> 32) * bound >> 32);

    // SplitMix64: one addition and a mix of the bits, with a full period of 2^64.
    ulong Draw()
    {
        var bits = state += 0x9E3779B97F4A7C15;
        bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        return bits ^ bits >> 31;
    }
}
