using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>What there is to see of a hero.</summary>
public enum HeroPage { Equipment = 1, Skills = 2, Attributes = 3, StarUp = 4, MemorySpace = 5, Skins = 6 }

/// <summary>One hero in the hall: who it is in the middle, everybody else at the left, what there is to know at the right.</summary>
[Panel(UITYPE.UI_HeroInfo, "Game/UI/Hero/UI_HeroInfo", IsKept = true, Back = 2, Bar = PanelBar.Standard)]
public sealed partial class UI_HeroInfo : UIBase
{
    const float CountSeconds = 0.4f;

    readonly List<(Toggle Tab, HeroPage Page, Node Node, Action<HeroInfoData, ZOR_Data_HeroBase> Show)> pages = [];
    AHeroRankManager? ranks;
    Tween? counting;
    (int Hero, int Power) counted;

    /// <summary>Who is shown, and where in the strip.</summary>
    (int Hero, int Place) shownAt;

    /// <summary>Who stands there, in which clothes.</summary>
    (int Hero, int Skin) dressed;

    Download? share;
    (int Hero, HeroPage Page) first = (-1, HeroPage.Equipment);

    public HeroInfoData? mHeroinfodata { get; private set; }

    /// <summary>Whom to show first; whoever opens the panel may choose it.</summary>
    public int preSelectionId { get => first.Hero; set => Begin(value, first.Page); }

    /// <summary>The page to begin with; whoever opens the panel may choose it, too.</summary>
    public HeroPage page { get => first.Page; set => Begin(first.Hero, value); }

    /// <summary>Which skill of the list was trained last.</summary>
    public int skillIndex { get; set; }

    // Keepsakes spent on the last new star: the hero's own, those of its friends and those of its faction.
    public int orgPieces { get; set; }
    public int frndPieces { get; set; }
    public int fctnPieces { get; set; }

