using Shared.Net;

namespace Client.Api;

/// <summary>
/// Hears every answer and pushed message, on the thread where it is dealt with. The operations come from commands.schema;
/// one that is not taken up is noted in the log.
/// </summary>
public abstract partial class AClientAppComm : INetReceiver
{
    public abstract void tellClientDebugLog(string slog);

    void NotImplemented(string operation) => tellClientDebugLog($"NotImplemented {operation}!");
}
