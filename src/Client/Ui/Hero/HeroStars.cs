/*
 * Lets the player gather what a hero's next star takes and sends the request. Show picks the step
 * from the star table, FindHelp lists the possible helpers as StarHelp entries, and Write draws
 * them as cards. Clicks on a card go through Choose and Take, which change Chosen and call Write
 * again. Below FirstStarOfHeroes, Chosen counts keepsakes gained by trade; from there on it is 0
 * or 1 for a helper taking part. The choices live in the two lists, which are replaced only when
 * the hero or the star changes.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>
/// The next star of a hero. The lower ones take keepsakes, for which those of friends and comrades can be traded; for
/// the higher ones friends and comrades who have come far themselves lend a hand.
/// </summary>
public sealed partial class HeroStars : LayoutScript
{
    /// <summary>
    /// Compared with the star the hero has now: at 5 the next star still takes keepsakes, at 6 it
    /// takes helpers.
    /// </summary>
    const int FirstStarOfHeroes = 6;

    HeroInfoData hero = new();
    /// <summary>
    /// Null until Show has met a hero who can still grow; the sums and checks below read it, so
    /// they must not run earlier.
    /// </summary>
    ZOR_Data_HeroStarUp step = null!;
    (int Hero, int Star) shown;
    List<StarHelp> friends = [];
    List<StarHelp> comrades = [];

    IEnumerable<StarHelp> All => friends.Concat(comrades);
    bool TakesHeroes => hero.heroStar >= FirstStarOfHeroes;
    int Own => GameCommon.GetItemNum(GameTables.Current.HeroBase.GetElement(hero.heroId)!.HeroFragmentId);
    /// <summary>
    /// Each unit chosen yields one keepsake of the hero's own, whatever its price. Helpers of the
    /// higher stars yield none, so there the hero's own keepsakes must cover the whole need.
    /// </summary>
    int Traded => TakesHeroes ? 0 : All.Sum(static help => help.Chosen);
    int Missing => Math.Max(step.needHeroFragment - Own - Traded, 0);

    /// <summary>
    /// In the higher stage each Chosen is at most 1, so the sums count helpers, and friends and
    /// comrades must each reach their own number.
    /// </summary>
    bool IsReady => Missing == 0 && (!TakesHeroes || friends.Sum(static help => help.Chosen) >= step.needRelationHeroCount && comrades.Sum(static help => help.Chosen) >= step.needFactionHeroCount);

    protected override void Created()
    {
        herostarUpButton.Clicked = OnClickHeroStarUp;
        starUpInfoButton.Clicked = static () => GameCommon.OpenIntroduction("StarUpHelp", 2);
    }

    public void Show(HeroInfoData hero, ZOR_Data_HeroBase row)
    {
        this.hero = hero;
        // A missing table row also counts as the top, which is why the lookup for step further
        // down cannot give null.
        heroStarMaxPanel.Active = hero.heroStar >= row.MaxStar || GameTables.Current.HeroStarUp.GetElement(hero.heroStar) is null;
        growing.Active = !heroStarMaxPanel.Active;
        if (!growing.Active)
            return;
        step = GameTables.Current.HeroStarUp.GetElement(hero.heroStar)!;
        expectHeroItem.SetData(hero.heroId, hero.heroLevel, hero.heroClassLevel, hero.heroStar + 1, hero.skinId);

        // Whoever was chosen stays so until the star shines or another hero comes.
        if (shown != (hero.heroId, hero.heroStar))
        {
            // FindHelp makes new entries with nothing chosen, so running it on every refresh would
            // wipe the player's choice. It reads hero and step, which must be set by now.
            shown = (hero.heroId, hero.heroStar);
            FindHelp(row);
        }

        if (!TakesHeroes)
            KeepWhatIsNeeded();
        fragments.Node.Active = step.needHeroFragment > 0;
        noFriendsText.Node.Active = friends.Count == 0;
        friendsTitle.Text = LanguageManager.GetValue(TakesHeroes ? "Hero_StarHelpingFriends" : "Hero_StarFriends");
        comradesTitle.Text = LanguageManager.GetValue(TakesHeroes ? "Hero_StarHelpingFaction" : "Hero_StarFaction");
        connectionsText.Text = Terms(step.needRelationHeroCount, step.needRelationHeroStar, step.needRelationHeroFragmentCount, step.relationHeroFragmentExchange);
        factionText.Text = Terms(step.needFactionHeroCount, step.needFactionHeroStar, step.needFactionHeroFragmentCount, step.sameFactionHeroFragmentExchange);
        connectionsUniversalText.Text = StandIn(friends);
        factionUniversalText.Text = StandIn(comrades);
        Write();
    }

    /// <summary>What takes the place of one hero; for keepsakes it is one for one.</summary>
    string StandIn(List<StarHelp> helpers) => TakesHeroes && helpers.Find(static help => help.Hero is null) is { Price: var price } ? GameCommon.Format("HeroStarUp_NeedUniversalFragment", price) : "";

    /// <summary>
    /// The rate matters only while keepsakes are traded. For helpers in person, the keepsakes are
    /// named only if the step asks for any.
    /// </summary>
    string Terms(int count, int star, int keepsakes, int rate) => !TakesHeroes ? GameCommon.Format("HeroStarUp_Ratio", rate, 1)
        : keepsakes > 0 ? GameCommon.Format("HeroStarUp_NeedStarHeroes", count, star, keepsakes)
        : GameCommon.Format("HeroStar_NeedHeroes", count, star);

    void FindHelp(ZOR_Data_HeroBase row)
    {
        var universal = InitValueDefs.UniversalFragment(GameTables.Current.ItemFragment.GetElement(row.HeroFragmentId)?._Quality ?? 0);
        friends = Of(row.HeroRelationships.Select(static id => GameTables.Current.HeroBase.GetElement(id)), step.relationHeroFragmentExchange, step.needRelationHeroFragmentCount, step.needRelationHeroStar);
        comrades = Of(Comrades(row), step.sameFactionHeroFragmentExchange, step.needFactionHeroFragmentCount, step.needFactionHeroStar);
        if (universal == 0)
            return;
        // One entry is enough here, because trades from both lists go into the same sum.
        if (!TakesHeroes)
            friends.Add(new(null, universal, 1, 0));
        else
        {
            friends.Add(new(null, universal, step.needRelationHeroUSoulCount, 0));
            comrades.Add(new(null, universal, step.needFactionHeroUSoulCount, 0));
        }

        List<StarHelp> Of(IEnumerable<ZOR_Data_HeroBase?> heroes, int rate, int keepsakes, int star) =>
            [.. heroes.OfType<ZOR_Data_HeroBase>().Where(static other => other.Enable != 0).Select(other => new StarHelp(other, other.HeroFragmentId, TakesHeroes ? keepsakes : rate, TakesHeroes ? star : 0))];

        // For keepsakes a friend helps as a friend only, which is the better trade.
        IEnumerable<ZOR_Data_HeroBase> Comrades(ZOR_Data_HeroBase row) => ComradesOf(row).Where(other => TakesHeroes || !row.HeroRelationships.Contains(other.Id));
    }

    static IEnumerable<ZOR_Data_HeroBase> ComradesOf(ZOR_Data_HeroBase row) => GameTables.Current.HeroBase.Where(other => other.Enable != 0 && other.Type == row.Type && other != row);

    /// <summary>Own keepsakes that were found since the choice take the place of traded ones, beginning with those that cost most.</summary>
    void KeepWhatIsNeeded()
    {
        // Traded includes this entry, so adding Chosen back leaves what the others do not cover.
        // With 10 needed, 5 owned, 3 chosen at price 4 and 4 at price 1, the dear entry falls to 1
        // and the cheap one stays at 4. Chosen never rises here, and falls further if the stock no
        // longer pays for it.
        foreach (var help in All.OrderByDescending(static help => help.Price))
            help.Chosen = Math.Clamp(step.needHeroFragment - Own - Traded + help.Chosen, 0, Math.Min(help.Chosen, help.Most));
    }

    void Write()
    {
        // The list passed to Choose is the opposite one, and Choose also uses it to tell which
        // side the card is on.
        friend.Fill(friends, (card, help) => card.SetData(help, TakesHeroes && help.Hero is not null, () => Choose(card, help, comrades), () => Take(help, -1)));
        comrade.Fill(comrades, (card, help) => card.SetData(help, TakesHeroes && help.Hero is not null, () => Choose(card, help, friends), () => Take(help, -1)));
        heroFrameCountText.Text = $"{Own + Traded}/{step.needHeroFragment}";
        // A step that needs no keepsakes shows a full meter, which also avoids dividing by zero.
        // The text above may read 12/10, but the meter stops at 1.
        fragmentMeter.Value = step.needHeroFragment > 0 ? Math.Min((float)(Own + Traded) / step.needHeroFragment, 1) : 1;
        readyDot.Node.Active = IsReady;
        chooseText.Node.Active = !IsReady;

        // It still tells what is missing.
        herostarUpButton.Node.IsGrey = !IsReady;
    }

    /// <param name="others">Those who help in the other way; nobody does both.</param>
    void Choose(HeroStarUpItem card, StarHelp help, List<StarHelp> others)
    {
        if (help is { Hero: not null, Owned: null })
            GameCommon.Refuse("HeroStar_NotJoined");
        else if (TakesHeroes && !help.HasStar)
            GameCommon.Refuse("HeroBaseUpStar_RequirementsNotMet");
        else if (help.Most < 1)
            GameCommon.Refuse("HeroBaseUpStar_NotShards");
        else if (!TakesHeroes)
            GameCommon.PushSelectItem(help.Held, Missing + help.Chosen, help.Chosen, help.Price, card.Node.WorldPosition, change => Take(help, change), help.Item);
        else if (help.Hero is not null && others.Exists(other => other.Hero == help.Hero && other.Chosen > 0))
            GameCommon.Refuse("HeroUpStar_Error01");
        else if (help is { Hero: null, Chosen: 0 } && All.Where(static other => other.Hero is null).Sum(static other => other.Chosen * other.Price) + help.Price > help.Held)
            GameCommon.Refuse("HeroBaseUpStar_NotShards");
        else if (help.Chosen == 0 && (others == comrades ? friends : comrades).Sum(static other => other.Chosen) < (others == comrades ? step.needRelationHeroCount : step.needFactionHeroCount))
            Take(help, 1);
    }

    void Take(StarHelp help, int change)
    {
        // Stops at what is still missing as well as at what can be paid: with 3 chosen, 2 missing
        // and enough for 10, the limit is 5.
        var most = TakesHeroes ? 1 : Math.Min(help.Most, help.Chosen + Missing);
        help.Chosen = Math.Clamp(help.Chosen + change, 0, most);
        Write();
    }

    void OnClickHeroStarUp()
    {
        if (!IsReady)
        {
            // Missing keepsakes are named before missing helpers. If 8 are missing and the helpers
            // can add only 7, the item details open as well.
            GameCommon.Refuse(Missing > 0 ? "Hero_UpStartNotFragment" : "HeroStar_HelpersMissing");

            // Unless enough waits to be traded right here.
            if (Missing > All.Sum(static help => help.Most - help.Chosen))
                GameCommon.OpenItemDetails(GameTables.Current.HeroBase.GetElement(hero.heroId)!.HeroFragmentId);
            return;
        }

        var (given, traded) = (Pairs(friends), Pairs(comrades));
        if (UIManager.Instance.GetUIScript<UI_HeroInfo>() is { } page)
        {
            (page.frndPieces, page.fctnPieces) = (given.Sum(static pair => pair.Value), traded.Sum(static pair => pair.Value));
            // Own is read before the request goes out, so it is the stock from before the star.
            page.orgPieces = page.frndPieces + page.fctnPieces > 0 ? Own : step.needHeroFragment;
        }

        if (TakesHeroes)
            AClientApis.OnHeroStarUp6to10(hero.heroId, given, traded, HasUniversal(friends), HasUniversal(comrades));
        else
            AClientApis.OnHeroStarUp1to5(hero.heroId, given, traded, All.Where(static help => help.Hero is null).Sum(static help => help.Chosen));

        static List<KeyValuePair<int, int>> Pairs(List<StarHelp> helpers) =>
            [.. helpers.Where(static help => help is { Hero: not null, Chosen: > 0 }).Select(static help => KeyValuePair.Create(help.Item, help.Chosen * help.Price))];
        static bool HasUniversal(List<StarHelp> helpers) => helpers.Exists(static help => help is { Hero: null, Chosen: > 0 });
    }

    /// <summary>Whether the next star can be lit without trading anything.</summary>
    public static bool HasDot(HeroInfoData hero, ZOR_Data_HeroBase row)
    {
        // Only the hero's own keepsakes count, and below the helper stage they are enough.
        if (hero.heroStar >= row.MaxStar || GameTables.Current.HeroStarUp.GetElement(hero.heroStar) is not { } step || GameCommon.GetItemNum(row.HeroFragmentId) < step.needHeroFragment)
            return false;
        if (hero.heroStar < FirstStarOfHeroes)
            return true;
        var friends = row.HeroRelationships.Where(id => CanHelp(id, step.needRelationHeroStar, step.needRelationHeroFragmentCount)).ToList();
        var comrades = ComradesOf(row).Select(static other => other.Id).Where(id => CanHelp(id, step.needFactionHeroStar, step.needFactionHeroFragmentCount)).ToList();

        // Whoever is both helps once.
        return friends.Count >= step.needRelationHeroCount && comrades.Count >= step.needFactionHeroCount
            && friends.Union(comrades).Count() >= step.needRelationHeroCount + step.needFactionHeroCount;

        static bool CanHelp(int id, int star, int keepsakes) => DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(id, out var other) && other.heroStar >= star
            && GameCommon.GetItemNum(GameTables.Current.HeroBase.GetElement(id)?.HeroFragmentId ?? 0) >= keepsakes;
    }
}

/// <summary>Somebody who may help with a star.</summary>
/// <param name="Hero">Null for what stands in for anybody.</param>
/// <param name="Item">The keepsake.</param>
/// <param name="Price">How many keepsakes a unit of help takes.</param>
/// <param name="Star">How far the hero has to have come.</param>
sealed record StarHelp(ZOR_Data_HeroBase? Hero, int Item, int Price, int Star)
{
    /// <summary>
    /// Units of help, not keepsakes; multiplied by Price it gives what is handed over.
    /// </summary>
    public int Chosen { get; set; }
    public HeroInfoData? Owned => Hero is null ? null : DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(Hero.Id);

    /// <summary>Keepsakes of heroes who have not joined are for calling them.</summary>
    public int Held => Hero is null || Owned is not null ? GameCommon.GetItemNum(Item) : 0;
    public bool HasStar => Hero is null || Owned is { } owned && owned.heroStar >= Star;
    /// <summary>
    /// Holding 17 at price 5 allows 3 units. A price of 0 allows one, so a hero can help by stars
    /// alone. Heroes who have not joined fail HasStar and get 0.
    /// </summary>
    public int Most => !HasStar ? 0 : Price > 0 ? Held / Price : 1;
}

/// <summary>The card of somebody who may help with a star.</summary>
public sealed partial class HeroStarUpItem : LayoutScript
{
    /// <param name="isHero">The hero helps in person, and not with keepsakes.</param>
    internal void SetData(StarHelp help, bool isHero, Action chosen, Action less)
    {
        card.Node.Active = isHero;
        keepsake.Node.Active = !isHero;
        if (isHero)
        {
            // Somebody who has not joined has no data of their own, so the card is drawn from the
            // id.
            if (help.Owned is { } owned)
                card.SetData(owned);
            else
                card.SetData(help.Hero!.Id);
            card.SetSelectState(help.Chosen > 0);
            // Grey is only a look: the click still reaches Choose, which tells the reason.
            card.heroHeadImage.Look = card.heroHeadFrame.Look = card.heroHeadBk.Look = help.Most > 0 ? Look.Normal : Look.Grey;
            card.onClickEvent = _ => chosen();
        }
        else
        {
            keepsake.SetData(help.Item);
            keepsake.SetGraycolor(help.Most > 0);
            keepsake.selectBorder.Node.Active = help.Chosen > 0;
            keepsake.SetEvent(_ => chosen());
        }

        // Shows keepsakes and not units: 1 chosen at price 20 with 35 held reads 20/35.
        countText.Text = help.Price > 0 ? $"{help.Chosen * help.Price}/{help.Held}" : "";
        minusButton.Node.Active = help.Chosen > 0;
        minusButton.Clicked = less;
    }
}
