using Client.Api;
using Client.Modules;
using Engine.Scene;
using Engine.Ui;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop.Draw;

/// <summary>The pages: who may come, who comes for certain, and what it takes.</summary>
public sealed partial class UI_LuckyDrawProcessors
{
    /// <param name="One">Says what one boat takes, and <paramref name="Ten"/> what ten take.</param>
    /// <param name="Count">How many boats are left until somebody comes for certain, where a number of its own shows it.</param>
    sealed record Page(
        HeroGrade Grade, LuckyDrawType Draw, Node Body, Button Tab, Image Mark, Label One, Label Ten, IReadOnlyList<CallGuest> Guests,
        Label? Promise = null, string Text = "", Label? Count = null);

    /// <summary>How the head of a page looks after its guest: back, ribbon, and the styles of large and small words.</summary>
    static readonly (string Colour, int Font, int SmallFont)[] Colours = [("hong", 117, 122), ("huang", 119, 125), ("lv", 118, 124), ("zi", 120, 123)];

    Page[] pages = [];
    bool isLoadingHeroing;

    /// <summary>The page on show; whoever opens the panel may choose it before the first frame.</summary>
    public HeroGrade curSelecPage { get; set; } = HeroGrade.r;

    void InitPages()
    {
        pages =
        [
            new(HeroGrade.r, LuckyDrawType.moneyDraw, moneyDrawPanel, rbutton, rCheckmark, oneMoney, mulitiMoney, moneyGuests, distancePumpingText, "DistancePumpingHeroTips_01"),
            new(HeroGrade.sr, LuckyDrawType.diamondDraw, diamondDrawPanel, srbutton, srCheckmark, oneDiamond, mulitiDiamond, diamondGuests,
                srPumpingText, "DistancePumpingHeroTips_02", heroCountPumpingText),
            new(HeroGrade.ssr, LuckyDrawType.senior, findFragmentPanel, ssrbutton, ssrCheckmark, heroCostText, heroMuiltiCostText, [],
                seniorText, "DistancePumpingHeroTips_03", seniorCountPumpingText),
            new(HeroGrade.middle, LuckyDrawType.heroDraw, IntermediatePanel, intermediateButton, interCheckMark, heroOneCostText, heroTenCostText, wishGuests,
                wishPumpingText, "DistancePumpingHeroTips_03", wishCountPumpingText),
            new(HeroGrade.limitedtime, LuckyDrawType.LimitedTime, limitedTimePanel, limitedTimeButton, limitedTimeMark, limitedtimeCostText, limitedtimeMuiltiCostText, []),
            new(HeroGrade.blackCard, LuckyDrawType.BlackCard, blackCardPanel, blackCardButton, blackCardMark, blackCardCostText, blackCardMuiltiCostText, [], blackPumpingText, "DistancePumpingHeroTips_04"),
        ];
        foreach (var page in pages)
            page.Tab.Clicked = () =>
            {
                if (page.Grade is HeroGrade.ssr or HeroGrade.limitedtime)
                    RedTipsManager.Instance.AddTipsTypeState(page.Grade == HeroGrade.ssr ? "10004" : "10005", false, true);
                SelectHeroGradeType(page.Grade);
            };
        var ticket = new ItemBase(DrawKind.Of(DrawKind.Festival)!.Ticket(GameTables.Current));
        GameCommon.SetSprite(limitedoneCostImage, ticket.atlasPath, ticket.iconName);
        GameCommon.SetSprite(limitedTenCostImage, ticket.atlasPath, ticket.iconName);
        functionIntroduce.Clicked = Explain;
        blackCardInfoButton.Clicked = () => GameCommon.OpenIntroduction([new("", "LuckyDraw_BlackCardFunctionIntroduce"), Chances()]);
        blackCardRandomHeroButton.Clicked = RefreshBlackHero;
    }

    void SelectHeroGradeType(HeroGrade grade)
    {
        limitedTimeButton.Node.Active = Avatar.ServerCouponOpened;
        ShowBlackCards(GameCommon.GetItemNum(ResourceType.BlackShadowCard) > 0);
        if (pages.First(page => page.Grade == grade) is not { Tab.Node.Active: true })
            grade = HeroGrade.r;
        curSelecPage = grade;
        foreach (var page in pages)
        {
            page.Mark.Node.Active = page.Grade == grade;
            page.Body.Active = page.Grade == grade;
        }

        functionIntroduce.Node.Active = grade != HeroGrade.blackCard;
        InviteGuests(pages.First(page => page.Grade == grade));
        InitPanelInfo();
    }

