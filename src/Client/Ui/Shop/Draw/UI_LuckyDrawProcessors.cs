using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCCouponResult.EResult;

namespace Client.Ui.Shop.Draw;

/// <summary>
/// The lamp room of the Summoning Tower. Its pages send boats out; what they bring is revealed in the same room, and whoever
/// joined elsewhere may step out here as well.
/// </summary>
[Panel(UITYPE.UI_LuckyDraw, "Game/UI/LuckyDraw/UI_LuckyDrawPanel", Bar = PanelBar.Draw)]
public sealed partial class UI_LuckyDrawProcessors : UIBase
{
    /// <summary>Kinds of boats, by the numbers that requests carry.</summary>
    public enum LuckyDrawType
    {
        moneyDraw = DrawKind.Paper, diamondDraw = DrawKind.Brass, senior = DrawKind.Golden,
        heroDraw = DrawKind.Wish, LimitedTime = DrawKind.Festival, BlackCard = DrawKind.Black,
    }

    public enum LuckDrawShowType { None, NormalExtract, ShowNewHero }

    const int ManyDraws = 10;
    const float GlideSeconds = 0.5f, FadeSeconds = 0.12f, CatchUpSeconds = 1.5f;
    const string skipAnimaKey = "SkipAnimaKey", AskedKey = "DrawAsked";

    static readonly Dictionary<EResult, string> Refusals = new()
    {
        [EResult.NotEnoughGold] = "CommonMoneyNotEnought",
        [EResult.NotEnoughMoney] = "CommonDiamondNotEnought",
        [EResult.InCold] = "CommonInCold",
        [EResult.LowLevel] = "CommonNotEnoughLevel",
    };

    Vector3 roomHome;
    bool isAnswerDue;

    // What there was before the boats that are out: those that had ever left, and what lay in the bag.
    int sentBefore;
    Dictionary<int, int> bagBefore = [];

    /// <summary>Whom the player had when the boats left, and who has been revealed since.</summary>
    HashSet<int> getHeroList = [];

    public LuckDrawShowType showType { get; private set; }
    public LuckyDrawType luckyDrawType { get; private set; } = LuckyDrawType.moneyDraw;
    public int luckyDrawCount { get; private set; } = 1;

    /// <summary>Cards turn at once; new heroes keep their entrance.</summary>
    public bool openFocusState { get; private set; }

    /// <summary>The connection was lost and is back: an answer that was due will not come any more.</summary>
    public bool isReconnect
    {
        get;
        set
        {
            field = value;
            isLoadingHeroing = false;
            if (value && isAnswerDue)
                Run(MeetThoseWhoCame());
        }
    }

    /// <summary>Those who have joined elsewhere and have not stepped out yet.</summary>
    readonly Queue<int> newcomers = [];

    int SentSoFar => Avatar.GetParamDictionaryValue(ParamNameDefs.LRecurithCount, (int)luckyDrawType);

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static IReadOnlyDictionary<int, HeroInfoData> Heroes => DataManager.Instance.heroTeamData.havaHeroList;

    static Dictionary<int, ItemBase> Items => DataManager.Instance.bagData.normalItemList;

    /// <summary>From this level on patrons may pay for a wish in diamonds.</summary>
    static int needVipLevel => GameTables.Current.VIPData.FirstOrDefault(static row => row.enableSouldPull == 1)?.ID ?? 0;

    bool HasPages => luckydrawPanel.Active;

    /// <summary>Boats are out: whoever joins now comes with them.</summary>
    internal bool IsDrawing => isAnswerDue;

    public void SetNormalExtract() => showType = LuckDrawShowType.NormalExtract;

    /// <summary>Only shows somebody who has joined elsewhere.</summary>
    public void SetShowNewHero(params int[] heroes)
    {
        showType = LuckDrawShowType.ShowNewHero;
        Expect(heroes);
    }

    /// <summary>Somebody joins elsewhere while this is open. They step out here, after whoever is on the stage.</summary>
    internal void Receive(params int[] heroes)
    {
        Expect(heroes);
        if (isPlayShowAnimation)
            return;
        UIManager.Instance.OpenUIWindow(UITYPE.UI_LuckyDraw, isRepeat: true);
        Run(Welcome());
    }

    void Expect(IEnumerable<int> heroes)
    {
        foreach (var hero in heroes)
            newcomers.Enqueue(hero);
    }

    /// <summary>Lets the guide point at the first card that is not turned.</summary>
    public void SetNewPlayerData(int id) => goList.Find(static card => !card.IsActive())?.SetNewPlayerData(id);

