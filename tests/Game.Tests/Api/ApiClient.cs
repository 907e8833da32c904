using System.Collections.Concurrent;
using Client.Api;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Api;

/// <summary>
/// The client's road to the server without its screens: real requests over a loopback port to a server of its own. The
/// client exists once in a process, so these tests run one by one.
/// </summary>
sealed class ApiClient : IDisposable
{
    readonly Queue<EventBase> news = [];
    readonly ConcurrentQueue<string> faults = [];

    public ApiClient()
    {
        Singletons.Clear();
        GameTables.Publish(TestContent.Tables);
        AOutput.Instance.RegistOutputDel((line, level) =>
        {
            if (level == ELogLevel.Error)
                faults.Enqueue(line);
        });
        AConnections.Instance.InitEngine(new OnlineSubsystem(), AClientApis.Init);
        foreach (var name in typeof(UEvents).GetFields())
            UEventListener.Instance.RegistEventListener((string)name.GetValue(null)!, news.Enqueue);
    }

    public LocalServer Server { get; } = new();

    public IEnumerable<string> Faults => faults;

    public async Task SignIn()
    {
        await AConnections.Instance.Gateway.OnConnect("127.0.0.1", Server.Port);
        Expect(UEvents.GateEvent);
        AClientApis.OnNormalLogin(0, "4711", "", "device");
        Assert.Equal(LCLoginResult.EResult.Success, ((object[])Expect(UEvents.LoginEvent)!)[0]);
    }

    public string MakeAvatar(string name)
    {
        AClientApis.CreateAvatar(name, 1);
        var created = (object[])Expect(UEvents.CreateAvatarEvent)!;
        Assert.Equal(GCCreateAvatarResult.EResult.CreateSucc, created[0]);
        AClientApis.SelectAvatar((string)created[1], "");

        // What the captain owns follows in several packets, and the answer to this after them all.
        AClientApis.OnHeartBeat();
        Expect(UEvents.CmdHeartBeatCbEvent);
        return (string)created[1];
    }

    /// <summary>Types a line on the server's console.</summary>
    public void OnServer(string command) => Server.Type(command);

    /// <summary>Waits until they are in the bag, for which the client needs its module.</summary>
    public void GiveItem(int item, int count)
    {
        OnServer($"give {item} {count}");
        while (GameCommon.GetItemNum(item) < count)
            Expect(UEvents.BagUpdateEvent);
    }

    public void GiveDiamonds(int count)
    {
        OnServer($"give {InitValueDefs.ID_MONEY} {count}");
        Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.Money >= count);
    }

    /// <summary>Waits for an event and returns what it carries; those before it are passed over.</summary>
    public object? Expect(string name, Func<object?, bool>? isWanted = null, string because = "")
    {
        for (var start = Environment.TickCount64; Environment.TickCount64 - start < 20_000; Thread.Sleep(1))
        {
            UEventListener.Instance.OnTick();
            while (news.TryDequeue(out var next))
                if (next.sEventName == name && isWanted?.Invoke(next.eventValue) != false)
                    return next.eventValue;
        }

        throw new TimeoutException($"never heard: {name} {because}");
    }

    public void Dispose()
    {
        AConnections.Instance.Dispose();
        Singletons.Clear();
        Server.Dispose();
        Assert.DoesNotContain(faults, static fault => fault.StartsWith("Event ", StringComparison.Ordinal));
    }
}
