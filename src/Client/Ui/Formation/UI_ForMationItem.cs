/*
 * Binds the card of one hero to a Formation. SetData writes what belongs to the hero and ends in
 * Refresh, which rereads only what a change of team can alter and so can be called alone. Clicks
 * change nothing here; they go out through Chosen and Explained.
 */
using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>The card of a hero who can be chosen for the team.</summary>
public sealed partial class UI_ForMationItem : LayoutScript
{
    UIPlayerGuideObjectEvent guide = null!;

    public int heroId { get; private set; } = -1;

    public Action<int>? Chosen { get; set; }

    /// <summary>The player asks for the hero's details.</summary>
    public Action<int>? Explained { get; set; }

    protected override void Created()
    {
        guide = Node.GetOrAdd<UIPlayerGuideObjectEvent>();
        heroItem.SetEvent(id => Chosen?.Invoke(id));
        detailsButton.Clicked = () => Explained?.Invoke(heroId);
    }

    public void SetData(Formation formation, HeroInfoData hero, FormationAdvice advice)
    {
        // Set before anything else, since Refresh and the details button read it.
        heroId = hero.heroId;
        (guide.objectId, guide.eventId) = (heroId, heroId);
        guide.Reset();
        heroItem.Reset();
        heroItem.SetData(hero);
        heroItem.SetHeroRarityIcon();
        var row = GameTables.Current.HeroBase.GetElement(heroId)!;
        // With empty advice these marks are not written, so they stay as the calls above left
        // them.
        if (!advice.IsEmpty)
        {
            heroItem.SetRcommendIcon(advice.Recommends(row));
            heroItem.SetRoleType(advice.Schools.Count > 0);
            heroItem.SetAttributeChangeValue(advice.ChangeFor(row));
        }

        heroItem.SetTryoutIcon(!GameCommon.IsHaveHero(heroId));
        // The remaining health is divided by the hero's maximum, held at 1 or more to avoid a
        // division by zero. A hero without an entry counts as unhurt, which is 1.
        if (formation.Request.Mode == ForMationType.Expedition)
            heroItem.SetHeroHpData(formation.Request.Health.TryGetValue(heroId, out var health) ? health / Math.Max(hero.GetHeroFinalAttr().GetValueOrDefault(HeroAttr.MaxHp), 1) : 1);
        if (formation.Mode.IsLive)
            heroItem.SetRealTimeChooseHero(formation.BalanceOf(heroId));
        Refresh(formation);
    }

    /// <summary>Shows whether the hero is in a team, and may come at all.</summary>
    public void Refresh(Formation formation)
    {
        heroItem.SetSelectState(formation.IsPlaced(heroId));
        // Only a number above 0 names another team; otherwise the mark is hidden.
        var other = formation.OtherTeamOf(heroId);
        otherTeam.Node.Active = other > 0;
        otherTeamText.Text = GameCommon.Count(other);
        heroItem.Node.IsGrey = !formation.MayFight(heroId);
    }

    public void SetDetailsButtonState(bool on) => detailsButton.Node.Active = selectImage.Node.Active = on;

    /// <summary>There is no place for this hero.</summary>
    public void Refuse() => heroItem.Node.Shake(0.3f, 5);
}
