using System.Globalization;
using Client.Battle.Flow;
using Engine.Ui.Layouts;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>Two players with their portraits, the rounds that each has won, and the time left.</summary>
public sealed partial class DuelHeader : LayoutScript
{
    static readonly string[] Captions = ["BattleSceneTips_One", "BattleSceneTips_Two", "BattleSceneTips_Three"];

    /// <summary>What a fight of a match is called, by its number from 0; later ones than the third have no name.</summary>
    public static string Caption(int round) => LanguageManager.GetValue(Captions.ElementAtOrDefault(round));

    int seconds;

    public void Show(MatchHeader match, BATTLE_SIDE own)
    {
        seconds = -1;
        sideA.Show(match.A, own == BATTLE_SIDE.A);
        sideB.Show(match.B, own == BATTLE_SIDE.B);
    }

    /// <param name="round">From 0; later ones than the third keep its caption.</param>
    public void ShowScore(int wonByA, int wonByB, int round)
    {
        battleResultText.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Max(wonByA, 0)}:{Math.Max(wonByB, 0)}");
        if (Caption(round) is { Length: > 0 } caption)
            battleResultGameText.Text = caption;
    }

    public void Refresh(Fight fight, float lifeA, float lifeB)
    {
        (sideA.life.FillAmount, sideB.life.FillAmount) = (lifeA, lifeB);
        if (seconds == (int)Math.Max(fight.TimeLeft, 0))
            return;
        seconds = (int)Math.Max(fight.TimeLeft, 0);
        realTimeBattleTimeText.Text = GameCommon.GetTimeString(seconds);
    }
}

/// <summary>One of two players who meet.</summary>
public sealed partial class Duelist : LayoutScript
{
    /// <param name="isOwn">The player's own side, with the colour of his heroes.</param>
    public void Show(MatchPlayer player, bool isOwn)
    {
        GameCommon.SetSprite(life, isOwn ? "ui/life-own" : "ui/life-foe");
        playerName.Text = player.Name;
        serverName.Text = player.Server;
        levelText.Text = GameCommon.Count(player.Level);
        GameCommon.SetPlayerHead(headImage, player.Portrait);
        GameCommon.SetPlayerHeadFrame(headFrameImage, player.Frame);
        SetNetState(isOffline: false);
    }

    public void SetNetState(bool isOffline) => brokenNet.Node.Active = isOffline;
}
