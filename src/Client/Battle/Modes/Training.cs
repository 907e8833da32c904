using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Formation;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Fights without end.</summary>
public abstract record TrainingRequest : BattleRequest
{
    protected const int Level = 65;

    /// <summary>The first training, whose row also says where all others take place.</summary>
    protected const int Stage = 9999998;

    internal static IReadOnlyList<int> Places => GameTables.Current.PVEStage.GetElement(Stage)?.BattleSceneId ?? [];

    protected static BattlePlan Plan(Func<Fight> fight) => new()
    {
        Title = LanguageManager.GetValue("Building_4"),
        Bouts = [fight],
        Places = Places,
        Hud = new() { IsTraining = true, CanSkip = true },
        EndsSilently = true,
        Return = static () => GameCommon.OpenFormation(FormationRequest.Training()),
    };

    protected static CGPVPBattleRequest Request(int teamSkill) => new()
    {
        timeScale = 0.1f, levelA = Level, levelB = Level, superSkillA = teamSkill,
        superSkillALevel = DataManager.Instance.platerData.GetUltimateSkillLevel(teamSkill),
    };
}

/// <summary>The first one shows how fights go.</summary>
public sealed record FirstTraining : TrainingRequest
{
    const string TrainedKey = "PveTrain";

    /// <summary>The player has seen it to its end, or has left it.</summary>
    public static bool IsOver => PlayerPrefsManager.HasAvatarKey(TrainedKey);

    public override BattlePlan? Plan()
    {
        if (GameTables.Current.PVEStage.GetElement(Stage) is not { OneStoryHero.Length: > 0 } row)
            return null;
        var request = Request(0);
        var plan = Plan(() =>
        {
            var units = new BattleUnits(GameTables.Current);
            request.teamAHeroList = [.. row.OneStoryHero.Where(static hero => hero.field2 > 0).Select(hero => units.Monster(hero.field2, hero.field1))];

            // Nobody here is a master yet: how much energy a team can hold follows from its own level.
            request.levelA = request.teamAHeroList.Max(static hero => hero.level);
            return Enemies.Fight(request, Enemies.Of(row), static setup => setup with { IsTraining = true });
        });
        return plan with
        {
            StageId = row.ID,

            // Nobody wins or loses here, so there is one ending for all.
            Stories = new(row.StartStoryID, row.SuccessStoryID, [], row.SuccessStoryID),
            Hud = plan.Hud with { CanSkip = false, Lessons = Lessons.FirstSteps },
            Return = () =>
            {
                PlayerPrefsManager.SetAvatarInt(TrainedKey, 1);
                plan.Return!();
            },
        };
    }
}

/// <summary>Two teams of heroes whom the player may not even have yet, and the player casts for both.</summary>
public sealed record TrainingDuel(ChosenTeam A, ChosenTeam B) : TrainingRequest
{
    const int ClassLevel = 8, Star = 8, Gift = 500000;

    public override BattlePlan? Plan()
    {
        if (!A.Heroes.Any(static id => id > 0) || !B.Heroes.Any(static id => id > 0))
            return null;
        var request = Request(A.TeamSkill);
        (request.superSkillB, request.superSkillBLevel) = (B.TeamSkill, DataManager.Instance.platerData.GetUltimateSkillLevel(B.TeamSkill));
        (request.teamAHeroSkillQueues, request.enableTeamASkillQueue) = (A.Skills, A.UsesQueue);
        (request.teamBHeroSkillQueues, request.enableTeamBSkillQueue) = (B.Skills, B.UsesQueue);
        request.teamAHeroList = Trainees(A, wearsSkins: true);
        var opponents = Trainees(B, wearsSkins: false);
        return Plan(() => new OwnFight(new(request, [opponents]) { IsTraining = true })) with { Mention = OwnTeam.MentionCombos };
    }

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
