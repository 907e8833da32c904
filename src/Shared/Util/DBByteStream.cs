namespace Shared.Util;

/// <summary>A byte buffer for stored records. It reads on through its whole storage, not only what was written.</summary>
public sealed class DBByteStream() : ByteBuffer(new byte[REALLOCATE_BUFFER_INC_SIZE], REALLOCATE_BUFFER_INC_SIZE)
{
    const int REALLOCATE_BUFFER_INC_SIZE = 1024;

    /// <summary>The whole storage as a stream that stands at the write position.</summary>
    public Stream ContentStream => new MemoryStream(Data) { Position = WritePosition };

    public void Copy(DBByteStream dbStream)
    {
        var copy = new byte[dbStream.Data.Length];
        dbStream.Data.AsSpan(0, dbStream.WritePosition).CopyTo(copy);
        Data = copy;
        WritePosition = dbStream.WritePosition;
    }
}
