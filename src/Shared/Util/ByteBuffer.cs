/*
 * Serialises simple values into a byte array. Writes obtain their space from Reserve, which
 * advances the write position, and typed reads pass through Take, which advances the read
 * position; neither moves the other. Values carry no type marks, so a reader must ask for the same
 * types in the same order as they were written.
 */
using System.Buffers.Binary;
using System.Text;

namespace Shared.Util;

/// <summary>
/// Little-endian values in storage that grows: written at one position, read back at a cursor of its own.
/// Reads past the end of the storage give zero bytes.
/// </summary>
public abstract class ByteBuffer(byte[] data, int growthStep)
{
    public byte[] Data { get; private protected set; } = data;

    protected int WritePosition { get; private protected set; }

    protected int ReadPosition { get; private set; }

    public void WriteByte(byte value) => Reserve(1)[0] = value;

    public void WriteInt16(short value) => BinaryPrimitives.WriteInt16LittleEndian(Reserve(sizeof(short)), value);

    public void WriteInt(int value) => BinaryPrimitives.WriteInt32LittleEndian(Reserve(sizeof(int)), value);

    public void WriteInt64(long value) => BinaryPrimitives.WriteInt64LittleEndian(Reserve(sizeof(long)), value);

    public void WriteFloat(float value) => BinaryPrimitives.WriteSingleLittleEndian(Reserve(sizeof(float)), value);

    public void WriteByteArray(byte[] arrByte) => arrByte.CopyTo(Reserve(arrByte.Length));

    public void WriteGuid(Guid guid) => WriteString(guid.ToString());

    public void WriteString(string sData)
    {
        var count = Encoding.UTF8.GetByteCount(sData);
        // Checked before anything is reserved, so a text that is too long leaves the buffer as it
        // was.
        if (count > ushort.MaxValue)
            throw new ArgumentException("String too Long >65535 bytes.");

        // The length is stored as 16 unsigned bits: 40000 becomes -25536 here, and the cast to
        // ushort in ReadString turns it back into 40000.
        WriteInt16((short)count);
        Encoding.UTF8.GetBytes(sData, Reserve(count));
    }

    public byte ReadByte() => (byte)ReadBits(sizeof(byte));

    public short ReadShort() => (short)ReadBits(sizeof(short));

    public int ReadInt() => (int)ReadBits(sizeof(int));

    public long ReadInt64() => ReadBits(sizeof(long));

    public float ReadFloat() => BitConverter.Int32BitsToSingle(ReadInt());

    public Guid ReadGuid() => Guid.Parse(ReadString());

    public string ReadString()
    {
        var count = (ushort)ReadShort();
        var text = Take(count);
        // Each missing byte becomes one null character: a length of 5 with 3 bytes left gives the
        // text of those 3 plus two nulls.
        return Encoding.UTF8.GetString(text) + new string('\0', count - text.Length);
    }

    public byte[] ReadBytesToEnd() => Take(Data.Length).ToArray();

    /// <summary>Moves the write position on by that many bytes and returns them, growing the storage first if need be.</summary>
    protected virtual Span<byte> Reserve(int count)
    {
        var missing = WritePosition + count - Data.Length;
        if (missing > 0)
        {
            // With 1024 bytes of storage, 1020 written and a step of 1024, reserving 3000 lacks
            // 2996 bytes, which exceeds the step, so the new size is 4020.
            var grown = new byte[Data.Length + Math.Max(missing, growthStep)];
            Data.AsSpan(0, WritePosition).CopyTo(grown);
            // Growth replaces the array, so a span or Data reference obtained earlier no longer
            // sees later writes.
            Data = grown;
        }

        WritePosition += count;
        return Data.AsSpan(WritePosition - count, count);
    }

    ReadOnlySpan<byte> Take(int count)
    {
        var taken = Data.AsSpan(ReadPosition, Math.Clamp(Data.Length - ReadPosition, 0, count));
        ReadPosition += taken.Length;
        return taken;
    }

    long ReadBits(int size)
    {
        Span<byte> value = stackalloc byte[sizeof(long)];
        // Bytes that Take cannot supply must stay zero. Callers cast the result down, which
        // restores the sign: FF FF arrives as 65535 and becomes -1 as a short.
        value.Clear();
        Take(size).CopyTo(value);
        return BinaryPrimitives.ReadInt64LittleEndian(value);
    }
}
