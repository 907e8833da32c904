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
        oneHeroItem.Show(_info.lHeroes);
        battleValueText.Text = GameCommon.Count(_info.lHeroes.Sum(static hero => (long)hero.fightPower));
    }

    public void RefreshMyBattleHero(IReadOnlyList<HeroInfoData> _info, int _battlevalue)
    {
        for (var i = 0; i < oneHeroItem.Length; i++)
        {
            oneHeroItem[i].Node.Active = i < _info.Count;
            if (i < _info.Count)
                oneHeroItem[i].SetData(_info[i]);
        }

        battleValueText.Text = GameCommon.Count(_battlevalue);
    }
}
