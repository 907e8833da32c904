using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Everybody who can be chosen, by the row that they fight in.</summary>
public sealed partial class FormationHeroes : LayoutScript
{
    /// <summary>The first lessons point at them, in this order.</summary>
    static readonly int[] OfLessons = [10106, 10119];

    readonly Dictionary<int, UI_ForMationItem> cards = [];

    /// <summary>The hero whose card offers details; -1 for none.</summary>
    public int curSelectItemId { get; private set; } = -1;

    public Action<int>? Chosen { get; set; }

    /// <summary>The player asks for a hero's details.</summary>
    public Action<int>? Explained { get; set; }

    public UI_ForMationItem? CardOf(int hero) => cards.GetValueOrDefault(hero);

    public void SetData(Formation formation, FormationAdvice advice)
    {
        cards.Clear();
        var heroes = Sorted(formation, advice).ToLookup(static hero => Formation.RowOf(hero.heroId));
        frontHero.Fill(heroes[0].ToList(), Show);
        backHero.Fill(heroes[1].ToList(), Show);
        Refresh(formation);

        void Show(UI_ForMationItem card, HeroInfoData hero)
        {
            cards[hero.heroId] = card;
            (card.Chosen, card.Explained) = (Chosen, Explained);
            card.SetData(formation, hero, advice);
            card.SetDetailsButtonState(hero.heroId == curSelectItemId);
        }
    }

    public void Refresh(Formation formation)
    {
        foreach (var card in cards.Values)
            card.Refresh(formation);
        selectHeroNumberText.Text = $"{formation.Team.Count}/{formation.MaxHeroes}";
    }

    /// <summary>Offers the details of the hero who was tapped last.</summary>
    public void Select(int hero)
    {
        CardOf(curSelectItemId)?.SetDetailsButtonState(false);
        curSelectItemId = hero == curSelectItemId ? -1 : hero;
        CardOf(curSelectItemId)?.SetDetailsButtonState(true);
    }

    /// <summary>Who may come before who may not, the player's own before guests, and then those who have fought on this journey, the recommended and the strong.</summary>
    static IEnumerable<HeroInfoData> Sorted(Formation formation, FormationAdvice advice) => formation.Heroes.Values
        .OrderBy(static hero => !NewPlayerGuideManager.Instance.isFreeTime && Array.IndexOf(OfLessons, hero.heroId) is >= 0 and var place ? place : OfLessons.Length)
        .ThenByDescending(hero => formation.MayFight(hero.heroId))
        .ThenByDescending(static hero => GameCommon.IsHaveHero(hero.heroId))
        .ThenByDescending(hero => formation.Request.Health.ContainsKey(hero.heroId))
        .ThenByDescending(hero => GameTables.Current.HeroBase.GetElement(hero.heroId) is { } row && advice.Recommends(row))
        .ThenByDescending(static hero => hero.heroBattleValue)
        .ThenBy(static hero => hero.heroId);
}
