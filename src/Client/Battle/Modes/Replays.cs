using Client.Api;
using Client.Battle.Flow;
using Client.Modules.Pvp;
using Client.Ui.Expedition;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Client.Ui.Pvp;
using Client.Ui.Social;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>A battle that the server has decided, fight by fight.</summary>
public abstract record Replay(IReadOnlyList<GCPVPBattleResult> Fights) : BattleRequest
{
    protected static readonly HudLook Watched = new() { Speed = 3, IsAutomatic = true, CanSkip = true, CanPause = false, ShowsDrops = true };
    protected static readonly WinLook OnlyRewards = new() { Gold = null, Exp = null };

    public IReadOnlyList<ItemInfo> Rewards { get; init; } = [];

    /// <param name="title">Key of what the fight is called.</param>
    /// <param name="side">The player's, where he has not fought himself.</param>
    protected BattlePlan Plan(string title, HudLook look, Action back, BATTLE_SIDE? side = null)
    {
        var own = side ?? Fights[0].OwnSide();
        return new()
        {
            Title = LanguageManager.GetValue(title),
            Bouts = [.. Fights.Select(static fight => (Func<Fight>)(() => new ReplayFight(fight)))],
            Places = [.. Fights.Select(static fight => fight.sceneID)],
            Hud = look with { OwnSide = own },
            IsVictory = outcome => outcome.Winner == own,

            // Of a match only the last fight counts.
            Grade = Fights.Count > 1 ? static _ => 3 : own == BATTLE_SIDE.B ? static outcome => StarConditions.ByFallen(outcome with { Fallen = outcome.Beaten }) : StarConditions.ByFallen,
            Rewards = Rewards,
            Return = back,
        };
    }
}

/// <summary>A challenge of the arena, of one team or three, or one of the past.</summary>
/// <param name="Opponent">Only matches of several fights name both players.</param>
public sealed record ArenaReplay(IReadOnlyList<GCPVPBattleResult> Fights, PvpAutoFightType Kind, MatchPlayer? Opponent = null) : Replay(Fights)
{
    public override BattlePlan Plan()
    {
        var (isNew, ofThree) = (Kind == PvpAutoFightType.Normal, Fights.Count > 1);
        var plan = Plan("Arena_Title", Watched with { CanPause = !isNew, Header = Header, ShowsDrops = !ofThree }, ReturnToArena);

        // A fight of the past brings nothing, whoever has won it.
        return isNew
            ? plan with { Win = OnlyRewards with { Rank = () => PvpProcessors.Change(ofThree) }, Mention = _ => Mention(), Team = new(ofThree ? ForMationType.Pvp3V3 : ForMationType.Pvp) }
            : plan with { Closing = static _ => UITYPE.UI_BattleCpmplete };
    }

    MatchHeader? Header
    {
        get
        {
            if (Opponent is null || AClientApis.myAvatar is not { } avatar)
                return null;
            var own = new MatchPlayer(avatar.AvatarName, avatar.Level, avatar.HeadImage, avatar.HeadImageBorder);
            return Fights[0].OwnSide() == BATTLE_SIDE.B ? new(Opponent, own, Fights.Count) : new(own, Opponent, Fights.Count);
        }
    }

    void Mention()
    {
        foreach (var fight in Fights)
        {
            var hasWon = fight.winSide == (int)BATTLE_SIDE.A;
            var stars = hasWon ? UI_PvpBattleLogItem.Stars(fight.finalTeamA.Count(static hero => hero.lastHp < 1)) : 0;
            FaceBookAnalyticsaManager.LogPVP_BattleEvent(GameCommon.GetPvpBrackeIndex(PvpProcessors.lastBraketLevel), PvpProcessors.ChallengeRank, hasWon, stars);
        }
    }

    void ReturnToArena()
    {
        UIManager.Instance.Open<UI_PvpMain>(arena => arena.curShowType = Kind switch
        {
            PvpAutoFightType.Report => PvpShowType.Log,
            PvpAutoFightType.TopVideos => PvpShowType.TopVideos,
            _ => PvpShowType.Challenge,
        });
        if (Kind != PvpAutoFightType.Normal || !PvpProcessors.isEnterNewBracket)
            return;
        PvpProcessors.isEnterNewBracket = false;
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PVPAdvanced);
    }
}

