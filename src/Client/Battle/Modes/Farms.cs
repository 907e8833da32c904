using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Pve;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Farms, which are open on some weekdays, and training grounds, where several teams hold out as long as they can.</summary>
static class Farms
{
    const int Factions = 1, Relationships = 2;

    public static BattlePlan? Farm(SceneManager scenes)
    {
        if (GameTables.Current.PVEStageFarm.GetElement(scenes.stageId) is not { } row || scenes.Teams is not [var team, ..])
            return null;
        var avatar = AClientApis.myAvatar!;
        var admitted = row.farmType == Factions ? row.allowType : [];
        var request = OwnTeam.Chosen(team, hero => admitted.Length == 0 || admitted.Contains((int)hero.countryType) ? 100 : 100 - row.Debuff);
        request.teamBEnergySkillBuffIDs = [row.EnergySkillBuffID];
        var waves = Enemies.Of(row);
        var key = $"{avatar.AvatarID}|{row.farmType}";
        return new()
        {
            StageId = row.id,
            Title = LanguageManager.GetValue($"Farm_{row.farmType}"),
            Bouts = [() => Enemies.Fight(request, waves)],
            Places = row.sceneIDs,
            Hud = new() { SpeedKey = $"pveFarmSpeed{key}", AutoKey = $"pveFarmAuton{key}", Speed = 1, CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true, Bosses = Enemies.WithBosses(waves) },
            Report = outcome => AClientApis.OnEndFarm(row.id, OwnTeam.BestGrade(row.id, outcome), 0, 0, team.Heroes),
            Mention = OwnTeam.MentionCombos,
            Rewards = WithExtras(scenes, row),
            Win = new() { Exp = row.SucExp, HeroExp = row.SucHeroExp, ShowsStars = true },
            Return = () => Return(row),
        };
    }

    /// <summary>Every enemy who falls is worth something, so even a lost training can have been a good one.</summary>
    public static BattlePlan? TrainingGround(SceneManager scenes)
    {
        if (GameTables.Current.PVEStageFarmEndless.GetElement(scenes.stageId) is not { } row || scenes.Teams is not [var first, ..] || TrainingGrounds.Waves(row) is not { Count: > 0 } waves)
            return null;
        var request = OwnTeam.Chosen(first);
        var reserves = scenes.Teams.Skip(1).Select(static team => new Reserve(OwnTeam.Heroes(team.Heroes), team.Skills, team.UsesQueue)).Where(static team => team.Heroes.Count > 0).ToList();
        var heroes = scenes.Teams.SelectMany(static team => team.Heroes).Distinct().ToList();
        var isBoosted = scenes.hasExtraRewards;
        return new()
        {
            StageId = row.id,
            Title = LanguageManager.GetValue("Farm_3"),
            Bouts = [() => Enemies.Fight(request, [.. waves.Select(static wave => new Enemies.Wave(wave.Bosses, wave.Enemies))], setup => setup with { Reserves = reserves })],
            Places = row.sceneIDs,
            Hud = new() { Speed = 4, IsAutomatic = true, ShowsDrops = true },
            Bounties = [.. waves.Select(wave => isBoosted ? wave.Coins * Math.Max(row.DailyBoostMultipler, 1) : wave.Coins)],
            IsVictory = static outcome => outcome.IsWon || outcome.Wave > 0,
            Report = outcome =>
            {
                var (cleared, fallen) = Progress(outcome, waves.Count);
                AClientApis.OnEndFarm(row.id, OwnTeam.BestGrade(row.id, outcome), fallen, cleared, heroes);
            },
            Mention = OwnTeam.MentionCombos,

            PaysWaves = true,
            Abandon = cleared =>
            {
                if (cleared > 0)
                    AClientApis.OnEndFarm(row.id, 0, 0, cleared, heroes);
            },
            Earnings = outcome =>
            {
                var (cleared, fallen) = Progress(outcome, waves.Count);
                return [new() { contentID = InitValueDefs.ID_GOLD, num = TrainingGrounds.Coins(row, cleared, fallen, isBoosted) }];
            },
            Win = new() { Exp = row.SucExp, HeroExp = row.SucHeroExp, ShowsBonus = true },
            Return = static () => Return(UITYPE.UI_PveFarmTrainingGround),
        };
    }

    /// <summary>Waves of which nobody is left, and who fell in the one after them.</summary>
    static (int Cleared, int Fallen) Progress(Outcome outcome, int waves) =>
        outcome.IsWon ? (waves, 0) : (outcome.Wave, outcome.Beaten);

    static List<ItemInfo> WithExtras(SceneManager scenes, ZOR_Data_PVEStageFarm row) =>
        [.. scenes.clearanceReward, .. scenes.hasExtraRewards ? row.extraRewards.Select(static extra => new ItemInfo { contentID = extra.field1, num = extra.field2 }) : []];

    /// <summary>To the bed that the player came from.</summary>
    static void Return(ZOR_Data_PVEStageFarm row)
    {
        Return(row.farmType == Relationships ? UITYPE.UI_PveFarmRestraintRelationship : UITYPE.NONE);
        if (row.farmType == Factions)
            UIManager.Instance.Open<UI_PveFarmCorporateFactions>(page => page.SetInitType((CountryType)row.stageCountry));
    }

    static void Return(UITYPE page)
    {
        if (UIManager.Instance.OpenUIWindow(UITYPE.UI_PveFarmMain) && page != UITYPE.NONE)
            UIManager.Instance.OpenUIWindow(page);
    }
}
