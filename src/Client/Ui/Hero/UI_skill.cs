using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>One skill of a hero, with everything that can be done about it.</summary>
public sealed partial class UI_skill : LayoutScript
{
    const float EffectSeconds = 3;

    /// <summary>Skills that rest longer are used once in a fight, if at all.</summary>
    const float LongestRest = 999;

    HeroInfoData hero = new();
    ZOR_Data_SkillBase? tableSkill;
    Routine? hiding;

    /// <summary>Where the training that is being celebrated began; 0 for none.</summary>
    int levelBefore;

    public int skillId { get; private set; }
    public int heroId => hero.heroId;
    public int skillIndex { get; private set; }
    public int level { get; private set; }

    SKILL_TYPE Kind => (SKILL_TYPE)(tableSkill?.Type ?? 0);

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = item.Explain;
        buttonLevelUp.Clicked = OnClickItem;
        equipButton.Clicked = OnEquipSkill;
        unloadButton.Clicked = OnUnloadSkill;
    }

    protected override void Deactivated() => EndCelebration();

    void EndCelebration()
    {
        skillupEffect.Node.Active = false;
        levelBefore = 0;
    }

    public void SetData(int skill, int hero, int index)
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(hero, out var info))
            return;
        if (skill != skillId || info != this.hero)
            EndCelebration();
        (skillId, this.hero, skillIndex, tableSkill) = (skill, info, index, GameTables.Current.SkillBase.GetElement(skill));
        RefreshSkillData();
    }

    public void RefreshSkillData()
    {
        if (tableSkill is not { } row)
            return;
        level = hero.mSkillList.GetValueOrDefault(skillId);
        var (isTrained, isUsable) = (level > 0 && Kind != SKILL_TYPE.NORMAL, level > 0 || Kind == SKILL_TYPE.NORMAL);
        lockImage.Node.Active = !isUsable;
        buttonLevelUp.Node.Active = levelText.Node.Active = isTrained;

        // It still answers a tap, with the reason.
        buttonLevelUp.Node.IsGrey = level >= hero.heroLevel;
        ShowLevel();
        if (isTrained && GameTables.Current.SkillCostConfig.GetElement(level) is { } cost)
            resourceCost.Text = GameCommon.Count(cost.goldCost);
        item.SetData(skillId, isUsable ? Math.Max(level, 1) : 0, hero);

        Name.Text = LanguageManager.GetValue(row.NameKey);
        passiveImage.Node.Active = Kind == SKILL_TYPE.PASSIVE;
        triggerImage.Node.Active = Kind == SKILL_TYPE.TRIGGER;
        superImage.Node.Active = superSkillIcon.Node.Active = Kind == SKILL_TYPE.ACTIVE;
        awakeImage.Node.Active = awakeSkillIcon.Node.Active = Kind == SKILL_TYPE.AWAKEN;
        jiliText.Text = GameCommon.Count(row.SkillPointsCost);

        var rest = SkillText.RestSeconds(row, level, hero);
        skillCdText.Node.Active = rest is > 0 and < LongestRest;
        skillCdText.Text = GameCommon.Format("HeroInfo_CoolTime", rest.ToString("0.0", System.Globalization.CultureInfo.InvariantCulture));
        RefreshSkillSelectState();
    }

    public void RefreshSkillSelectState()
    {
        var canChoose = level > 0 && Kind != SKILL_TYPE.NORMAL;
        var isChosen = hero.IsSelectSkill(skillId);
        equipButton.Node.Active = canChoose && !isChosen && !hero.IsRepeatSkillType(Kind);
        unloadButton.Node.Active = equipImage.Node.Active = canChoose && isChosen;
    }

    void ShowLevel() => levelText.Text = LanguageManager.GetValue("CommonLevel") + (levelBefore > 0 ? $"{levelBefore} → {level}" : $"{level}");

    /// <summary>The next level was reached.</summary>
    public void SkillUpComplete()
    {
        SoundManager.Instance.PlaySE("Game/Sound/SE/jinengshengji");
        hiding?.Stop();
        skillupEffect.Node.Active = false;
        skillupEffect.Node.Active = true;
        hiding = After(EffectSeconds, () =>
        {
            skillupEffect.Node.Active = false;
            levelBefore = 0;
            ShowLevel();
        });
        if (levelBefore == 0)
            levelBefore = level - 1;
        ShowLevel();
        levelText.Node.Scale = new(1.6f);
        levelText.Node.ScaleTo(1, 0.3f);
    }

    void OnClickItem()
    {
        if (AClientApis.myAvatar is not { SkillPoint: > 0 })
            HeroSkills.BuyPoint();
        else if (level >= hero.heroLevel || GameTables.Current.SkillCostConfig.GetElement(level) is not { } cost)
        {
            GameCommon.Refuse("Hero_UpLevelFailMaxLevel");
            if (hero.heroLevel < HeroGrowth.HighestLevel)
                UIManager.Instance.Open<UI_HeroExpProcessor>(panel => panel.SetData(hero.heroId));
        }
        else if (GameCommon.IsMaterialEnough(ResourceType.Money, cost.goldCost, autoBuy: true))
        {
            if (UIManager.Instance.GetUIScript<UI_HeroInfo>() is { } page)
                page.skillIndex = skillIndex;
            AClientApis.OnSkillUp(hero.heroId, skillId);
        }
    }

    void OnEquipSkill()
    {
        if (hero.ValidSkillCost - hero.SkillTotalCost >= tableSkill!.SkillPointsCost)
            AClientApis.OnEquipSkill(hero.heroId, skillId, false);
        else
            GameCommon.Refuse("HeroInfo_SelectSkillNotEnoughCost");
    }

    void OnUnloadSkill() => GameCommon.Confirm(LanguageManager.GetValue("HeroInfo_UnloadSkillTips"), () => AClientApis.OnEquipSkill(hero.heroId, skillId, true));
}
