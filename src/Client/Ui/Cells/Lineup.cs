using Client.Modules;
using Shared.Net.Packets;

namespace Client.Ui.Cells;

/// <summary>A team as a row of cards; the ones that are left over are hidden.</summary>
static class Lineup
{
    public static void Show(this HeroItem[] cards, IReadOnlyList<HeroInfo> heroes) => Show(cards, heroes, static (card, hero) => card.SetData(hero));

    public static void Show(this HeroItem[] cards, IReadOnlyList<HeroInfoData> heroes) => Show(cards, heroes, static (card, hero) => card.SetData(hero));

    static void Show<T>(HeroItem[] cards, IReadOnlyList<T> heroes, Action<HeroItem, T> fill)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].Node.Parent!.Active = i < heroes.Count;
            if (i < heroes.Count)
                fill(cards[i], heroes[i]);
        }
    }
}
