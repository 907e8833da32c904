using Client.Api;
using Client.Battle.Flow;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>A friend's team, which defends itself.</summary>
public sealed record FriendBattle(string Friend, int Level) : BattleRequest
{
    public Reserve Opponents { get; init; } = new([], [], false);
    public int TeamSkill { get; init; }

    public override BattlePlan? Plan()
    {
        if (Opponents.Heroes.FindAll(static hero => hero.contentID > 0) is not { Count: > 0 } team)
            return null;
        var request = OwnTeam.Saved(InitValueDefs.ArenaHeroQueueType);
        (request.levelB, request.teamBHeroSkillQueues, request.enableTeamBSkillQueue, request.superSkillB) = (Level, Opponents.Queue, Opponents.UsesQueue, TeamSkill);
        return new()
        {
            Title = LanguageManager.GetValue("Friend_Title"),
            Bouts = [() => new OwnFight(new(request, [team]))],
            Hud = new() { Speed = 3, IsAutomatic = true, CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true },
            Mention = outcome =>
            {
                AClientApis.OnSyncComboCount(outcome.Casts.Combos);
                AClientApis.OnFriendChallengeEnd(Friend, outcome.IsWon);
            },

            // The team of the arena fights here as well. Until that opens it is the adventure's, and one saved apart would no longer grow with it.
            Team = GameCommon.FunctionuiIsOpen(UITYPE.UI_PvpMain) ? new(ForMationType.Pvp) : null,
            Win = new() { Exp = null },
            Return = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_Friend),
        };
    }
}

/// <summary>Trouble that has shown up on the map.</summary>
public sealed record MapEventBattle(int Event, IReadOnlyList<ItemInfo> Rewards) : BattleRequest
{
    public override BattlePlan? Plan()
    {
        if (GameTables.Current.PVEWorldEvent.GetElement(Event) is not { } row)
            return null;
        var avatar = AClientApis.myAvatar!;
        var request = OwnTeam.Saved(InitValueDefs.PveHeroQueueType);
        return new()
        {
            StageId = row.id,
            Title = LanguageManager.GetValue(row.EventName),
            Bouts = [() => Enemies.Fight(request, Enemies.Waves(new Enemies.Wave(row.SceneOneBoosIds, row.SceneOneEnemyIds)))],
            Places = [row.BattleBackGroundID],
            Hud = new()
            {
                SpeedKey = $"pveSpeed{avatar.AvatarID}", AutoKey = $"pveSpeedautostate{avatar.AvatarID}", CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true,
            },
            Answer = UEvents.EndWorldEventEvent,
            Report = outcome => new CGEndWorldEventRequest { eventID = row.id, starCount = outcome.Grade },
            Mention = OwnTeam.MentionCombos,
            Team = new(ForMationType.MapEvent, row.id),
            Rewards = Rewards,
            Win = new() { Gold = null, Exp = row.SucExp, HeroExp = row.SucHeroExp, ShowsBonus = true },
            Return = UI_BuildingItem.OpenAdventure,
        };
    }
}

/// <summary>Whoever holds a cell of the grid.</summary>
public sealed record ExploreBattle(int Cell) : BattleRequest
{
    const int Lineup = 4;

    public override BattlePlan? Plan()
    {
        if (GameTables.Current.ExploreData.GetElement(Cell) is not { } row)
            return null;
        var avatar = AClientApis.myAvatar!;
        var request = OwnTeam.Saved(Lineup);
        return new()
        {
            StageId = row.ID,
            Title = LanguageManager.GetValue("Mist_Title"),
            Bouts = [() => Enemies.Fight(request, Enemies.Waves(new Enemies.Wave(row.SceneOneBoosIds, row.SceneOneEnemyIds)))],
            Places = [row.BattleBackGroundID],
            Hud = new()
            {
                SpeedKey = $"exploreGridSpeed{avatar.AvatarID}", AutoKey = $"exploreGridSpeedautostate{avatar.AvatarID}", Speed = 1,
                CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true,
            },
            Answer = UEvents.ExploreEndBattleEvent,
            Report = outcome => new CGExploreEndBattleRequest { exploreID = row.ID, bThrough = outcome.IsWon },
            Mention = outcome => FaceBookAnalyticsaManager.LogGridStage_AttemptEvent(row.ID, outcome.Report),
            Team = new(ForMationType.ExploreGridBattle, row.ID),
            Rewards = [.. row.dropItem.Select(static drop => new ItemInfo { contentID = drop.field1, num = drop.field2 })],
            LeaveHint = "Battle_LeaveIsle",
            Win = new() { Gold = null, Exp = null, HeroExp = row.SuccHeroExp, Remark = () => PageProgress(row) },
            Return = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_ExploreGrid),
        };
    }

    static string PageProgress(ZOR_Data_ExploreData cell)
    {
        var page = GameTables.Current.ExploreData.Where(other => other.y == cell.y).ToList();
        var passed = page.Count(static other => AClientApis.myAvatar?.OnGetExploreInfo(other.ID) is { isThrough: not 0 });
        var progress = GameCommon.Format("ExploreGrid_BattleInfo", cell.y, $"{GameCommon.Count(passed)}/{GameCommon.Count(page.Count)}");

        // The win that clears a page opens the next one.
        var next = cell.y + 1;
        return AClientApis.myAvatar?.ExploreCanEnterPage(next) == true && GameTables.Current.ExploreData.Any(other => other.y == next)
            ? $"{progress}  {GameCommon.Format("Explore_SuccessUnlock", next)}" : progress;
    }
}
