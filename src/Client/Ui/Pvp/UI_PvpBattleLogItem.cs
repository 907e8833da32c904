using Client.Api;
using Client.Battle.Results;
using Client.Modules.Pvp;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>A fight of the player's: against whom, how it went, and the way to another.</summary>
public sealed partial class UI_PvpBattleLogItem : LayoutScript
{
    const int AllStars = 3;

    ThreeTeams? teams;

    static string Me => AClientApis.myAvatar!.AvatarID;

    public void SetData(PktAreneLog? log)
    {
        if (log is not { attacker: { } attacker, target: { } target })
            return;
        var wasAttacked = target.avatarID == Me;
        var other = wasAttacked ? attacker : target;
        var (otherFallen, ownFallen) = wasAttacked ? (log.attackerDeadHeroes, log.targetDeadHeroes) : (log.targetDeadHeroes, log.attackerDeadHeroes);

        // When time was up, or a summoned creature was the last to stand, the fallen do not tell.
        var isWon = log.result?.winSide == (int)BATTLE_SIDE.A != wasAttacked;

        // Whoever is challenged again comes with the team of today.
        Show(Rival.Of(other) with { Teams = [] }, PvpBattleType.OneBattle, isWon ? Stars(ownFallen.Count) : 0);
        resultText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, other.lDefenceHeroes, otherFallen));
        winRateText.Text = wasAttacked ? TeamCards.WinRate(log.myLose, log.myWin) : TeamCards.WinRate(log.myWin, log.myLose);
        battleButton.Clicked = () => PvpProcessors.Watch(log.logID, PvpAutoFightType.Report);
    }

    public void SetData(Arena3V3LogCell? log)
    {
        if (log is not { attacker: { } attacker, target: { } target })
            return;
        var hasAttacked = attacker.avatarID == Me;
        var (own, other) = hasAttacked ? (attacker, target) : (target, attacker);
        Show(new(other.avatarID, other.rank, other.avatarName, other.level, other.headImage, other.headImageBorder), PvpBattleType.ThreeBattle, log.attackerWin == hasAttacked ? AllStars : 0);
        teams ??= threeHeroGroup.New();
        teams.RestoreTeamHero();
        resultText.Text = GameCommon.Count(teams.Cards.Index().Sum(team => TeamCards.Show(team.Item, other.status.ElementAtOrDefault(team.Index)?.cells ?? [])));
        battleButton.Clicked = () => UIManager.Instance.Open<UI_BattleSettlemnt>(sheet => sheet.ShowData(own, other));
    }

    /// <summary>Stars of a won fight, by how many of the winners have fallen.</summary>
    internal static int Stars(int fallen) => fallen switch { 0 => AllStars, 1 or 2 => 2, _ => 1 };

    void Show(Rival other, PvpBattleType type, int won)
    {
        var isTrio = type == PvpBattleType.ThreeBattle;
        GameCommon.ShowStars(stars, won);
        (victoryImage.Node.Active, defeatImage.Node.Active) = (won > 0, won == 0);
        (enemyHeroGroup.Node.Active, winRate.Active) = (!isTrio, !isTrio);
        teams?.Node.Active = isTrio;

        // Of three fights only the figures are kept.
        GameCommon.SetSprite(battleMark, isTrio ? "icons/quest" : "ui/replay");
        rankingText.Text = isTrio ? GameCommon.Count(other.Rank) : UI_PvpPlayerItem.RankText(other.Bracket, other.Rank);
        heroItem.SetData(other.Head, 1, other.Level, other.Name, 1, other.Frame);
        searchButton.Clicked = () => ArenaChallenge.Start(other, type);
    }
}

/// <summary>One of the best fights of a bracket, told from the winner's side.</summary>
public sealed partial class UI_PvpTopVideosItem : LayoutScript
{
    public void SetData(PktAreneLog? log)
    {
        if (log is not { attacker: { } attacker, target: { } target })
            return;
        var hasAttackerWon = log.result?.winSide == (int)BATTLE_SIDE.A;
        var (winner, fallen) = hasAttackerWon ? (attacker, log.attackerDeadHeroes) : (target, log.targetDeadHeroes);
        var won = fallen.Count >= winner.lDefenceHeroes.Count ? 0 : UI_PvpBattleLogItem.Stars(fallen.Count);
        GameCommon.ShowStars(stars, won);
        rankingText.Text = UI_PvpPlayerItem.RankText((EBracket)winner.bracket, winner.rank);
        heroItem.SetData(winner.headImage, 1, winner.level, winner.avatarName, 1, winner.headImageBorder);
        resultText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, winner.lDefenceHeroes, fallen));
        winRateText.Text = hasAttackerWon ? TeamCards.WinRate(log.myWin, log.myLose) : TeamCards.WinRate(log.myLose, log.myWin);
        battleButton.Clicked = () => PvpProcessors.Watch(log.logID, PvpAutoFightType.TopVideos);
    }
}
