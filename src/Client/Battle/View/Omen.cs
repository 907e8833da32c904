using Shared.Battle.Skills;

namespace Client.Battle.View;

/// <summary>How the picture of an ultimate comes to those it is meant for.</summary>
enum Way
{
    /// <summary>Out of the sky, into the midst of them or a piece for each.</summary>
    Falls, Rains,

    /// <summary>Across the field and through them.</summary>
    Sweeps,

    /// <summary>Out of the caster's hand, as his shot.</summary>
    Flies,

    /// <summary>Over their heads, and behind them where there is no room for it.</summary>
    Hangs,

    /// <summary>Out of the ground, behind the caster's own team.</summary>
    Rises,
}

/// <summary>
/// The large picture of an ultimate or of a captain's skill, which shows what its name promises: a comet, a ship, a wall. It has
/// the name of the skill's symbol, comes on its way while the cast runs and arrives with the blow.
/// </summary>
/// <param name="Points">Drawn to the right, it turns into its flight.</param>
/// <param name="Spin">Degrees that it turns on its way.</param>
/// <param name="Stay">Seconds that it can be seen after the blow.</param>
readonly record struct Omen(Way Way, float Size = 1, float Stay = 0.5f, bool Points = false, float Spin = 0)
{
    static readonly Dictionary<string, Omen> All = new()
    {
        ["aerial-signal"] = new(Way.Rises, 1.05f, 0.9f),
        ["alarm-clock"] = new(Way.Falls, 1.2f, 0.7f, Spin: 30),
        ["big-wave"] = new(Way.Sweeps, 1.25f),
        ["boat-horizon"] = new(Way.Rises, 1.3f, 1),
        ["book-cover"] = new(Way.Rises, 1.3f, 0.9f),
        ["broadhead-arrow"] = new(Way.Flies, 1.1f, 0.25f, Points: true),
        ["broken-wall"] = new(Way.Sweeps, 0.75f),
        ["candle-skull"] = new(Way.Hangs, 0.8f),
        ["clock-tower"] = new(Way.Falls, 1.2f, 0.8f),
        ["comet-spark"] = new(Way.Falls, 1.7f, 0.4f, Points: true),
        ["cooking-pot"] = new(Way.Falls, 1.1f, 0.5f, Spin: -200),
        ["delivery-drone"] = new(Way.Flies, 0.85f, 0.3f),
        ["diving-dagger"] = new(Way.Falls, 0.75f),
        ["domino-mask"] = new(Way.Hangs, 0.8f, 0.7f),
        ["dragon-breath"] = new(Way.Sweeps, 0.8f),
        ["dust-cloud"] = new(Way.Sweeps, 1.1f, 0.9f),
        ["eclipse"] = new(Way.Hangs, 1.3f, 0.9f, Spin: 60),
        ["explosion-rays"] = new(Way.Rains, 0.7f, 0.05f, Spin: 60),
        ["fencer"] = new(Way.Sweeps, 0.8f),
        ["fishing-net"] = new(Way.Falls, 1.05f, 0.9f),
        ["fluffy-swirl"] = new(Way.Rains, 0.6f, 0.8f, Spin: -50),
        ["flying-fox"] = new(Way.Sweeps),
        ["guarded-tower"] = new(Way.Rises, 1.3f, 0.8f),
        ["guitar-bass-head"] = new(Way.Falls, 1.2f, Spin: 140),
        ["heavy-rain"] = new(Way.Rains, 0.8f, 0.45f, Points: true),
        ["honeypot"] = new(Way.Falls, 1.3f, Spin: 120),
        ["ice-spear"] = new(Way.Rains, 0.85f, 0.2f),
        ["life-buoy"] = new(Way.Hangs, 1, 0.8f, Spin: 180),
        ["lighthouse"] = new(Way.Rises, 1.2f, 1.1f),
        ["lightning-storm"] = new(Way.Hangs, 1.3f, 0.7f),
        ["moon-orbit"] = new(Way.Hangs, 1.1f, 0.9f),
        ["musical-notes"] = new(Way.Sweeps, 1.1f, 0.8f),
        ["party-flags"] = new(Way.Hangs, 1.1f, 1),
        ["queen-crown"] = new(Way.Hangs, 1, 0.9f),
        ["quick-slash"] = new(Way.Sweeps, 1.2f),
        ["radio-tower"] = new(Way.Rises, 1.05f, 0.8f),
        ["rocket-flight"] = new(Way.Rises, 0.8f, 0.7f),
        ["rolling-bomb"] = new(Way.Falls, 1.2f, 0.05f, Spin: -360),
        ["sail"] = new(Way.Rises, 0.95f, 0.8f),
        ["sandwich"] = new(Way.Sweeps, 0.8f),
        ["ship-bow"] = new(Way.Sweeps, 1.1f),
        ["ship-wheel"] = new(Way.Hangs, 0.75f, 0.8f, Spin: 180),
        ["ship-wreck"] = new(Way.Falls, 1.1f, 0.9f, Spin: 35),
        ["snowing"] = new(Way.Hangs, 1.3f, 0.9f),
        ["spearfishing"] = new(Way.Falls, 1, 0.4f, Spin: 30),
        ["spell-book"] = new(Way.Rises, 1.3f, 0.9f),
        ["steam-locomotive"] = new(Way.Sweeps, 1, 0.7f),
        ["stone-stack"] = new(Way.Falls, 1.3f, 0.8f),
        ["stone-wall"] = new(Way.Rises, 1.5f, 1),
        ["stopwatch"] = new(Way.Hangs, 1.1f, 0.9f),
        ["sun"] = new(Way.Hangs, 1.1f, 0.9f, Spin: 90),
        ["table"] = new(Way.Hangs, 0.9f, 0.9f),
        ["teapot"] = new(Way.Falls, 1, 0.6f, Spin: -50),
        ["tornado"] = new(Way.Sweeps, 1.05f, 0.7f),
        ["wasp-sting"] = new(Way.Flies, 0.7f, 0.3f),
    };

    public static Omen? Of(SkillRow skill) => skill.IsUltimate && All.TryGetValue(skill.Data.SkillIcon, out var omen) ? omen : null;

    public static string PictureOf(SkillRow skill) => $"omens/{skill.Data.SkillIcon}";
}
