using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>The player's side in fights that are simulated here.</summary>
static class OwnTeam
{
    const int TimeLimit = 1;

    /// <summary>With the line-up that the player has saved for a mode, or that of the campaign before there is one.</summary>
    public static CGPVPBattleRequest Saved(int lineup)
    {
        var avatar = AClientApis.myAvatar!;
        if (!avatar.OnGetHeroQueue(lineup).Exists(static hero => hero > 0))
            lineup = InitValueDefs.PveHeroQueueType;
        return Request(Heroes(avatar.OnGetHeroQueue(lineup)), new(avatar.GetHeroesSkillsQueue(lineup), avatar.IsHeroesSkillsQueueEnabled(lineup)), avatar.GetSuperSkillID(lineup));
    }

    /// <summary>With a team that was put together for this battle.</summary>
    public static CGPVPBattleRequest Chosen(ChosenTeam team, Func<HeroInfoData, int>? strength = null) =>
        Request(Heroes(team.Heroes, strength), new(team.Skills, team.UsesQueue), team.TeamSkill);

    /// <summary>Owned heroes on their places; others stay at home.</summary>
    /// <param name="strength">Percent of health, attack and defence with which a hero fights here.</param>
    public static List<HeroInfo> Heroes(IReadOnlyList<int> ids, Func<HeroInfoData, int>? strength = null)
    {
        var owned = DataManager.Instance.heroTeamData.havaHeroList;
        var heroes = new List<HeroInfo>();
        for (var place = 0; place < ids.Count; place++)
            if (owned.TryGetValue(ids[place], out var hero) && GameTables.Current.HeroBase.GetElement(ids[place]) is not null)
                heroes.Add(Record(hero, place, hero.mSkillList.Where(skill => hero.equipedSkills.Contains(skill.Key)).Select(static skill => new SkillInfo { skillID = skill.Key, skillLevel = skill.Value }), strength?.Invoke(hero) ?? 100));
        return heroes;
    }

    public static void MentionCombos(Outcome outcome) => AClientApis.OnSyncComboCount(outcome.Casts.Combos);

    /// <summary>Whoever has won all stars of a place keeps them.</summary>
    public static int BestGrade(int place, Outcome outcome) => outcome.IsWon && AClientApis.myAvatar!.GetLevelInfo(place) is { levelStar: > 2 } ? 3 : outcome.Grade;

    static CGPVPBattleRequest Request(List<HeroInfo> heroes, (List<HeroSkillQueue> Entries, bool IsUsed) queue, int teamSkill) => new()
    {
        timeLimit = BattleTables.Of(GameTables.Current).Float(TimeLimit),
        timeScale = 0.1f,
        levelA = AClientApis.myAvatar!.Level,
        levelB = 1,
        avatarIDA = AClientApis.myAvatar.AvatarID,
        teamAHeroList = heroes,
        teamAHeroSkillQueues = queue.Entries,
        enableTeamASkillQueue = queue.IsUsed,
        superSkillA = teamSkill,
        superSkillALevel = DataManager.Instance.platerData.GetUltimateSkillLevel(teamSkill),
    };

    public static HeroInfo Record(HeroInfoData hero, int place, IEnumerable<SkillInfo> skills, int strength = 100) => new()
    {
        contentID = hero.heroId,
        level = hero.heroLevel,
        star = hero.heroStar,
        quality = hero.heroClassLevel,
        skinID = hero.skinId,
        fightPower = hero.heroBattleValue,
        loc = place,
        lastHp = -1,
        iStationType = GameTables.Current.HeroBase.GetElement(hero.heroId)!.StationType,
        lParams = BattleUnits.Values(hero.GetHeroFinalAttr().Select(value => KeyValuePair.Create(value.Key, value.Key switch
        {
            HeroAttr.MaxHp or HeroAttr.PhyAtk or HeroAttr.MagicAttack or HeroAttr.PhyDef or HeroAttr.MagicDef => value.Value * strength / 100,
            _ => value.Value,
        }))),
        lSkills = [.. skills],
    };
}
