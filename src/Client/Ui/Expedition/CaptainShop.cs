using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>Where captains learn their skills for the coins of the expedition.</summary>
public sealed partial class CaptainShop : LayoutScript
{
    protected override void Created() => closeShopButton.Clicked = expeditionShopPanelMask.Clicked = Close;

    /// <summary>What is known already comes first.</summary>
    public void Open()
    {
        var player = DataManager.Instance.platerData;
        uiTimateSkillItem.Fill([.. GameTables.Current.PlayerUltimateSkill.OrderByDescending(row => player.IsUnlockSkill(row.id)).ThenBy(static row => row.SortOrder)], static (item, row) => item.SetData(row));
        Node.Active = true;
        drawer.Open();
    }

    public void Close()
    {
        drawer.Close();
        Node.Active = false;
    }

    public void Refresh()
    {
        foreach (var item in uiTimateSkillItem.Shown)
            item.RefreshData();
    }

    public void Celebrate(int skill) => uiTimateSkillItem.Shown.FirstOrDefault(item => item.skillid == skill)?.SkillUpComplete();
}

/// <summary>A skill of the captain's: to be learned, to be raised, or mastered.</summary>
public sealed partial class UI_UltimateItem : LayoutScript
{
    const float EffectSeconds = 3;

    ZOR_Data_PlayerUltimateSkill? row;
    Engine.Motion.Routine? effect;
    int needCostValue;

    public int skillid => row?.skillid ?? 0;

    static PlayerData Player => DataManager.Instance.platerData;

    protected override void Created()
    {
        upgradeSkillButton.Clicked = () =>
        {
            if (Player.GetUltimateSkillLevel(skillid) >= (AClientApis.myAvatar?.Level ?? 1))
                GameCommon.Refuse("Hero_UpLevelFailMaxLevel");
            else
                Learn();
        };
        unlockSkillButton.Clicked = Learn;
        skillIconImage.Clicked = Explain;
    }

    protected override void Deactivated() => skillupEffect.Node.Active = false;

    public void SetData(ZOR_Data_PlayerUltimateSkill skill)
    {
        row = skill;
        RefreshData();
    }

    public void RefreshData()
    {
        if (row is null || GameTables.Current.SkillBase.GetElement(skillid) is not { } skill)
            return;
        var (isKnown, level, costs) = (Player.IsUnlockSkill(row.id), Player.GetUltimateSkillLevel(skillid), GameTables.Current.UltimateSkillCostConfig);
        GameCommon.SetSprite(backImage, isKnown ? "ui/card" : "ui/well");
        GameCommon.SetSprite(skillIcon, skill._Iconway, skill.SkillIcon);
        skillNameText.Text = LanguageManager.GetValue(skill.NameKey);
        skilllevelText.Node.Active = isKnown;
        skilllevelText.Text = GameCommon.Format("ExploreGrid_Level", level);
        skillcdText.Text = GameCommon.Format("CommonCD", SkillText.CoolTime(skill, level));
        needCostValue = !isKnown ? row.UnlockAmount : costs.Contains(level + 1) ? costs.GetElement(level)?.UpgradeAmount ?? 0 : 0;
        unlockSkillButton.Node.Active = !isKnown;
        upgradeSkillButton.Node.Active = isKnown && needCostValue > 0;
        cost.Node.Active = needCostValue > 0;
        GameCommon.SetCost(costText, new((int)ResourceType.ExpeditionaryCoin, needCostValue));
    }

    public void SkillUpComplete()
    {
        Stage.PlaySound("jinengshengji");
        effect?.Stop();
        skillupEffect.Node.Active = false;
        skillupEffect.Node.Active = true;
        effect = After(EffectSeconds, () => skillupEffect.Node.Active = false);
    }

    void Learn()
    {
        if (needCostValue > 0 && GameCommon.IsMaterialEnough(ResourceType.ExpeditionaryCoin, needCostValue, autoBuy: true))
            AClientApis.OnUSkillUp(skillid);
    }

    void Explain()
    {
        if (GameTables.Current.SkillBase.GetElement(skillid) is { } skill)
            GameCommon.PushTips(LanguageManager.GetValue(skill.NameKey), LanguageManager.GetValue(skill.LevelZeroDescriptionKey),
                skillIconImage.Node.WorldPosition, skillIconImage.Node.Rect!.Size, SkillText.Describe(skill, Player.GetUltimateSkillLevel(skillid), isOnDark: true));
    }
}
