using Client.Api;
using Client.Battle.Flow;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>What a farm or a training ground has promised to those who were let in.</summary>
public abstract record FarmRequest : BattleRequest
{
    public IReadOnlyList<ItemInfo> Finds { get; init; } = [];
    public bool HasExtraRewards { get; init; }

    protected static void ReturnTo(UITYPE page)
    {
        if (UIManager.Instance.OpenUIWindow(UITYPE.UI_PveFarmMain) && page != UITYPE.NONE)
            UIManager.Instance.OpenUIWindow(page);
    }
}

/// <summary>A bed of the farms, which are open on some weekdays.</summary>
public sealed record FarmBattle(int Farm, ChosenTeam Team) : FarmRequest
{
    const int Factions = 1, Relationships = 2;

    public override BattlePlan? Plan()
    {
        if (GameTables.Current.PVEStageFarm.GetElement(Farm) is not { } row)
            return null;
        var avatar = AClientApis.myAvatar!;
        var admitted = row.farmType == Factions ? row.allowType : [];
        var request = OwnTeam.Chosen(Team, hero => admitted.Length == 0 || admitted.Contains((int)hero.countryType) ? 100 : 100 - row.Debuff);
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
            Answer = UEvents.EndFarmEvent,
            Report = outcome => new CGEndFarmRequest { farmID = row.id, star = OwnTeam.BestGrade(row.id, outcome), heroes = [.. Team.Heroes] },
            Mention = OwnTeam.MentionCombos,
            Team = new(ForMationType.PveFarm, row.id),
            Rewards = [.. Finds, .. HasExtraRewards ? row.extraRewards.Select(static extra => new ItemInfo { contentID = extra.field1, num = extra.field2 }) : []],
            Win = new() { Exp = row.SucExp, HeroExp = row.SucHeroExp, ShowsStars = true },
            Return = () => Return(row),
        };
    }

    /// <summary>To the bed that the player came from.</summary>
    static void Return(ZOR_Data_PVEStageFarm row)
    {
        ReturnTo(row.farmType == Relationships ? UITYPE.UI_PveFarmRestraintRelationship : UITYPE.NONE);
        if (row.farmType == Factions)
            UIManager.Instance.Open<UI_PveFarmCorporateFactions>(page => page.SetInitType((CountryType)row.stageCountry));
    }
}

/// <summary>
/// A training ground, where several teams hold out as long as they can. Every enemy who falls is worth something, so even a lost
/// training can have been a good one.
/// </summary>
public sealed record TrainingGroundBattle(int Ground, IReadOnlyList<ChosenTeam> Teams) : FarmRequest
{
    public override BattlePlan? Plan()
    {
        if (GameTables.Current.PVEStageFarmEndless.GetElement(Ground) is not { } row || TrainingGrounds.Waves(row) is not { Count: > 0 } waves)
            return null;
        var request = OwnTeam.Chosen(Teams[0]);
        var reserves = Teams.Skip(1).Select(static team => new Reserve(OwnTeam.Heroes(team.Heroes), team.Skills, team.UsesQueue)).Where(static team => team.Heroes.Count > 0).ToList();
        var heroes = Teams.SelectMany(static team => team.Heroes).Distinct().ToList();
        var bonus = AClientApis.myAvatar?.MultiGold ?? 0;
        return new()
        {
            StageId = row.id,
            Title = LanguageManager.GetValue("Farm_3"),
            Bouts = [() => Enemies.Fight(request, [.. waves.Select(static wave => new Enemies.Wave(wave.Bosses, wave.Enemies))], setup => setup with { Reserves = reserves })],
            Places = row.sceneIDs,
            Hud = new() { Speed = 4, IsAutomatic = true, ShowsPace = true, ShowsDrops = true },
            Bounties = [.. waves.Select(wave => ACommonUtils.Raise(HasExtraRewards ? wave.Coins * Math.Max(row.DailyBoostMultipler, 1) : wave.Coins, bonus))],
            IsVictory = static outcome => outcome.IsWon || outcome.Wave > 0,
            Answer = UEvents.EndFarmEvent,
            Report = outcome =>
            {
                var (cleared, fallen) = Progress(outcome, waves.Count);
                return new CGEndFarmRequest { farmID = row.id, star = OwnTeam.BestGrade(row.id, outcome), monsterKilledInLastScene = fallen, monsterKilledGroup = cleared, heroes = heroes };
            },
            Mention = OwnTeam.MentionCombos,
            Team = new(ForMationType.PveTrainingGround, row.id),
            PaysWaves = true,
            Earnings = outcome =>
            {
                var (cleared, fallen) = Progress(outcome, waves.Count);
                return [new() { contentID = InitValueDefs.ID_GOLD, num = ACommonUtils.Raise(TrainingGrounds.Coins(row, cleared, fallen, HasExtraRewards), bonus) }];
            },
            Win = new() { Exp = row.SucExp, HeroExp = row.SucHeroExp, ShowsBonus = true },
            Return = static () => ReturnTo(UITYPE.UI_PveFarmTrainingGround),
        };
    }

    /// <summary>Waves of which nobody is left, and who fell in the one after them.</summary>
    static (int Cleared, int Fallen) Progress(Outcome outcome, int waves) =>
        outcome.IsWon ? (waves, 0) : (outcome.Wave, outcome.Beaten);
}
