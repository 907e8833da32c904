using Client.Api;
using Client.Modules;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Brings back the last teams of each kind of fight and keeps the present ones, on the server or on this device.</summary>
public static class FormationStore
{
    /// <summary>Offered to whoever trains for the first time.</summary>
    static readonly int[] SparringPartners = [10139, 10104, 10019, 10117, 10003, 0];

    public static Formation Load(FormationRequest request)
    {
        var mode = FormationModes.Of(request.Mode);
        var queues = mode.Queues(request);
        var teams = Enumerable.Range(0, Math.Clamp(mode.Teams(request), 1, 3))
            .Select(i => mode.Key is { } key ? FromDevice(key(request), i + 1, mode) : i < queues.Length ? FromServer(queues[i]) : new([], new([]), false, InitValueDefs.DefaultSuperSkillID)).ToList();
        if (mode.SharesHeroes && !teams[1].Heroes.Any(static hero => GameTables.Current.HeroBase.GetElement(hero) is not null))
            teams[1] = new(SparringPartners, new([]), false, teams[1].CaptainSkill);

        // To a new kind of fight comes the team that has fought so far.
        if (!mode.Gathers && teams.TrueForAll(static team => team.Count == 0))
            teams[0] = new(FromServer(InitValueDefs.PveHeroQueueType).Heroes, new([]), teams[0].UsesPlan, teams[0].CaptainSkill);
        return new(request, HeroesFor(request), teams) { LongestCombo = GameTables.Current.ExpData.GetElement(AClientApis.myAvatar?.Level ?? 1)?.MaxComBo ?? 1 };
    }

    /// <summary>Everybody who can be chosen: the player's heroes and those who are lent.</summary>
    static Dictionary<int, HeroInfoData> HeroesFor(FormationRequest request)
    {
        var heroes = new Dictionary<int, HeroInfoData>();
        foreach (var (id, hero) in DataManager.Instance.heroTeamData.havaHeroList)
            heroes[id] = request.AreMasters ? Master(id, hero)
                : hero.heroLevel >= request.LeastLevel && hero.heroClassLevel >= request.LeastClassLevel && hero.heroStar >= request.LeastStar
                ? hero
                : new(id, Math.Max(hero.heroLevel, request.LeastLevel), Math.Max(hero.heroClassLevel, request.LeastClassLevel), Math.Max(hero.heroStar, request.LeastStar),
                    hero.mheroEequipList, hero.equipEnhances, hero.mSkillList, hero.equipedSkills, hero.skinId);
        foreach (var id in request.TryOut)
            if (!heroes.ContainsKey(id) && GameTables.Current.HeroBase.GetElement(id) is not null)
                heroes[id] = request.AreMasters ? Master(id) : new(id, Math.Max(request.LeastLevel, 1), Math.Max(request.LeastClassLevel, 1), Math.Max(request.LeastStar, 1));
        return heroes;
    }

    static HeroInfoData Master(int id, HeroInfoData? own = null)
    {
        var master = new BattleUnits(GameTables.Current).Master(id, slot: 0, own?.heroLevel ?? 0, own?.heroStar ?? 0, own?.heroClassLevel ?? 0, own?.skinId ?? 0);
        master.equipedSkills = [.. master.lSkills.Select(static skill => skill.skillID)];
        return new(master);
    }

    /// <summary>Keeps the teams as they are. The server has to know them before it is asked for a fight.</summary>
    public static void Save(Formation formation)
    {
        var (request, mode) = (formation.Request, formation.Mode);
        if (!mode.Stores)
            return;
        var queues = mode.Queues(request);
        var captain = formation.Teams[0].CaptainSkill;
        foreach (var (i, team) in formation.Teams.Index())
        {
            var (number, follows) = (i + 1, team.UsesPlan && team.Plan.Count > 0);
            if (mode.Key?.Invoke(request) is { } key)
            {
                PlayerPrefsManager.OnSetHeroesSkillQueue(team.Plan.Entries, key, number);
                PlayerPrefsManager.OnSetHeroQueue(key, number, team.Heroes);
                PlayerPrefsManager.SetHeroesSkillsQueueEnabled(key, number, follows);
                PlayerPrefsManager.OnSetSuperSkillID(CaptainKey(key, number, mode), team.CaptainSkill);
            }
            else if (i < queues.Length)
            {
                if (team.UsesPlan && mode.HasPlan)
                    AClientApis.OnEnableHeroSkillQueue(queues[i], follows);
                AClientApis.OnSetHeroQueue(team.Heroes, queues[i], captain, team.Plan.Entries);
            }
        }
    }

    /// <summary>Lets the team on show follow its plan from now on, or its own mind, which forgets the plan.</summary>
    public static void SwitchPlan(Formation formation, bool on)
    {
        var (request, mode, team, number) = (formation.Request, formation.Mode, formation.Team, formation.Current + 1);
        team.UsesPlan = on;
        if (!on)
            team.Plan.Clear();
        if (!mode.Stores)
            return;
        if (mode.Key?.Invoke(request) is { } key)
        {
            if (!on)
            {
                PlayerPrefsManager.OnSetSuperSkillID(CaptainKey(key, number, mode), team.CaptainSkill);
                PlayerPrefsManager.OnSetHeroesSkillQueue([], key, number);
            }

            PlayerPrefsManager.SetHeroesSkillsQueueEnabled(key, number, on);
        }
        else if (AClientApis.myAvatar is { } avatar && mode.Queues(request) is var queues && formation.Current < queues.Length)
        {
            // All teams are stored, as they share the captain's skill. What else the server keeps of them stays.
            foreach (var (queue, other) in on ? [] : queues.Zip(formation.Teams))
                AClientApis.OnSetHeroQueue(avatar.OnGetHeroQueue(queue), queue, team.CaptainSkill, other == team ? [] : avatar.GetHeroesSkillsQueue(queue));
            AClientApis.OnEnableHeroSkillQueue(queues[formation.Current], on);
        }
    }

    static FormationTeam FromServer(int queue) => AClientApis.myAvatar is { } avatar
        ? new(avatar.OnGetHeroQueue(queue), new(avatar.GetHeroesSkillsQueue(queue)), avatar.IsHeroesSkillsQueueEnabled(queue), avatar.GetSuperSkillID(queue))
        : new([], new([]), false, 0);

    static FormationTeam FromDevice(string key, int number, FormationMode mode) => new(PlayerPrefsManager.OnGetHeroQueue(key, number), new(PlayerPrefsManager.OnGetHeroesSkillsQueue(key, number)),
        PlayerPrefsManager.IsHeroesSkillsQueueEnabled(key, number), PlayerPrefsManager.OnGetSuperSkillID(CaptainKey(key, number, mode), GameTables.Current.PlayerUltimateSkill.GetElement(1)?.skillid ?? 0));

    // Teams that fight each other have a captain each; everybody else shares one.
    static string CaptainKey(string key, int number, FormationMode mode) => mode.SharesHeroes ? key + (number == 1 ? "A" : "B") : key;
}
