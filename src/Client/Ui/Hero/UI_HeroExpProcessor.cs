using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Experience for one hero, from whatever potions are in the bag.</summary>
[Panel(UITYPE.UI_HeroExpPanel, "Game/UI/ExpPanel/UI_HeroExpPanel")]
public sealed partial class UI_HeroExpProcessor : UIBase
{
    int heorid = -1;
    int shownLevel;

    /// <summary>All kinds that there were since the panel opened. One that runs out keeps its place, or the next would slide below the finger.</summary>
    readonly HashSet<int> kinds = [];

    public void SetData(int heroid)
    {
        (heorid, shownLevel) = (heroid, 0);
        if (IsInitialization)
            Refresh();
    }

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        onekeyExpButton.Clicked = LevelUp;
    }

    public override void OnShow()
    {
        base.OnShow();
        kinds.Clear();
        Listen<UpdateHeroEvent>(_ => Refresh());
        Listen<UpdateItemEvent>(_ => Refresh());
        Listen<UseItemEvent>(answer =>
        {
            if (answer.iResult == 0)
                Cheer();
            else
                Refresh(); // what was shown ahead has not come true
        });
        Listen<CmdOnekeyLevelUp>(static _ => Cheer());
        static void Cheer()
        {
            SoundManager.Instance.PlaySE("Game/Sound/SE/yongyaoshui");
            NewPlayerGuideManager.Instance.Tell((PlayerGuideType)GuidePlaces.Tale);
        }
    }

    public override void Refresh()
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heorid, out var hero))
            return;
        heroitem.SetData(hero);
        heroNameText.Text = heroitem.heroName;
        Show(HeroGrowth.Of(hero));
        onekeyExpButton.Interactable = HeroGrowth.Of(hero).Room > 0;

        kinds.UnionWith(DataManager.Instance.bagData.GetMaterialItemList(MaterialType.ExpBottle).Select(static potion => potion.mTableId));
        noPotionsText.Node.Active = kinds.Count == 0;
        itemObjectPrefab.Fill([.. kinds.Select(static kind => new ItemBase(kind) { size = GameCommon.GetItemNum(kind) }).OrderByDescending(static potion => potion.quality)], (cell, potion) => cell.SetData(potion, hero, Show));
    }

    void Show(HeroGrowth growth)
    {
        heroitem.heroLevelText.Text = GameCommon.Count(growth.Level);
        maxLevelText.Text = GameCommon.Format("ExploreGrid_Level", $"{growth.Level}/{HeroGrowth.HighestLevel}");
        expslider.Value = growth.Share;
        expValueText.Text = growth.ToString();
        if (growth.Level > shownLevel && shownLevel > 0)
        {
            levelUpEffect.Node.Active = false;
            levelUpEffect.Node.Active = true;
        }

        shownLevel = growth.Level;
    }

    void LevelUp()
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heorid, out var hero))
            return;
        var smallest = kinds.Where(static kind => GameCommon.GetItemNum(kind) > 0).OrderBy(PotionGiver.ValueOf).FirstOrDefault();
        if (hero.heroLevel >= HeroGrowth.HighestLevel)
            GameCommon.Refuse("HeroLevelUpgrade_Tips01");
        else if (smallest == 0)
            GameCommon.Refuse("CommonExpBookNotEnough");
        else if (HeroGrowth.Of(hero).Room < PotionGiver.ValueOf(smallest))
            GameCommon.Confirm(LanguageManager.GetValue("HeroExpMax_Tips"), () => AClientApis.OnUseProp(hero.heroId, smallest, 1));
        else
            AClientApis.OnOnekeyLevelUp(hero.heroId);
    }
}

/// <summary>One kind of potion.</summary>
public sealed partial class UI_HeroExpItem : LayoutScript
{
    PotionGiver giver = null!;

    protected override void Created()
    {
        giver = item.Node.GetOrAdd<PotionGiver>();
        item.SetEvent(_ => giver.Tap());
    }

    internal void SetData(ItemBase potion, HeroInfoData hero, Action<HeroGrowth> preview)
    {
        item.SetData(potion);
        item.itemNumBk.Active = true;
        (giver.Hero, giver.Potion) = (hero, potion.mTableId);
        giver.Previewed = (growth, left) =>
        {
            item.itemNumText.Text = GameCommon.Count(left);
            preview(growth);
        };
    }
}
