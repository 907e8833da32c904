using Client.Modules;
using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>A place of the team with whoever stands on it. Heroes can be dragged from one to another.</summary>
public sealed partial class UI_ForMationPlace : LayoutScript
{
    const float DropSeconds = 0.22f;
    const float SlideSeconds = 0.2f;

    Draggable drag = null!;
    UI_ForMationPlace? letGoOn;
    Vector3 letGoAt;

    public int heroId { get; private set; }

    /// <summary>A hero was let go on this place.</summary>
    public Action<UI_ForMationPlace>? Dropped { get; set; }

    /// <summary>The hero of this place was taken up, or let go.</summary>
    public Action<bool>? Dragging { get; set; }

    public Action<int>? Clicked { get => heroItem.onClickEvent; set => heroItem.onClickEvent = value; }

    protected override void Created()
    {
        drag = heroItem.Node.Add(new Draggable
        {
            Begun = () => Dragging?.Invoke(true),
            Ended = () =>
            {
                Dragging?.Invoke(false);
                if (letGoOn is { } target)
                    target.Dropped?.Invoke(this);
                letGoOn = null;
            },
        });
        Node.Add(new PointerListener
        {
            Dropped = pointer =>
            {
                // The figure goes home first, and then wherever it may.
                if (pointer.Dragged?.GetAbove<UI_ForMationPlace>() is { } from)
                    (from.letGoOn, from.letGoAt) = (this, from.figure.Node.WorldPosition);
            },
        });
        Clear();
    }

    /// <param name="height">From where the hero falls onto the stone, to greet there.</param>
    public void Show(HeroInfoData hero, FormationAdvice advice, float height, float delay = 0)
    {
        ShowHero(hero, advice);
        heroItem.Node.Active = false;
        figure.Clear();
        figure.Show(heroId, hero.skinId, arrived: who =>
        {
            who.Enabled = false;
            After(delay, () =>
            {
                // Meanwhile the player may have taken the hero out, or turned to another team.
                heroItem.Node.Active = heroId > 0;
                who.Enabled = true;
                who.Play("win", loops: false);
                who.Queue("idle", loops: true);
                who.Node.Position = new(0, height, 0);
                who.Node.MoveTo(Vector3.Zero, DropSeconds).Eased(Ease.OutBounce);
            });
        });
    }

    /// <summary>Says who stands here, whoever is seen. Null for nobody.</summary>
    public void ShowHero(HeroInfoData? hero, FormationAdvice advice)
    {
        heroId = hero?.heroId ?? 0;
        heroItem.Node.Active = ground.Node.Active = hero is not null;
        backImage.Node.Active = emptyButton.Node.Active = hero is null;
        drag.Picture = figure.Node;
        if (hero is null || GameTables.Current.HeroBase.GetElement(heroId) is not { } row)
            return;
        heroItem.SetData(hero);
        heroItem.SetRcommendIcon(!advice.IsEmpty && advice.Recommends(row));
        heroItem.SetAttributeChangeValue(advice.ChangeFor(row));
        GameCommon.SetSprite(ground, "Game/UIAtlas/LuckyDraw", GameCommon.GetHeroRarityType(row.InitHero_star_lv, hero.heroStar, row.MaxStar) switch
        {
            HeroGrade.ssr => "yellow_area",
            HeroGrade.sr => "violet_area",
            _ => "blue_area",
        });
    }

    public void Clear()
    {
        ShowHero(null, FormationAdvice.None);
        figure.Clear();
    }

    /// <summary>Grey while the team is full.</summary>
    public void SetRootImageState(bool isGrey)
    {
        rootImage.Look = isGrey ? Look.Grey : Look.Normal;
        backImage.Node.Active = heroId == 0 && !isGrey;
    }

    public void SetStopImageState(bool on) => stopImage.Node.Active = on;

    /// <summary>The figures change stones; the one that was let go here comes from there.</summary>
    public void SwapFigures(UI_ForMationPlace other)
    {
        var (own, others) = (figure, other.figure);
        Slide(own.Node, other.spot, letGoAt);
        Slide(others.Node, spot, others.Node.WorldPosition);
        (figure, other.figure) = (others, own);

        static void Slide(Node figure, Node spot, Vector3 from)
        {
            figure.Parent = spot;
            figure.WorldPosition = from;
            figure.MoveTo(Vector3.Zero, SlideSeconds);
        }
    }
}
