/*
 * Turns bytes into typed cells by cutting them off the front of one shrinking span. Every read
 * goes through Take and Skip, which check the length and move on, so calls must follow the order
 * in which the cells were written. Pass the reader by ref, since a copy advances on its own.
 */
using System.Buffers.Binary;
using System.Collections.Immutable;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Shared.Tables;

/// <summary>Reads the cells of an unpacked table file from front to back. Counts are checked before memory is taken.</summary>
public ref struct TableReader(ReadOnlySpan<byte> bytes)
{
    ReadOnlySpan<byte> rest = bytes;

    public readonly int Remaining => rest.Length;

    public int Int() => BinaryPrimitives.ReadInt32LittleEndian(Take(sizeof(int)));

    public float Float() => BinaryPrimitives.ReadSingleLittleEndian(Take(sizeof(float)));

    public bool Bool() => Take(1)[0] != 0;

    public string String()
    {
        var length = Int();
        // A length below 1 uses up only its own four bytes.
        return length < 1 ? "" : Encoding.UTF8.GetString(Take(length));
    }

    /// <summary>Tuples lie in the file as in memory: their numbers in order, without gaps.</summary>
    public T Tuple<T>() where T : unmanaged => MemoryMarshal.Read<T>(Take(Unsafe.SizeOf<T>()));

    public ImmutableArray<T> List<T>() where T : unmanaged
    {
        var count = Count(Unsafe.SizeOf<T>());
        // ToArray copies the items out of the file's bytes; the wrapper then takes over that array
        // without a second copy.
        return count == 0
            ? []
            : ImmutableCollectionsMarshal.AsImmutableArray(MemoryMarshal.Cast<byte, T>(Take(count * Unsafe.SizeOf<T>())).ToArray());
    }

    public ImmutableArray<string> Strings()
    {
        var items = new string[Count(sizeof(int))];
        foreach (ref var item in items.AsSpan())
            item = String();
        return ImmutableCollectionsMarshal.AsImmutableArray(items);
    }

    public ImmutableArray<bool> Bools()
    {
        var items = new bool[Count(1)];
        foreach (ref var item in items.AsSpan())
            item = Bool();
        return ImmutableCollectionsMarshal.AsImmutableArray(items);
    }

    /// <summary>A count below 1 stands for an empty list.</summary>
    int Count(int itemSize)
    {
        var count = Int();
        // Dividing avoids the overflow that count * itemSize could cause: with 20 bytes left,
        // 8-byte items may number 2, and 3 throws.
        if (count > rest.Length / itemSize)
            throw new EndOfStreamException($"{count} items announced, {rest.Length} bytes left");
        return Math.Max(count, 0);
    }

    public void Skip(long length)
    {
        // As ulong a negative length becomes huge, so one comparison refuses both cases.
        if ((ulong)length > (ulong)rest.Length)
            throw new EndOfStreamException($"{length} bytes wanted, {rest.Length} left");
        rest = rest[(int)length..];
    }

    ReadOnlySpan<byte> Take(int length)
    {
        // Kept before Skip moves the front; Skip also vouches for the slice below.
        var taken = rest;
        Skip(length);
        return taken[..length];
    }
}
