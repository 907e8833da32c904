namespace Client.Battle.Flow;

/// <summary>
/// How fast the time of a battle runs. Everything on the field follows it; panels and their animations don't. Whoever stops
/// it holds it until he lets go, so a closed settings window cannot end the pause of a lost connection.
/// </summary>
public sealed class BattleClock
{
    readonly HashSet<object> holders = [];

    /// <summary>The speed that the player chose.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>What the present moment does to it: below 1 it is worth a closer look, above 1 nobody could answer anyway.</summary>
    public float Tempo { get; set; } = 1;

    public bool IsHeld => holders.Count > 0;

    /// <summary>Battle seconds in a second.</summary>
    public float Pace => IsHeld ? 0 : Speed * Tempo;

    /// <summary>Somebody else than this one has stopped it.</summary>
    public bool IsHeldBeside(object holder) => holders.Count > (holders.Contains(holder) ? 1 : 0);

    public void Hold(object holder) => holders.Add(holder);

    public bool IsHeldBy(object holder) => holders.Contains(holder);

    public void Release(object holder) => holders.Remove(holder);
}
