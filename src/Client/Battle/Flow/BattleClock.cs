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

    /// <summary>Below 1 in moments that are worth a closer look.</summary>
    public float Slowness { get; set; } = 1;

    public bool IsHeld => holders.Count > 0;

    /// <summary>Battle seconds in a second.</summary>
    public float Pace => IsHeld ? 0 : Speed * Slowness;

    public void Hold(object holder) => holders.Add(holder);

    public void Release(object holder) => holders.Remove(holder);
}
