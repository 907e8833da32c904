using Shared.Tables;

namespace Shared.Model;

/// <summary>Everything that the attributes of a hero, monster or summoned unit follow from.</summary>
public sealed record HeroBuild(int HeroId, int ClassLevel, int Level, int Star)
{
    /// <summary>The monster whose growth formulas replace those of the hero; all else stays the hero's.</summary>
    public ZOR_Data_PVEMonster? Monster { get; init; }

    /// <summary>The equipment item in each slot; 0 or less is an empty slot.</summary>
    public IReadOnlyList<int> Equipment { get; init; } = [];

    /// <summary>The enhancement points of each slot; may be shorter.</summary>
    public IReadOnlyList<int> Enhancement { get; init; } = [];

    /// <summary>The skills whose passive bonuses count, with their levels.</summary>
    public IEnumerable<KeyValuePair<int, int>> Skills { get; init; } = [];

    /// <summary>The level of the avatar that the hero fights for.</summary>
    public int AvatarLevel { get; init; } = 1;

    public int StatBoost1 { get; init; }
    public int StatBoost2 { get; init; }
    public int StatBoost3 { get; init; }

    /// <summary>Passive bonuses of a summoned unit do not know its level and are cut towards zero instead of rounded down.</summary>
    public bool Summoned { get; init; }
}
