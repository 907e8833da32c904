/*
 * Writes values into a DBByteStream and reads them back in the same order, since the bytes carry
 * no type marks that these tests could search by. Reading starts at the first byte although
 * writing has moved on, so the two positions are separate. The tests also fix the byte layout, the
 * limit for strings and the growth of the buffer.
 */
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class DBByteStreamTests
{
    /// <summary>
    /// xUnit creates the class anew for each test, so each starts with an empty stream.
    /// </summary>
    readonly DBByteStream stream = new();

    [Fact]
    public void Reads_back_what_was_written()
    {
        var guid = Guid.NewGuid();
        // The longest text allowed, at one byte per character.
        var longest = new string('x', 65535);
        stream.WriteInt(1);
        stream.WriteByte(200);
        stream.WriteInt16(-2);
        stream.WriteInt64(long.MinValue);
        stream.WriteFloat(1.5f);
        stream.WriteString("");
        stream.WriteString("英雄");
        stream.WriteGuid(guid);
        stream.WriteString(longest);

        // Numbers are stored low byte first: four bytes for 1, one for 200, then FE FF for -2.
        Assert.Equal([1, 0, 0, 0, 200, 0xFE, 0xFF], stream.Data[..7]);
        Assert.Equal(1, stream.ReadInt());
        Assert.Equal(200, stream.ReadByte());
        Assert.Equal(-2, stream.ReadShort());
        Assert.Equal(long.MinValue, stream.ReadInt64());
        Assert.Equal(1.5f, stream.ReadFloat());
        Assert.Equal("", stream.ReadString());
        Assert.Equal("英雄", stream.ReadString());
        Assert.Equal(guid, stream.ReadGuid());
        Assert.Equal(longest, stream.ReadString());
    }

    [Fact]
    public void Refuses_a_longer_text_whole()
    {
        var error = Assert.Throws<ArgumentException>(() => stream.WriteString(new('x', 65536)));
        Assert.Equal("String too Long >65535 bytes.", error.Message);
        // The length is checked before anything is written, so a refused text leaves no partial
        // data.
        Assert.Equal(0, stream.ContentStream.Position);
    }

    [Fact]
    public void Grows_in_steps_and_reads_zeros_past_the_end()
    {
        // One byte more than 1024 makes the buffer grow to 2048.
        for (var i = 0; i < 1025; i++)
            stream.WriteByte(255);
        Assert.Equal(2048, stream.Data.Length);

        var copy = new DBByteStream();
        copy.Copy(stream);
        Assert.Equal(stream.Data, copy.Data);

        // 1025 + 1022 + 2 = 2049 bytes, one too many for 2048, so another 1024 are added.
        stream.WriteByteArray(new byte[1022]);
        stream.WriteInt16(-1);
        Assert.Equal(3072, stream.Data.Length);
        Assert.Equal(3072, stream.ReadBytesToEnd().Length);
        Assert.Equal(0, stream.ReadInt());

        // The copy continues after its 1025 copied bytes and is now exactly full at 2048. After
        // 2046 reads two bytes of 1 remain, and the int takes zeros for its missing high bytes:
        // 0x0101.
        copy.WriteByteArray([.. Enumerable.Repeat((byte)1, 1023)]);
        for (var i = 0; i < 2046; i++)
            copy.ReadByte();
        Assert.Equal(0x0101, copy.ReadInt());
    }
}
