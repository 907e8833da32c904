using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;

namespace Game.Tests.Road;

/// <summary>Windows belong to the thread that opened the first one, while tests run on any.</summary>
static class WindowThread
{
    static readonly BlockingCollection<Action> Waiting = [];

    static WindowThread()
    {
        // The last window to close would unload it and leave the next one with addresses of functions that are gone.
        NativeLibrary.TryLoad("libGL.so.1", out _);
        new Thread(() =>
        {
            foreach (var action in Waiting.GetConsumingEnumerable())
                action();
        }) { IsBackground = true, Name = "Windows" }.Start();
    }

    /// <summary>Runs a whole test there and returns when it is through.</summary>
    public static void Run(Action test)
    {
        using var done = new ManualResetEventSlim();
        ExceptionDispatchInfo? failure = null;
        Waiting.Add(() =>
        {
            try
            {
                test();
            }
            catch (Exception error)
            {
                failure = ExceptionDispatchInfo.Capture(error);
            }

            done.Set();
        });
        done.Wait();
        failure?.Throw();
    }
}
