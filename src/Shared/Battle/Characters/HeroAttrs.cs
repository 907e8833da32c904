using Shared.Model;

namespace Shared.Battle.Characters;

/// <summary>Numbers the attributes without gaps, so that a unit can keep its values in an array.</summary>
static class HeroAttrs
{
    public static readonly HeroAttr[] All = Enum.GetValues<HeroAttr>();

    static readonly int[] Indices = CreateIndices();

    public static int Count => All.Length;

    /// <summary>-1 for an attribute that has no name; nothing in a battle reads those.</summary>
    public static int IndexOf(HeroAttr attribute) => (uint)attribute < (uint)Indices.Length ? Indices[(int)attribute] : -1;

    /// <summary>The attribute that raises this one by a share, or none.</summary>
    public static HeroAttr RatioOf(HeroAttr attribute) => attribute switch
    {
        HeroAttr.MaxHp => HeroAttr.MaxHp_Ratio,
        HeroAttr.PhyAtk => HeroAttr.Attack_Ratio,
        HeroAttr.MagicAttack => HeroAttr.MagicAttack_Ratio,
        HeroAttr.PhyDef => HeroAttr.Def_Ratio,
        HeroAttr.MagicDef => HeroAttr.MagicDef_Ratio,
        HeroAttr.Dodge => HeroAttr.Dodge_Ratio,
        _ => HeroAttr.None,
    };

    static int[] CreateIndices()
    {
        var indices = new int[(int)All[^1] + 1];
        Array.Fill(indices, -1);
        for (var i = 0; i < All.Length; i++)
            indices[(int)All[i]] = i;
        return indices;
    }
}
