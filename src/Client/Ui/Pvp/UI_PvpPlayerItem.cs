using System.Globalization;
using Client.Api;
using Client.Ui.Formation;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>A row of the arena: somebody to challenge, or the player with the team that defends the place.</summary>
public sealed partial class UI_PvpPlayerItem : LayoutScript
{
    const string OwnBack = "Game/UIAtlas/CommonImage/bg_player_orange_3gong", OtherBack = "Game/UIAtlas/CommonImage/bg_player_blue_3gong";

    ThreeTeams? teams;
    Rival? rival;
    PvpBattleType pvpbattleType = PvpBattleType.OneBattle;

    public bool isMyInfo => rival is null;

    ThreeTeams Teams => teams ??= threeHeroGroup.New();

    protected override void Created()
    {
        battleButton.Clicked = EnterPvpBattle;
        battleSetUp.Clicked = SetTeamForMation;
    }

    /// <summary>The player's own row.</summary>
    public void SetMyData(PvpBattleType type)
    {
        var avatar = AClientApis.myAvatar!;
        (rival, pvpbattleType) = (null, type);
        ShowKind(OwnBack);
        rankingText.Text = type == PvpBattleType.ThreeBattle ? GameCommon.Count(avatar.Arena3V3Rank) : RankText(avatar.Bracket, avatar.BracketRank);
        heroItem.SetData(avatar.HeadImage, 1, avatar.Level, avatar.AvatarName, 1, avatar.HeadImageBorder);
        var strength = type == PvpBattleType.ThreeBattle
            ? FormationModes.Of(ForMationType.Pvp3V3).Queues(new(ForMationType.Pvp3V3)).Zip(Teams.Cards).Sum(static team => TeamCards.Show(team.Second, TeamCards.Own(team.First)))
            : TeamCards.Show(oneHeroItem, TeamCards.Own(InitValueDefs.ArenaHeroQueueType));
        battleValueText.Text = GameCommon.Count(strength);

        // The button calls for a team while there is none.
        battleSetUp.Node.Get<Drift>()!.Enabled = strength == 0;
        battleSetUp.Node.Scale = Vector3.One;
    }

    internal void SetData(Rival rival, PvpBattleType type)
    {
        (this.rival, pvpbattleType) = (rival, type);
        ShowKind(OtherBack);
        heroItem.SetData(rival.Head, 1, rival.Level, rival.Name, 1, rival.Frame);
        if (type == PvpBattleType.ThreeBattle)
        {
            rankingText.Text = GameCommon.Count(rival.Rank);
            battleValueText.Text = GameCommon.Count(Teams.Cards.Zip(rival.Teams).Sum(static team => TeamCards.Show(team.First, team.Second)));
            return;
        }

        var isGuard = rival is { Rank: 1, Bracket: not EBracket.SaWW10000 };
        pvpShadowImage.Node.Active = isGuard;
        rankingText.Text = isGuard ? "" : RankText(rival.Bracket, rival.Rank);
        battleValueText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, rival.Teams[0]));
        winRateText.Text = TeamCards.WinRate(rival.Score.Won, rival.Score.Lost);
        defences.Node.Active = rival.IsGuard;
        if (rival.IsGuard)
            baracketDefendText.Text = GameCommon.Format("PvpBracketDefendNumber", rival.Defences, GameTables.Current.BracketDefendReward.FirstOrDefault(row => row.Bracket == (int)rival.Bracket)?.TimesDefend ?? 0);
    }

    /// <summary>Comes from somewhere else to its place in the list.</summary>
    internal void Come(Vector2 from, float seconds, float delay)
    {
        Stage.Tweens.Kill(body);
        body.Position = new(from, 0);
        body.MoveTo(Vector3.Zero, seconds).Delayed(delay);
    }

    /// <summary>The guard of a bracket stands on its first rank, but does not count.</summary>
    internal static string RankText(EBracket bracket, int rank) => (bracket == EBracket.SaWW10000 ? rank : Math.Max(rank - 1, 1)).ToString(CultureInfo.InvariantCulture);

    void ShowKind(string back)
    {
        var isTrio = pvpbattleType == PvpBattleType.ThreeBattle;
        GameCommon.SetSprite(backImage, back);
        (battleButton.Node.Active, battleSetUp.Node.Active) = (!isMyInfo, isMyInfo);
        (pvpShadowImage.Node.Active, defences.Node.Active) = (false, false);
        (headGrop.Node.Active, winRate.Active) = (!isTrio, !isTrio && !isMyInfo);
        if (isTrio)
            Teams.RestoreTeamHero();
        teams?.Node.Active = isTrio;
    }

    void EnterPvpBattle()
    {
        if (rival is not null)
            ArenaChallenge.Start(rival, pvpbattleType);
    }

    void SetTeamForMation()
    {
        if (isMyInfo && !ArenaChallenge.IsHeld)
            ArenaChallenge.SetTeam(pvpbattleType);
    }
}
