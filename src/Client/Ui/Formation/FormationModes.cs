/*
 * Describes, for each kind of fight listed, which line-ups it uses, how many teams it takes, what
 * energy it needs, where it takes place and how it starts. Of hands out the entry; most of its
 * functions work from the FormationRequest, while Start gets the finished Formation. What an entry
 * leaves out keeps the default of FormationMode, such as one team, no energy and a plan. A Start
 * that announces its battle through SceneManager's Expect does so before it calls the server.
 */
using System.Globalization;
using Client.Api;
using Client.Battle.Modes;
using Client.Modules;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>What each kind of fight asks of its teams.</summary>
public static class FormationModes
{
    /// <summary>
    /// Rows are looked up when a function is called, so answers follow the tables current at that
    /// moment, and a missing row gives a fallback such as 0 energy, one team or an empty list. Key
    /// decides which fights share a line-up on this device: a PveFarm row with farmType 2,
    /// stageCountry 0, HeroType 1 and 3 and DamageType 4 gives "PveFarm2|0|1,3|4", and stages that
    /// agree in all four share it. Changing the form of a key cuts players off from the line-ups
    /// kept under the old one.
    /// </summary>
    static readonly Dictionary<ForMationType, FormationMode> Modes = new()
    {
        [ForMationType.Pve] = new()
        {
            Queues = static r => [PointsOfStage(r) is null ? InitValueDefs.PveHeroQueueType : InitValueDefs.ConditionalPVEQueueType],
            Points = PointsOfStage,
            Energy = static r => GameTables.Current.PVEStage.GetElement(r.Stage) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.PVEStage.GetElement(r.Stage)?.BattleSceneId ?? [],
            Start = static f => AClientApis.OnEnterLevel(f.Request.Stage, PointsOfStage(f.Request) is null ? 0 : f.Rules.Points),
            Counted = "PVE",

            // The first steps explain themselves.
            FirstVisit = static () => AClientApis.myAvatar is { Level: > 1 } ? "Formation" : null,
        },
        [ForMationType.Pvp] = new()
        {
            Queues = static _ => [InitValueDefs.ArenaHeroQueueType], OnlySaves = true, End = PanelEnd.Pops, Counted = "PVP",
        },
        [ForMationType.Guild] = new()
        {
            Queues = static _ => [InitValueDefs.GuildRaidHeroQueuType], Counted = "Guild",
            Places = static r => GameTables.Current.GuildPVEStage.GetElement(r.Stage)?.BattleSceneId ?? [],
            Start = static f =>
            {
                // The stage travels in this object alone, as the call below passes just the heroes
                // and their plan.
                SceneManager.Instance.Expect(new GuildStageReplay(f.Request.Stage));
                AClientApis.OnEnterGuildLevel(f.Team.Heroes, f.Team.UsesPlan, f.Team.Plan.Entries);
            },
        },
        [ForMationType.GuildBattle] = new() { Queues = static _ => [InitValueDefs.GuildMateHeroQueueType], OnlySaves = true, End = PanelEnd.Closes, Counted = "GuildBattle" },
        [ForMationType.ExploreGridBattle] = new()
        {
            Queues = static _ => [InitValueDefs.ExploreHeroQueuType], Counted = "Grid", Places = PlacesOfCell,
            Start = static f => AClientApis.OnExploreEnterBattle(f.Request.Stage, f.Team.Heroes),
        },
        [ForMationType.RealTimeBattle] = new()
        {
            Queues = static _ => [InitValueDefs.RealtimeBattleHeroQueueType], OnlySaves = true, HasPlan = false, End = PanelEnd.Pops, Counted = "RealTimeBattle", Places = static _ => [InitValueDefs.RealtimeScene],
            Start = static f => AClientApis.OnRealtimeSetHero(f.Team.Heroes),

            // Who comes later has seen the place without a team.
            FirstVisit = static () => GameTables.Current.Building.GetElement((int)BuildingType.Call)?.MinPlayerLevel == AClientApis.myAvatar?.Level ? "RealTimeForMation" : null,
        },
        [ForMationType.ExplorerPVP] = new()
        {
            Queues = static r => AClientApis.myAvatar?.OnGetExploreInfo(r.Stage) is { lHeroes.Count: > 0 } cell ? [cell.HeroQueueType] : [],
            Stores = false, End = PanelEnd.Pops, Places = PlacesOfCell, ExcludedAs = "Formation_AtWork",
            Start = static f => AClientApis.OnExploreSetHeroes(f.Request.Stage, f.Team.Heroes, f.Request.Challenge ? 1 : 0, f.Team.CaptainSkill, f.Request.TargetRank, FollowsPlan(f.Team), f.Team.Plan.Entries),
        },
        [ForMationType.ReplicaStage] = new()
        {
            Queues = static _ => [InitValueDefs.TowerHeroQueueType],
            Energy = static r => GameTables.Current.EndlessDoungon.GetElement(r.Entry) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.EndlessDoungon.Contains(r.Entry) ? [GameTables.Current.PlaceOnWay(r.Stage)]
                : GameTables.Current.Tower.GetElement(r.Entry) is { } floor ? [floor.BattleSceneId] : [],
            Start = static f =>
            {
                // Entry decides between voyage and tower, by the same test that Places makes
                // first. Keep the two alike, or the place shown and the fight begun could differ.
                if (GameTables.Current.EndlessDoungon.Contains(f.Request.Entry))
                    VoyageBattle.Enter(f.Request.Entry, f.Request.Stage);
                else
                    AClientApis.OnEnterTower(f.Request.Stage);
            },
        },
        [ForMationType.ExploreGrid] = new()
        {
            Stores = false, HasPlan = false, Gathers = true, OnlySaves = true, Places = PlacesOfCell, ExcludedAs = "Formation_AtWork",
            Start = static f => AClientApis.OnExploreSetHeroes(f.Request.Stage, f.Team.Heroes, 0, 0, 0, false, []),
        },
        [ForMationType.MapEvent] = new()
        {
            Queues = static _ => [InitValueDefs.PveHeroQueueType], Counted = "MapEvent",
            Energy = static r => GameTables.Current.PVEWorldEvent.GetElement(r.Stage) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.PVEWorldEvent.GetElement(r.Stage) is { } s ? [s.BattleBackGroundID] : [],
            Start = static f => AClientApis.OnEnterWorldEvent(f.Request.Stage),
        },
        [ForMationType.PveFarm] = new()
        {
            Key = static r => GameTables.Current.PVEStageFarm.GetElement(r.Stage) is { } s
                ? string.Create(CultureInfo.InvariantCulture, $"PveFarm{s.farmType}|{s.stageCountry}|{string.Join(',', s.HeroType)}|{s.DamageType}") : "PveFarm",
            Energy = static r => GameTables.Current.PVEStageFarm.GetElement(r.Stage) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.PVEStageFarm.GetElement(r.Stage)?.sceneIDs ?? [],
            Start = static f => EnterFarm(new FarmBattle(f.Request.Stage, f.Team.Chosen), f), Counted = "Farm",
        },
        [ForMationType.PveTrainingGround] = new()
        {
            Key = static r => string.Create(CultureInfo.InvariantCulture, $"PveTrainingGround{r.Stage}"), Counted = "Farm",
            Teams = static r => GameTables.Current.PVEStageFarmEndless.GetElement(r.Stage)?.allowTeamCount ?? 1,
            Energy = static r => GameTables.Current.PVEStageFarmEndless.GetElement(r.Stage) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.PVEStageFarmEndless.GetElement(r.Stage)?.sceneIDs ?? [],
            Start = static f => EnterFarm(new TrainingGroundBattle(f.Request.Stage, [.. f.Teams.Select(static team => team.Chosen)]), f),
        },
        [ForMationType.PveTrain] = new()
        {
            Key = static _ => "PveTrain", Teams = static _ => 2, HasPlan = false, SharesHeroes = true, Help = "TrainingHelp", Places = static _ => TrainingRequest.Places,
            Start = static f => SceneManager.Instance.StartBattle(new TrainingDuel(f.Teams[0].Chosen, f.Teams[1].Chosen)),
        },
        [ForMationType.Expedition] = new()
        {
            Queues = static _ => [InitValueDefs.YuanZhengHeroQueueType], Stores = false, Admits = static hero => hero.heroLevel >= Openings.ExpeditionHeroLevel, NobodyAdmitted = "Expedition_HeroesTooYoung", ExcludedAs = "Formation_Rests",
            Places = static _ => [GameTables.Current.PlaceOnWay(AClientApis.myAvatar?.YuanzhengCurPoint ?? 0)],
            Start = static f =>
            {
                // A Confirmed callback in the request is what marks the battle as automatic. The
                // same answer is stored in expeditionData and used twice below.
                var isAutomatic = DataManager.Instance.expeditionData.isLastBattleAuto = f.Request.Confirmed is not null;
                AClientApis.OnEnterYuanZhengLevel(f.Team.Heroes, f.Team.CaptainSkill, FollowsPlan(f.Team), f.Request.SkillGroupA, f.Request.SkillGroupB, f.Team.Plan.Entries, isAutomatic);
                // Runs after the request has been sent, not after the server has answered it.
                f.Request.Confirmed?.Invoke();
                if (!isAutomatic)
                    NetPromptManager.Instance.AddConnectingPrompt("EnterYuanZhengLevel", 5);
            },
        },
        [ForMationType.RealTimeBattleChooseHero] = new()
        {
            Queues = static _ => [InitValueDefs.RealtimeBattleHeroQueueType], Stores = false, HasPlan = false, IsLive = true, Places = static _ => [InitValueDefs.RealtimeScene],
            Start = static f =>
            {
                // The heroes are for this match only, but the server knows the captain's skill by the line-up.
                const int queue = InitValueDefs.RealtimeBattleHeroQueueType;
                // Sends the stored heroes back unchanged with the new skill, and just when the
                // skill differs: with 7 stored and 9 chosen the line-up is sent, with 9 and 9 it
                // is not. Passing f.Team.Heroes here would overwrite the stored line-up with this
                // match's team.
                if (AClientApis.myAvatar is { } avatar && avatar.GetSuperSkillID(queue) != f.Team.CaptainSkill)
                    AClientApis.OnSetHeroQueue(avatar.OnGetHeroQueue(queue), queue, f.Team.CaptainSkill, []);
                // Comes after the line-up, since this call carries no skill of its own.
                AClientApis.OnRealtimeSetHero(f.Team.Heroes);
            },
        },
        [ForMationType.SoulMine] = new()
        {
            Key = static r => string.Create(CultureInfo.InvariantCulture, $"SoulMine{GameTables.Current.SoulMine.GetElement(r.Stage)?.HeroID}"), Help = "MemoryRoadHelp", ExcludedAs = "Formation_NotThere",
            Energy = static r => GameTables.Current.SoulMine.GetElement(r.Stage) is { } s ? s.EnterEnergy + s.WinEnergy : 0,
            Places = static r => GameTables.Current.SoulMine.GetElement(r.Stage)?.BattleSceneId ?? [],
            Start = static f =>
            {
                // The battle is given the team's Chosen, while the server gets its Heroes.
                SceneManager.Instance.Expect(new MineBattle(f.Request.Stage, f.Team.Chosen));
                AClientApis.OnEnterSoulMineLevel(f.Request.Stage, f.Team.Heroes);
            },
        },
        [ForMationType.Pvp3V3] = new() { Queues = static _ => [InitValueDefs.Pvp3V3QueueType_1, InitValueDefs.Pvp3V3QueueType_2, InitValueDefs.Pvp3V3QueueType_3], Teams = static _ => 3, OnlySaves = true, End = PanelEnd.Pops, Counted = "PVP3V3" },
        [ForMationType.PvpManual] = new()
        {
            Key = static _ => "PvpManual", Points = static _ => 3, Counted = "PvpManual",
            Start = static f => AClientApis.OnChallengePvpBegin(f.Request.Opponent, f.Rules.Points),
        },
    };

