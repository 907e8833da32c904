using Client.App;
using Client.Startup;
using Client.Ui.Core;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.Hero;

/// <summary>Keeps the player's heroes up to date.</summary>
public sealed class HeroTeamProcessor(Module module) : BaseProcessor(module)
{
    static HeroTeamData Heroes => DataManager.Instance.heroTeamData;

    protected override void OnInit()
    {
        Listen(UEvents.NewHeroGainEvent, static data => FaceBookAnalyticsaManager.LogClaim_HeroEvent((int)data.eventValue!));
        Listen(UEvents.HeroListEvent, HeroListCb);
        Listen(UEvents.HeroInfoUpdateEvent, HeroInfoUpdateCb);
        Listen(UEvents.HeroUpgradeEvent, UpGradHero);
        Listen(UEvents.HeroStarUpEvent, HeroStarUpCb);
        Listen(UEvents.HeroEquipEvent, OnEquiped);
        Listen(UEvents.SkillUpEvent, OnSkillUp);
        Listen(UEvents.CmdEquipSkill, OnCmdEquipSkill);
        Listen(UEvents.SoulMineUpdateInform, OnSoulMineUpdateInform);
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
            GameCommon.ShowNewStar(hero);
        DispatchEvent(CommonEvent.UpdateHeroEvent, new(hero.heroId));
    }

    static void UpGradHero(EventBase data)
    {
        if (data.eventValues is not [GCHeroUpgradeResult.EResult.Success, int hero, ..])
            return;
        Tell("CommonGradSuccess", TipsType.Reward);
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
        if (data.eventValues is not [GCHeroEquipResult.EResult.Success, int item, int slot, int id] || !Heroes.havaHeroList.TryGetValue(id, out var hero))
            return;
        hero.UpdateEquipInfo(slot, item);
        FaceBookAnalyticsaManager.LogItem_ManagementEvent(item, "i. 装备", id, 1, 1);
    }

    static void OnSkillUp(EventBase data)
    {
        switch (data.eventValues)
        {
            case [GCSkillUpResult.EResult.Success, int id, int skill, int level]:
                Tell("Hero_UpLevelSuccess", TipsType.Reward);
                if (!Heroes.havaHeroList.TryGetValue(id, out var hero))
                    break;
                hero.HeroSkillData(skill, level);
                hero.GenerateAttr();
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

    static void Tell(string key, TipsType kind) => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(key), kind);
}
