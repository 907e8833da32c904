namespace Shared.Net;

/// <summary>Tells whether a connection's first bytes ask for the socket policy instead of starting a frame.</summary>
sealed class PolicyRequestCheck
{
    int _matched;
    bool _isDone;

    static ReadOnlySpan<byte> Request => "<policy-file-request/>"u8;

    /// <summary>True when the chunk belongs to the request and holds no frames.</summary>
    public bool Takes(ReadOnlySpan<byte> chunk, out bool isComplete)
    {
        isComplete = false;
        if (_isDone)
            return false;

        var expected = Request[_matched..];
        var common = Math.Min(chunk.Length, expected.Length);
        var isRequest = chunk[..common].SequenceEqual(expected[..common]);
        _matched += common;
        isComplete = isRequest && _matched == Request.Length;
        _isDone = isComplete || !isRequest;
        return isRequest;
    }
}
