using System.Globalization;
using Client.Api;
using Client.Modules;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Cells;

/// <summary>What skills do, with the numbers that they have for whoever uses them.</summary>
public static class SkillText
{
    /// <summary>Numbers stand out from brown writing on paper, and from white writing on dark plates.</summary>
    const string OnPaper = PaperInk.Amber, OnDark = "#FF9713FF";

    /// <param name="hero">Whose attributes count; null for skills of the whole team.</param>
    /// <param name="isOnDark">For bubbles and other dark plates.</param>
    public static string Describe(ZOR_Data_SkillBase skill, int level = 1, HeroInfoData? hero = null, bool isOnDark = false)
    {
        var variables = skill.DescripeFormula.Length > 0 ? Variables(level, hero) : null;
        return Describe(skill, isOnDark ? OnDark : OnPaper, formula => Number(FormulaStringFx.Get(formula).GetData(variables!)));
    }

    /// <summary>Of somebody in a fight, with the numbers that he has there, for a bubble.</summary>
    public static string Describe(ZOR_Data_SkillBase skill, int level, BEXScriptCharacterData? fighter)
    {
        var scope = new FormulaScope { Unit = fighter, SkillLevel = level, HeroLevel = fighter?.level ?? 1, ProfileLevel = AClientApis.myAvatar?.Level ?? 1 };
        return Describe(skill, OnDark, formula => Number(new BattleFormula(formula).Value(scope)));
    }

    /// <summary>Of somebody whose numbers nobody knows yet, for a bubble.</summary>
    public static string DescribeUnknown(ZOR_Data_SkillBase skill) => Describe(skill, OnDark, static _ => "X");

    static string Describe(ZOR_Data_SkillBase skill, string color, Func<string, string> value)
    {
        var text = LanguageManager.GetValue(skill.DescriptionKey);
        for (var i = 0; i < skill.DescripeFormula.Length; i++)
            text = text.Replace($"{{{i}}}", $"<color={color}>{value(skill.DescripeFormula[i])}</color>");
        return text;
    }

    /// <summary>Seconds between two uses, as players read them.</summary>
    public static string CoolTime(ZOR_Data_SkillBase skill, int level = 1, HeroInfoData? hero = null) => Number(RestSeconds(skill, level, hero));

    public static float RestSeconds(ZOR_Data_SkillBase skill, int level = 1, HeroInfoData? hero = null) =>
        string.IsNullOrEmpty(skill.CoolTime) || TABLE.IsInvalid(skill.CoolTime) ? 0 : FormulaStringFx.Get(skill.CoolTime).GetData(Variables(level, hero));

    static FormulaVariables Variables(int level, HeroInfoData? hero)
    {
        var variables = hero?.GetAttrStringDict() ?? new();
        variables["hero_skill_lv"] = level;
        variables["profile_lv"] = AClientApis.myAvatar?.Level ?? 1;
        variables["hero_lv"] = hero?.heroLevel ?? 1;
        return variables;
    }

    static string Number(float value) => value.ToString("0.##", CultureInfo.InvariantCulture);
}