/// <summary>A live duel of the past.</summary>
public sealed record LiveDuelReplay(GCPVPBattleResult Duel, List<AvatarInfo> Players) : Replay([Duel])
{
    public override BattlePlan Plan() =>
        Plan("Duel_Title", Watched with { Speed = 0, ShowsDrops = false, Header = Players is [var a, var b] ? new(Player(a), Player(b)) : null }, static () => UIManager.Instance.Open<UI_RealTimeBattle>(static lobby => lobby.topVideosToggle.IsOn = true)) with
        {
            Closing = static _ => UITYPE.UI_BattleCpmplete,
        };

    static MatchPlayer Player(AvatarInfo player) => new(player.nickName, player.level, player.headImage, player.headImageBorder);
}

/// <summary>A fight of the expedition.</summary>
public sealed record ExpeditionReplay(GCPVPBattleResult Fight) : Replay([Fight])
{
    public override BattlePlan Plan() => Plan("Chart_Title", Watched, static () =>
    {
        if (GameCommon.FunctionuiIsOpen(UITYPE.UI_Expedition))
            UIManager.Instance.OpenUIWindow(UITYPE.UI_Expedition);
    }) with { Win = OnlyRewards };
}

/// <summary>A fight for a place in a cell of the grid.</summary>
/// <param name="Place">The player's after the fight; below 1 for none.</param>
public sealed record ExploreReplay(int Cell, GCPVPBattleResult Fight, int Place, bool IsNew) : Replay([Fight])
{
    public override BattlePlan Plan()
    {
        var plan = Plan("Mist_Title", Watched, () =>
        {
            UIManager.Instance.Push(UITYPE.UI_ExploreGrid);
            UIManager.Instance.Open<UI_ExoloreGridChallengeMode>(holders =>
            {
                holders.SetData(Cell);
                holders.battleLogToggle.IsOn = !IsNew;
            });
        });
        return plan with { Win = OnlyRewards with { Remark = () => Place > 0 ? GameCommon.Format("Mist_Place", Place) : "" }, Closing = IsNew ? plan.Closing : static _ => UITYPE.UI_BattleCpmplete };
    }
}

/// <summary>One fight of a duel between two guilds, which others may have fought.</summary>
/// <param name="Own">The side of the player's guild.</param>
/// <param name="ShowOthers">Shows the duel's other fights again, in the hall.</param>
public sealed record GuildDuelReplay(GCPVPBattleResult Fight, BATTLE_SIDE Own, Action ShowOthers) : Replay([Fight])
{
    public override BattlePlan Plan() => Plan("Guild_Challenge", Watched with { Speed = 2, CanSkip = false, CanPause = true }, () =>
    {
        UIManager.Instance.Open<UI_TradeUnionProcessors>(static hall => hall.OnClickChallengeEvent());
        if (AClientApis.myAvatar is { IsInGuild: true })
            ShowOthers();
        else
            GameCommon.Refuse("Guild_SentAway");
    }, Own) with { Win = OnlyRewards };
}

/// <summary>A fight for the guild's voyage.</summary>
public sealed record GuildStageReplay(int Stage) : Replay([])
{
    public override BattlePlan Plan() => Plan(GameTables.Current.GuildPVEStage.GetElement(Stage)?.Name ?? "Guild_Title", Watched with { Speed = 2, CanPause = true }, static () =>
    {
        UIManager.Instance.Push(UITYPE.UI_TradeUnion);
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage));
    }) with
    {
        Win = OnlyRewards, Rewards = [new() { contentID = InitValueDefs.ID_GuildGold, num = InitValueDefs.GuildEnterLevelCoins }],
        Closing = static isVictory => isVictory ? UITYPE.UI_BattleWin : UITYPE.UI_BattleCpmplete,
        Mention = outcome => FaceBookAnalyticsaManager.LogGuild_RaidEvent(AClientApis.myAvatar!.CurGuildID, Stage, 1, outcome.IsWon),
    };
}
