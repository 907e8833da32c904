using Client.Modules;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>One kind of potion for any hero.</summary>
[Panel(UITYPE.UI_UI_ExpPanel, "Game/UI/ExpPanel/UI_ExpPanel", Bar = PanelBar.Standard)]
public sealed partial class UI_UseExpProcessors : UIBase
{
    /// <summary>Where in a line-up heroes stand whom the list shows; 0 for all.</summary>
    int station;

    /// <summary>Whom the player gave to last.</summary>
    int heroID = -1;

    /// <summary>Potions that the server was asked for last, and all that it has given.</summary>
    int asked;
    readonly Dictionary<(int Hero, int Potion), int> used = [];

    /// <summary>In the order of the opening: whoever taps one row again and again feeds one hero.</summary>
    List<HeroInfoData> heroes = [];

    /// <summary>The potion to give; set by whoever opens the panel.</summary>
    public int itemID { get; set; } = -1;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        choicePotion.Clicked = OnChoicePotion;
        determineButton.Clicked = () => choicePotionPanel.Active = itemID < 1;
        cancelButton.Clicked = () =>
        {
            choicePotionPanel.Active = false;
            if (itemID < 1)
                Pop();
        };
        var tabs = new[] { (allButton, allBN), (frontButton, frontBN), (backButton, backBN) };
        for (var i = 0; i < tabs.Length; i++)
        {
            var chosen = i;
            tabs[i].Item1.Clicked = () =>
            {
                station = chosen;
                for (var tab = 0; tab < tabs.Length; tab++)
                    tabs[tab].Item2.Node.Active = tab == chosen;
                Refresh();
                scrollView.ToStart();
            };
        }
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateHeroEvent>(change => ShowHero(change.heroId));
        Listen<UpdateItemEvent>(_ => ShowPotion());
        Listen<UseItemEvent>(answer =>
        {
            if (answer.iResult != 0)
            {
                ShowHero(answer.heroID);
                ShowPotion();
                return;
            }

            SoundManager.Instance.PlaySE("Game/Sound/SE/yongyaoshui");
            var use = (answer.heroID, answer.contentID);
            used[use] = used.GetValueOrDefault(use) + asked;
        });
        heroes = [.. DataManager.Instance.heroTeamData.havaHeroList.Values.OrderByDescending(static hero => hero.heroLevel).ThenByDescending(static hero => hero.heroExp)];
        if (itemID < 1)
            OnChoicePotion();
    }

    public override void OnHide()
    {
        foreach (var ((hero, potion), count) in used)
            FaceBookAnalyticsaManager.LogItem_ManagementEvent(potion, "Potion_Used", hero, 0, count);
        used.Clear();
    }

    public override void Refresh()
    {
        ShowPotion();
        heroRow.Fill([.. heroes.Where(hero => station == 0 || GameTables.Current.HeroBase.GetElement(hero.heroId)?.StationType == station)], Show);
    }

    void ShowHero(int hero)
    {
        if (heroRow.Shown.FirstOrDefault(row => row.heroID == hero) is { } row)
            Show(row, heroes.First(other => other.heroId == hero));
    }

    void Show(ExpPanelPrefab row, HeroInfoData hero)
    {
        row.SetInfo(hero, itemID, hero.heroId == heroID, Give, ShowCount);
        row.Asked = count => asked = count;
    }

    void ShowPotion()
    {
        potion.Node.Active = itemID > 0;
        if (itemID > 0)
        {
            potion.SetData(new ItemBase(itemID) { size = GameCommon.GetItemNum(itemID) });
            ShowCount(GameCommon.GetItemNum(itemID));
        }
        else
            potioncount.Text = LanguageManager.GetValue("Exp_Title");
    }

    void Give(int hero)
    {
        heroID = hero;
        foreach (var row in heroRow.Shown)
            row.selectBorder.Node.Active = row.heroID == hero;
    }

    void ShowCount(int left)
    {
        potion.itemNumText.Text = GameCommon.Count(left);
        potioncount.Text = $"{LanguageManager.GetValue(new ItemBase(itemID).itemName)}{LanguageManager.GetValue("Common_Colon")}{GameCommon.Count(left)}";
    }

    void OnChoicePotion()
    {
        choicePotionPanel.Active = true;
        var potions = DataManager.Instance.bagData.GetMaterialItemList(MaterialType.ExpBottle).OrderByDescending(static item => item.quality).ToList();
        notPotionText.Node.Active = potions.Count == 0;
        potionPrefabObject.Fill(potions, (cell, item) =>
        {
            cell.SetData(item);
            cell.selectBorder.Node.Active = item.mTableId == itemID;
            cell.SetEvent(_ =>
            {
                itemID = item.mTableId;
                choicePotionPanel.Active = false;
                Refresh();
            });
        });
    }
}

/// <summary>A hero who can be given potions.</summary>
public sealed partial class ExpPanelPrefab : LayoutScript
{
    PotionGiver giver = null!;
    int shownLevel;

    public int heroID { get; private set; } = -1;

    /// <summary>Told how many potions the server was asked for.</summary>
    public Action<int>? Asked { get => giver.Asked; set => giver.Asked = value; }

    protected override void Created() => giver = Node.GetOrAdd<PotionGiver>();

    internal void SetInfo(HeroInfoData hero, int potion, bool isChosen, Action<int> given, Action<int> counted)
    {
        if (GameTables.Current.HeroBase.GetElement(hero.heroId) is not { } row)
            return;
        if (heroID != hero.heroId)
            shownLevel = 0;
        heroID = hero.heroId;
        selectBorder.Node.Active = isChosen;
        GameCommon.SetSprite(heroIcon, row.HeadResourcePath, GameCommon.GetHeadResource(hero.heroId, hero.skinId));
        GameCommon.SetSprite(heroBorder, GameCommon.GetHeroClassLevelRing(hero.heroClassLevel));
        GameCommon.SetHeroTypeSprite(type, row.RoleType);
        GameCommon.SetHeroStarImages(stars, hero.heroStar, row.MaxStar);
        heroName.Text = LanguageManager.GetValue(row.NameKey);
        Show(HeroGrowth.Of(hero));

        (giver.Hero, giver.Potion) = (hero, potion);
        giver.Previewed = (growth, left) =>
        {
            given(hero.heroId);
            counted(left);
            Show(growth);
        };
        Node.Get<Button>()!.Clicked = () =>
        {
            given(hero.heroId);
            giver.Tap();
        };
    }

    void Show(HeroGrowth growth)
    {
        heroLevel.Text = GameCommon.Count(growth.Level);
        exp.Text = growth.ToString();
        slider.FillAmount = growth.Share;
        if (growth.Level > shownLevel && shownLevel > 0)
        {
            levelUpEffect.Node.Active = false;
            levelUpEffect.Node.Active = true;
        }

        shownLevel = growth.Level;
    }
}
