/*
 * Speaks the game's protocol to a server on this machine over one TCP socket. Connect must come
 * first, as it starts the Read loop that passes received bytes to Take. Take cuts them into frames
 * and either completes the question that Ask left in answer or hands a pushed message to Pushed.
 * There is room for one open question, so the next Ask must wait until the last has finished.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Shared.Net;
using Shared.Net.Packets;

namespace Testing;

/// <summary>A player's connection with no game behind it, so light that one process holds thousands. It asks one thing at a time.</summary>
public sealed class LightClient : IDisposable
{
    readonly Socket socket = new(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
    readonly FrameParser frames = new(32 << 20);
    TaskCompletionSource<(byte[] Body, long Time)>? answer;
    int awaited;
    volatile bool hasEnded;

    /// <summary>Takes what the server sends on its own; without it such messages are not even decoded.</summary>
    public Action<PacketBase>? Pushed { get; set; }

    /// <summary>How long the last answer took.</summary>
    public TimeSpan Waited { get; private set; }

    public async Task Connect(int port)
    {
        await socket.ConnectAsync(IPAddress.Loopback, port);
        _ = Read();
    }

    /// <summary>Signs in and enters the game with the account's avatar, which is made if need be.</summary>
    public async Task<string> SignIn(string name)
    {
        var login = await Ask(new CLLoginRequest { username = name, deviceID = name });
        Expect(login.eResult == LCLoginResult.EResult.Success);

        // The account's avatars are pushed, not answered.
        var avatars = new TaskCompletionSource<List<AvatarInfo>>();
        var pushed = Pushed;
        // Set before the request goes out, since the list may arrive ahead of the answer. Until
        // the caller's handler is put back, other pushed messages are dropped.
        Pushed = packet =>
        {
            if (packet is GCAvatarListNotify list)
                avatars.TrySetResult(list.avatars);
        };
        await Ask(new CGEnterGameRequest { sessionID = login.sToken, username = login.sAccount });
        // An empty list gives null here, and an avatar is then created.
        var avatar = (await avatars.Task.WaitAsync(TimeSpan.FromSeconds(30))).FirstOrDefault()?.avatarID;
        Pushed = pushed;
        if (avatar is null)
        {
            var made = await Ask(new CGCreateAvatarRequest { nickName = name, contentID = 1 });
            Expect(made.result == GCCreateAvatarResult.EResult.CreateSucc);
            avatar = made.avatarID;
        }

        Expect((await Ask(new CGSelectAvatarRequest { avatarID = avatar })).result == GCSelectAvatarResult.EResult.SelectSucc);
        return avatar;
    }

    /// <exception cref="IOException">The link ended before the answer came.</exception>
    public async Task<T> Ask<T>(IRequest<T> request) where T : PacketBase, new()
    {
        var result = new T();
        // Without this option the asker's code could run inside Take and hold up the read loop.
        var waiting = new TaskCompletionSource<(byte[] Body, long Time)>(TaskCreationOptions.RunContinuationsAsynchronously);
        (awaited, answer) = (result.packetDefs, waiting);
        // Once the read loop has ended nothing would complete a new answer, and the await below
        // would hang.
        if (hasEnded)
            throw new IOException("The link is down");
        var start = Stopwatch.GetTimestamp();
        await Send((PacketBase)request);
        var (body, time) = await waiting.Task;
        // Take stamps the arrival time, so decoding and any delay in resuming this method are not
        // counted.
        Waited = Stopwatch.GetElapsedTime(start, time);
        Decode(result, body);
        return result;
    }

    public async Task Send(PacketBase request)
    {
        var stream = new ByteStream(64, eMessageType.PacketID_RpcRequest);
        stream.WritePacket(request);
        await Send(Frame.Create(stream));
    }

    public async Task Send(ReadOnlyMemory<byte> bytes)
    {
        try
        {
            // A send may accept only part: if 60 of 100 bytes go out, the next round sends the
            // remaining 40.
            while (!bytes.IsEmpty)
                bytes = bytes[await socket.SendAsync(bytes)..];
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
            throw new IOException("The link is down", error);
        }
    }

    /// <summary>
    /// Closing the socket also makes a pending receive fail, which ends Read and fails an open
    /// question.
    /// </summary>
    public void Dispose() => socket.Dispose();

    static void Expect(bool isTrue)
    {
        if (!isTrue)
            throw new InvalidOperationException("The server did not let a player in");
    }

    static void Decode(PacketBase packet, byte[] body)
    {
        PacketBase.reorderbytes(body);
        packet.DoRead(body, 0, 0);
    }

    async Task Read()
    {
        var buffer = new byte[4096];
        try
        {
            // A length of zero means that the server has closed its side.
            while (await socket.ReceiveAsync(buffer) is > 0 and var length)
                Take(buffer.AsSpan(0, length));
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
            // Told below like any other end.
        }

        // Set first, so that later questions fail at once; then the open one is failed, which does
        // nothing if it already has its answer.
        hasEnded = true;
        answer?.TrySetException(new IOException("The link is down"));
    }

    void Take(ReadOnlySpan<byte> bytes)
    {
        // One receive may bring several frames or only a piece of one, so the parser outlives this
        // call and is asked until it has no more to give.
        while (frames.Read(ref bytes, out var type, out var payload))
        {
            if (type == eMessageType.PacketID_PushedMessage && Pushed is null)
                continue;
            var packet = Packet.Parse(type, payload)!;
            // Answers are matched by packet number alone; a result with any other number is
            // ignored.
            if (type == eMessageType.PacketID_RpcResult && packet.m_iPacket == awaited)
            {
                answer?.TrySetResult((packet.m_bytes, Stopwatch.GetTimestamp()));
            }
            else if (type == eMessageType.PacketID_PushedMessage && PacketCatalog.Find(packet.m_iPacket) is { } kind)
            {
                // The handler runs on the read loop, so one that blocks until an Ask completes
                // would wait forever.
                var message = kind.Create();
                Decode(message, packet.m_bytes);
                Pushed?.Invoke(message);
            }
        }
    }
}
