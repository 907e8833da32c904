using Client.Api;
using Client.Modules;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Experience for one hero, from whatever potions are in the bag.</summary>
[Panel(UITYPE.UI_HeroExpPanel, "Game/UI/ExpPanel/UI_HeroExpPanel")]
public sealed partial class UI_HeroExpProcessor : UIBase
{
    int heorid = -1;
    int shownLevel;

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
        Listen<UpdateHeroEvent>(_ => Refresh());
        Listen<UpdateItemEvent>(_ => Refresh());
        Listen<UseItemEvent>(static answer => Cheer(answer.iResult == 0));
        Listen<CmdOnekeyLevelUp>(static _ => Cheer(true));
        static void Cheer(bool isGiven)
        {
            if (isGiven)
                SoundManager.Instance.PlaySE("Game/Sound/SE/yongyaoshui");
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

        var potions = DataManager.Instance.bagData.GetMaterialItemList(MaterialType.ExpBottle).OrderByDescending(static potion => potion.quality).ToList();
        noPotionsText.Node.Active = potions.Count == 0;
        itemObjectPrefab.Fill(potions, (cell, potion) => cell.SetData(potion, hero, Show));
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
        if (hero.heroLevel >= HeroGrowth.HighestLevel)
            GameCommon.Refuse("HeroLevelUpgrade_Tips01");
        else if (noPotionsText.Node.Active)
            GameCommon.Refuse("CommonExpBookNotEnough");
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
        (giver.Hero, giver.Potion) = (hero, potion.mTableId);
        giver.Previewed = (growth, left) =>
        {
            item.itemNumText.Text = GameCommon.Count(left);
            preview(growth);
        };
    }
}
