using Client.Battle.Modes;
using Client.Ui.Hero;
using Client.Ui.Shop.Draw;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.Hero;

/// <summary>Keeps the player's heroes up to date.</summary>
public sealed class HeroTeamProcessor(Module module) : BaseProcessor(module)
{
    static HeroTeamData Heroes => DataManager.Instance.heroTeamData;

    /// <summary>Null while no hero's page is open.</summary>
    static UI_HeroInfo? OpenPage => UIManager.Instance.GetUIScript<UI_HeroInfo>();

    protected override void OnInit()
    {
        Listen<NewHeroGainEvent>(static gain => NewHeroGainCb(gain.heroContentID));
        Listen<HeroListEvent>(HeroListCb);
        Listen<HeroInfoUpdateEvent>(HeroInfoUpdateCb);
        Listen<CompositeEvent>(static answer => AOutput.Log($"Summoning: {answer.eResult}"));
        Listen<HeroUpgradeEvent>(UpGradHero);
        Listen<HeroStarUpEvent>(HeroStarUpCb);
        Listen<HeroEquipEvent>(OnEquiped);
        Listen<SkillUpEvent>(OnSkillUp);
        Listen<CmdEquipSkill>(OnCmdEquipSkill);
        Listen<SoulMineUpdateInform>(OnSoulMineUpdateInform);
        Listen<CmdEnterSoulMineLevel>(OnCmdEnterSoulMineLevel);
        Listen<PlayerUpgradeEvent>(static _ => OnPlayerLevel());
    }

    /// <summary>What heroes can do may grow with their captain.</summary>
    static void OnPlayerLevel()
    {
        foreach (var hero in Heroes.havaHeroList.Values)
            hero.GenerateAttr();
    }

    static void NewHeroGainCb(int hero)
    {
        AOutput.Log($"New hero {hero}");
        if (UIManager.Instance.IsOpen(UITYPE.UI_HeroTeam))
            GameCommon.ShowNewHero(hero);
        else if (UIManager.Instance.GetShown<UI_LuckyDrawProcessors>() is not { IsDrawing: true })
            Heroes.Strangers.Add(hero);
        FaceBookAnalyticsaManager.LogClaim_HeroEvent(hero);
    }

    static void HeroListCb(HeroListEvent news)
    {
        foreach (var hero in news.lHeroes)
            Heroes.AddHero(hero);
        RedTipsManager.Instance.RefreshHeroToCall();
    }

    static void HeroInfoUpdateCb(HeroInfoUpdateEvent news)
    {
        if (news.heroInfoUpdate is var update && !Heroes.havaHeroList.TryGetValue(update.heroContentID, out var hero))
            return;
        var (skin, star) = (hero.skinId, hero.heroStar);
        hero.UpdateHeroInfo(update);
        if (hero.skinId != skin)
            ModuleEventManager.DispatchEvent(new RefreshSkinEvent());
        if (hero.heroStar > star)
        {
            GameCommon.ShowNewStar(hero);
            if (OpenPage is { } page)
                FaceBookAnalyticsaManager.LogEvent_StarUp(hero.heroId, hero.heroStar, page.orgPieces, page.frndPieces, page.fctnPieces);
        }

        ModuleEventManager.DispatchEvent(new UpdateHeroEvent(hero.heroId));
    }

    static void UpGradHero(HeroUpgradeEvent answer)
    {
        if (answer is not { eResult: GCHeroUpgradeResult.EResult.Success, HeroContentID: var hero })
            return;
        GameCommon.Tell("CommonGradSuccess", TipsType.Reward);
        if (GameCommon.IsHaveHero(hero))
            FaceBookAnalyticsaManager.LogHero_ManagementEvent(hero, "Evolve");
    }

    /// <summary>The star itself comes as an update of the hero.</summary>
    static void HeroStarUpCb(HeroStarUpEvent answer)
    {
        if (answer.eResult != GCHeroStarUpResult.EResult.Success)
            GameCommon.Refuse("CommonMaterialNotEnough");
    }

    static void OnEquiped(HeroEquipEvent answer)
    {
        AOutput.Log($"Putting on gear: {answer.eResult}");
        if (answer is not { eResult: GCHeroEquipResult.EResult.Success, iEquipID: var item, equipSlot: var slot, heroID: var id } || !Heroes.havaHeroList.TryGetValue(id, out var hero))
            return;
        hero.UpdateEquipInfo(slot, item);
        FaceBookAnalyticsaManager.LogItem_ManagementEvent(item, "i. 装备", id, 1, 1);
    }

    static void OnSkillUp(SkillUpEvent answer)
    {
        AOutput.Log($"Levelling up: {answer.eResult}");
        switch (answer)
        {
            case { eResult: GCSkillUpResult.EResult.Success, heroID: var id, skillID: var skill, skillLevel: var level }:
                GameCommon.Tell("Hero_UpLevelSuccess", TipsType.Reward);
                if (!Heroes.havaHeroList.TryGetValue(id, out var hero))
                    break;
                hero.HeroSkillData(skill, level);
                hero.GenerateAttr();
                if (OpenPage is { } page)
                    FaceBookAnalyticsaManager.LogHero_ManagementEvent(id, $"Skill_Up_{page.skillIndex}");
                break;
            case { eResult: GCSkillUpResult.EResult.HeroLowLevel }:
                GameCommon.Refuse("Hero_UpLevelFailMaxLevel");
                break;
        }
    }

    static void OnCmdEquipSkill(CmdEquipSkill answer)
    {
        if (answer is not { eResult: GCEquipSkillResult.EResult.Success, heroID: var id, skillID: var skill, bUnequip: var takesOff } || !Heroes.havaHeroList.TryGetValue(id, out var hero))
            return;
        if (takesOff)
            hero.equipedSkills.Remove(skill);
        else if (!hero.equipedSkills.Contains(skill))
            hero.equipedSkills.Add(skill);
    }

    /// <summary>A record without a start is over.</summary>
    static void OnSoulMineUpdateInform(SoulMineUpdateInform news)
    {
        if (news.eOp == GCSoulMineUpdateInform.EOp.Init)
            Heroes.soulMineInfos.Clear();
        foreach (var record in news.linfos)
            if (record.startTime < 1)
                Heroes.soulMineInfos.Remove(record.dataID);
            else
                Heroes.soulMineInfos[record.dataID] = record;
        RedTipsManager.Instance.RefreshMemorySpace();
    }

    static void OnCmdEnterSoulMineLevel(CmdEnterSoulMineLevel answer)
    {
        if (answer.eResult == GCEnterSoulMineLevelResult.EResult.Success)
            SceneManager.Instance.Admit<MineBattle>(static mine => mine);
    }
}
