using Client.Modules;
using Engine.Scene;
using Engine.Ui;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>Makes a picture the icon of a skill that explains itself when it is tapped.</summary>
public sealed class SkillIcon : Behaviour
{
    ZOR_Data_SkillBase? skill;
    HeroInfoData? hero;
    int level;

    protected override void Created() => Node.GetOrAdd<Button>().Clicked = Explain;

    /// <param name="level">Below 1 for a skill that is not learnt yet; it is grey.</param>
    /// <param name="hero">Whose attributes count; null for skills of the whole team.</param>
    public void SetData(int id, int level = 1, HeroInfoData? hero = null)
    {
        (skill, this.level, this.hero) = (GameTables.Current.SkillBase.GetElement(id), level, hero);
        Node.Active = skill is not null;
        if (skill is null || Node.Get<Image>() is not { } image)
            return;
        GameCommon.SetSprite(image, skill._Iconway, skill.SkillIcon);
        image.Look = level < 1 ? Look.Grey : Look.Normal;
    }

    public void Explain()
    {
        if (skill is null)
            return;
        GameCommon.PushTips(LanguageManager.GetValue(skill.NameKey), level < 1 && hero is not null ? WhenLearnt(skill, hero) : LanguageManager.GetValue(skill.LevelZeroDescriptionKey),
            Node.WorldPosition, Node.Rect!.Size, SkillText.Describe(skill, Math.Max(level, 1), hero, isOnDark: true));
    }

    static string WhenLearnt(ZOR_Data_SkillBase skill, HeroInfoData hero) => hero.heroClassLevel < skill.hero_Quality_lv
        ? GameCommon.Format("HeroInfo_SkillFromRank", skill.hero_Quality_lv)
        : GameCommon.Format("HeroInfo_SkillFromStar", skill.hero_Starclass_lv);
}
