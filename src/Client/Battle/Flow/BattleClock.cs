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

    /// <summary>An ultimate is called out: nobody moves on the field, while the fight's own time goes on.</summary>
    public bool IsStill { get; set; }

    /// <summary>How much faster it then goes on where nobody can answer.</summary>
    public float Haste { get; set; } = 1;

    /// <summary>Battle seconds in a second, as the field sees them.</summary>
    public float Pace => IsStill ? 0 : FightPace;

    /// <summary>The same for the fight itself.</summary>
    public float FightPace => IsHeld ? 0 : Speed * Slowness * (IsStill ? Haste : 1);

    public void Hold(object holder) => holders.Add(holder);

    public void Release(object holder) => holders.Remove(holder);
}
