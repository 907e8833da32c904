using System.Globalization;

namespace Shared.Util;

public enum ELogLevel
{
    Info = 0,
    Error = 1,
    Warning = 2,
}

/// <summary>The one log writer. Lines go to an installed handler or else to the platform's log.</summary>
public sealed class AOutput : Singleton<AOutput>
{
    public delegate void delegateOutput(string slog, ELogLevel elog);
    public delegate void delegateAfterOutput();

    delegateOutput? delOutput;
    delegateAfterOutput? delAfterOutput;

    /// <summary>Master switch: while false, nothing is written and no handler runs.</summary>
    public static bool bShowOutput { get; set; } = true;

    /// <summary>Where lines without a handler end up; called from any thread.</summary>
    public delegateOutput EngineLog { get; set; } = static (text, level) =>
    {
        try
        {
            (level == ELogLevel.Info ? Console.Out : Console.Error).WriteLine(text);
        }
        catch (IOException)
        {
            // The log may go to a disk that is full. Whoever has something to say goes on.
        }
    };

    /// <summary>Whether the output handler receives the line with its level and time in front.</summary>
    public bool bDelWithTime { get; set; }

    public static void Log(string slog, ELogLevel elog = ELogLevel.Info, bool bIgnoreDel = false) =>
        Instance.log(slog, elog, bIgnoreDel);

    public static void LogError(string slog) => Instance.log(slog, ELogLevel.Error);

    public void log(string slog, ELogLevel elog = ELogLevel.Info, bool bIgnoreDel = false)
    {
        if (!bShowOutput)
            return;

        if (delOutput is { } output && !bIgnoreDel)
            output(bDelWithTime ? Decorate(slog, elog) : slog, elog);
        else
            EngineLog(slog, elog);

        delAfterOutput?.Invoke();
    }

    public void RegistOutputDel(delegateOutput? del) => delOutput = del;

    public void RegistAfterOutputDel(delegateAfterOutput? del) => delAfterOutput = del;

    static string Decorate(string text, ELogLevel level) => string.Create(CultureInfo.InvariantCulture,
        $"[{level}] [{TimeProvider.System.GetLocalNow():yyyy/MM/dd HH:mm:ss}] {text}");
}
