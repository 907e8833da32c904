using Client.Api;
using Client.Modules;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>The book of all heroes, whether they have joined or not: everybody at the left, and what is known of one at the right.</summary>
[Panel(UITYPE.UI_HandBookButton, "Game/UI/LuckyDraw/UI_IllustratedBandBook", Bar = PanelBar.Standard)]
public sealed partial class UI_IllustratedBandBook : UIBase
{
    HeroGrade? grade;
    int selected = -1;
    AHeroRankManager ranks = null!;
    Download? share;

    static IEnumerable<ZOR_Data_HeroBase> Heroes => GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1);

    (Button Button, Image Mark, HeroGrade? Grade)[] Marks =>
        [(allbuton, allCheckmark, null), (ssrbutton, ssrCheckmark, HeroGrade.ssr), (srbutton, srCheckmark, HeroGrade.sr), (rbutton, rCheckmark, HeroGrade.r)];

    public override void OnInit()
    {
        ranks = new(new AItemDataManager(GameTables.Current, AClientApis.myAvatar!.Rules.Clock));
        closeButton.Clicked = Pop;
        heroanimabutton.Clicked = () => GameCommon.RandomAnimation(heroModle.Figure);
        foreach (var (button, _, wanted) in Marks)
            button.Clicked = () =>
            {
                SelectHeroGradeType(wanted);
                heroScroll.ToStart();
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<HeroSpecialityStatEvent>(answer =>
        {
            if (answer.heroContentID == selected)
                combatExpertiseText.Text = GameCommon.GetHeroSpeciality(answer);
        });
        Listen<NetReconnectEvent>(_ => AClientApis.OnHeroSpecialityStat(selected));
    }

    public override void OnHide() => share?.Destroy();

    public override void Refresh() => SelectHeroGradeType(grade);

    /// <param name="wanted">Null for everybody.</param>
    void SelectHeroGradeType(HeroGrade? wanted)
    {
        grade = wanted;
        foreach (var (_, mark, own) in Marks)
            mark.Node.Active = own == grade;
        var heroes = Heroes.Where(hero => grade is null || GradeOf(hero) == grade).ToList();
        herogroup.Fill(heroItem, heroes, (entry, hero) => entry.SetData(hero, hero.Id == selected, SelectionHero));
        if (heroes.Count > 0 && !heroes.Exists(hero => hero.Id == selected))
            SelectionHero(heroes[0].Id);
    }

    static HeroGrade GradeOf(ZOR_Data_HeroBase hero) => GameCommon.GetHeroRarityType(hero.InitHero_star_lv, hero.InitHero_star_lv, hero.MaxStar);

    void SelectionHero(int id)
    {
        if (id == selected || GameTables.Current.HeroBase.GetElement(id) is not { } row)
            return;
        selected = id;
        foreach (var entry in Node.AllBelow<UI_IllustratedHeroItem>())
            entry.Mark(entry.heroid == id);
        ShowHeroInfoPanel(row);
    }

    void ShowHeroInfoPanel(ZOR_Data_HeroBase row)
    {
        var owned = DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(row.Id);
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        HeroBadge.Show(Node, row);
        GameCommon.SetHeroRarityIcon(rarityIcon, row.InitHero_star_lv, row.InitHero_star_lv, row.MaxStar);
        baseRankingText.Text = GameCommon.Count(ranks.OnGetHeroBasicRank(row.Id));
        potentialRankingText.Text = GameCommon.Count(ranks.OnGetHeroLevel90Rank(row.Id));
        skillItemPrefab.Fill([.. row.SkillList.Select(static id => GameTables.Current.SkillBase.GetElement(id)).OfType<ZOR_Data_SkillBase>()], (icon, skill) => icon.SetData(skill, owned));
        heroModle.Show(row.Id, arrived: figure => figure.Look = owned is null ? Look.Grey : Look.Normal);

        acquisitionRateText.Text = combatExpertiseText.Text = "";
        share?.Destroy();
        share = HeroService.AskShare(row.Id, text => acquisitionRateText.Text = text);
        AClientApis.OnHeroSpecialityStat(row.Id);
    }
}

/// <summary>A hero's portrait in the book; grey until the hero joins.</summary>
public sealed partial class UI_IllustratedHeroItem : LayoutScript
{
    public int heroid { get; private set; }

    public void SetData(ZOR_Data_HeroBase row, bool isSelected, Action<int> clicked)
    {
        heroid = row.Id;
        Node.Get<Button>()!.Clicked = () => clicked(row.Id);
        GameCommon.SetSprite(heroHeadBk, GameCommon.GetHeroClassLevelBackSprite(1));
        GameCommon.SetSprite(heroHeadFrame, GameCommon.GetHeroClassLevelSprite(1));
        GameCommon.SetSprite(heroHeadImage, row.HeadResourcePath, row.HeadResource);
        heroHeadImage.Look = DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(row.Id) ? Look.Normal : Look.Grey;
        GameCommon.SetHeroRarityIcon(rarityIcon, row.InitHero_star_lv, row.InitHero_star_lv, row.MaxStar);
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        Mark(isSelected);
    }

    public void Mark(bool isSelected) => selectImage.Node.Active = isSelected;
}

/// <summary>A skill in the book. What it does in numbers is known only of heroes who have joined.</summary>
public sealed partial class UI_IllustratedSkillItem : LayoutScript
{
    ZOR_Data_SkillBase skill = null!;
    HeroInfoData? hero;

    protected override void Created() => Node.Get<Button>()!.Clicked = () => GameCommon.PushTips(LanguageManager.GetValue(skill.NameKey), LanguageManager.GetValue(skill.LevelZeroDescriptionKey),
        Node.WorldPosition, Node.Rect!.Size, hero is null ? SkillText.DescribeUnknown(skill) : SkillText.Describe(skill, hero.mSkillList.GetValueOrDefault(skill.ID, 1), hero, isOnDark: true));

    public void SetData(ZOR_Data_SkillBase skill, HeroInfoData? owned)
    {
        (this.skill, hero) = (skill, owned);
        GameCommon.SetSprite(icon, skill._Iconway, skill.SkillIcon);
    }
}
