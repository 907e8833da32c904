/*
 * Runs the shop panel with its tabs for monthly cards, parcels, diamonds, passes and VIP levels,
 * and two pop-ups that offer single products. OnInit wires buttons and tabs once; a Jump method
 * may then choose the tab that OnShow opens and forgets again. Refresh builds the cards from the
 * payment table, while RefreshAll only updates those already built, after resource changes and
 * confirmed purchases. Without a store both stop after the VIP part. The VIP page shares
 * curShowIndex and isOwnLevel, which ShowVip keeps in step.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Scene;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>
/// The diamond stall: what is paid with money, and what VIP levels bring. A platform without a store shows where diamonds come
/// from in the game instead of goods that nobody can buy.
/// </summary>
[Panel(UITYPE.UI_Recharge, "Game/UI/Recharge/UI_RechargePanel", Bar = PanelBar.Diamonds)]
public sealed partial class UI_RechargePanel : UIBase
{
    const string RestorePrompt = "RestoreTransaction";

    /// <summary>
    /// The VIP level on view, which need not be the player's own. ShowVip keeps it within the
    /// table.
    /// </summary>
    int curShowIndex;
    /// <summary>
    /// True while the page shows the player's own level; Refresh uses it to decide whether to
    /// follow a level-up.
    /// </summary>
    bool isOwnLevel;
    /// <summary>
    /// The tab asked for by a Jump method. OnShow uses it once and sets it back to null, which
    /// means the diamond tab.
    /// </summary>
    Toggle? first;
    /// <summary>
    /// Products behind the open pop-ups. The buttons read them at the time of the click, so they
    /// must be set before a pop-up is shown.
    /// </summary>
    ZOR_Data_Payment? originaPaymentData, upgradePaymentData, monthlyCardData;

    static bool IsApple => GameMain.Instance.channel is Channel.AppleUSA or Channel.AppleCHN;
    /// <summary>
    /// Takes for granted that an avatar exists, so the members that use it may run only after one
    /// has been set.
    /// </summary>
    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>Opens at a VIP level; asked for before the panel is seen.</summary>
    public void JumpToVip(int page) => (curShowIndex, first) = (page, vipToggle);

    /// <summary>Opens at the passes, where they are sold.</summary>
    public void JumpToPasses() => first = SdkPlugins.HasStore ? passToggle : null;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        Leads(monthlyCardToggle, monthlyCardPage);
        Leads(giftPackageToggle, giftPackagePage);
        // Without a store the diamond tab leads to the sources page, and no tab would then control
        // this page, so it is switched off beforehand.
        shadowCardPage.Active = false;
        Leads(shadowCardToggle, SdkPlugins.HasStore ? shadowCardPage : sourcesPage);
        Leads(passToggle, passPage);
        Leads(vipToggle, vipPage);
        monthlyCardToggle.Node.Active = giftPackageToggle.Node.Active = SdkPlugins.HasStore;
        vipRechargeButton.Clicked = () => shadowCardToggle.IsOn = true;
        // May ask for -1, just as the right button may ask for one past the end; ShowVip clamps
        // both.
        leftButton.Clicked = () => ShowVip(curShowIndex - 1);
        rightButton.Clicked = ShowNextVipContent;

        tasksButton.Clicked = () => Leave(UITYPE.UI_DailyTask, () => UIManager.Instance.OpenUIWindow(UITYPE.UI_DailyTask));
        chaptersButton.Clicked = () => Leave(UITYPE.UI_PveMainMap, UI_BuildingItem.OpenAdventure);
        towerButton.Clicked = () => Leave(UITYPE.UI_TowerPanel, static () => DataManager.Instance.buildData.GetBuildingScript((int)BuildingType.Tower)?.Visit());

        purchaseCloseButton.Clicked = () => purchasePanel.Active = false;
        confirmButton.Clicked = () => BuyProduct.Order(originaPaymentData);
        upgradeButton.Clicked = () => BuyProduct.Order(upgradePaymentData);
        monthCloseButton.Clicked = () => monthCardPanel.Active = false;
        monthConfirmButton.Clicked = () =>
        {
            if (monthlyCardData is not null)
                BuyProduct.Order(monthlyCardData);
        };
        monthlyCardItem.Explain = OpenMonthCardBuyPanel;
        termsButton.Clicked = GameCommon.OpenTermsoFservice;
        privacyButton.Clicked = GameCommon.OpenPrivacypolicy;
        restoreTransaction.Clicked = static () =>
        {
            NetPromptManager.Instance.AddConnectingPrompt(RestorePrompt, 10);
            RuntimePlugin.CallFunctionNoReturn("RestoreTransaction");
        };
    }

    public override void OnShow()
    {
        base.OnShow();
        AClientApis.OnDisableTrigger(ETriggers.FirstOpenIAPStore);
        Listen<ResourcesUpdateEvent>(update =>
        {
            // A change of money closes the exchange offer, while other resource changes leave it
            // open and only redraw the cards.
            if (update.lParamList.Exists(static parameter => ParamNameDefs.GetDef(parameter.paramHash) == ParamNameDefs.Money))
                purchasePanel.Active = false;
            RefreshAll();
        });
        // Confirmations arrive by two messages, this one and CmdCheckOrder. Both end in
        // BuyCompleteRefresh on success, and any other result changes nothing here.
        Listen<ResultAppleVerify>(answer =>
        {
            if (answer.eResult == GCAppleVerifyResult.EResult.Success)
                BuyCompleteRefresh();
        });
        Listen<CmdCheckOrder>(answer =>
        {
            if (answer.eResult == GCCheckOrderResult.EResult.Success)
                BuyCompleteRefresh();
        });
        // Pop-ups left open at the last visit don't come back.
        purchasePanel.Active = monthCardPanel.Active = false;
        monthlyCardDescription.Node.Active = IsApple;
        (first ?? shadowCardToggle).IsOn = true;
        // Has to run before first is cleared, since only the comparison tells whether curShowIndex
        // is a requested level or a leftover of the last visit.
        ShowVip(first == vipToggle ? curShowIndex : Avatar.VipLevel);
        first = null;
        // Comes after the listeners are registered, so that they are in place for any answers that
        // follow.
        if (SdkPlugins.HasStore)
            SdkPlugins.SupplementOrder();
    }

    /// <summary>The card of each product is built once; afterwards they only follow what the avatar has bought.</summary>
    public override void Refresh()
    {
        // Stands before the store check, because VIP progress is shown on platforms without a
        // store too.
        UpdateVIPExp();

        // Whoever looks at their own level moves up with it.
        ShowVip(isOwnLevel ? Avatar.VipLevel : curShowIndex);
        GameCommon.ShowOpen(towerButton, GameCommon.FunctionuiIsOpen(UITYPE.UI_TowerPanel));
        if (!SdkPlugins.HasStore)
            return;
        // SetData rather than Refresh, so that the hero's card is chosen anew for the current
        // month.
        monthlyCardItem.SetData(MonthlyCardType.HeroMonthlyCard);
        powermonthlyCardItem.SetData(MonthlyCardType.PowerMonthlyCard);
        vipmonthlyCardItem.SetData(MonthlyCardType.VIPMinthlyCard);

        var products = Products.All.Where(static row => row.Enable == 1).ToList();
        // Diamond products are split by gainItems: those without items fill the plain list, those
        // with items the diamond bags further down.
        List<ZOR_Data_Payment> diamonds = [.. products.Where(static row => row.payType == (int)EPaymentType.Diamond)];
        rechargeItem.Fill([.. diamonds.Where(static row => row.gainItems.Length == 0)], static (card, product) => card.SetData(product.ID));
        // Moves the fund card to the last place among its siblings, index 6 of 7 children. It
        // follows the fill so that the count is taken when the cards are there.
        fundRechargeItem.Node.SiblingIndex = fundRechargeItem.Node.Parent!.Children.Count - 1;
        fundRechargeItem.Refresh();

        // Only some builds sell passes.
        List<ZOR_Data_Payment> passes = [.. products.Where(static row => row.payType is >= (int)EPaymentType.DoubleTask1 and <= (int)EPaymentType.DoubleTask6)];
        passToggle.Node.Active = passes.Count > 0;
        passItem.Fill(passes, static (card, product) => card.SetData(product));

        // Beginners see the parcel that they grow out of first.
        var level = products.Where(static row => row.payType == (int)EPaymentType.LevelPackage && row.MaxLvl > Avatar.Level).MinBy(static row => row.MaxLvl);
        // With an avatar at level 12 and level packages up to 10, 20 and 30, the one for 20 leads:
        // 10 is outgrown, and 20 is the lowest limit left. When all are outgrown, MinBy gives null
        // and the list holds only gift packages.
        giftBagRechargeItem.Fill(
            [.. level is null ? [] : new[] { level }, .. products.Where(static row => row.payType == (int)EPaymentType.GiftPackage)], static (card, product) => card.SetData(product));
        diamondBagItem.Fill([.. diamonds.Where(static row => row.gainItems.Length > 0)], static (card, product) => card.SetData(product.ID));
    }

    void RefreshAll()
    {
        UpdateVIPExp();
        if (!SdkPlugins.HasStore)
            return;
        foreach (var card in new[] { monthlyCardItem, powermonthlyCardItem, vipmonthlyCardItem })
            card.Refresh();
        // Both lists use the same kind of card. Fill isn't called here, so products newly enabled
        // in the table appear only after Refresh.
        foreach (var card in rechargeItem.Shown.Concat(diamondBagItem.Shown))
            card.Refresh();
        foreach (var card in giftBagRechargeItem.Shown)
            card.Refresh();
        foreach (var card in passItem.Shown)
            card.Refresh();
        fundRechargeItem.Refresh();
    }

    /// <summary>The server has confirmed a purchase.</summary>
    void BuyCompleteRefresh()
    {
        purchasePanel.Active = monthCardPanel.Active = false;
        RefreshAll();
    }

    /// <summary>The store has looked for purchases that this device has forgotten.</summary>
    public static void RestoreTransaction(int count) =>
        GameCommon.Refuse($"MonthlyCard_RestoreTransaction0{(count < 1 ? 1 : SdkPlugins.currentLoginType is LoginType.None or LoginType.Tourist ? 2 : 3)}");

    /// <summary>
    /// Takes VIP rows to be numbered from 0 to Count - 1. At level 3 with 450 points and 600 needed
    /// in row 4, the slider stands at 0.75 and 150 are missing. At the highest level the last row's
    /// own figure is used instead.
    /// </summary>
    public void UpdateVIPExp()
    {
        var (level, exp, last) = (Avatar.VipLevel, Avatar.VipExp, GameTables.Current.VIPData.Count - 1);
        var isHighest = level >= last;
        var needed = GameTables.Current.VIPData.GetElement(isHighest ? last : level + 1)?.vipExp ?? 0;
        vipLevelText.Text = GameCommon.Count(level);
        // The cast avoids integer division, which would give 0 until the level is full; the test
        // for 0 keeps the division from failing to give a usable value.
        vipSlider.Value = isHighest || needed == 0 ? 1 : (float)exp / needed;
        // At the highest level the points can still lie below that level's figure; the text then
        // differs from the one for players who have reached it.
        vipExpText.Text = !isHighest ? GameCommon.Format("RechargeVIpExp", GameCommon.Count(exp), GameCommon.Count(needed))
            : LanguageManager.GetValue(exp < needed ? "MaxVipTips" : "PermanentMaxVipTips");
        vipNext.Node.Active = !isHighest;
        vipNeedText.Text = GameCommon.Count(Math.Max(needed - exp, 0));
        nextVipText.Text = GameCommon.Format("Common_VIP", level + 1);
        vipRechargeButton.Node.IsGrey = isHighest;
    }

    public void ShowNextVipContent() => ShowVip(curShowIndex + 1);

    void ShowVip(int level)
    {
        var last = GameTables.Current.VIPData.Count - 1;
        // The table needs at least one row, because Math.Clamp throws when the upper bound is
        // below the lower one.
        curShowIndex = Math.Clamp(level, 0, last);
        // Worked out on each change of page: a player at level 3 who views 3 is taken along to 4,
        // while one who views 7 stays at 7.
        isOwnLevel = curShowIndex == Avatar.VipLevel;
        vipPrivilegeContents.SetData(curShowIndex);
        leftButton.Node.Active = curShowIndex > 0;
        rightButton.Node.Active = curShowIndex < last;
    }

    /// <summary>Offers a product beside the bigger one that it can be exchanged for.</summary>
    public void OpenPurchasePanel(int product)
    {
        originaPaymentData = GameTables.Current.Payment.GetElement(product);
        // The bigger product points back through Relation. The ID check keeps a product that names
        // itself from being offered as its own upgrade; of several matches the first in the table
        // wins.
        upgradePaymentData = GameTables.Current.Payment.FirstOrDefault(row => row.ID != product && row.Relation == product);
        if (originaPaymentData is null)
            return;
        purchasePanel.Active = true;
        Show(originaPaymentData, originNameText, originIcon, originMoneyText);
        originaPaymentData.ShowPrice(originPriceText, originDiscount.Node, originDiscountText);
        // Without an upgrade the pop-up still opens, with only the original product in it.
        upgradePanel.Active = upgradePaymentData is not null;
        if (upgradePaymentData is null)
            return;
        Show(upgradePaymentData, upgradeNameText, upgradeIcon, upgradeMoneyText);
        upgradePaymentData.ShowPrice(upgradePriceText, upgradeDiscount.Node, upgradeDiscountText);

        static void Show(ZOR_Data_Payment goods, Label name, Image icon, Label money)
        {
            goods.ShowName(name, icon);
            money.Text = GameCommon.Format("Recharge_Diamonds", GameCommon.Count(goods.gainMoney));
        }
    }

    /// <summary>Tells in numbers what the card of this month's hero brings.</summary>
    public void OpenMonthCardBuyPanel(int product)
    {
        monthlyCardData = GameTables.Current.Payment.GetElement(product);
        if (monthlyCardData is null)
            return;
        monthCardPanel.Active = true;
        var today = ApiDateTime.Now;
        // Rows above the player's VIP level are dropped, and of those left for a day the last one
        // counts. The table must therefore list higher levels later: at VIP 3, rows for 0, 2 and 4
        // in that order give the row for 2.
        var rewards = GameTables.Current.MonthSubscriptionRewards.Where(static row => row.vipLevel <= Avatar.VipLevel)
            .GroupBy(static row => row.day).ToDictionary(static rows => rows.Key, static rows => rows.Last().rewards);
        dayDiamondsText.Text = GameCommon.Count(Diamonds(today.Day));
        // Counts PayCouponCount days with today as the first. AddDays carries over the end of the
        // month, so from 31 January the next day looks up the rewards of day 1.
        totalDiamondsText.Text = GameCommon.Count(Enumerable.Range(0, InitValueDefs.PayCouponCount).Sum(day => Diamonds(today.AddDays(day).Day)));
        // Searches the rows of all VIP levels and takes the first matching part, unlike the
        // diamonds above, which follow the player's level.
        heroFragmentText.Text = GameCommon.Count(GameTables.Current.MonthSubscriptionRewards.SelectMany(static row => row.rewards)
            .FirstOrDefault(static part => part.field1 == InitValueDefs.ID_MonthSubscriptionHeroPiece).field2);
        vipPointsText.Text = GameCommon.Count(monthlyCardData.gainVIPExp);
        GameCommon.SetChannelPayMentPrice(monthPriceText, monthlyCardData.price);

        var hero = GameTables.Current.HeroBase.GetElement(GameTables.Current.MonthSubscriptionHeroes.FirstOrDefault(row => row.month == today.Month)?.heroID ?? 0);
        monthHeroItem.Node.Active = hero is not null;
        monthHeroNameText.Text = hero is null ? "" : LanguageManager.GetValue(hero.NameKey);
        if (hero is not null)
        {
            // Made only to find the atlas and icon name of the hero's fragment; it isn't given to
            // the player.
            var keepsake = new ItemBase(hero.HeroFragmentId);
            GameCommon.SetSprite(heroFragmentIcon, keepsake.atlasPath, keepsake.iconName);
            monthHeroItem.SetData(hero.Id);
        }

        // Adds up the diamond parts of one day and leaves out other rewards; a day without a row
        // counts as 0.
        int Diamonds(int day) => rewards.TryGetValue(day, out var parts) ? parts.Where(static part => part.field1 == (int)ResourceType.Diamonds).Sum(static part => part.field2) : 0;
    }

    /// <summary>
    /// Ties a page to its tab, first by the tab's present state and then by each change.
    /// </summary>
    void Leads(Toggle tab, Node page)
    {
        page.Active = tab.IsOn;
        tab.Changed = isOn =>
        {
            page.Active = isOn;
            // Asks the monthly tab itself, not isOn, because this handler serves the other tabs as
            // well.
            paymentInfo.Node.Active = IsApple && monthlyCardToggle.IsOn;
        };
    }

    /// <summary>Waits until the other panel is closed, if it could be opened.</summary>
    void Leave(UITYPE panel, Action open)
    {
        // Must come first, since the check below finds out whether the panel really opened. If it
        // did not, this panel stays where it is.
        open();

        // The player may have come from there, and is not to find this one before it again.
        if (UIManager.Instance.IsOpen(panel) && UIManager.Instance.OpenUIWindow(panel, isRepeat: true))
            Push();
    }
}