    /// <summary>Black boats are rare; whoever has none hears nothing of them.</summary>
    void ShowBlackCards(bool hasSome)
    {
        blackCardButton.Node.Active = hasSome;
        var bar = UIManager.Instance.GetUIScript<UI_CommonResources>();
        if (hasSome)
            bar?.ForceOpen(ResourceType.BlackShadowCard);
        else
            bar?.ForceNotOpen(ResourceType.BlackShadowCard);
        if (mUIData is { } record && record.showResourceType.Contains(ResourceType.BlackShadowCard) != hasSome)
            record.showResourceType = hasSome
                ? [.. record.showResourceType, ResourceType.BlackShadowCard]
                : [.. record.showResourceType.Where(static kind => kind != ResourceType.BlackShadowCard)];
    }

    /// <summary>Others each time: the best whom the boats may bring stand in front.</summary>
    void InviteGuests(Page page)
    {
        switch (page.Grade)
        {
            case HeroGrade.ssr:
                LoadHeroModel(DataManager.Instance.platerData.monthHeroid);
                break;
            case HeroGrade.limitedtime:
                LoadLimitedHeroModel(Avatar.ServerCouponHeroID);
                break;
            case HeroGrade.blackCard when Avatar.BlackHero > 0:
                LoadBlackHeroModel(Avatar.BlackHero);
                break;
            case HeroGrade.blackCard:
                blackopImage.Node.Active = false; // until it bears a name
                RefreshBlackHero();
                break;
            default:
                var kind = DrawKind.Of((int)page.Draw)!;
                var callers = kind.Chances(Avatar.Rules.Items).OrderByDescending(static chance => chance.field1)
                    .SelectMany(static chance => DrawKind.Born(GameTables.Current, chance.field1).OrderBy(static _ => Random.Shared.Next()));
                foreach (var (guest, hero) in page.Guests.Reverse().Zip(callers))
                    guest.Show(hero);
                break;
        }
    }

    /// <summary>What boats take, beside what the player has.</summary>
    void InitPanelInfo()
    {
        // News may come before the first frame.
        if (pages.Length == 0)
            return;
        foreach (var page in pages)
        {
            page.One.Text = CostOf(page.Draw, 1);
            page.Ten.Text = CostOf(page.Draw, ManyDraws);
        }

        var isPatron = Avatar.VipLevel >= needVipLevel;
        heroMoneyText.Text = isPatron ? GameCommon.Count(DrawKind.DiamondPrice) : GameCommon.Format("Call_Patron", needVipLevel);
        GameCommon.SetSprite(heroMoneyIcon, isPatron ? "icons/gem" : "icons/lock");
        heroMoneyButton.Node.IsGrey = !isPatron;
        (onceMoreText.Text, OnceAgainText.Text) = (CostOf(luckyDrawType, 1), CostOf(luckyDrawType, ManyDraws));
        RefreshLotteryCount();
    }

    static string CostOf(LuckyDrawType type, int count)
    {
        var kind = DrawKind.Of((int)type)!;
        var price = kind.Price(Avatar, count);
        return price == 0 ? LanguageManager.GetValue("CommonFree") : $"{GameCommon.Count(GameCommon.GetItemNum(kind.Ticket(GameTables.Current)))}/{GameCommon.Count(price)}";
    }

    /// <summary>Says who comes for certain, and when.</summary>
    public void RefreshLotteryCount()
    {
        var page = pages.First(page => page.Grade == curSelecPage);
        if (page.Promise is null)
            return;
        var left = DrawKind.Of((int)page.Draw)!.Left(Avatar);
        page.Count?.Text = GameCommon.Count(left);
        page.Promise.Text = page.Grade != HeroGrade.blackCard ? GameCommon.Format(page.Text, left)
            : Avatar.BlackHero > 0 ? GameCommon.Format(page.Text, NameOf(Avatar.BlackHero), left)
            : "";
    }