    public override void OnInit()
    {
        roomHome = view.Position;
        stageHome = heroDrawPos.Position;
        closeButton.Clicked = ClosePanel;
        stageButton.Clicked = GoOn;
        skipButton.Clicked = () =>
        {
            openFocusState = true;
            skipButton.Node.Active = false;
            Hurry();
        };
        extractAgainButton.Clicked = () => Call(luckyDrawType, ManyDraws);
        openFocusToggle.Clicked = () =>
        {
            openFocusState = !openFocusState;
            PlayerPrefsManager.SetAvatarInt(skipAnimaKey, openFocusState ? 1 : 0);
            openFocusCheckMark.Node.Active = openFocusState;
        };
        handbookButton.Clicked = () =>
        {
            Push();
            UIManager.Instance.OpenUIWindow(UITYPE.UI_HandBookButton);
        };
        InitPages();
        if (showType == LuckDrawShowType.None)
            SetNormalExtract();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ClickScreenEvent>(_ => OnPressed());
        Listen<UpdateItemEvent>(_ => InitPanelInfo());
        Listen<CouponEvent>(CouponCb);
        Listen<HeroSpecialityStatEvent>(OnHeroSpecialityStatEvent);
        Listen<CmdRefreshBlackHero>(_ => isLoadingHeroing = false);
        Listen<CmdMonthHero>(month => LoadHeroModel(month.heroID));
        Listen<ResourcesUpdateEvent>(update =>
        {
            // Not with the answer, which may be lost with the link when the black boats already look for somebody else.
            if (update.lParamList.Exists(static parameter => ParamNameDefs.GetDef(parameter.paramHash) == ParamNameDefs.BlackHero))
                LoadBlackHeroModel(Avatar.BlackHero);
            InitPanelInfo();
        });

        // Whoever is met elsewhere leaves the place its music.
        if (showType != LuckDrawShowType.ShowNewHero)
            PlayMusic("StartGame");

        luckydrawPanel.Active = showType == LuckDrawShowType.NormalExtract && goList.Count == 0;
        if (showType == LuckDrawShowType.ShowNewHero)
            Run(ShowGetNewHero());
        else if (HasPages)
            ShowPages();
    }

    public override void Refresh()
    {
        // A festival has begun or ended.
        if (HasPages && limitedTimeButton.Node.Active != Avatar.ServerCouponOpened)
            SelectHeroGradeType(curSelecPage);
    }

    public override void OnHide() => UI_HeroUpgradeProcessors.Await();

    void ClosePanel()
    {
        if (isPlayShowAnimation)
        {
            // Whoever wants to leave does not mind which card it is.
            if (NextCard is { } card)
                Choose(card);
            else
                GoOn();
            return;
        }

        if (UIManager.Instance.IsOpen(UITYPE.UI_GetAward))
            UIManager.Instance.CloseUI(UITYPE.UI_GetAward);
        // Whoever is shown around goes on to where the guide leads.
        if (HasPages || showType == LuckDrawShowType.ShowNewHero || NewPlayerGuideManager.Instance.IsPlayerGuideing())
            Pop();
        else
            ShowPages();
    }

    /// <summary>Back to where boats are sent out.</summary>
    void ShowPages()
    {
        DestroyCards();
        foreach (var part in new[] { itemGoParent, backLightImage.Node, bagArea, againRow.Node, meetButton.Node })
            part.Active = false;
        luckydrawPanel.Active = true;
        luckydrawPanel.GetOrAdd<Group>().Alpha = 1;
        view.MoveTo(roomHome, GlideSeconds).Eased(Ease.OutCubic);
        openFocusState = PlayerPrefsManager.GetAvatarInt(skipAnimaKey, 0) != 0;
        openFocusCheckMark.Node.Active = openFocusState;
        SelectHeroGradeType(curSelecPage);
    }

    /// <summary>Leads to a hero who has come. The boats lie where they are when the player returns.</summary>
    void Meet(int hero)
    {
        if (isPlayShowAnimation || !Heroes.ContainsKey(hero))
            return;
        Push();
        UIManager.Instance.Open<UI_HeroInfo>(panel => panel.preSelectionId = hero);
    }

