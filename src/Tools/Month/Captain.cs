using Server.Commands;
using Server.Storage;
using Server.World;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Tools.Month;

/// <summary>How somebody plays.</summary>
/// <param name="Hours">When they come by, each day.</param>
/// <param name="Minutes">How long they stay each time.</param>
/// <param name="IsThorough">They buy oil for diamonds and trade keepsakes. Others follow red dots and daily tasks.</param>
sealed record Habit(string Name, int[] Hours, int Minutes, bool IsThorough);

/// <summary>
/// Plays as somebody does, request by request, in a world of their own. The server answers as it always does, and the
/// simulator decides the fights that a client would show.
/// </summary>
sealed partial class Captain : Session
{
    static readonly DateTime Begin = new(2026, 7, 1);

    readonly GameTables tables;
    readonly Habit habit;
    readonly GameWorld world;
    readonly BattleUnits units;
    readonly Player player;
    DateTime time, leaves;
    PacketBase? answer;

    Captain(GameTables tables, Habit habit, int seed)
    {
        (this.tables, this.habit, fights, units, Diary) = (tables, habit, seed * MostFights, new(tables), new(tables));
        var clock = new GameClock(new StoppedTime());
        world = new(new(new AItemDataManager(tables, clock, new SeededRandom(seed)), clock), new Store(null), new AOutput(), new SeededRandom(seed));
        SetTime(Begin);
        Neighbours.Settle(world);
        player = AvatarCommands.Welcome(world, habit.Name, habit.Name, habit.Name, 1);
        world.Enter(this, player.Id);
        player.DescribeAll().ForEach(Diary.Hear);
    }

    public Diary Diary { get; }

    Action<DateTime, PacketBase>? Asked { get; init; }

    public override string Name => habit.Name;

    /// <param name="asked">Told of each request and its time.</param>
    public static Diary Play(GameTables tables, Habit habit, int days, int seed, Action<DateTime, PacketBase>? asked = null)
    {
        var captain = new Captain(tables, habit, seed) { Asked = asked };
        using (captain.world.Store)
            for (var day = 0; day < days; day++)
            {
                captain.resisting.Clear();
                foreach (var hour in habit.Hours)
                    captain.Visit(Begin.AddDays(day).AddHours(hour));
                captain.Diary.EndDay(captain.player, captain.resisting.Keys.Where(place => !captain.MayTry(place)));
            }

        return captain.Diary;
    }

    public override void Close() { }

    protected override void Send(PacketBase packet, bool isAnswer)
    {
        if (isAnswer)
            answer = packet;
        Diary.Hear(packet);
    }

    void Visit(DateTime start)
    {
        leaves = start.AddMinutes(habit.Minutes);
        SetTime(start);
        world.Handle(this, new CGHeartBeat());
        Prepare();
        for (var level = player.Avatar.Level; time < leaves && PlayOn();)
            if (level < player.Avatar.Level)
            {
                level = player.Avatar.Level;
                Prepare();
            }

        // Sweeps take no time, so no oil runs over until the next visit.
        while (Gather()) { }
        Prepare();
    }

    /// <summary>Everything between fights: what waits is taken and put to use.</summary>
    void Prepare()
    {
        Claim();
        if (habit.IsThorough)
            Dream();
        Draw();
        Shop();
        Train();
    }

    /// <summary>A tap takes a second.</summary>
    T Ask<T>(IRequest<T> request) where T : PacketBase
    {
        SetTime(time.AddSeconds(1));
        Asked?.Invoke(time, (PacketBase)request);
        world.Handle(this, (PacketBase)request);
        return (T)answer!;
    }

    void SetTime(DateTime now)
    {
        time = now;
        world.Rules.Clock.SetTime((int)GameClock.SecondsFromBegin(now));
    }

    /// <summary>Time passes only when the captain does something.</summary>
    sealed class StoppedTime : TimeProvider
    {
        public override long GetTimestamp() => 0;
    }
}
