namespace Shared.Model;

/// <summary>The attributes of one build, by where they come from. Ratio attributes are not applied yet.</summary>
public sealed class HeroAttributes
{
    /// <summary>What the hero has by itself.</summary>
    public OrderedDictionary<HeroAttr, float> Base { get; } = [];

    /// <summary>What its equipment adds.</summary>
    public OrderedDictionary<HeroAttr, float> Bonus { get; } = [];

    /// <summary>Both together, for all attributes that the hero has by itself; empty after a fault.</summary>
    public OrderedDictionary<HeroAttr, float> Total { get; } = [];

    /// <summary>The missing row that ended the calculation, or null.</summary>
    public string? Fault { get; internal set; }
}
