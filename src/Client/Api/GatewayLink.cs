using System.Diagnostics;
using Shared.Net;

namespace Client.Api;

/// <summary>
/// Keeps the link to the gateway alive: sends heartbeats, notices a dead link and connects it again. However many requests
/// fail meanwhile, there is one chain of attempts, and a confirmed link ends it. Main thread only.
/// </summary>
public sealed class GatewayLink
{
    const float HeartBeatInterval = 3, PingTimeout = 3, EchoTimeout = 10, EchoTimeoutAfterSelection = 20;
    const int AutomaticAttempts = 5;
    const float AskAfter = 0.2f;

    /// <summary>By how much the time of day may run ahead of the elapsed time.</summary>
    static readonly TimeSpan ShortestSleep = TimeSpan.FromSeconds(5);

    enum Chain { None, Waiting, Connecting }

    Chain _chain;
    float _nextAttempt;
    Task _attempt = Task.CompletedTask;
    bool isAsking;
    bool isExpecting;
    float heartBeatTime = EchoTimeout;
    float sendHeartBeatSpaceTime = 5;
    float? checkPingSpaceTime = 3;
    long heartBeatDateTime = Stopwatch.GetTimestamp();
    (DateTimeOffset Day, long Elapsed) lastFrame = (TimeProvider.System.GetUtcNow(), Stopwatch.GetTimestamp());

    /// <summary>Opens the link. Its confirmation comes as an event.</summary>
    public required Func<Task<bool>> Connect { get; init; }

    /// <summary>Signs in again over a link that was opened anew.</summary>
    public required Action Login { get; init; }

    /// <summary>Whether there is a player to sign in again.</summary>
    public Func<bool> IsWanted { get; init; } = () => true;

    /// <summary>Whether the player can do nothing without a server. Nobody else is asked about it.</summary>
    public Func<bool> IsMissed { get; init; } = () => true;

    /// <summary>Deals with a silent server where a new link would gain nothing; false when it would.</summary>
    public Func<bool> EndureSilence { get; init; } = () => false;

    /// <summary>The link is gone and a new one sought.</summary>
    public event Action? Lost;

    /// <summary>The player has waited long enough to be asked. Attempts go on meanwhile.</summary>
    public event Action? Asks;

    /// <summary>The player is back without an answer.</summary>
    public event Action? AsksNoMore;

    public event Action? Confirmed;

    public bool ConnectState { get; private set; }

    /// <summary>Attempts since the server last did what was expected.</summary>
    public int reconnectiontimes { get; private set; }

    /// <summary>Half of what the last heartbeat took, in milliseconds.</summary>
    public long heartbeatDelay { get; private set; }

    bool MustAsk => reconnectiontimes > AutomaticAttempts && !isAsking && IsMissed();

    static bool IsOpen => AConnections.Instance.Gateway.connected;

    public void OnGatewayServerConnected()
    {
        var isAgain = _chain != Chain.None;
        _chain = Chain.None;
        isExpecting = isAgain;
        ConnectState = true;
        heartBeatTime = EchoTimeout;
        sendHeartBeatSpaceTime = 0;
        Confirmed?.Invoke();

        // One that is gone again already was a failed attempt. The login would open the next by itself, without a pause.
        if (isAgain && IsOpen)
            Login();
    }

    public void OnCmdHeartBeatCbEvent()
    {
        checkPingSpaceTime = null;
        CalculationPint();
        // A player who is not signed in needs more than a server that lives: an answer may have been lost.
        if (!isExpecting)
            OnAnswered();
    }

    /// <summary>Expects the server to let the player in, after a selection for longer: it has the whole avatar to load.</summary>
    public void Expect(bool isSelection) => (isExpecting, heartBeatTime) = (true, isSelection ? EchoTimeoutAfterSelection : EchoTimeout);

    /// <summary>The server has done what was expected.</summary>
    public void OnAnswered()
    {
        // Not when the link opens: a server that takes every link and drops it would be asked without a pause.
        reconnectiontimes = 0;
        heartBeatTime = EchoTimeout;
        isExpecting = false;
        if (!isAsking)
            return;
        isAsking = false;
        AsksNoMore?.Invoke();
    }

