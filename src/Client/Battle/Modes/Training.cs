using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Formation;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Fights without end, for trying out heroes that the player may not even have yet.</summary>
static class Training
{
    const int Level = 65, ClassLevel = 8, Star = 8, Gift = 500000;

    /// <summary>Two teams, and the player casts for both.</summary>
    public static BattlePlan? Duel(SceneManager scenes)
    {
        if (scenes.Teams is not [var a, var b, ..] || !a.Heroes.Exists(static id => id > 0) || !b.Heroes.Exists(static id => id > 0))
            return null;
        var request = Request(a.TeamSkill);
        (request.superSkillB, request.superSkillBLevel) = (b.TeamSkill, request.superSkillALevel);
        (request.teamAHeroSkillQueues, request.enableTeamASkillQueue) = (a.Skills, a.UsesQueue);
        (request.teamBHeroSkillQueues, request.enableTeamBSkillQueue) = (b.Skills, b.UsesQueue);
        request.teamAHeroList = Trainees(a, wearsSkins: true);
        var opponents = Trainees(b, wearsSkins: false);
        return Plan(scenes.stageId, () => new OwnFight(new(request, [opponents]) { IsTraining = true })) with { Mention = OwnTeam.MentionCombos };
    }

    /// <summary>The first one shows how fights go.</summary>
    public static BattlePlan? Guide(SceneManager scenes)
    {
        if (GameTables.Current.PVEStage.GetElement(scenes.stageId) is not { OneStoryHero.Length: > 0 } row)
            return null;
        var request = Request(0);
        request.enableTeamBSkillQueue = true;
        return Plan(row.ID, () =>
        {
            var units = new BattleUnits(GameTables.Current);
            request.teamAHeroList = [.. row.OneStoryHero.Where(static hero => hero.field2 > 0).Select(hero => units.Monster(hero.field2, hero.field1))];
            return new OwnFight(new(request, units.Waves(row)) { IsTraining = true });
        }) with { Places = row.BattleSceneId, Stories = new(row.StartStoryID, row.SuccessStoryID, [], []) };
    }

    static BattlePlan Plan(int stage, Func<Fight> fight) => new()
    {
        StageId = stage,
        Title = LanguageManager.GetValue("Building_4"),
        Bouts = [fight],
        Hud = new() { IsTraining = true, CanSkip = true },
        Closing = static _ => UITYPE.NONE,
        EndsSilently = true,
        Return = static () => GameCommon.OpenFormation(FormationRequest.Training()),
    };

    static CGPVPBattleRequest Request(int teamSkill) => new()
    {
        timeScale = 0.1f, levelA = Level, levelB = Level, superSkillA = teamSkill,
        superSkillALevel = DataManager.Instance.platerData.GetUltimateSkillLevel(teamSkill),
    };

    /// <summary>Everybody is at least as good as the training field wants it, and knows all that he could.</summary>
    static List<HeroInfo> Trainees(ChosenTeam team, bool wearsSkins) =>
    [
        .. team.Heroes.Select((id, place) => (id, place)).Where(static hero => GameTables.Current.HeroBase.GetElement(hero.id) is not null).Select(hero =>
        {
            var own = DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(hero.id);
            var skills = new Dictionary<int, int>(own?.mSkillList ?? []);
            skills.TryAdd(Gift, 1);
            var trainee = new HeroInfoData(
                hero.id, Math.Max(own?.heroLevel ?? 0, Level), Math.Max(own?.heroClassLevel ?? 0, ClassLevel), Math.Max(own?.heroStar ?? 0, Star),
                [.. own?.mheroEequipList ?? []], [.. own?.equipEnhances ?? []], skills, [.. own?.equipedSkills ?? []], wearsSkins ? own?.skinId ?? 0 : 0);
            trainee.AddHeroAllSkill();
            return OwnTeam.Record(trainee, hero.place, trainee.mSkillList.Where(static skill => GameTables.Current.SkillBase.Contains(skill.Key))
                .Select(skill => new SkillInfo { skillID = skill.Key, skillLevel = Math.Max(trainee.heroLevel, skill.Value) }));
        }),
    ];
}
