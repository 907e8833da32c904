using System.Buffers;
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Shared.Util;

namespace Shared.Net;

public enum eConnectionStatus { Connected, DisConnected }

/// <summary>
/// One TCP connection, on either side. It is a single task that moves between the engine's workers while it has
/// something to do: first what is to be sent, then received messages, then received bytes. So no two workers ever hold
/// it, and messages keep their order. After the last message it reports its end and leaves.
/// </summary>
public sealed class ClientConnection : IProducerConsumerTask, IDisposable
{
    enum Step { Rest, Send, Process, Tick, End }

    const int ItemsPerTurn = 1001;

    const int ChunkSize = 4096;
    const int PartSize = 16 << 10;

    // Of what a crowd hears each has so much waiting now and then. Memory for more is given back.
    const int KeptSize = 4096;

    // A peer that sends faster than we work is left to wait.
    const int ChunksAhead = 64;
    const int MostBytesAhead = 1 << 20;
    const int MostFaults = 5;

    static readonly byte[] PolicyRequest = [.. "<policy-file-request/>"u8], WebRequest = [.. "POST "u8];

    // Who asks for a lot has to let the others in between.
    static readonly TimeSpan LongestTurn = TimeSpan.FromMilliseconds(1);

    readonly record struct SocketData(byte[] m_vData, int m_iLength);

    readonly Socket m_TcpClient;
    readonly NetEngine _engine;
    readonly FrameParser _frames;
    readonly OpeningWords _policyRequest = new(PolicyRequest), _webRequest = new(WebRequest);
    readonly ConcurrentQueue<SocketData> m_vSocketData = new();
    readonly ConcurrentQueue<Packet> m_vPacketsToProcess = new();
    readonly Lock _sendLock = new();
    readonly SemaphoreSlim _roomForChunks = new(ChunksAhead);

    volatile eConnectionStatus m_eStatus = eConnectionStatus.Connected;
    volatile bool _isClosed;
    volatile bool _isWriting;
    volatile bool _hasEnded;
    int _isCirculating;
    int _faults;

    // What waits, and what is being written. Bytes side by side cost the collector nothing, however many links have some.
    ArrayBufferWriter<byte> _toSend = new(), _sending = new();
    int _sendingPackets;
    long _sendingBytes;
    long _lastMessage = Environment.TickCount64;
    long _lastWrite;
    Step _step;

    public ClientConnection(Socket tcpClient, NetEngine engine)
    {
        m_TcpClient = tcpClient;
        _engine = engine;
        _frames = new FrameParser(engine.MaximumFrameLength);
        try
        {
            tcpClient.NoDelay = true;
            ConnectionDesc = tcpClient.RemoteEndPoint?.ToString() ?? "";
            Address = (tcpClient.RemoteEndPoint as IPEndPoint)?.Address ?? IPAddress.None;
        }
        catch (SocketException)
        {
            // The peer has gone again already; the first read will tell.
        }
    }

    /// <summary>The remote address and port.</summary>
    public string ConnectionDesc { get; } = "";

    public IPAddress Address { get; } = IPAddress.None;

    public bool IsServerConnection { get; set; }

    public eConnectionStatus Status => m_eStatus;

    public bool IsConnected => m_eStatus == eConnectionStatus.Connected;

    public int SendingPktNum => _sendingPackets;

    public long SendingBytes => Interlocked.Read(ref _sendingBytes);

    /// <summary>How long ago the peer has sent its last complete message, or connected.</summary>
    public TimeSpan Silence => TimeSpan.FromMilliseconds(Environment.TickCount64 - Interlocked.Read(ref _lastMessage));

    /// <summary>For how long nothing has left although something waits to.</summary>
    public TimeSpan Stall => _isWriting ? TimeSpan.FromMilliseconds(Environment.TickCount64 - Interlocked.Read(ref _lastWrite)) : TimeSpan.Zero;

    public int ProcessingPktNum => m_vPacketsToProcess.Count;

    /// <summary>Begins to read. Whoever wants to hear of this connection knows it by now.</summary>
    public void Start() => _ = Read();

    public void SendPacket(ByteStream stream) => SendByteData(Frame.Create(stream));

    public void SendByteData(ReadOnlySpan<byte> bytes)
    {
        if (!IsConnected)
            return;
        lock (_sendLock)
        {
            _toSend.Write(bytes);
            _sendingPackets++;
            Interlocked.Add(ref _sendingBytes, bytes.Length);
        }

        Circulate();
    }

    /// <summary>Takes note of a message that cannot be read. After a few the link ends, so that they fill no log.</summary>
    public void Complain(string fault)
    {
        // What had arrived before the link was closed is still worked through.
        var faults = Interlocked.Increment(ref _faults);
        if (faults <= MostFaults)
            _engine.TellFault($"{ConnectionDesc}: {fault}");
        if (faults == MostFaults)
            CloseConnection();
    }

    /// <summary>Ends the connection here: bytes not yet parsed and frames not yet sent are dropped.</summary>
    public void CloseConnection()
    {
        _isClosed = true;
        try
        {
            // Without this the peer may see a reset and lose what we sent last.
            m_TcpClient.Shutdown(SocketShutdown.Both);
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
            // It is closed already.
        }

        m_TcpClient.Dispose();
        SetDisconnected();
    }

    public void Dispose() => CloseConnection();

