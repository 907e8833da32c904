namespace Engine.Assets;

/// <summary>What a picture takes in memory, together with its copies of half the size each, down to a single pixel.</summary>
/// <param name="IsPacked">In <see cref="Blocks"/>; otherwise four bytes a pixel.</param>
public readonly record struct PageShape(int Width, int Height, bool IsPacked)
{
    public int Levels => int.Log2(Math.Max(Width, Height)) + 1;

    public int Bytes
    {
        get
        {
            var sum = 0;
            for (var level = 0; level < Levels; level++)
                sum += BytesOf(level);
            return sum;
        }
    }

    /// <summary>Rows that only go together.</summary>
    public int Stripe => IsPacked ? Blocks.Side : 1;

    public (int Width, int Height) SizeOf(int level) => (Math.Max(Width >> level, 1), Math.Max(Height >> level, 1));

    public int BytesOf(int level) => StripeBytes(level) * ((SizeOf(level).Height + Stripe - 1) / Stripe);

    public int StripeBytes(int level)
    {
        var width = SizeOf(level).Width;
        return IsPacked ? Blocks.Count(width) * Blocks.Size : width * 4;
    }
}
