using Shared.Battle.Characters;
using Shared.Model;
using Shared.Util;

namespace Shared.Battle;

/// <summary>What a formula can name in a battle: the attributes of a unit, and the numbers given here. The others do not exist for it.</summary>
public readonly record struct FormulaScope()
{
    /// <summary>The unit whose attributes the formula sees.</summary>
    public BEXScriptCharacterData? Unit { get; init; }

    /// <summary>Another unit that lends its three attacks.</summary>
    public BEXScriptCharacterData? Striker { get; init; }

    public float SkillLevel { get; init; } = float.NaN;
    public float HeroLevel { get; init; } = float.NaN;
    public float ClassLevel { get; init; } = float.NaN;
    public float StarLevel { get; init; } = float.NaN;
    public float ProfileLevel { get; init; } = float.NaN;

    /// <summary>How many targets an effect has, and how often its caster has used it.</summary>
    public float Selected { get; init; } = float.NaN;
    public float Released { get; init; } = float.NaN;

    /// <summary>How many were hit together with the holder of a buff; hides the attribute of the same name.</summary>
    public float HitCount { get; init; } = float.NaN;

    internal float Find(string name) => name switch
    {
        "hero_skill_lv" => SkillLevel,
        "hero_lv" => HeroLevel,
        "hero_class_lv" => ClassLevel,
        "hero_star_lv" => StarLevel,
        "profile_lv" => ProfileLevel,
        "selected" => Selected,
        "released" => Released,
        _ => float.NaN,
    };

    internal float Find(HeroAttr attribute) => attribute switch
    {
        HeroAttr.Hit when !float.IsNaN(HitCount) => HitCount,
        HeroAttr.PhyAtk or HeroAttr.MagicAttack or HeroAttr.SacredAttack when Striker != null => Striker.GetAttr(attribute),
        _ => Unit?.GetAttr(attribute) ?? float.NaN,
    };
}

/// <summary>A formula of the tables that fetches only the values it names.</summary>
public sealed class BattleFormula
{
    [ThreadStatic] static FormulaVariables? t_variables;

    readonly FormulaStringFx formula;
    readonly (string Name, HeroAttr? Attribute, int Place)[] names;
    readonly float constant;

    public BattleFormula(string text)
    {
        IsSet = text.Length > 0;
        formula = FormulaStringFx.Get(text);
        names =
        [
            .. formula.formulaNodeList.Select(node => node.Value).Where(operand => char.IsLetter(operand[0])).Distinct()
                .Select(name => (name, Enum.TryParse<HeroAttr>(name, true, out var attribute) ? attribute : (HeroAttr?)null, FormulaVariables.PlaceOf(name))),
        ];
        constant = names.Length == 0 ? formula.GetData(new FormulaVariables()) : 0;
    }

    /// <summary>The cell holds a formula; without one the value is 0.</summary>
    public bool IsSet { get; }

    /// <summary>The value when every variable is 1, which tells the sign of most formulas.</summary>
    public float Sample() => formula.GetData(names.Select(name => KeyValuePair.Create(name.Name, 1f)));

    public float Value(in FormulaScope scope)
    {
        if (names.Length == 0)
            return constant;

        var variables = t_variables ??= new();
        foreach (var (name, attribute, place) in names)
            variables[place] = attribute is { } known ? scope.Find(known) : scope.Find(name);
        return formula.GetData(variables);
    }
}
