using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Game.Tests.Server;

/// <summary>A world in memory with one player in it. Its clock stands on a Wednesday morning in the middle of a month until a test moves it.</summary>
sealed class TestWorld : IDisposable
{
    // 2026-07-15, 09:00
    public static readonly DateTime Start = new(2026, 7, 15, 9, 0, 0);

    public TestWorld()
    {
        World = Open(null, message => Log.Add(message), Device);
        SetTime(Start);
        Session = new(World);
        Session.SignIn("4711", "device");
        Session.MakeAvatar();
    }

    public StandingTime Device { get; } = new();
    public GameWorld World { get; }
    public TestSession Session { get; }
    public List<string> Log { get; } = [];
    public Player Player => Session.Player!;
    public AAvatarCommon Avatar => Player.Avatar;
    public GameTables Tables => World.Rules.Tables;

    /// <param name="file">Null for a store in memory.</param>
    /// <param name="device">Whose time passes in the world; usually the real one.</param>
    public static GameWorld Open(string? file, Action<string>? report = null, TimeProvider? device = null)
    {
        var clock = new GameClock(device ?? TimeProvider.System);
        var log = new AOutput();
        log.RegistOutputDel((message, _) => report?.Invoke(message));
        return new(new GameRules(new AItemDataManager(TestContent.Tables, clock, new Random(5)), clock), new Store(file), log, new Random(5));
    }

    public void Dispose() => World.Store.Dispose();

    public void SetTime(DateTime time) => World.Rules.Clock.SetTime((int)GameClock.SecondsFromBegin(time));

    /// <summary>Lets time pass; the player's next heartbeat brings what is due.</summary>
    public void GoTo(DateTime time)
    {
        SetTime(time);
        Session.Ask(new Shared.Net.Packets.CGHeartBeat());
    }

    public int Count(int item) => Avatar.BagComponent.GetItemCountsByContentID(item);
}
