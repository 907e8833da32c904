using System.Globalization;
using Client.Modules;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>Rows of small hero cards, as all lists of players have them.</summary>
static class TeamCards
{
    /// <param name="fallen">Heroes who did not see the end of a fight.</param>
    /// <returns>The strength of everybody shown.</returns>
    public static int Show(IReadOnlyList<HeroItem> cards, IEnumerable<HeroInfo?> heroes, IReadOnlyCollection<int>? fallen = null) => Show(cards, heroes.OfType<HeroInfo>(), (card, hero) =>
    {
        card.SetData(hero);
        Shade(card, fallen?.Contains(hero.contentID) == true);
        return hero.fightPower;
    });

    public static int Show(IReadOnlyList<HeroItem> cards, IEnumerable<HeroInfoData> heroes) => Show(cards, heroes, static (card, hero) =>
    {
        card.SetData(hero);
        return hero.heroBattleValue;
    });

    public static int Show(IReadOnlyList<HeroItem> cards, IEnumerable<BattleStatusCell> heroes) => Show(cards, heroes, static (card, hero) =>
    {
        card.SetData(hero.heroID, hero.level, hero.quality, hero.star, hero.skinID);
        Shade(card, hero.lastHp < 1);
        return hero.power;
    });

    /// <summary>The player's own line-up.</summary>
    public static IEnumerable<HeroInfoData> Own(int queue)
    {
        var owned = DataManager.Instance.heroTeamData.havaHeroList;
        return Api.AClientApis.myAvatar!.OnGetHeroQueue(queue).Select(owned.GetValueOrDefault).OfType<HeroInfoData>();
    }

    /// <summary>Whoever never fought has lost nothing yet.</summary>
    public static string WinRate(int won, int lost) => string.Create(CultureInfo.InvariantCulture, $"{(won + lost == 0 ? 100 : 100L * won / (won + lost))}%");

    static int Show<T>(IReadOnlyList<HeroItem> cards, IEnumerable<T> heroes, Func<HeroItem, T, int> fill)
    {
        var (shown, strength) = (0, 0);
        foreach (var hero in heroes.Take(cards.Count))
        {
            var card = cards[shown++];
            card.Node.Active = true;
            card.ShowHeroStars();
            strength += fill(card, hero);
            card.SetHeroRarityIcon();
        }

        foreach (var card in cards.Skip(shown))
            card.Node.Active = false;
        return strength;
    }

    static void Shade(HeroItem card, bool hasFallen)
    {
        if (hasFallen)
            GameCommon.SetImageGray(card.heroHeadImage, off: false);
        else
            GameCommon.SetImageNormal(card.heroHeadImage, on: false);
    }
}
