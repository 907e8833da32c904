/*
 * Logs the text of an unhandled exception as an error once DoCatch has run; each further call adds
 * another handler.
 */
namespace Shared.Util.LibUtils;

public static class UnhandledExceptionCatcher
{
    public static void DoCatch() =>
        AppDomain.CurrentDomain.UnhandledException += (_, e) => CreateMiniDump(e.ExceptionObject.ToString() ?? "");

    public static void CreateMiniDump(string sExceptionArgs) => AOutput.Log("Crashed " + sExceptionArgs, ELogLevel.Error);
}
