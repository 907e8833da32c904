using System.Collections.Concurrent;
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

    /// <summary>Makes something of each item, on all cores, and only then tells of all faults together.</summary>
    public static TResult[] CollectFrom<T, TResult>(IReadOnlyList<T> items, Func<T, TResult> make)
    {
        var results = new TResult[items.Count];
        var faults = new ConcurrentBag<ContentFault>();
        Parallel.For(0, items.Count, i =>
        {
            try
            {
                results[i] = make(items[i]);
            }
            catch (ContentException error)
            {
                foreach (var fault in error.Faults)
                    faults.Add(fault);
            }
        });
        return faults.IsEmpty ? results : throw new ContentException([.. faults]);
    }
}
