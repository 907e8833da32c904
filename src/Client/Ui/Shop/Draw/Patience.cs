using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Shop.Draw;

/// <summary>Pauses of a show that a player who will not wait cuts short.</summary>
sealed class Patience(Component show)
{
    Routine? pause;

    public Wait Rest(float seconds) => Wait.For(pause = show.After(seconds, static () => { }));

    /// <summary>Ends the present pause.</summary>
    public void Hurry() => pause?.Stop();
}
