using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Client.Ui.Shop;
using Client.Ui.Shop.Draw;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Common;

/// <summary>Ways from one screen to another that many of them offer.</summary>
public static partial class GameCommon
{
    public static void CommonOpenExchangeMoney() => UIManager.Instance.OpenUIWindow(UITYPE.UI_ExchangeMoney);
    public static void CommonOpenVipRecharge() => UIManager.Instance.OpenUIWindow(UITYPE.UI_Recharge);
    public static void CommonOpenPasses() => UIManager.Instance.Open<UI_RechargePanel>(static panel => panel.JumpToPasses());
    public static void CommonVIPNotLevel() => CommonOpenVipLevels();

    /// <summary>What each VIP level brings, at the player's own.</summary>
    public static void CommonOpenVipLevels() => UIManager.Instance.Open<UI_RechargePanel>(static panel => panel.JumpToVip(AClientApis.myAvatar?.VipLevel ?? 0));

    public static void CommonOpenCardShop() => OpenShop(ERandomShopType.CouponShop);
    public static void CommonOpenRefreshTicket() => CommonOpenCardShop();
    public static void CommonOpenLuckDraw() => UIManager.Instance.OpenUIWindow(UITYPE.UI_LuckyDraw);

    public static void CommonOpenExchangeEnergy() => UIManager.Instance.Open<UI_ExchangeEnergyProgress>(panel => panel.isClosePop = false);

    public static void CommonOpenBlackCardShop()
    {
        if (IsBuilt(BuildingType.Fortune, isShowTips: true))
            OpenShop(ERandomShopType.ArenaShop);
    }

    /// <param name="isClosePop">Closing it leads back to the screen that was pushed; otherwise to the one behind.</param>
    internal static void OpenShop(ERandomShopType shop, bool isClosePop = true) => UIManager.Instance.Open<UI_GeneralShopProcessors>(panel =>
    {
        panel.SetData(shop);
        panel.isClosePop = isClosePop;
    }, isRepeat: true); // it may stand behind the window that leads here, which is to wait until the player leaves it

    public static void CommonOpenApplicationInNews(int message)
    {
        if (GameTables.Current.Messages.Contains(message))
            UIManager.Instance.Open<UI_ApplicationInNews>(panel => panel.SetData(message));
    }

    /// <summary>Celebrates what a hero has reached.</summary>
    public static void OpenHeroUpgradePanel(UpgradeOccasion occasion, int hero) => Celebrate<UI_HeroUpgradeProcessors>(panel => panel.ShowPanel(occasion, hero));

    /// <summary>Celebrates a new level of the player.</summary>
    public static void ShowPlayerLevelUp() => Celebrate<UI_HeroUpgradeProcessors>(static panel => panel.ShowPlayerLevelUpPanel());

    /// <summary>Celebrates heroes who have just joined, one after the other.</summary>
    public static void ShowNewHero(params int[] heroes)
    {
        DataManager.Instance.heroTeamData.Strangers.ExceptWith(heroes);
        if (UIManager.Instance.GetShown<UI_LuckyDrawProcessors>() is { } tower)
            tower.Receive(heroes);
        else
            Celebrate<UI_LuckyDrawProcessors>(panel => panel.SetShowNewHero(heroes));
    }

    /// <summary>Celebrates a new star, and first the rarity that came with it.</summary>
    internal static void ShowNewStar(HeroInfoData hero)
    {
        if (GameTables.Current.HeroBase.GetElement(hero.heroId) is not { } row)
            return;
        var grade = GetHeroRarityType(row.InitHero_star_lv, hero.heroStar, row.MaxStar);
        if (grade != GetHeroRarityType(row.InitHero_star_lv, hero.heroStar - 1, row.MaxStar))
            Celebrate<UI_HeroUpgradeRarity>(panel => panel.SetData(hero.heroId, grade));
        else
            OpenHeroUpgradePanel(UpgradeOccasion.Star, hero.heroId);
    }

