using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Shared.Net.Packets;

/// <summary>
/// Decodes packets from bytes that nobody vouches for: whatever they announce is checked against what is there, before
/// memory is taken for it.
/// </summary>
public ref struct PacketReader(ReadOnlySpan<byte> data)
{
    readonly ReadOnlySpan<byte> _data = data;
    int _end = data.Length;

    public int Position { get; private set; }

    /// <summary>How many tags the classes did not know. The sender's classes differ from ours when there are any.</summary>
    public int UnknownTags { get; private set; }

    /// <summary>Reads the index and fields of a packet up to the end of the bytes.</summary>
    public void ReadBody(PacketBase packet)
    {
        packet.packetIndex = (uint)ReadInt();
        packet.ReadFields(ref this);
    }

    /// <summary>False at the end of the current body, which a tag of -2 or less brings early.</summary>
    public bool NextTag(out int tag)
    {
        tag = 0;
        return Position < _end && (tag = ReadInt()) > -2;
    }

    // A tag carries no type, so there is no telling how long its value is: the next number is taken for a tag again.
    public void SkipUnknownTag() => UnknownTags++;

    public int ReadInt() => BinaryPrimitives.ReadInt32LittleEndian(Take(4));

    public long ReadLong() => BinaryPrimitives.ReadInt64LittleEndian(Take(8));

    public float ReadFloat() => BinaryPrimitives.ReadSingleLittleEndian(Take(4));

    public double ReadDouble() => BinaryPrimitives.ReadDoubleLittleEndian(Take(8));

    public bool ReadBool() => Take(1)[0] != 0;

    public string ReadString()
    {
        uint length = 0;
        for (var shift = 0; ; shift += 7)
        {
            var group = Take(1)[0];
            if (shift == 28 && group > 0x0F)
                throw new InvalidDataException("A text's length does not fit 32 bits.");
            length |= (uint)(group & 0x7F) << shift;
            if (group < 0x80)
                break;
        }

        return length == 0 ? "" : Encoding.UTF8.GetString(Take(length));
    }

    public void Read(PacketBase record)
    {
        var length = ReadInt();
        if (length < 4 || length > _end - Position)
            throw new InvalidDataException($"A record of {length} bytes where {_end - Position} are left.");

        var outerEnd = _end;
        _end = Position + length;
        ReadBody(record);
        _end = outerEnd;
    }

    /// <summary>Empties the list, gives it room and says how many records follow.</summary>
    public List<T> BeginRecords<T>(List<T>? list, out int count) => Begin(list, 8, out count);

    public List<int> Read(List<int>? list)
    {
        list = Begin(list, 4, out var count);
        CollectionsMarshal.SetCount(list, count);
        var bytes = Take(4 * (uint)count);
        var items = CollectionsMarshal.AsSpan(list);
        for (var i = 0; i < items.Length; i++)
            items[i] = BinaryPrimitives.ReadInt32LittleEndian(bytes[(4 * i)..]);
        return list;
    }

    public List<float> Read(List<float>? list)
    {
        list = Begin(list, 4, out var count);
        while (count-- > 0)
            list.Add(ReadFloat());
        return list;
    }

    public List<long> Read(List<long>? list)
    {
        list = Begin(list, 8, out var count);
        while (count-- > 0)
            list.Add(ReadLong());
        return list;
    }

    public List<double> Read(List<double>? list)
    {
        list = Begin(list, 8, out var count);
        while (count-- > 0)
            list.Add(ReadDouble());
        return list;
    }

    public List<bool> Read(List<bool>? list)
    {
        list = Begin(list, 1, out var count);
        while (count-- > 0)
            list.Add(ReadBool());
        return list;
    }

    public List<string> Read(List<string>? list)
    {
        list = Begin(list, 1, out var count);
        while (count-- > 0)
            list.Add(ReadString());
        return list;
    }

    List<T> Begin<T>(List<T>? list, int smallestItem, out int count)
    {
        count = Math.Max(0, ReadInt());
        if (count > (_end - Position) / smallestItem)
            throw new InvalidDataException($"A list of {count} items where {_end - Position} bytes are left.");
        list ??= [];
        list.Clear();
        list.EnsureCapacity(count);
        return list;
    }

    ReadOnlySpan<byte> Take(uint count)
    {
        if (count > (uint)(_end - Position))
            throw new InvalidDataException($"A value of {count} bytes where {_end - Position} are left.");
        var bytes = _data.Slice(Position, (int)count);
        Position += (int)count;
        return bytes;
    }
}