    /// <summary>
    /// Throws KeyNotFoundException for a type without an entry, so a new kind of fight needs one
    /// before its team can be set up.
    /// </summary>
    public static FormationMode Of(ForMationType type) => Modes[type];

    /// <summary>
    /// Null when the stage has no row or its FilterConditions is invalid. Three answers of the Pve
    /// entry hang on this and have to agree: with null it offers no conditions, uses the ordinary
    /// line-up and sends 0 points; with a valid 3 it asks for 3, uses the conditional line-up and
    /// sends the points of the chosen rules.
    /// </summary>
    static int? PointsOfStage(FormationRequest request) =>
        GameTables.Current.PVEStage.GetElement(request.Stage) is { FilterConditions: var points } && !TABLE.IsInvalid(points) ? points : null;

    /// <summary>
    /// Here the request's Stage is a row of ExploreData. An unknown cell gives an empty list, which
    /// FormationMode reads as a place that nobody knows.
    /// </summary>
    static IReadOnlyList<int> PlacesOfCell(FormationRequest request) =>
        GameTables.Current.ExploreData.GetElement(request.Stage) is { } cell ? [cell.BattleBackGroundID] : [];

    /// <summary>
    /// A plan that is switched on but has no entries counts as not followed. The entries are sent
    /// beside this answer either way.
    /// </summary>
    static bool FollowsPlan(FormationTeam team) => team.UsesPlan && team.Plan.Count > 0;

    /// <summary>
    /// Serves both farm and training ground, which differ in the battle they hand in: FarmBattle
    /// holds one team, TrainingGroundBattle one for each that was set up.
    /// </summary>
    static void EnterFarm(FarmRequest farm, Formation formation)
    {
        // Announced before the request goes out, so that the battle is already known when the
        // server answers.
        SceneManager.Instance.Expect(farm);
        // The teams are joined in order into one flat list, so teams of 5 and 3 heroes go out as 8
        // ids with no border between them. Which hero belongs to which team is kept in the farm
        // object alone.
        AClientApis.OnEnterFarm(formation.Request.Stage, [.. formation.Teams.SelectMany(static team => team.Heroes)]);
    }
}
