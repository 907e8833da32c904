using System.Globalization;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>What a hero's everyday attack does, and all values with what equipment and skills add to them.</summary>
public sealed partial class HeroValues : LayoutScript
{
    /// <summary>Lines of the first column.</summary>
    const int FirstColumn = 12;

    static readonly (HeroAttr Attribute, string Color)[] Ratings =
        [(HeroAttr.PowerExhibition, "FEF96D"), (HeroAttr.AgileExhibition, "2EFFE9"), (HeroAttr.IntelligenceExhibition, "FF79F4")];

    public void Show(HeroInfoData hero, ZOR_Data_HeroBase row)
    {
        if (row.AttackList is [var attack, ..] && GameTables.Current.SkillBase.GetElement(attack) is { } skill)
            desText.Text = SkillText.Describe(skill, 1, hero);

        var lines = LinesOf(hero).ToList();
        attrText.Text = Join(lines.Take(FirstColumn), static line => line.Name);
        arrtValueText.Text = Join(lines.Take(FirstColumn), static line => line.Value);
        attrcolumnText.Text = Join(lines.Skip(FirstColumn), static line => line.Name);
        attrcolumnValueText.Text = Join(lines.Skip(FirstColumn), static line => line.Value);

        static string Join(IEnumerable<(string Name, string Value)> lines, Func<(string Name, string Value), string> part) => string.Join('\n', lines.Select(part));
    }

    static IEnumerable<(string Name, string Value)> LinesOf(HeroInfoData hero)
    {
        var (own, added) = (hero.GetHeroBaseFinalAttr(), hero.mHeroAddAttrList);
        foreach (var (attribute, color) in Ratings)
            if (own.TryGetValue(attribute, out var rating))
                yield return (GameCommon.GetAttrName((int)attribute), $"<color=#{color}FF>{Number(rating, "")}</color>{Bonus(added.GetValueOrDefault(attribute), "")}");

        foreach (var key in own.Keys)
        {
            // Where skills would say how much more they do, the school's advantage stands.
            var attribute = key == HeroAttr.ExSkillDam ? HeroAttr.BalanceInjuryAddition : key;
            if (key <= HeroAttr.Intelligence || Ratings.Any(r => r.Attribute == key) || key > (HeroAttr)1000 && key != HeroAttr.AtkSpd || !own.TryGetValue(attribute, out var value))
                continue;
            if (GameCommon.GetAttrName((int)attribute) is not { Length: > 0 } name)
                continue;
            var bonus = added.GetValueOrDefault(attribute);
            var unit = attribute is HeroAttr.Hit or HeroAttr.Dodge or HeroAttr.AtkSpd or HeroAttr.BalanceInjuryAddition ? "%" : "";
            yield return (name, Number(value, unit) + unit + Bonus(bonus, unit));
        }
    }

    static string Bonus(float value, string unit) => value > 0 ? $" <color=#84ED58FF>+{Number(value, unit)}{unit}</color>" : "";

    /// <summary>Only shares are worth a fraction.</summary>
    static string Number(float value, string unit) => value.ToString(unit == "" ? "0" : "0.#", CultureInfo.InvariantCulture);
}
