/*
 * Shows a recorded live duel from the winner's side and plays it again on a tap. SetData keeps the
 * record in arenaInfo, from which EnterPvpBattle builds the replay.
 */
using Client.Battle.Modes;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>A live duel that can be seen again: who has won it, and with whom.</summary>
public sealed partial class UI_RealTimeTopVideosItem : LayoutScript
{
    RealtimeLogCell? arenaInfo;

    protected override void Created() => battleButton.Clicked = EnterPvpBattle;

    public void SetData(RealtimeLogCell? _info)
    {
        // An entry without a result leaves the row untouched.
        if (_info?.battleResult is not { } result)
            return;
        arenaInfo = _info;
        // Place 0 of infos goes with side A and place 1 with side B. A missing player gives null,
        // and the head is then not set.
        var (team, final, winner) = result.winSide == (int)BATTLE_SIDE.A
            ? (result.heroAInit, result.finalTeamA, _info.infos.ElementAtOrDefault(0)) : (result.heroBInit, result.finalTeamB, _info.infos.ElementAtOrDefault(1));
        if (winner is not null)
            heroItem.SetData(winner.headImage, 1, winner.level, winner.nickName, 1, winner.headImageBorder);

        // Health below 1 counts as fallen. If the whole team fell, the row shows 0 stars without
        // asking Stars.
        var fallen = final.Where(static hero => hero.lastHp < 1).Select(static hero => hero.contentID).ToHashSet();
        GameCommon.ShowStars(stars, fallen.Count >= team.Count ? 0 : UI_PvpBattleLogItem.Stars(fallen.Count));
        winRate.Active = false;
        resultText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, team, fallen));
    }

    void EnterPvpBattle()
    {
        if (arenaInfo is { battleResult: { } result, infos: var players })
            SceneManager.Instance.StartBattle(new LiveDuelReplay(result, players));
    }
}
