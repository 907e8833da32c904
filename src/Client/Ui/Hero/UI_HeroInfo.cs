using Client.Api;
using Client.Modules;
using Engine.Ui;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>What there is to see of a hero.</summary>
public enum HeroPage { Equipment = 1, Skills = 2, Attributes = 3, StarUp = 4, MemorySpace = 5, Skins = 6 }

/// <summary>One hero in the hall: who it is in the middle, everybody else at the left, what there is to know at the right.</summary>
public sealed partial class UI_HeroInfo : UIBase
{
    readonly Dictionary<int, HeroPlace> cards = [];
    AHeroRankManager? ranks;
    Toggle shownTab = null!;

    public HeroInfoData? mHeroinfodata { get; private set; }

    /// <summary>The page on show; whoever opens the panel may choose it before the first frame.</summary>
    public HeroPage page { get; set; } = HeroPage.Equipment;

    /// <summary>Shown when the panel opens without anybody else; -1 for nobody.</summary>
    public int preSelectionId { get; set; } = -1;

    /// <summary>Which skill of the list was trained last.</summary>
    public int skillIndex { get; set; }

    // Keepsakes spent on the last new star: the hero's own, those of its friends and those of its faction.
    public int orgPieces { get; set; }
    public int frndPieces { get; set; }
    public int fctnPieces { get; set; }

    static Dictionary<int, HeroInfoData> Heroes => DataManager.Instance.heroTeamData.havaHeroList;

    protected override IReadOnlyDictionary<string, EventCallback> ListenModuleEvents() => new Dictionary<string, EventCallback>
    {
        [CommonEvent.ShowHeroInfo] = data => LoadHeroInfo(data.sender is [HeroInfoData hero, ..] ? hero : null),
        [CommonEvent.UpdateHeroEvent] = _ => Refresh(),
        [CommonEvent.UpdateItemEvent] = _ => Refresh(),
    };

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        buttonLeft.Clicked = () => Step(-1);
        buttonRight.Clicked = () => Step(1);
        heroanimabutton.Clicked = () =>
        {
            heroFigure.Figure.Play("show", loops: false);
            heroFigure.Figure.Queue("idle", loops: true);
        };
        usePotionButton.Clicked = OpensSoon;
        shownTab = equipTogle;
        foreach (var tab in new[] { equipTogle, attributeTogle, informationToggle })
            tab.Changed = on =>
            {
                if (!on)
                    return;
                shownTab = tab;
                Refresh();
            };
        foreach (var tab in new[] { skillTogle, starUpToggle, memorySpaceToggle, skinToggle, commentToggle })
            tab.Changed = on =>
            {
                if (!on)
                    return;
                OpensSoon();
                shownTab.IsOn = true;
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<HeroEquipEvent>(answer =>
        {
            Refresh();
            EquipContent.OnEquipped(answer);
        });
        Listen<HeroUpgradeEvent>(answer =>
        {
            Refresh();
            EquipContent.OnRankedUp(answer);
        });
        (page == HeroPage.Attributes ? attributeTogle : equipTogle).IsOn = true;
        page = HeroPage.Equipment;
        var hero = Heroes.GetValueOrDefault(preSelectionId) ?? mHeroinfodata ?? Sorted().FirstOrDefault();
        preSelectionId = -1;
        LoadHeroInfo(hero);
    }

    public override void OnHide() => mHeroinfodata = null;

    public override void Refresh()
    {
        if (mHeroinfodata is not { } hero || !IsInitialization || !Node.ActiveInTree || GameTables.Current.HeroBase.GetElement(hero.heroId) is not { } row)
            return;
        heroLevelLabel.Text = GameCommon.Count(hero.heroLevel);
        heroNameLabel.Text = LanguageManager.GetValue(row.NameKey);
        HeroBadge.Show(Node, row);
        GameCommon.SetHeroRarityIcon(heroRarityIcon, row.InitHero_star_lv, hero.heroStar, row.MaxStar);
        GameCommon.SetHeroStarImages(heroStarList, hero.heroStar, row.MaxStar);
        GameCommon.SetHeroCalssLevelImages(classLevelStars, hero.heroClassLevel);
        expSlider.Value = hero.heroMaxExp > 0 ? (float)hero.heroExp / hero.heroMaxExp : 0;
        expText.Text = $"{GameCommon.Count(hero.heroExp)}/{GameCommon.Count(hero.heroMaxExp)}";
        heroBattleValue.Text = GameCommon.Count(hero.heroBattleValue);
        ranks ??= new(new AItemDataManager(GameTables.Current, ApiDateTime.Clock));
        baseRankingText.Text = GameCommon.Count(ranks.OnGetHeroBasicRank(hero.heroId));
        potentialRankingText.Text = GameCommon.Count(ranks.OnGetHeroLevel90Rank(hero.heroId));
        ShowCrew();

        EquipContent.Node.Active = shownTab == equipTogle;
        attributePanel.Node.Active = shownTab == attributeTogle;
        informationPanel.Node.Active = shownTab == informationToggle;
        if (EquipContent.Node.Active)
            EquipContent.Show(hero);
        if (attributePanel.Node.Active)
            attributePanel.Show(hero, row);
        if (informationPanel.Node.Active)
            informationPanel.Show(row);
    }

    void LoadHeroInfo(HeroInfoData? hero)
    {
        if (hero is null || GameTables.Current.HeroBase.GetElement(hero.heroId) is null)
            return;
        mHeroinfodata = hero;
        heroFigure.Show(hero.heroId, hero.skinId);
        Refresh();
        if (cards.GetValueOrDefault(hero.heroId) is { } card)
            scrollView.Show(card.Node);
    }

    static IEnumerable<HeroInfoData> Sorted() => Heroes.Values.OrderByDescending(static hero => hero.heroLevel).ThenByDescending(static hero => hero.heroStar)
        .ThenByDescending(static hero => hero.heroBattleValue).ThenBy(static hero => hero.heroId);

    void ShowCrew()
    {
        cards.Clear();
        heroCard.Fill(Sorted().ToList(), (card, hero) =>
        {
            cards[hero.heroId] = card;
            card.heroItem.Reset();
            card.heroItem.SetData(hero);
            card.heroItem.SetSelectState(hero == mHeroinfodata);
            card.heroItem.SetEvent(id => LoadHeroInfo(Heroes.GetValueOrDefault(id)));
        });
    }

    /// <summary>Goes round in the order of the strip.</summary>
    void Step(int way)
    {
        var crew = Sorted().ToList();
        if (crew.Count > 0)
            LoadHeroInfo(crew[(crew.IndexOf(mHeroinfodata!) + way + crew.Count) % crew.Count]);
    }

    static void OpensSoon() => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue("Panel_OpensSoon"), TipsType.Error);
}
