using Client.Api;
using Client.Battle.Flow;
using Client.Modules.Pvp;
using Client.Ui.Expedition;
using Client.Ui.Pve;
using Client.Ui.Pvp;
using Client.Ui.Social;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Battles that the server has decided.</summary>
static class Replays
{
    static readonly HudLook Watched = new() { Speed = 3, IsAutomatic = true, CanSkip = true, CanPause = false, ShowsDrops = true };
    static readonly WinLook OnlyRewards = new() { Gold = null, Exp = null };

    public static BattlePlan? Arena(SceneManager scenes)
    {
        var (kind, ofThree) = (scenes.pvpType, scenes.lastAutoDatas.Count > 1);
        var isNew = kind == PvpAutoFightType.Normal;
        if (Plan(scenes, "Arena_Title", Watched with { CanPause = !isNew, Header = Header(scenes), ShowsDrops = !ofThree }, () => ReturnToArena(kind)) is not { } plan)
            return null;

        // A fight of the past brings nothing, whoever has won it.
        return isNew ? plan with { Win = new() { Rank = () => PvpProcessors.Change(ofThree) }, Mention = _ => Mention(scenes.lastAutoDatas) } : plan with { Closing = static _ => UITYPE.UI_BattleCpmplete };
    }

    static void Mention(IReadOnlyList<GCPVPBattleResult> fights)
    {
        foreach (var fight in fights)
        {
            var hasWon = fight.winSide == (int)BATTLE_SIDE.A;
            var stars = fight.finalTeamA.Count(static hero => hero.lastHp < 1) switch { _ when !hasWon => 0, 0 => 3, 1 or 2 => 2, _ => 1 };
            FaceBookAnalyticsaManager.LogPVP_BattleEvent(GameCommon.GetPvpBrackeIndex(PvpProcessors.lastBraketLevel), PvpProcessors.ChallengeRank, hasWon, stars);
        }
    }

    static void ReturnToArena(PvpAutoFightType kind)
    {
        UIManager.Instance.Open<UI_PvpMain>(arena => arena.curShowType = kind switch
        {
            PvpAutoFightType.Report => PvpShowType.Log,
            PvpAutoFightType.TopVideos => PvpShowType.TopVideos,
            _ => PvpShowType.Challenge,
        });
        if (kind != PvpAutoFightType.Normal || !PvpProcessors.isEnterNewBracket)
            return;
        PvpProcessors.isEnterNewBracket = false;
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PVPAdvanced);
    }

    public static BattlePlan? RealTimeLog(SceneManager scenes) =>
        Plan(scenes, "Duel_Title", Watched with { Speed = 0, ShowsDrops = false, Header = Duel(scenes.realTimeLogAvatarInfo) }, static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_RealTimeBattle)) is { } plan
            ? plan with { Closing = static _ => UITYPE.UI_BattleCpmplete } : null;

    public static BattlePlan? Expedition(SceneManager scenes) => Plan(scenes, "Chart_Title", Watched, static () =>
    {
        if (GameCommon.FunctionuiIsOpen(UITYPE.UI_Expedition))
            UIManager.Instance.OpenUIWindow(UITYPE.UI_Expedition);
    }) is { } plan ? plan with { Win = OnlyRewards } : null;

    public static BattlePlan? ExploreDuel(SceneManager scenes)
    {
        var (cell, isNew) = (scenes.stageId, scenes.pvpType == PvpAutoFightType.Normal);
        return Plan(scenes, "Mist_Title", Watched, () =>
        {
            UIManager.Instance.Push(UITYPE.UI_ExploreGrid);
            UIManager.Instance.Open<UI_ExoloreGridChallengeMode>(holders => holders.SetData(cell));
        }) is { } plan ? plan with { Win = OnlyRewards, Closing = isNew ? plan.Closing : static _ => UITYPE.UI_BattleCpmplete } : null;
    }

    public static BattlePlan? Guild(SceneManager scenes) =>
        Plan(scenes, "Guild_Challenge", Watched with { Speed = 2, CanSkip = false, CanPause = true }, static () => UIManager.Instance.Open<UI_TradeUnionProcessors>(static hall => hall.OnClickChallengeEvent()), scenes.GuildSide) is { } plan
            ? plan with { Win = OnlyRewards } : null;

    public static BattlePlan? GuildLevel(SceneManager scenes) =>
        Plan(scenes, GameTables.Current.GuildPVEStage.GetElement(scenes.stageId)?.Name ?? "Guild_Title", Watched with { Speed = 2, CanPause = true }, static () =>
        {
            UIManager.Instance.Push(UITYPE.UI_TradeUnion);
            UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage, -1, -1, StageType.Explore));
        }) is { } plan
            ? plan with
            {
                Win = OnlyRewards, Rewards = [new() { contentID = InitValueDefs.ID_GuildGold, num = InitValueDefs.GuildEnterLevelCoins }],
                Closing = static isVictory => isVictory ? UITYPE.UI_BattleWin : UITYPE.UI_BattleCpmplete,
                Mention = outcome => FaceBookAnalyticsaManager.LogGuild_RaidEvent(AClientApis.myAvatar!.CurGuildID, plan.StageId, 1, outcome.IsWon),
            }
            : null;

    /// <param name="title">Key of what the fight is called.</param>
    /// <param name="side">The player's, where he has not fought himself.</param>
    static BattlePlan? Plan(SceneManager scenes, string title, HudLook look, Action back, BATTLE_SIDE? side = null)
    {
        if (scenes.lastAutoDatas is not { Count: > 0 } results)
            return null;
        var own = side ?? results[0].OwnSide();
        return new()
        {
            StageId = scenes.stageId,
            Title = LanguageManager.GetValue(title),
            Bouts = [.. results.Select(static result => (Func<Fight>)(() => new ReplayFight(result)))],
            Places = [.. results.Select(static result => result.sceneID)],
            Hud = look with { OwnSide = own },
            IsVictory = outcome => outcome.Winner == own,

            // Of a match only the last fight counts.
            Grade = results.Count > 1 ? static _ => 3 : own == BATTLE_SIDE.B ? static outcome => StarConditions.ByFallen(outcome with { Fallen = outcome.Beaten }) : StarConditions.ByFallen,
            Rewards = scenes.clearanceReward,
            Return = back,
        };
    }

    static MatchHeader? Duel(List<AvatarInfo> players) => players is [var a, var b] ? new(Player(a), Player(b)) : null;

    static MatchPlayer Player(AvatarInfo player) => new(player.nickName, player.level, player.headImage, player.headImageBorder);

    /// <summary>Only matches of several fights name both players.</summary>
    static MatchHeader? Header(SceneManager scenes)
    {
        if (scenes.lastAutoDatas is not [var first, _, ..] fights || AClientApis.myAvatar is not { } avatar)
            return null;
        var own = new MatchPlayer(avatar.AvatarName, avatar.Level, avatar.HeadImage, avatar.HeadImageBorder);
        var other = new MatchPlayer(scenes.targetName, scenes.targetlevel, scenes.targetheadImage, scenes.targetheadImageBorder);
        return first.OwnSide() == BATTLE_SIDE.B ? new(other, own, fights.Count) : new(own, other, fights.Count);
    }
}
