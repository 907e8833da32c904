using Engine.Scene;

namespace Client.Ui.Cells;

/// <summary>Keeps the time that is left written on its label.</summary>
public sealed class Countdown : Behaviour
{
    const long SecondsOfDay = 24 * 3600;

    Func<long>? left;
    Func<string, string>? text;
    Action? ended;
    long shown = -1;

    /// <param name="left">Seconds, by the server's clock, rounded up: at 0 it is over.</param>
    /// <param name="text">What is written around the time; by default the time alone.</param>
    /// <param name="ended">Runs once, when nothing is left, and never within this call: it may well start the next countdown.</param>
    public static void Start(Label label, Func<long> left, Func<string, string>? text = null, Action? ended = null)
    {
        var countdown = label.Node.GetOrAdd<Countdown>();
        (countdown.left, countdown.text, countdown.ended, countdown.shown) = (left, text, ended, -1);
        countdown.Write();
    }

    /// <summary>Leaves the label as it is.</summary>
    public static void Stop(Label label)
    {
        if (label.Node.Get<Countdown>() is { } countdown)
            countdown.left = null;
    }

    protected override void Update(Time time)
    {
        if (left is null)
            return;
        Write();
        if (shown > 0)
            return;
        left = null;
        ended?.Invoke();
    }

    void Write()
    {
        var seconds = Math.Max(left!(), 0);
        if (seconds == shown)
            return;
        shown = seconds;
        var time = seconds < SecondsOfDay ? GameCommon.GetTimeString(seconds) : GameCommon.GetTimeDayString(seconds);
        Node.Get<Label>()!.Text = text?.Invoke(time) ?? time;
    }
}