    public void MoneyLuckyDrawOneTime() => Call(LuckyDrawType.moneyDraw, 1);
    public void MoneyLuckyDrawMultiTimes() => Call(LuckyDrawType.moneyDraw, ManyDraws);
    public void DiamondLuckyDrawOneTime() => Call(LuckyDrawType.diamondDraw, 1);
    public void DiamondLuckyDrawMultiTimes() => Call(LuckyDrawType.diamondDraw, ManyDraws);
    public void BuySeniorSoulBnCard() => Call(LuckyDrawType.senior, 1);
    public void BuySeniorMultiSoulBnCard() => Call(LuckyDrawType.senior, ManyDraws);
    public void BuySoulBnCard() => Call(LuckyDrawType.heroDraw, 1);
    public void BuyMultiSoulBnCard() => Call(LuckyDrawType.heroDraw, ManyDraws);
    public void BuyLimitedTimeBnCard() => Call(LuckyDrawType.LimitedTime, 1);
    public void BuyLimitedTimeMultiBnCard() => Call(LuckyDrawType.LimitedTime, ManyDraws);
    public void BuyBlackBnCard() => Call(LuckyDrawType.BlackCard, 1);
    public void BuyBlackMultiBnCard() => Call(LuckyDrawType.BlackCard, ManyDraws);

    /// <summary>One more of the same kind.</summary>
    public void LuckyDrawAgain() => Call(luckyDrawType, 1);

    /// <summary>A wish that is paid in diamonds.</summary>
    public void BuySoulBN()
    {
        if (Avatar.VipLevel < needVipLevel)
            GameCommon.Refuse("ObjLanguageKey_103006", needVipLevel);
        else if (GameCommon.IsMaterialEnough(ResourceType.Diamonds, DrawKind.DiamondPrice, autoBuy: true))
            Send(LuckyDrawType.heroDraw, 1, useMoney: true);
    }

    /// <summary>Sends boats out; whoever has too few is led to where they come from.</summary>
    /// <returns>Whether they are on their way.</returns>
    bool Call(LuckyDrawType type, int count) => !isPlayShowAnimation && IsAffordable(type, count) && Send(type, count, useMoney: false);

    static bool IsAffordable(LuckyDrawType type, int count)
    {
        var kind = DrawKind.Of((int)type)!;
        return (type != LuckyDrawType.LimitedTime || Avatar.ServerCouponOpened)
            && GameCommon.IsMaterialEnough((ResourceType)kind.Ticket(GameTables.Current), kind.Price(Avatar, count), autoBuy: true);
    }

    bool Send(LuckyDrawType type, int count, bool useMoney)
    {
        if (isAnswerDue)
            return false;
        (isAnswerDue, luckyDrawType, luckyDrawCount) = (true, type, count);
        (getHeroList, sentBefore, bagBefore) = ([.. Heroes.Keys], SentSoFar, Items.ToDictionary(static item => item.Key, static item => item.Value.size));
        if (HasPages)
            AClientApis.OnCouponRefresh((int)type);
        AClientApis.OnCoupon((int)type, count, bInGuide: false, useMoney);
        return true;
    }

    void CouponCb(CouponEvent answer)
    {
        isAnswerDue = false;
        if (answer.eResult == EResult.Success)
        {
            luckyDrawType = (LuckyDrawType)answer.couponID;
            Run(Reveal(answer.lItems1));
            return;
        }

        lastClickItem = null;
        if (Refusals.TryGetValue(answer.eResult, out var reason))
            GameCommon.Refuse(reason);
        else if (answer.eResult == EResult.LowVipLevel)
            GameCommon.Refuse("needVipLevel", needVipLevel);
        else
            GameCommon.ShowBuyResourceWindow((ResourceType)DrawKind.Of((int)luckyDrawType)!.Ticket(GameTables.Current));
    }

    /// <summary>The link was lost while boats were out. What they brought is here by now, and is shown all the same.</summary>
    IEnumerator<Wait> MeetThoseWhoCame()
    {
        // The player's things arrive right after the player.
        yield return Wait.Seconds(CatchUpSeconds);
        (isAnswerDue, lastClickItem) = (false, null);
        InitPanelInfo();
        if (SentSoFar == sentBefore)
        {
            GameCommon.Refuse("Call_NotSent");
            yield break;
        }

        Expect(Heroes.Keys.Where(hero => !getHeroList.Contains(hero)));
        yield return Wait.For(Run(Welcome()));
        if (Items.Values.Where(item => item.size > bagBefore.GetValueOrDefault(item.mTableId)).Select(item =>
                new ItemInfo { contentID = item.mTableId, num = item.size - bagBefore.GetValueOrDefault(item.mTableId) }).ToList() is { Count: > 0 } gifts)
            UIManager.Instance.Open<UI_GetAwardProcessors>(panel => panel.ShowPanel(gifts));
    }
}
