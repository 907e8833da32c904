using Shared.Util;
using Xunit;

namespace Game.Tests.App;

public sealed class EventTests : IDisposable
{
    readonly List<string> heard = [];
    readonly UEventListener bus = new();

    public EventTests() => AOutput.Instance.RegistOutputDel(static (_, _) => { });

    public void Dispose() => Singletons.Clear();

    void Expect(params string[] expected)
    {
        bus.OnTick();
        Assert.Equal(expected, heard);
        heard.Clear();
    }

    [Fact]
    public void Events_of_handlers_follow_in_the_same_pass()
    {
        bus.RegistEventListener("A", e =>
        {
            heard.Add($"A{e.eventValue}");
            bus.DispatchEvent("B");
        });
        bus.RegistEventListener("B", _ => heard.Add("B"));
        bus.DispatchEvent("A", 1);
        bus.DispatchEvent("A", 2);
        bus.DispatchEvent("unknown");
        Expect("A1", "A2", "B", "B");
    }

    /// <summary>A worker that posts while a handler waits for that very worker would stop the game for good.</summary>
    [Fact]
    public void Workers_are_never_held_up()
    {
        bus.RegistEventListener("A", _ =>
        {
            var worker = new Thread(() => bus.DispatchEvent("late"));
            worker.Start();
            Assert.True(worker.Join(TimeSpan.FromSeconds(10)));
            heard.Add("A");
        });
        bus.RegistEventListener("late", _ => heard.Add("late"));
        bus.DispatchEvent("A");
        Expect("A");
        Expect("late");
    }

    [Fact]
    public void A_failing_handler_costs_only_itself()
    {
        bus.RegistEventListener("A", _ => throw new InvalidOperationException());
        bus.RegistEventListener("A", _ => heard.Add("second"));
        bus.DispatchEvent("A");
        Expect("second");
        Expect();
    }

    [Fact]
    public void Handlers_come_and_go_during_a_pass()
    {
        void First(EventBase e)
        {
            heard.Add("first");
            bus.UnregistEventListener("A", First);
            bus.UnregistEventListener("A", Third);
            bus.RegistEventListener("A", _ => heard.Add("new"));
        }

        void Third(EventBase e) => heard.Add("third");

        bus.RegistEventListener("A", First);
        bus.RegistEventListener("A", _ => heard.Add("second"));
        bus.RegistEventListener("A", Third);
        bus.DispatchEvent("A");
        Expect("first", "second", "new");
        bus.DispatchEvent("A");
        Expect("second", "new");
    }

    [Fact]
    public void A_flood_of_events_is_spread_over_frames()
    {
        var numbers = new List<int>();
        bus.RegistEventListener("A", news => numbers.Add((int)news.eventValue!));
        for (var i = 0; i < 10_000; i++)
            bus.DispatchEvent("A", i);
        Assert.True(bus.IsFull);
        bus.OnTick();
        Assert.InRange(numbers.Count, 100, 5000);
        while (numbers.Count < 10_000)
            bus.OnTick();
        Assert.Equal(Enumerable.Range(0, 10_000), numbers);
        Assert.False(bus.IsFull);
    }

    [Fact]
    public void Notifications_reach_one_time_handlers_once()
    {
        var notify = new NotifyManager();
        void Once(object?[]? data) => heard.Add($"once {data![0]}");
        void Always(object?[]? data) => heard.Add("always");
        notify.AddNotify(NOTIYFY_TYPE.OnPlayerUpgrade, Once, onlyOnce: true);
        notify.AddNotify(NOTIYFY_TYPE.OnPlayerUpgrade, Always);
        notify.AddNotify(NOTIYFY_TYPE.OnPlayerUpgrade, Always);
        notify.OnTrigger(NOTIYFY_TYPE.OnPlayerUpgrade, 5);
        notify.DeleteNotify(NOTIYFY_TYPE.OnPlayerUpgrade, Always);
        notify.OnTrigger(NOTIYFY_TYPE.OnPlayerUpgrade, 6);
        Expect("always", "always", "once 5", "always");
    }
}