    /// <summary>Opens a screen that a table names, at the page that it names or at its first.</summary>
    /// <param name="page">A <see cref="HeroPage"/> of a hero, a <see cref="StageMapType"/> of the map, an <see cref="ERandomShopType"/> of the market.</param>
    internal static bool OpenScreen(UITYPE screen, int page = 0)
    {
        var windows = UIManager.Instance;
        if (!windows.OpenUIWindow(screen, isRepeat: true)) // it may stand behind the window that leads here
            return false;
        switch (windows.GetUIData(screen)!.uibase)
        {
            case UI_PveMainMap map:
                map.SetMapStageType(page == (int)StageMapType.ActivityStage ? StageMapType.ActivityStage : StageMapType.PveStage);
                break;
            case UI_HeroInfo hero when Enum.IsDefined((HeroPage)page):
                hero.page = (HeroPage)page;

                // The strongest have often learnt all that their level allows.
                if (hero.page == HeroPage.Skills)
                    hero.preSelectionId = UI_HeroInfo.Sorted().FirstOrDefault(static pupil => GameTables.Current.HeroBase.GetElement(pupil.heroId) is { } row && HeroSkills.HasDot(pupil, row))?.heroId ?? -1;
                break;
            case UI_GeneralShopProcessors market when Enum.IsDefined((ERandomShopType)page):
                market.SetData((ERandomShopType)page);
                break;
        }

        return true;
    }

    /// <summary>Leads to where something is done. The screen that asks for it waits and comes back.</summary>
    internal static void GoTo(UIBase from, UITYPE screen, int page = 0)
    {
        if (screen == UITYPE.NONE)
        {
            Refuse("CommonDataError");
        }
        else if (FunctionuiIsOpen(screen, isShowTips: true))
        {
            if (UIManager.Instance.HasLayout(screen))
                from.Push();
            OpenScreen(screen, page);
        }
    }

    /// <summary>Explains where to get an item.</summary>
    /// <param name="wish">What it is for, and where a fight for it leads back; null for the bag.</param>
    public static void OpenItemDetails(int item, BattleGetItemInfo? wish = null) =>
        UIManager.Instance.Open<UI_CommonItemDetails>(panel => (panel.currenShowItemBase, panel.Wish) = (item, wish));

    static void Celebrate<T>(Action<T> prepare) where T : UIBase
    {
        // What is celebrated needs no short message on top of it.
        UIManager.Instance.CloseUI(UITYPE.UI_FunctionTip);
        UIManager.Instance.Open(prepare);
    }

    /// <summary>Lets the player choose how many of something, beside a place on the screen.</summary>
    /// <param name="max">Most units.</param>
    /// <param name="canSelectMax">Most groups.</param>
    /// <param name="selected">Groups chosen already.</param>
    /// <param name="callback">Told each step.</param>
    /// <param name="item">What the way to more leads to; -1 for none.</param>
    public static void PushSelectItem(int max, int canSelectMax, int selected, int groupCount, Vector3 position, Action<int>? callback, int item = -1, Action<int>? getCallback = null) =>
        UIManager.Instance.Open<UI_CommonSelectItem>(panel => panel.SetData(max, canSelectMax, selected, groupCount, position, callback, item, getCallback));

    public static void QuitGuild() => AClientApis.OnQuitGuild();

    /// <summary>Asks the server for today's news, when nothing else wants the player's eyes.</summary>
    public static void OpenApplicationInNews()
    {
        var now = TimeProvider.System.GetLocalNow();
        if (AClientApis.myAvatar is not null && FunctionIsOpen(FunctionOpenType.OpenApplicationInNews)
            && !SceneManager.Instance.IsBattleScene() && !NewPlayerGuideManager.Instance.HasNews && !NewPlayerGuideManager.Instance.IsPlayerGuideing() && UIManager.Instance.IsOnlyOpenMain())
            AClientApis.OnGetTrigger(now.Day, now.Hour);
    }

    public static void ShowQualificationSystemPayBought() => Confirm(Format("GoToOpenQualificationsIntegral", 1), CommonOpenPasses);

    /// <summary>Offers to buy what is left of the pass.</summary>
    public static void ShowQualificationSystemCompleteAll()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        var steps = GameTables.Current.DoubleTaskRewards.Where(step => step.ActivityID == 0).ToList();
        var score = GameTables.Current.ItemParams.GetElement(steps.LastOrDefault()?.NeedScoreType ?? 0) is { } row ? avatar.GetIntParamValue(row.ParamDBName) : 0;
        var price = avatar.DoubleTaskCompleteAllNeedMoney;
        Confirm(Format("QualificationsIntegral_OneKeyComplete", price, steps.Select(step => step.NeedScoreCount).DefaultIfEmpty().Max() - score), () =>
        {
            if (IsMaterialEnough(ResourceType.Diamonds, price, autoBuy: false))
                AClientApis.OnDoubleTaskCompleteAll();
        });
    }

    /// <summary>The VIP level that so much more experience would lead to.</summary>
    public static int IncreaseVipExp(int more)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return 0;
        var (level, total) = (avatar.VipLevel, avatar.VipExp + more);
        while (GameTables.Current.VIPData.GetElement(level + 1) is { } next && next.vipExp <= total)
            level++;
        return level;
    }
}
