/*
 * Holds two replaceable values, each its type's default if none is given.
 */
namespace Shared.Util;

public sealed class Pair<TLeft, TRight>(TLeft l, TRight r)
{
    public Pair() : this(default!, default!)
    {
    }

    public TLeft left { get; set; } = l;

    public TRight right { get; set; } = r;
}
