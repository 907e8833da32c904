/*
 * Fills one row of the duel ranking, either whole from a RankInfo or, through RefreshMyBattleHero,
 * only its team and strength.
 */
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>A place among the duellists.</summary>
public sealed partial class UI_RealTimeRankItem : LayoutScript
{
    public void SetData(RankInfo _info)
    {
        rankingText.Text = GameCommon.Count(_info.rank);
        heroItem.SetData(_info.headImage, 1, _info.level, _info.avatarName, 1, _info.headImageBorder);
        battleValueText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, _info.lHeroes));
    }

    /// <summary>
    /// Here the strength comes from the caller and the number that TeamCards.Show returns is
    /// dropped, unlike in SetData.
    /// </summary>
    public void RefreshMyBattleHero(IEnumerable<HeroInfoData> _info, int _battlevalue)
    {
        TeamCards.Show(oneHeroItem, _info);
        battleValueText.Text = GameCommon.Count(_battlevalue);
    }
}
