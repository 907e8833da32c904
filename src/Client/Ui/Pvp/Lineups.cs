using Shared.Net.Packets;

namespace Client.Ui.Pvp;

static class Lineups
{
    /// <summary>Shows a team on cards that stand side by side; empty places leave no gap.</summary>
    public static void Show(this HeroItem[] cards, IEnumerable<HeroInfo> team)
    {
        var heroes = team.Where(static hero => hero.contentID > 0).ToList();
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].Node.Active = i < heroes.Count;
            if (i < heroes.Count)
                cards[i].SetData(heroes[i]);
        }
    }
}
