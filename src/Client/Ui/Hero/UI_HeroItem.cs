using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>In the order of the list.</summary>
public enum HeroItemState { CanActivate, Activate, NoActivate }

/// <summary>How a hero stands with the player.</summary>
/// <param name="Owned">Null until the hero joins.</param>
/// <param name="Keepsakes">What the player has gathered of somebody who has not joined.</param>
public readonly record struct HeroStanding(ZOR_Data_HeroBase Row, HeroInfoData? Owned, HeroItemState State, int Keepsakes)
{
    public int Star => Owned?.heroStar ?? Row.InitHero_star_lv;

    public static HeroStanding Of(ZOR_Data_HeroBase row)
    {
        var keepsakes = GameCommon.GetItemNum(row.HeroFragmentId);
        return DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(row.Id, out var owned)
            ? new(row, owned, HeroItemState.Activate, keepsakes)
            : new(row, null, keepsakes >= row.Er_FragmentCount ? HeroItemState.CanActivate : HeroItemState.NoActivate, keepsakes);
    }
}

/// <summary>A hero of the collection: one who has joined, who can be called, or who is still out there.</summary>
public sealed partial class UI_HeroItem : LayoutScript
{
    UIPlayerGuideObjectEvent guide = null!;

    public int heroid { get; private set; } = -1;
    public HeroInfoData heroInfoData { get; private set; } = new();
    public HeroItemState mState { get; private set; } = HeroItemState.NoActivate;

    Button Button => Node.Get<Button>()!;

    protected override void Created()
    {
        guide = Node.GetOrAdd<UIPlayerGuideObjectEvent>();
        (Button.Clicked, Button.GreyWhenOff) = (OnClickHeroItem, false);
    }

    public void SetHeroData(int id)
    {
        heroid = guide.objectId = guide.eventId = id;
        guide.Reset();
        UpdataUIData();
    }

    public void UpdataUIData()
    {
        if (GameTables.Current.HeroBase.GetElement(heroid) is not { } row)
        {
            AOutput.LogError($"No hero {heroid}");
            return;
        }

        var (_, owned, state, keepsakes) = HeroStanding.Of(row);
        var isOwned = owned is not null;
        mState = state;
        if (owned is not null)
            heroInfoData = owned;
        else if (heroInfoData.heroId != heroid)
            heroInfoData = new(heroid);

        var hero = heroInfoData;
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        heroLevelText.Text = GameCommon.Format("ExploreGrid_Level", hero.heroLevel);
        battleValueText.Text = GameCommon.Count(hero.heroBattleValue);
        GameCommon.SetSprite(heroHeadImage, row.HeadResourcePath, GameCommon.GetHeadResource(heroid, hero.skinId));
        heroHeadImage.Look = mState == HeroItemState.NoActivate ? Look.Grey : Look.Normal;
        GameCommon.SetSprite(heroHeadFrame, GameCommon.GetHeroClassLevelSprite(hero.heroClassLevel));
        GameCommon.SetSprite(heroHeadBk, GameCommon.GetHeroClassLevelBackSprite(hero.heroClassLevel));
        GameCommon.SetHeroRarityIcon(rarityIconImage, row.InitHero_star_lv, hero.heroStar, row.MaxStar);
        GameCommon.SetSprite(gradeImage, "Game/UIAtlas/CommonImage", isOwned ? $"bg_{GameCommon.GetHeroRarityType(row.InitHero_star_lv, hero.heroStar, row.MaxStar)}" : "bg_grey");

        activeObject.Active = isOwned;
        canActiveObject.Active = mState == HeroItemState.CanActivate;
        noActiveObejct.Active = mState == HeroItemState.NoActivate;
        Button.Interactable = mState != HeroItemState.NoActivate;
        slider.Value = (float)keepsakes / Math.Max(row.Er_FragmentCount, 1);
        numberText.Text = readyNumberText.Text = $"{GameCommon.Count(keepsakes)}/{GameCommon.Count(row.Er_FragmentCount)}";
        if (!isOwned)
            return;
        GameCommon.SetHeroStarImages(heroStarList, hero.heroStar, row.MaxStar);
        GameCommon.SetHeroCalssLevelImages(classLevelStars, hero.heroClassLevel);
        foreach (var (i, item) in GameCommon.GetHeroClassItems(heroid, hero.heroClassLevel).Index())
            heroItem[i].Init(i, item, heroid);
    }

    void OnClickHeroItem()
    {
        if (mState == HeroItemState.CanActivate)
            AClientApis.OnCompositeHero(heroid);
        else
        {
            UIManager.Instance.Push(UITYPE.UI_HeroTeam);
            UIManager.Instance.Open<UI_HeroInfo>(panel => panel.preSelectionId = heroid);
        }
    }
}
