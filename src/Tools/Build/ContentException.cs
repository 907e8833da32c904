using Tools.Tables;

namespace Tools.Build;

/// <summary>Stops the making of a product because of faults in what people edit.</summary>
public sealed class ContentException(IReadOnlyList<ContentFault> faults, Exception? cause = null)
    : Exception(string.Join('\n', faults), cause)
{
    public ContentException(string file, int line, string message, Exception? cause = null)
        : this([new ContentFault(file, line, message)], cause)
    {
    }

    public IReadOnlyList<ContentFault> Faults => faults;
}