    void IProducerConsumerTask.DoWork()
    {
        try
        {
            switch (_step)
            {
                case Step.Send:
                    _ = Write();
                    break;
                case Step.Process:
                    var start = Stopwatch.GetTimestamp();
                    for (var i = 0; i < ItemsPerTurn && Stopwatch.GetElapsedTime(start) < LongestTurn && m_vPacketsToProcess.TryDequeue(out var packet); i++)
                        _engine.Process(this, packet);
                    break;
                case Step.Tick:
                    ClientTick();
                    break;
                case Step.End:
                    _hasEnded = true;
                    _engine.RaseClientDisconnectedEvent(this);
                    CloseConnection();
                    break;
            }
        }
        catch (Exception error)
        {
            _engine.TellFault($"{ConnectionDesc} is dropped: {(error is InvalidDataException ? error.Message : error)}", ELogLevel.Error);
            CloseConnection();
        }

        QueueNextStep();
    }

    void Circulate()
    {
        if (Interlocked.Exchange(ref _isCirculating, 1) == 0)
            QueueNextStep();
    }

    void QueueNextStep()
    {
        _step = NextStep();
        switch (_step)
        {
            case Step.Send:
                _engine.QueForSend(this);
                break;
            case Step.Process or Step.End:
                _engine.QueForProcessing(this);
                break;
            case Step.Tick:
                _engine.QueForTick(this);
                break;
            case Step.Rest:
                Interlocked.Exchange(ref _isCirculating, 0);

                // Something may have come in since the look above, when it could not start us again.
                if (NextStep() != Step.Rest)
                    Circulate();
                break;
        }
    }

    Step NextStep()
    {
        // Looked at first: once it is false, every byte that came before the end is in the queue.
        var isConnected = IsConnected;
        if (isConnected && !_isWriting && SendingBytes > 0)
            return Step.Send;

        // A peer that asks faster than it takes the answers is left to wait for them. The end of the write goes on from here.
        // It is still listened to for a while, or a slow one would seem silent during a long answer.
        var isLate = isConnected && SendingBytes > MostBytesAhead;
        if (!isLate && !m_vPacketsToProcess.IsEmpty)
            return Step.Process;
        if (!m_vSocketData.IsEmpty && !_isClosed && !_hasEnded && !(isLate && ProcessingPktNum > ItemsPerTurn))
            return Step.Tick;
        return isConnected || _hasEnded ? Step.Rest : Step.End;
    }

    void ClientTick()
    {
        // What comes meanwhile waits for the next turn, or a peer that sends without end would keep all others out.
        for (var rest = m_vSocketData.Count; rest > 0 && m_vSocketData.TryDequeue(out var data); rest--)
        {
            try
            {
                Parse(data.m_vData.AsSpan(0, data.m_iLength));
            }
            finally
            {
                ArrayPool<byte>.Shared.Return(data.m_vData);
                _roomForChunks.Release();
            }
        }
    }

    void Parse(ReadOnlySpan<byte> chunk)
    {
        if (_policyRequest.Takes(chunk, out var isComplete))
        {
            if (isComplete && _engine.PolicyDocument is { } document)
                SendByteData(document);
            return;
        }

        // Any web page can have the player's browser send frames here, but not without these words in front.
        if (_webRequest.Takes(chunk, out var isWebPage))
        {
            if (isWebPage)
                throw new InvalidDataException("A web page takes this for its own server.");
            return;
        }

        while (_frames.Read(ref chunk, out var type, out var payload))
        {
            Interlocked.Exchange(ref _lastMessage, Environment.TickCount64);
            if (Packet.Parse(type, payload) is { } packet)
                m_vPacketsToProcess.Enqueue(packet);
            else
                Complain($"A message of type {(int)type} cannot be read");
            if (_isClosed)
                return;
        }
    }

    async Task Read()
    {
        try
        {
            while (true)
            {
                await _roomForChunks.WaitAsync().ConfigureAwait(false);
                var data = ArrayPool<byte>.Shared.Rent(ChunkSize);

                // An array would bring a task along, which lives until the peer speaks again.
                var length = await m_TcpClient.ReceiveAsync(data.AsMemory()).ConfigureAwait(false);
                if (length < 1)
                    break;
                m_vSocketData.Enqueue(new SocketData(data, length));
                Circulate();
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
            // The link is down or was closed here; either way it has ended.
        }
        finally
        {
            SetDisconnected();
        }
    }

    // Only the send step calls this, and not again before it is done: frames never overlap on the socket.
    async Task Write()
    {
        Interlocked.Exchange(ref _lastWrite, Environment.TickCount64);
        _isWriting = true;
        lock (_sendLock)
        {
            (_toSend, _sending) = (_sending, _toSend);
            _sendingPackets = 0;
        }

        try
        {
            // In parts, since a long frame on a slow link is no stall.
            for (var rest = _sending.WrittenMemory; !rest.IsEmpty; Interlocked.Exchange(ref _lastWrite, Environment.TickCount64))
            {
                var length = await m_TcpClient.SendAsync(rest[..Math.Min(rest.Length, PartSize)]).ConfigureAwait(false);
                rest = rest[length..];
                Interlocked.Add(ref _sendingBytes, -length);
            }
        }
        catch (Exception error)
        {
            if (!_isClosed)
                _engine.TellFault("NetworkStream Write Exception:" + error.Message, ELogLevel.Info);
            SetDisconnected();
        }

        if (_sending.Capacity > KeptSize)
            _sending = new();
        else
            _sending.ResetWrittenCount();
        _isWriting = false;
        Circulate();
    }

    void SetDisconnected()
    {
        m_eStatus = eConnectionStatus.DisConnected;
        Circulate();
    }
}
