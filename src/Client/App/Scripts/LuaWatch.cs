using System.Runtime.CompilerServices;
using MoonSharp.Interpreter;
using MoonSharp.Interpreter.Debugging;

namespace Client.App.Scripts;

/// <summary>
/// Ends a script that would not end by itself, or would take all memory. It looks on as a debugger, because that is asked
/// before every step, in whatever way the script is called.
/// </summary>
sealed class LuaWatch : IDebugger
{
    /// <summary>For one call from the game: a hitch that players hardly see.</summary>
    const int MostSteps = 1_000_000;

    /// <summary>In milliseconds, for steps that take long themselves.</summary>
    const int MostTime = 250;

    /// <summary>
    /// In bytes of the stack, which functions that call the script back, such as table.sort, use up level by level. An error
    /// needs many times as much on its way out, since each level catches and throws it again.
    /// </summary>
    const int MostDepth = 24 * 1024;

    /// <summary>In bytes that one call from the game may ask for. A million ordinary steps take a tenth of it.</summary>
    const int MostMemory = 128 * 1024 * 1024;

    const string TooMuch = "it takes too much memory and was stopped";

    int left;
    long end, full;
    nint top;

    static nint Here
    {
        get
        {
            byte here = 0;
            return Unsafe.ByteOffset(ref Unsafe.NullRef<byte>(), ref here);
        }
    }

    public void Begin() => (left, end, top, full) = (MostSteps, Environment.TickCount64 + MostTime, Here, GC.GetAllocatedBytesForCurrentThread() + MostMemory);

    /// <summary>A text is repeated in a single step, however long it becomes.</summary>
    public static void Guard(Table text)
    {
        var repeat = text.Get("rep").Callback;
        text["rep"] = DynValue.NewCallback((context, args) => args[0].CastToString()?.Length * args[1].CastToNumber() * sizeof(char) > MostMemory
            ? throw new ScriptRuntimeException(TooMuch)
            : repeat.Invoke(context, args.GetArray()));
    }

    public bool IsPauseRequested()
    {
        if (top - Here > MostDepth)
            throw new ScriptRuntimeException("it calls itself without end");
        if (GC.GetAllocatedBytesForCurrentThread() > full)
            throw new ScriptRuntimeException(TooMuch);
        if (--left >= 0 && (left % 1024 != 0 || Environment.TickCount64 <= end))
            return false;

        // Nor does it go on where the script catches this.
        left = 0;
        throw new ScriptRuntimeException("it does not end and was stopped");
    }

    public DebuggerAction GetAction(int ip, SourceRef sourceref) => new() { Action = DebuggerAction.ActionType.Run };

    public DebuggerCaps GetDebuggerCaps() => 0;
    public List<DynamicExpression> GetWatchItems() => [];
    public bool SignalRuntimeException(ScriptRuntimeException ex) => false;
    public void SetDebugService(DebugService debugService) { }
    public void SetSourceCode(SourceCode sourceCode) { }
    public void SetByteCode(string[] byteCode) { }
    public void SignalExecutionEnded() { }
    public void Update(WatchType watchType, IEnumerable<WatchItem> items) { }
    public void RefreshBreakpoints(IEnumerable<SourceRef> refs) { }
}
