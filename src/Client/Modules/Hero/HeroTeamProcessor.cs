using Client.Battle.Flow;
using Client.Ui.Hero;
using Engine.Scene;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.Hero;

/// <summary>Keeps the player's heroes up to date.</summary>
public sealed class HeroTeamProcessor(Module module) : BaseProcessor(module)
{
    static HeroTeamData Heroes => DataManager.Instance.heroTeamData;

    /// <summary>Null while no hero's page is open.</summary>
    static UI_HeroInfo? OpenPage => UIManager.Instance.GetUIScript<UI_HeroInfo>(UITYPE.UI_HeroInfo);

    protected override void OnInit()
    {
        Listen(UEvents.NewHeroGainEvent, static data => NewHeroGainCb((int)data.eventValue!));
        Listen(UEvents.HeroListEvent, HeroListCb);
        Listen(UEvents.HeroInfoUpdateEvent, HeroInfoUpdateCb);
        Listen(UEvents.CompositeEvent, static data => AOutput.Log($"合成结果:{data.eventValue}"));
        Listen(UEvents.HeroUpgradeEvent, UpGradHero);
        Listen(UEvents.HeroStarUpEvent, HeroStarUpCb);
        Listen(UEvents.HeroEquipEvent, OnEquiped);
        Listen(UEvents.SkillUpEvent, OnSkillUp);
        Listen(UEvents.CmdEquipSkill, OnCmdEquipSkill);
        Listen(UEvents.SoulMineUpdateInform, OnSoulMineUpdateInform);
        Listen(UEvents.CmdEnterSoulMineLevel, OnCmdEnterSoulMineLevel);
        Listen(UEvents.CmdEndSoulMineLevel, OnCmdEndSoulMineLevel);
    }

    static void NewHeroGainCb(int hero)
    {
        AOutput.Log($"获得新英雄：{hero}");
        if (UIManager.Instance.IsOpen(UITYPE.UI_HeroTeam))
            GameCommon.ShowNewHero(hero);
        FaceBookAnalyticsaManager.LogClaim_HeroEvent(hero);
    }

    static void HeroListCb(EventBase data)
    {
        foreach (var hero in data.eventValue as IEnumerable<HeroInfo> ?? [])
            Heroes.AddHero(hero);
    }

    static void HeroInfoUpdateCb(EventBase data)
    {
        if (data.eventValue is not GCHeroInfoUpdate update || !Heroes.havaHeroList.TryGetValue(update.heroContentID, out var hero))
            return;
        var (skin, star) = (hero.skinId, hero.heroStar);
        hero.UpdateHeroInfo(update);
        if (hero.skinId != skin)
            DispatchEvent(CommonEvent.RefreshSkinEvent);
        if (hero.heroStar > star)
        {
            GameCommon.ShowNewStar(hero);
            if (OpenPage is { } page)
                FaceBookAnalyticsaManager.LogEvent_StarUp(hero.heroId, hero.heroStar, page.orgPieces, page.frndPieces, page.fctnPieces);
        }

        DispatchEvent(CommonEvent.UpdateHeroEvent, new(hero.heroId));
    }

    static void UpGradHero(EventBase data)
    {
        if (data.eventValues is not [GCHeroUpgradeResult.EResult.Success, int hero, ..])
            return;
        Tell("CommonGradSuccess", TipsType.Reward);
        if (GameCommon.IsHaveHero(hero))
            FaceBookAnalyticsaManager.LogHero_ManagementEvent(hero, "Evolve");
    }

    /// <summary>The star itself comes as an update of the hero.</summary>
    static void HeroStarUpCb(EventBase data)
    {
        if (data.eventValue is not GCHeroStarUpResult.EResult.Success)
            Tell("CommonMaterialNotEnough", TipsType.Error);
    }

    static void OnEquiped(EventBase data)
    {
        AOutput.Log($"穿戴结果:{data.eventValues?[0]}");
        if (data.eventValues is not [GCHeroEquipResult.EResult.Success, int item, int slot, int id] || !Heroes.havaHeroList.TryGetValue(id, out var hero))
            return;
        hero.UpdateEquipInfo(slot, item);
        FaceBookAnalyticsaManager.LogItem_ManagementEvent(item, "i. 装备", id, 1, 1);
    }

    static void OnSkillUp(EventBase data)
    {
        AOutput.Log($"升级结果:{data.eventValues?[0]}");
        switch (data.eventValues)
        {
            case [GCSkillUpResult.EResult.Success, int id, int skill, int level]:
                Tell("Hero_UpLevelSuccess", TipsType.Reward);
                if (!Heroes.havaHeroList.TryGetValue(id, out var hero))
                    break;
                hero.HeroSkillData(skill, level);
                hero.GenerateAttr();
                if (OpenPage is { } page)
                    FaceBookAnalyticsaManager.LogHero_ManagementEvent(id, $"Skill_Up_{page.skillIndex}");
                break;
            case [GCSkillUpResult.EResult.HeroLowLevel, ..]:
                Tell("Hero_UpLevelFailMaxLevel", TipsType.Error);
                break;
        }
    }

    static void OnCmdEquipSkill(EventBase data)
    {
        if (data.eventValues is not [GCEquipSkillResult.EResult.Success, int id, int skill, bool takesOff] || !Heroes.havaHeroList.TryGetValue(id, out var hero))
            return;
        if (takesOff)
            hero.equipedSkills.Remove(skill);
        else if (!hero.equipedSkills.Contains(skill))
            hero.equipedSkills.Add(skill);
    }

    /// <summary>A record without a start is over.</summary>
    static void OnSoulMineUpdateInform(EventBase data)
    {
        if (data.eventValues is not [GCSoulMineUpdateInform.EOp operation, IEnumerable<ExploreInfo> records])
            return;
        if (operation == GCSoulMineUpdateInform.EOp.Init)
            Heroes.soulMineInfos.Clear();
        foreach (var record in records)
            if (record.startTime < 1)
                Heroes.soulMineInfos.Remove(record.dataID);
            else
                Heroes.soulMineInfos[record.dataID] = record;
        RedTipsManager.Instance.RefreshMemorySpace();
    }

    static void OnCmdEnterSoulMineLevel(EventBase data)
    {
        if (data.eventValues is [GCEnterSoulMineLevelResult.EResult.Success, ..])
            SceneManager.Instance.StartSoulMineBattle();
    }

    /// <summary>The player sees the result whether the server counted it or not.</summary>
    static void OnCmdEndSoulMineLevel(EventBase data)
    {
        if (SceneManager.Instance.mSceneAI is SceneAI_BattleAuto { BattlePhash: BattlePhase.Result } battle && battle.Exists())
            battle.ShowResultPanel();
    }

    static void Tell(string key, TipsType kind) => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(key), kind);
}
