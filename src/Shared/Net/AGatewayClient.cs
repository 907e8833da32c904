using Shared.Net.Packets;

namespace Shared.Net;

/// <summary>The link that carries the game. Its address comes from the front end, which is asked first without one.</summary>
public sealed class AGatewayClient
{
    readonly AConnections _net;
    readonly ClientSender sender;
    readonly Lock _lock = new();
    readonly Queue<(PacketBase Request, CallBase? Caller)> _held = [];
    Func<PacketBase, bool>? _goesAhead;
    volatile Gate? _gate;

    internal AGatewayClient(AConnections net)
    {
        _net = net;
        sender = new ClientSender(net, wasInUse =>
        {
            if (wasInUse)
                Disconnected?.Invoke();
        });
    }

    sealed record Gate(string IP, int Port);

    public bool connected => sender.connected;

    /// <summary>The front end has granted a gateway, and connecting goes straight there.</summary>
    public bool GateEnterred => _gate is not null;

    /// <summary>Runs whenever the link is given up or lost.</summary>
    public Action? Disconnected { get; set; }

    public void EnterGate(string ip, int port) => _gate = new Gate(ip, port);

    public void LeaveGate() => _gate = null;

    /// <summary>Connects the granted gateway; the address given is that of the front end, for when there is none yet.</summary>
    public async Task<bool> OnConnect(string sIp, int iPort)
    {
        if (_gate is not { } gate)
            return await _net.FrontEnd.OnConnect(sIp, iPort).ConfigureAwait(false);

        _net.Engine.Log.log($"connect server {gate.IP}:{gate.Port}");
        if (!await sender.OnConnect(gate.IP, gate.Port).ConfigureAwait(false))
            return false;
        _net.netReceiver?.receiveGatewayServerConnected();
        return true;
    }

    /// <param name="bClearState">The player leaves this server: the next connect asks a front end again.</param>
    public void OnDisconnect(bool bClearState)
    {
        Disconnected?.Invoke();
        if (bClearState)
        {
            LeaveGate();
            lock (_lock)
            {
                _goesAhead = null;
                _held.Clear();
            }
        }

        sender.OnDisconnect();
    }

    /// <summary>From now on requests wait: over a new link the server does not know yet who asks, and would refuse them.</summary>
    /// <param name="goesAhead">Whether a request leaves all the same, as those of a login do.</param>
    public void Hold(Func<PacketBase, bool> goesAhead)
    {
        lock (_lock)
            _goesAhead = goesAhead;
    }

    /// <summary>Sends what has waited, in its order.</summary>
    public void Release()
    {
        lock (_lock)
        {
            _goesAhead = null;
            while (_held.TryDequeue(out var next))
                sender.RemoteCall(next.Request, next.Caller);
        }
    }

    public void RemoteCall(PacketBase pkt, CallBase? caller = null)
    {
        if (!connected)
        {
            _net.netReceiver?.resultCmdServerDisconnected();
            return;
        }

        lock (_lock)
        {
            if (_goesAhead?.Invoke(pkt) == false)
            {
                _held.Enqueue((pkt, caller));
                return;
            }
        }

        sender.RemoteCall(pkt, caller);
    }

    /// <summary>Sends a request whose answer class follows from its own.</summary>
    public void RemoteCall<TAnswer>(IRequest<TAnswer> request, Action<TAnswer> answered) where TAnswer : PacketBase, new() =>
        RemoteCall((PacketBase)request, new CallerClient<TAnswer>(answered));
}
