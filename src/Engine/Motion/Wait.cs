namespace Engine.Motion;

/// <summary>What a routine waits for before its next slice.</summary>
public readonly struct Wait
{
    internal enum Kind { NextFrame, EndOfFrame, Seconds, Unscaled, Until, Routine, Task }

    internal readonly Kind What;
    internal readonly float Amount;
    internal readonly object? Subject;

    Wait(Kind what, float amount = 0, object? subject = null) => (What, Amount, Subject) = (what, amount, subject);

    public static Wait NextFrame => default;
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    /// <summary>Game time, which follows the global time scale.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);
    public static Wait RealSeconds(float seconds) => new(Kind.Unscaled, seconds);

    /// <summary>Asked once a frame.</summary>
    public static Wait Until(Func<bool> condition) => new(Kind.Until, 0, condition);
    public static Wait For(Routine routine) => new(Kind.Routine, 0, routine);

    /// <summary>Asynchronous work such as loading; its error ends the waiting routine.</summary>
    public static Wait For(Task task) => new(Kind.Task, 0, task);
}