    static Dictionary<int, HeroInfoData> Heroes => DataManager.Instance.heroTeamData.havaHeroList;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        buttonLeft.Clicked = () => Step(-1);
        buttonRight.Clicked = () => Step(1);
        heroanimabutton.Clicked = () => GameCommon.RandomAnimation(heroFigure.Figure);
        usePotionButton.Clicked = () =>
        {
            if (mHeroinfodata is { } hero)
                UIManager.Instance.Open<UI_HeroExpProcessor>(panel => panel.SetData(hero.heroId));
        };
        pages.AddRange([
            (equipTogle, HeroPage.Equipment, EquipContent.Node, (hero, _) => EquipContent.Show(hero)),
            (skillTogle, HeroPage.Skills, SkillContent.Node, SkillContent.Show),
            (attributeTogle, HeroPage.Attributes, attributePanel.Node, attributePanel.Show),
            (starUpToggle, HeroPage.StarUp, starUpPanel.Node, starUpPanel.Show),
            (memorySpaceToggle, HeroPage.MemorySpace, memorySpacePanel.Node, (hero, _) => memorySpacePanel.Show(hero)),
            (informationToggle, 0, informationPanel.Node, (_, row) => informationPanel.Show(row)),
            (skinToggle, HeroPage.Skins, skinPanel.Node, (hero, _) => skinPanel.Show(hero)),
            (commentToggle, 0, commonPanel.Node, (hero, _) => commonPanel.Show(hero.heroId)),
        ]);
        foreach (var (tab, _, _, _) in pages)
            tab.Changed = on =>
            {
                if (on)
                    Refresh();
            };
        skinPanel.TriedOn = Dress;
    }

    public override void OnShow()
    {
        base.OnShow();
        (dressed, shownAt) = (default, default);
        Listen<UpdateHeroEvent>(_ => Refresh());
        Listen<UpdateItemEvent>(_ => Refresh());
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
        Listen<HeroStarUpEvent>(static answer =>
        {
            if (answer.eResult == GCHeroStarUpResult.EResult.Success)
                SoundManager.Instance.PlaySE("Game/Sound/SE/juexing");
        });
        Listen<SkillUpEvent>(answer =>
        {
            Refresh();
            SkillContent.OnTrained(answer);
        });
        Listen<CmdEquipSkill>(answer =>
        {
            Refresh();
            HeroSkills.OnChosen(answer);
        });
        Listen<BuySkillPointEvent>(HeroSkills.OnBought);
        Listen<CmdChangeSkin>(skinPanel.OnChanged);
        Listen<NetReconnectEvent>(_ =>
        {
            skinPanel.OnReconnected();
            if (mHeroinfodata is { } hero)
                AClientApis.OnHeroSpecialityStat(hero.heroId);
        });
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Listen<SoulMineUpdateInform>(_ => Refresh());
        Listen<FriendOperationEvent>(commonPanel.OnMet);
        Listen<HeroSpecialityStatEvent>(answer =>
        {
            if (answer.heroContentID == mHeroinfodata?.heroId)
                informationPanel.combatExpertiseText.Text = GameCommon.GetHeroSpeciality(answer);
        });
        pages.Find(entry => entry.Page == first.Page).Tab.IsOn = true;
        LoadHeroInfo(Heroes.GetValueOrDefault(first.Hero) ?? mHeroinfodata ?? Sorted().FirstOrDefault());
        first = (-1, HeroPage.Equipment);
    }

    public override void OnHide()
    {
        mHeroinfodata = null;
        share?.Destroy();
        commonPanel.Forget();
    }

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
        ShowPower(hero);
        ranks ??= new(new AItemDataManager(GameTables.Current, ApiDateTime.Clock));
        baseRankingText.Text = GameCommon.Count(ranks.OnGetHeroBasicRank(hero.heroId));
        potentialRankingText.Text = GameCommon.Count(ranks.OnGetHeroLevel90Rank(hero.heroId));
        ShowCrew();

        equipRedPoint.Node.Active = HeroGear.HasDot(hero);
        skillRedPoint.Node.Active = HeroSkills.HasDot(hero, row);
        starUpRedPoint.Node.Active = HeroStars.HasDot(hero, row);
        foreach (var (tab, _, node, show) in pages)
        {
            node.Active = tab.IsOn;
            if (node.Active)
                show(hero, row);
        }

        // What is tried on stays in the wardrobe.
        if (!skinToggle.IsOn)
            Dress(hero.skinId);
    }

    void Dress(int skin)
    {
        if (mHeroinfodata is not { heroId: var hero } || dressed == (hero, skin))
            return;
        dressed = (hero, skin);
        heroFigure.Show(hero, skin);
    }

    /// <summary>What made the same hero stronger is seen as the number runs up.</summary>
    void ShowPower(HeroInfoData hero)
    {
        var (before, now) = (counted, hero.heroBattleValue);
        if (before == (hero.heroId, now))
            return;
        counted = (hero.heroId, now);
        counting?.Kill();
        if (before.Hero == hero.heroId)
            counting = heroBattleValue.Node.Animate(CountSeconds, part => heroBattleValue.Text = GameCommon.Count(before.Power + (int)((now - before.Power) * part)));
        else
            heroBattleValue.Text = GameCommon.Count(now);
    }

    /// <summary>A panel that stands behind other screens already begins anew.</summary>
    void Begin(int hero, HeroPage page)
    {
        first = (hero, page);
        StartAgain();
    }

    void LoadHeroInfo(HeroInfoData? hero)
    {
        if (hero is null || GameTables.Current.HeroBase.GetElement(hero.heroId) is null)
            return;
        mHeroinfodata = hero;

        // Not everybody has more than one set of clothes.
        skinToggle.Node.Active = HeroLooks.HasAny(hero.heroId);
        if (skinToggle.IsOn && !skinToggle.Node.Active)
            equipTogle.IsOn = true;
        informationPanel.acquisitionRateText.Text = informationPanel.combatExpertiseText.Text = "";
        share?.Destroy();
        share = HeroService.AskShare(hero.heroId, text => informationPanel.acquisitionRateText.Text = text);
        AClientApis.OnHeroSpecialityStat(hero.heroId);
        Refresh();
    }

    /// <summary>The order in which heroes stand in every strip beside a hero's page.</summary>
    internal static IEnumerable<HeroInfoData> Sorted() => Heroes.Values.OrderByDescending(static hero => hero.heroLevel).ThenByDescending(static hero => hero.heroStar)
        .ThenByDescending(static hero => hero.heroBattleValue).ThenBy(static hero => hero.heroId);

    void ShowCrew()
    {
        var crew = Sorted().ToList();
        heroCard.Fill(crew, (card, hero) =>
        {
            card.heroItem.Reset();
            card.heroItem.SetData(hero);
            card.heroItem.SetHeroRarityIcon();
            card.heroItem.SetSelectState(hero == mHeroinfodata);
            card.heroItem.SetEvent(id =>
            {
                if (id != mHeroinfodata?.heroId)
                    LoadHeroInfo(Heroes.GetValueOrDefault(id));
            });
        });

        // Whoever grows past others stays in view.
        var place = crew.IndexOf(mHeroinfodata!);
        if (place < 0 || shownAt == (mHeroinfodata!.heroId, place))
            return;
        shownAt = (mHeroinfodata.heroId, place);
        scrollView.Show(heroCard.Shown.ElementAt(place).Node);
    }

    /// <summary>Goes round in the order of the strip.</summary>
    void Step(int way)
    {
        var crew = Sorted().ToList();
        if (crew.Count > 0)
            LoadHeroInfo(crew[(crew.IndexOf(mHeroinfodata!) + way + crew.Count) % crew.Count]);
    }
}
