using System.Collections;
using System.Globalization;
using System.Text;

namespace Shared.Net.Packets;

/// <summary>Base of every request, answer, pushed message and nested record. The classes come from the *.packets files.</summary>
public abstract class PacketBase
{
    // A gap in the stride keeps the swapped pairs apart, which makes the scramble its own inverse.
    const int ScrambleStride = 7;
    const int ScrambleDistance = 3;

    static uint s_packetIndex;

    [ThreadStatic] static PacketWriter? t_writer;

    /// <summary>The id that dispatches a packet: the CRC-16/XMODEM of its class name.</summary>
    public abstract int packetDefs { get; }

    /// <summary>Numbers the packets that this process encodes; given once, at the first encoding.</summary>
    public uint packetIndex { get; set; }

    /// <summary>The body that this packet was decoded from.</summary>
    public byte[] buffer { get; private set; } = [];

    /// <summary>Lets a gateway pass a packet on as it came instead of encoding it again.</summary>
    public bool useBuffer { get; set; }

    public bool insistNotUseBuffer { get; set; }

    protected internal abstract void WriteFields(PacketWriter writer);

    protected internal abstract void ReadFields(ref PacketReader reader);

    public byte[] DoWrite()
    {
        if (useBuffer && buffer.Length > 0)
            return buffer;

        var writer = t_writer ??= new PacketWriter();
        writer.Clear();
        writer.Write(this);
        return writer.Written.ToArray();
    }

    /// <returns>The position at which decoding stopped.</returns>
    public long DoRead(byte[] bytes, int start_position, int length)
    {
        var end = length < 1 ? bytes.Length : checked(start_position + length);
        buffer = start_position == 0 && end == bytes.Length ? bytes : bytes[start_position..end];
        var reader = new PacketReader(bytes.AsSpan(start_position..end));
        reader.ReadBody(this);
        return start_position + reader.Position;
    }

    /// <summary>Scrambles a top-level body, or unscrambles it.</summary>
    public static void reorderbytes(Span<byte> bytes)
    {
        for (var i = ScrambleStride; i < bytes.Length; i += ScrambleStride)
            (bytes[i], bytes[i - ScrambleDistance]) = (bytes[i - ScrambleDistance], bytes[i]);
    }

    /// <summary>The fields in wire order, for logs and the debugger.</summary>
    public override string ToString()
    {
        var text = new StringBuilder("{");
        foreach (var property in GetType().GetProperties().Where(p => p.IsDefined(typeof(ProtoMemberAttribute), false)))
        {
            text.Append(text.Length > 1 ? "," : "").Append(property.Name).Append(':');
            if (property.GetValue(this) is not IList items)
            {
                text.Append(Convert.ToString(property.GetValue(this), CultureInfo.InvariantCulture));
                continue;
            }

            text.Append('[');
            foreach (var item in items)
                text.Append(Convert.ToString(item, CultureInfo.InvariantCulture)).Append(',');
            text.Append(']');
        }

        return text.Append('}').ToString();
    }

    internal PacketBase Clone() => (PacketBase)MemberwiseClone();

    internal void TakeIndex()
    {
        if (packetIndex == 0)
            packetIndex = Interlocked.Increment(ref s_packetIndex);
    }
}

public static class PacketExtensions
{
    /// <summary>A changed copy, for records that other threads may be reading. It shares what it does not change.</summary>
    public static T With<T>(this T packet, Action<T> change) where T : PacketBase
    {
        var copy = (T)packet.Clone();
        change(copy);
        return copy;
    }

    extension<T>(T) where T : PacketBase, new()
    {
        /// <summary>A packet from a body that <see cref="PacketBase.DoWrite"/> has made, and that it does not keep.</summary>
        public static T Decode(byte[] body)
        {
            var packet = new T();
            var reader = new PacketReader(body);
            reader.ReadBody(packet);
            return packet;
        }
    }
}

/// <summary>A request that is answered with a <typeparamref name="TAnswer"/>.</summary>
public interface IRequest<TAnswer> where TAnswer : PacketBase;

/// <summary>Marks a field that travels, under its tag.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ProtoMemberAttribute(int tag) : Attribute
{
    public int Tag { get; } = tag;
}
