/*
 * Routes each incoming request to the one handler registered for its packet id, and measures how
 * long the handling takes. Process is the entry: it looks up a CallerBase, picks a responder, and
 * Call then decodes the bytes into the caller's own request type and runs the handler. Handlers
 * have to be registered before their packets arrive; packets without one go to Forward. The times
 * are summed per request type for Status. The fields have no locks, which relies on requests
 * coming one at a time.
 */
using System.Diagnostics;
using System.Globalization;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

namespace Server.Net;

/// <summary>Finds the handler of a request by its packet id and keeps account of the time each kind takes.</summary>
public sealed class RPCSerivceDispatcher(AOutput log)
{
    const int SlowMilliseconds = 500;

    readonly Dictionary<int, CallerBase> m_vHandlers = [];
    readonly OrderedDictionary<string, (int Count, double Span)> dStatus = [];
    (string Name, double Span) slowest = ("", 0);
    /// <summary>
    /// No minute is -1, so the very first request already counts as the start of a new one.
    /// </summary>
    int statusMinite = -1;

    /// <summary>Prints the account at the first request of each minute.</summary>
    public bool bPrintStatus { get; set; }

    /// <summary>Takes requests that no handler is registered for, such as those that a gateway passes on.</summary>
    public Func<ClientConnection, Packet, bool>? Forward { get; set; }

    public void RegistHandler(CallerBase caller)
    {
        // TryAdd leaves the first handler in place, so a second one for the same id shows up at
        // registration and not as a silent replacement.
        if (!m_vHandlers.TryAdd(caller.GetSign(), caller))
            throw new ArgumentException($"Packet {caller.GetSign()} has a handler already");
    }

    public CallerBase? LookupCallerByName(int id) => m_vHandlers.GetValueOrDefault(id);

    /// <summary>False when nobody takes the message.</summary>
    public bool Process(ClientConnection connection, Packet packet)
    {
        // Without a Forward the comparison is null == true, which gives false: nobody took the
        // packet.
        if (LookupCallerByName(packet.m_iPacket) is not { } caller)
            return Forward?.Invoke(connection, packet) == true;

        IResponer responder = packet.Type == eMessageType.PacketID_RpcRequest
            ? new CResponser(connection.ConnectionDesc, connection)
            : new CServerNotifyResponser(packet.playerConnDes, connection);
        Call(caller, responder, packet.m_bytes);
        return true;
    }

    /// <summary>
    /// A handler's exception ends here in the log, so Process reports the packet as taken even when
    /// its handling failed.
    /// </summary>
    void Call(CallerBase caller, IResponer responder, byte[] data)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            PacketBase.reorderbytes(data);
            var request = caller.Create();
            try
            {
                request.DoRead(data, 0, 0);
            }
            catch (Exception error) when (error is InvalidDataException or ArgumentException or OverflowException)
            {
                // Unreadable data is blamed on the client, and the request enters neither the
                // handler nor the account.
                responder.Client.Complain($"{request.GetType().Name} cannot be read: {error.Message}");
                return;
            }

            PrintStatus();
            caller.Call(responder, request);
            Count(request.GetType().Name, Stopwatch.GetElapsedTime(start).TotalMilliseconds, responder);
        }
        catch (Exception error)
        {
            log.log($"{responder.playerConnDesc}: {error}", ELogLevel.Error);
        }
    }

    void Count(string name, double span, IResponer responder)
    {
        if (span > slowest.Span)
            slowest = (name, span);
        // An unknown name yields (0, 0). Two requests of 10 and 20 ms therefore end as Count 2 and
        // Span 30, an average of 15.
        var (count, sum) = dStatus.GetValueOrDefault(name);
        dStatus[name] = (count + 1, sum + span);
        if (span > SlowMilliseconds)
            log.log(string.Create(CultureInfo.InvariantCulture, $"{name} pkt spends (ms){span:F2} {responder.playerConnDesc}"));
    }

    void PrintStatus()
    {
        var minute = DateTime.UtcNow.Minute;
        if (minute == statusMinite)
            return;
        // Noted even while printing is off, so switching it on shows nothing before the first
        // request of the next minute.
        statusMinite = minute;
        if (bPrintStatus)
            log.log(Status());
    }

    public string Status()
    {
        var lines = dStatus.Select(s => string.Create(CultureInfo.InvariantCulture, $"\t{s.Key}\t{s.Value.Count}\t{s.Value.Span:F2}\t{s.Value.Span / s.Value.Count:F2}"));
        return string.Join('\n', ["\tPkt\tCount\tSpan(ms)\tAverage", .. lines, string.Create(CultureInfo.InvariantCulture, $"Slowest:{slowest.Name} spans {slowest.Span:F2}")]);
    }
}

/// <summary>Serves one packet id.</summary>
public abstract class CallerBase
{
    public abstract int GetSign();

    public abstract PacketBase Create();

    public abstract void Call(IResponer response, PacketBase request);
}

public sealed class Caller<T>(Action<IResponer, T> delgate) : CallerBase where T : PacketBase, new()
{
    /// <summary>
    /// A throwaway request is made once to read its id, which spares every later lookup from making
    /// another.
    /// </summary>
    readonly int m_iSign = new T().packetDefs;

    public override int GetSign() => m_iSign;

    public override PacketBase Create() => new T();

    /// <summary>
    /// The cast holds as long as the request comes from this caller's own Create.
    /// </summary>
    public override void Call(IResponer response, PacketBase request) => delgate(response, (T)request);
}
