namespace Client.Ui.Formation;

/// <summary>Tells the team panel what it is opened for.</summary>
/// <param name="Stage">Stage, event, farm, floor, cell or mine, by the mode.</param>
public sealed record FormationRequest(ForMationType Mode, int Stage = -1)
{
    /// <summary>Teams to set up, at most three.</summary>
    public int Teams { get; init; } = 1;

    /// <summary>Heroes who are needed elsewhere.</summary>
    public IReadOnlyList<int> Excluded { get; init; } = [];

    /// <summary>Heroes who may be tried without being owned.</summary>
    public IReadOnlyList<int> TryOut { get; init; } = [];

    /// <summary>Whom an arena fight is meant for.</summary>
    public string Opponent { get; init; } = "";
}
