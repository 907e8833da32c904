/*
 * Checks Timer with frames made by hand: a test registers callbacks that write to the log, passes
 * time and compares what was written. The timers are static and outlive a test, so they are
 * cleared before and after each one.
 */
using Engine.Scene;
using Shared.Util;
using Xunit;
using Timer = Client.App.Timers.Timer;

namespace Game.Tests.App;

public sealed class TimerTests : IDisposable
{
    readonly List<string> log = [];

    public TimerTests()
    {
        Timer.ClearAll();
        AOutput.Instance.RegistOutputDel(static (_, _) => { });
    }

    public void Dispose() => Timer.ClearAll();

    /// <summary>
    /// Compares everything logged since the last pass, in order; without expected words the pass
    /// must have been silent.
    /// </summary>
    void Pass(float seconds, params string[] expected)
    {
        Timer.Update(new Time(seconds, seconds, 0, 0));
        Assert.Equal(expected, log);
        log.Clear();
    }

    [Fact]
    public void A_failing_timer_fires_once_and_holds_up_no_other()
    {
        Timer.CallOne(() =>
        {
            log.Add("fails");
            throw new InvalidOperationException();
        }, 0.1f);
        Timer.CallOne(() => log.Add("works"), 0.1f);
        Pass(0.05f);
        Pass(0.1f, "fails", "works");
        Pass(1);
        Assert.Equal(0, Timer.Count);
    }

    [Fact]
    public void Timers_of_one_pass_may_remove_and_add_others()
    {
        var victim = 0;
        Timer.CallOne(() =>
        {
            Timer.RemoveEvent(victim);
            Timer.CallOne(() => log.Add("next"), 0);
        }, 0);
        // Both timers are due in the same pass. The first removes this one before its turn, and
        // what it adds waits for the pass after.
        victim = Timer.CallOne(() => log.Add("removed"), 0);
        Pass(0.01f);
        Pass(0.01f, "next");
    }

    [Fact]
    public void Real_time_goes_on_while_the_game_stands_still()
    {
        var every = Timer.CallUpdate(() => log.Add("real"), 1, isReal: true);
        Timer.CallOne(() => log.Add("game"), 1);
        // Real time comes to 1.2 s in two passes while game time stays at 0.
        Timer.Update(new Time(0, 1.1f, 0, 0));
        Timer.Update(new Time(0, 0.1f, 0, 0));
        Assert.Equal(["real", "real"], log);
        Timer.RemoveEvent(every);
    }
}
