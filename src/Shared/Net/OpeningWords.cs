namespace Shared.Net;

/// <summary>Tells whether a connection's first bytes are certain words instead of the start of a frame.</summary>
sealed class OpeningWords(byte[] words)
{
    int _matched;
    bool _isDone;

    /// <summary>True when the chunk belongs to the words and holds no frames.</summary>
    public bool Takes(ReadOnlySpan<byte> chunk, out bool isComplete)
    {
        isComplete = false;
        if (_isDone)
            return false;

        var expected = words.AsSpan(_matched);
        var common = Math.Min(chunk.Length, expected.Length);
        var isExpected = chunk[..common].SequenceEqual(expected[..common]);
        _matched += common;
        isComplete = isExpected && _matched == words.Length;
        _isDone = isComplete || !isExpected;
        return isExpected;
    }
}