    /// <summary>The guest of these two weeks.</summary>
    void LoadHeroModel(int heroid)
    {
        var (first, last) = ApiDateTime.TowWeekIndexTimeSession;

        // Whoever comes on the last day of a year stays for the first fortnight of the next.
        if (last.Year > first.Year)
            last = new(last.Year, 1, 14);
        montyInfoText.Text = GameCommon.Format("Call_Days", first, last);
        Introduce(heroid, monthheroDrawPos, seniorDisPumpingText, "LuckyDrawTips01", seniorBgImage, seniorTopImage, montyInfoText);
    }

    void LoadLimitedHeroModel(int heroid)
    {
        Countdown.Start(limiteInfoText, static () => Avatar.ServerCouponEndTime - ApiDateTime.SecondsFromBegin(), static time => GameCommon.Format("MapEvent_RemainingTime", time));
        Introduce(heroid, limiteheroDrawPos, limitePumpingText, "LuckyDrawTips02", limiteBgImage, limiteopImage, limiteInfoText);
    }

    void LoadBlackHeroModel(int heroid)
    {
        blackopImage.Node.Active = true;
        Introduce(heroid, blackheroDrawPos, blackInfoText, "{0}", blackBgImage, blackopImage, null);
    }

    static void Introduce(int hero, CallGuest place, Label name, string text, Image back, Image ribbon, Label? note)
    {
        if (GameTables.Current.HeroBase.GetElement(hero) is not { } row)
            return;
        place.Show(hero);
        name.Text = GameCommon.Format(text, LanguageManager.GetValue(row.NameKey));
        if (row.Color < 1 || row.Color > Colours.Length)
            return;
        var (colour, font, smallFont) = Colours[row.Color - 1];
        GameCommon.SetSprite(back, $"Game/UIAtlas/Final_LuckyDraw/bg_{colour}");
        GameCommon.SetSprite(ribbon, $"Game/UIAtlas/Final_LuckyDraw/top_{colour}");
        GameCommon.SetFontData(name, font);
        GameCommon.SetFontData(note, smallFont);
    }

    /// <summary>Sends black boats to somebody else.</summary>
    void RefreshBlackHero()
    {
        if (isLoadingHeroing)
            return;
        isLoadingHeroing = true;
        AClientApis.OnRefreshBlackHero();
    }

    void Explain()
    {
        List<HelpData> help = [new("ExtractHelpTitle01", "ExtractHelpContent01"), Chances()];

        // At a festival nobody comes for certain.
        if (pages.First(page => page.Grade == curSelecPage).Promise is not null)
            help.Add(new("ExtractHelpTitle02", "ExtractHelpContent02"));
        GameCommon.OpenIntroduction(help);
    }

    /// <summary>The very rows that the server draws by.</summary>
    HelpData Chances()
    {
        var kind = DrawKind.Of((int)pages.First(page => page.Grade == curSelecPage).Draw)!;
        var chances = kind.Chances(Avatar.Rules.Items);
        var lines = chances.OrderByDescending(static chance => chance.field1).Select(chance => chance.field1 == 0
            ? GameCommon.Format("Call_ChanceOfThings", Share(chance))
            : GameCommon.Format("Call_ChanceOfHeroes", Share(chance), LanguageManager.GetValue($"HeroGrade_{GameCommon.GetHeroRarityType(chance.field1, chance.field1, 0)}"), Who(chance.field1)));
        if (kind.Id == DrawKind.Golden && NameOf(DataManager.Instance.platerData.monthHeroid) is { Length: > 0 } guest)
            lines = lines.Append(GameCommon.Format("Call_ChanceOfGuest", guest));
        return new("Call_Chances", string.Join('\n', lines));

        string Share(Int2 chance) => FormattableString.Invariant($"{100f * chance.field2 / chances.Sum(static other => other.field2):0.##}");

        string Who(int stars) => kind.LooksForOne && stars == kind.Best
            ? NameOf(kind.Id == DrawKind.Black ? Avatar.BlackHero : Avatar.ServerCouponHeroID)
            : string.Join(LanguageManager.GetValue("Common_Comma"), DrawKind.Born(GameTables.Current, stars).Select(NameOf));
    }

    static string NameOf(int hero) => GameTables.Current.HeroBase.GetElement(hero) is { } row ? LanguageManager.GetValue(row.NameKey) : "";
}
