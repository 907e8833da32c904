using Client.Modules;

namespace Client.Ui.Formation;

/// <summary>What becomes of the panel after a start.</summary>
public enum PanelEnd { Stays, Pops, Closes }

/// <summary>Everything in which one kind of fight differs from the others when its team is set up.</summary>
public sealed record FormationMode
{
    public Func<FormationRequest, int> Teams { get; init; } = static _ => 1;

    /// <summary>Line-ups that the server keeps, one for each team.</summary>
    public Func<FormationRequest, int[]> Queues { get; init; } = static _ => [];

    /// <summary>Name of line-ups that this device keeps; null when it keeps none.</summary>
    public Func<FormationRequest, string>? Key { get; init; }

    /// <summary>The line-up is kept for the next time.</summary>
    public bool Stores { get; init; } = true;

    /// <summary>Begins the fight, or sends the team to where it is needed.</summary>
    public Action<Formation> Start { get; init; } = static _ => { };

    /// <summary>The button says so: nothing begins, the line-up is only kept.</summary>
    public bool OnlySaves { get; init; }
    public PanelEnd End { get; init; }

    /// <summary>Energy that the server asks for.</summary>
    public Func<FormationRequest, int> Energy { get; init; } = static _ => 0;

    /// <summary>Rows of SceneList, as the battle will name them; empty while nobody knows where it takes place.</summary>
    public Func<FormationRequest, IReadOnlyList<int>> Places { get; init; } = static _ => [];

    /// <summary>Players decide in which order skills are used.</summary>
    public bool HasPlan { get; init; } = true;

    /// <summary>A hero may stand in several teams, each with a captain's skill of its own.</summary>
    public bool SharesHeroes { get; init; }

    /// <summary>Only gathers, so that strength does not matter.</summary>
    public bool Gathers { get; init; }

    /// <summary>A match waits for the heroes: time runs out, and who leaves gives up.</summary>
    public bool IsLive { get; init; }

    /// <summary>Remembers that the player has seen what is what here; null where nothing needs to be explained.</summary>
    public Func<string?> FirstVisit { get; init; } = static () => null;

    /// <summary>Points that the chosen conditions have to reach; null where none are offered.</summary>
    public Func<FormationRequest, int?> Points { get; init; } = static _ => null;

    public Func<HeroInfoData, bool> Admits { get; init; } = static _ => true;

    /// <summary>Text key of what players hear who have nobody to send.</summary>
    public string NobodyAdmitted { get; init; } = "AssignLineupTip";

    /// <summary>Text key of why heroes are excluded.</summary>
    public string ExcludedAs { get; init; } = "Formation_NotFree";

    /// <summary>Name under which changed plans are counted; empty for none.</summary>
    public string Counted { get; init; } = "";

    /// <summary>Help beside the general one.</summary>
    public string? Help { get; init; }
}
