using Client.Battle.Flow;

namespace Client.Ui.Formation;

/// <summary>Who stands where, and how they fight. The first three places are the front row.</summary>
public sealed class FormationTeam(IReadOnlyList<int> heroes, SkillPlan plan, bool usesPlan, int captainSkill)
{
    public const int Places = 6;
    public const int Row = 3;

    readonly int[] heroes = [.. heroes.Concat(new int[Places]).Take(Places).Select(static hero => Math.Max(hero, 0))];

    /// <summary>As it was when the team was loaded.</summary>
    public SkillPlan StoredPlan { get; } = new(plan.Entries);

    /// <summary>By place; 0 for nobody.</summary>
    public IReadOnlyList<int> Heroes => heroes;

    public SkillPlan Plan { get; } = plan;

    /// <summary>The heroes follow the plan instead of their own minds.</summary>
    public bool UsesPlan { get; set; } = usesPlan;

    /// <summary>Skill of the whole team; 0 for none.</summary>
    public int CaptainSkill { get; set; } = captainSkill;

    /// <summary>As it stands now, for a battle.</summary>
    public ChosenTeam Chosen => new([.. heroes], Plan.ToList(), UsesPlan, CaptainSkill);

    public int Count => heroes.Count(static hero => hero > 0);

    public bool Holds(int hero) => PlaceOf(hero) >= 0;

    /// <summary>-1 for who is not in the team.</summary>
    public int PlaceOf(int hero) => hero > 0 ? Array.IndexOf(heroes, hero) : -1;

    public void Put(int place, int hero) => heroes[place] = hero;

    public void Swap(int place, int other) => (heroes[place], heroes[other]) = (heroes[other], heroes[place]);
}
