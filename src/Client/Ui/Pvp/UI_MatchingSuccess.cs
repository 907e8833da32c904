using Client.Battle.Modes;
using Client.Modules;
using Engine.Motion;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>Two players meet: who they are and whom they send. Then their fight begins.</summary>
[Panel(UITYPE.UI_MatchingSuccess, "Game/UI/RealTimeBattle/UI_MatchingSuccess", Back = 2)]
public sealed partial class UI_MatchingSuccess : UIBase
{
    const float BeforeStrike = 3.6f, WhenLate = 0.8f, BeforeFight = 0.4f;

    public void SetData(GCPVPBattleResult? result)
    {
        if (result is not null)
            Run(RefreshData(result));
    }

    IEnumerator<Wait> RefreshData(GCPVPBattleResult result)
    {
        var duel = DataManager.Instance.duelData;
        DuelHead.Show(
            new(playerAHeadImage, playerAHeadFrameImage, playerAlevelText, playerANameText), new(playerBHeadImage, playerBHeadFrameImage, playerBlevelText, playerBNameText),
            duel.OwnSide, duel.Opponent);
        var leaders = new[] { Show(heroSideA, leaderA, result.heroAInit), Show(heroSideB, leaderB, result.heroBInit) };
        SoundManager.Instance.PlaySE("Game/Sound/BattleSE/heavy");

        // Whoever comes back to a fight under way has missed enough of it.
        yield return Wait.Seconds(duel.Bout?.Waiting > 0 ? WhenLate : BeforeStrike);
        foreach (var leader in leaders)
            leader.Figure.Play("attack1", loops: false);
        yield return Wait.Seconds(BeforeFight);
        if (duel.Bout is { } bout)
            SceneManager.Instance.StartBattle(new LiveDuel(bout, duel.Opponent!));
        else
            CloseUI(); // the match is over already
    }

    static FigurePlace Show(HeroPlace[] cards, Engine.Drawing.Figures.Figure leader, List<HeroInfo> team)
    {
        var heroes = team.FindAll(static hero => hero.contentID > 0);
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].Node.Active = i < heroes.Count;
            if (i < heroes.Count)
                cards[i].heroItem.SetData(heroes[i]);
        }

        var place = leader.Node.GetOrAdd<FigurePlace>();
        place.Show(heroes.FirstOrDefault()?.contentID ?? 0, heroes.FirstOrDefault()?.skinID ?? 0);
        return place;
    }
}