    /// <summary>The link was found closed. Does nothing while a new one is sought.</summary>
    public void OnDisconnect()
    {
        ConnectState = false;
        if (_chain != Chain.None || !IsWanted())
            return;

        Lost?.Invoke();
        Pause();
    }

    /// <summary>The player wants an attempt at once, and to be asked again if it fails.</summary>
    public void TryOnce()
    {
        isAsking = false;
        if (_chain == Chain.Waiting)
            Open();
    }

    /// <summary>Gives up seeking a link, as nobody wants one any more.</summary>
    public void Stop() => (_chain, isAsking, isExpecting) = (Chain.None, false, false);

    /// <param name="seconds">The frame's time, of which a long frame has less than has gone by.</param>
    public void OnUpdate(float seconds)
    {
        var hasSlept = HasSlept(out var elapsed);
        var whole = Math.Max(seconds, (float)elapsed.TotalSeconds);
        SendHeartBeat(whole);
        CountPing(whole);
        FollowChain(whole);

        // In a long frame it was not the server that kept silent.
        heartBeatTime -= seconds;
        if (!ConnectState)
            return;
        if (hasSlept && IsWanted())
        {
            // The server's time and all that came with it have gone on: a new login brings them.
            AConnections.Instance.Gateway.OnDisconnect(false);
            OnDisconnect();
        }
        else if (!IsOpen)
        {
            OnDisconnect();
        }
        else if (heartBeatTime <= 0 && !EndureSilence())
        {
            AConnections.Instance.Gateway.OnDisconnect(false);
            OnDisconnect();
        }
    }

    /// <summary>While a computer sleeps its time of day goes on, but no time elapses.</summary>
    bool HasSlept(out TimeSpan elapsed)
    {
        var now = (Day: TimeProvider.System.GetUtcNow(), Elapsed: Stopwatch.GetTimestamp());
        elapsed = Stopwatch.GetElapsedTime(lastFrame.Elapsed, now.Elapsed);
        var ahead = now.Day - lastFrame.Day - elapsed;
        lastFrame = now;
        return ahead > ShortestSleep;
    }

    void SendHeartBeat(float seconds)
    {
        if (!ConnectState || sendHeartBeatSpaceTime > 0)
        {
            sendHeartBeatSpaceTime -= seconds;
            return;
        }

        sendHeartBeatSpaceTime = HeartBeatInterval;
        checkPingSpaceTime = PingTimeout;
        heartBeatDateTime = Stopwatch.GetTimestamp();
        AClientApis.OnHeartBeat();
    }

    void CountPing(float seconds)
    {
        if (checkPingSpaceTime is not { } left)
            return;
        checkPingSpaceTime = left > 0 ? left - seconds : null;
        if (left <= 0)
            CalculationPint();
    }

    void CalculationPint() => heartbeatDelay = (long)(Stopwatch.GetElapsedTime(heartBeatDateTime).TotalMilliseconds / 2);

    void FollowChain(float seconds)
    {
        if (_chain == Chain.None)
            return;
        if (!IsWanted())
            Stop();
        else if (_chain == Chain.Connecting && _attempt.IsCompleted)
            Pause();
        else if (_chain == Chain.Waiting && (_nextAttempt -= seconds) <= 0)
            TryAgain();
    }

    // A front end that was reached first has this moment to name the gateway, whose link then ends the chain.
    void Pause()
    {
        _chain = Chain.Waiting;
        _nextAttempt = MustAsk ? AskAfter : Math.Min(reconnectiontimes, AutomaticAttempts);
    }

    void TryAgain()
    {
        if (!MustAsk)
        {
            Open();
            return;
        }

        isAsking = true;
        Pause();
        Asks?.Invoke();
    }

    void Open()
    {
        reconnectiontimes++;
        _chain = Chain.Connecting;
        if (IsOpen)
            OnGatewayServerConnected();
        else
            _attempt = Connect();
    }
}
