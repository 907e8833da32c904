/*
 * Draws a hero, or a player's portrait, on a card and keeps the values for those who ask the card
 * later. The SetData overloads for a hero end in Take, which looks up the table row and stores the
 * values, and then in UpdatePanel, which draws them. A player without a hero skips both and goes
 * through ShowPlayer and ShowValues. Marks such as score, rarity, health and experience are set by
 * separate calls; those that read herodata or heroStar need SetData first, and Reset clears marks
 * before the card is used again.
 */
using Client.Modules;
using Engine.Input;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>The card of a hero in every list. It only shows; its owner decides what a tap or a drag means.</summary>
public partial class HeroItem : LayoutScript
{
    float? localx;

    /// <summary>
    /// Stays -1 until Take accepts a hero; the callbacks pass on whatever it holds when they run.
    /// </summary>
    public int heroid { get; private set; } = -1;
    public int heroLevel { get; private set; } = 1;
    public int heroclassLevel { get; private set; } = 1;
    public int heroStar { get; private set; } = 1;
    public int maxStar { get; private set; } = 1;
    public int skinid { get; private set; }
    public string heroName { get; private set; } = "";
    public ZOR_Data_HeroBase? herodata { get; private set; }
    public bool isDeath { get; private set; }

    // Kept for whoever asks the card; not shown.
    public IReadOnlyList<int> mheroEequipList { get; private set; } = [];
    public IReadOnlyList<int> equipEnhances { get; private set; } = [];
    public IReadOnlyDictionary<int, int> mSkillList { get; private set; } = new Dictionary<int, int>();
    public IReadOnlyList<int> equipedSkills { get; private set; } = [];

    /// <summary>All callbacks are told the hero first. Without this one the card is no button: a tap is for what it lies on.</summary>
    public Action<int>? onClickEvent
    {
        get;
        set
        {
            field = value;
            // The callback may be set before the node exists; Created then applies the same rule
            // to the button.
            Node?.Get<Button>()!.Enabled = value is not null;
        }
    }

    protected override void Created()
    {
        var button = Node.Get<Button>()!;
        // Reads onClickEvent at the tap, so a callback exchanged later needs no new wiring.
        button.Clicked = () => onClickEvent?.Invoke(heroid);
        button.Enabled = onClickEvent is not null;
    }

    /// <summary>
    /// Null leaves the card as it was. Only five values are passed on, so the equipment and skill
    /// lists of the card become empty, not those of the hero.
    /// </summary>
    public void SetData(HeroInfoData? hero)
    {
        if (hero is not null)
            SetData(hero.heroId, hero.heroLevel, hero.heroClassLevel, hero.heroStar, hero.skinId);
    }

    public void SetData(HeroInfo? hero)
    {
        if (hero is not null)
            SetData(hero.contentID, hero.level, hero.quality, hero.star, hero.skinID);
    }

    /// <summary>A hero as it comes fresh.</summary>
    public void SetData(int id)
    {
        if (GameTables.Current.HeroBase.GetElement(id) is { } row)
            SetData(id, row.InitLevel, 1, row.InitHero_star_lv, 0);
    }

    /// <summary>
    /// Each successful call replaces all four lists, with empty ones where null is given, so
    /// nothing of the previous hero is left in them.
    /// </summary>
    public void SetData(int id, int level, int classLevel, int star, int skin, IReadOnlyList<int>? equipment = null,
        IReadOnlyList<int>? enhances = null, IReadOnlyDictionary<int, int>? skills = null, IReadOnlyList<int>? equipped = null)
    {
        // For an unknown hero the card keeps its old values and its old look.
        if (!Take(id, level, classLevel, star, skin))
            return;
        (mheroEequipList, equipEnhances) = (equipment ?? [], enhances ?? []);
        (mSkillList, equipedSkills) = (skills ?? new Dictionary<int, int>(), equipped ?? []);
        heroName = LanguageManager.GetValue(herodata!.NameKey);
        UpdatePanel();
    }

    /// <summary>A player who shows one of their heroes.</summary>
    /// <param name="frame">The player's frame instead of the hero's; null for the hero's.</param>
    public void SetData(int id, int star, int level, int skin, string name, int classLevel, string? frame, bool isUser)
    {
        if (!Take(id, level, classLevel, star, skin))
            return;
        heroName = LanguageManager.GetValue(name);
        UpdatePanel(isUser);
        // Must follow UpdatePanel, which has just drawn the hero's own frame; this draws the
        // player's over it.
        if (frame is not null)
            ShowPlayer(GameCommon.GetHeadResource(id, skin), frame);
    }

    /// <summary>A player without a hero.</summary>
    public void SetData(string head, int star, int level, string name, int classLevel, string frame)
    {
        (heroLevel, heroclassLevel, heroStar, heroName) = (level, classLevel, star, name);
        // No table row belongs to such a card, so UpdatePanel, which draws from herodata, is
        // passed over and only head, frame and values are drawn.
        ShowPlayer(head, frame);
        ShowValues();
    }

    /// <summary>
    /// Looks the row up before it assigns anything, so a false result means that no property has
    /// changed. After true, herodata is not null.
    /// </summary>
    bool Take(int id, int level, int classLevel, int star, int skin)
    {
        if (GameTables.Current.HeroBase.GetElement(id) is not { } row)
            return false;
        (heroid, heroLevel, heroclassLevel, heroStar, skinid) = (id, level, classLevel, star, skin);
        (herodata, maxStar) = (row, row.MaxStar);
        return true;
    }

    void ShowPlayer(string? head, string? frame)
    {
        GameCommon.SetPlayerHead(heroHeadImage, head);
        GameCommon.SetPlayerHeadFrame(heroHeadFrame, frame);
    }

    /// <param name="isUser">Takes the head from the players' portraits.</param>
    public virtual void UpdatePanel(bool isUser = false)
    {
        // Before the first accepted hero there is nothing to draw from.
        if (herodata is not { } row)
            return;
        var head = GameCommon.GetHeadResource(heroid, skinid);
        if (isUser)
            GameCommon.SetPlayerHead(heroHeadImage, head);
        else
            GameCommon.SetSprite(heroHeadImage, row.HeadResourcePath, head);
        GameCommon.SetSprite(heroHeadFrame, GameCommon.GetHeroClassLevelSprite(heroclassLevel));
        GameCommon.SetSprite(heroHeadBk, GameCommon.GetHeroClassLevelBackSprite(heroclassLevel));
        GameCommon.SetSprite(countryType, GameCommon.GetCountryIcon(row.Type));
        // Monsters and thieves follow none of the six banners, and would show that of the stars.
        countryType.Enabled = (CountryType)row.Type is not (CountryType.Neutral or CountryType.Mysterious or CountryType.Indies);
        GameCommon.SetHeroTypeSprite(roleType, row.RoleType);
        GameCommon.SetHeroOrientationIcon(heroOrientation, row.HeroOrientation);
        ShowValues();
    }

    /// <summary>
    /// Shared by heroes and bare players, so it uses only the stored properties and never herodata.
    /// </summary>
    void ShowValues()
    {
        heroNameText.Text = heroName;
        heroLevelText.Text = GameCommon.Count(heroLevel);
        GameCommon.SetHeroStarImages(heroStarObject, heroStar, maxStar);
        GameCommon.SetHeroCalssLevelImages(classLevelStars, heroclassLevel);
    }

    /// <summary>Takes off all marks, before the card shows another hero.</summary>
    public void Reset()
    {
        foreach (var mark in (ReadOnlySpan<Component>)[selectImage, border, tryoutIcon, rcommendIcon, rarityIcon, changePlate, deathText, hpSlider, expSlider, expText, levelUpEffect])
            mark.Node.Active = false;
        // Zero empties both score texts, the one for gains and the one for losses.
        SetScore(0);
        isDeath = false;
        Node.Get<Button>()!.Interactable = true;
    }

    public void SetSelectState(bool on) => selectImage.Node.Active = on;
    public void SetSelectBorderState(bool on) => border.Node.Active = on;
    public void SetTryoutIcon(bool on) => tryoutIcon.Node.Active = on;
    public void SetRcommendIcon(bool on) => rcommendIcon.Node.Active = on;
    public void SetCountryType(bool on) => countryType.Node.Active = on;
    public void SetRoleType(bool on) => roleType.Node.Active = on;
    public void ShowHeroStars() => heroStarsRoot.Node.Active = true;

    public void SetHeroRarityIcon()
    {
        if (herodata is not { } row)
            return;
        rarityIcon.Node.Active = true;
        // Rarity depends on the present star as well as on the initial and highest one, so call
        // this again after SetData changes the star.
        GameCommon.SetHeroSmallRarityIcon(rarityIcon, row.InitHero_star_lv, heroStar, row.MaxStar);
    }

    public void SetHeroOrientation() => heroOrientation.Node.Active = herodata is not null;

    /// <summary>What the hero adds to a team's score.</summary>
    public void SetScore(int score)
    {
        // Gains and losses have a text each, and the one not needed is emptied. A score of 50
        // fills scoreText with a plus sign, -50 fills only reduceScoreText, and 0 fills neither.
        scoreText.Text = score > 0 ? Signed(score) : "";
        reduceScoreText.Text = score < 0 ? GameCommon.Count(score) : "";
    }

    /// <summary>By how many percent a rule of the fight changes the hero's attributes.</summary>
    public void SetAttributeChangeValue(int value) => ShowChange(value, GameCommon.Format("ForMation_Attributechange", Signed(value)));

    /// <summary>How the hero's school does against the opponents'.</summary>
    public void SetRealTimeChooseHero(int value) => ShowChange(value, Signed(value));

    void ShowChange(int value, string text)
    {
        // Zero hides the whole plate, so it does not matter that its text then goes to the field
        // for reductions.
        changePlate.Node.Active = value != 0;
        (addAttributeText.Text, reduceAttributeText.Text) = value > 0 ? (text, "") : ("", text);
    }

    /// <summary>
    /// Adds only the plus; a negative number relies on Count for its sign.
    /// </summary>
    static string Signed(int value) => value > 0 ? $"+{GameCommon.Count(value)}" : GameCommon.Count(value);

    public void SetHeroAcitve(bool dead)
    {
        isDeath = dead;
        if (dead)
            GameCommon.SetImageGrayChild(Node, off: true);
        else
            GameCommon.SetImageNormalChild(Node, on: true);
        deathText.Node.Active = dead;
    }

    /// <summary>
    /// Uses hpSlider, unlike the overload with two numbers, which borrows the experience bar and
    /// its text.
    /// </summary>
    public void SetHeroHpData(float share)
    {
        hpSlider.Node.Active = true;
        hpSlider.Value = share;
    }

    public void SetHeroHpData(long hp, long maxHp)
    {
        // Health in numbers and experience share this bar and text, so a card can show only one of
        // them at a time.
        expSlider.Node.Active = expText.Node.Active = true;
        // The cast comes before the division, or whole numbers would give 0 for 30 of 120 instead
        // of 0.25. A maximum of 0 gives an empty bar.
        expSlider.Value = maxHp > 0 ? (float)hp / maxHp : 0;
        expText.Text = $"{GameCommon.Count(hp)}/{GameCommon.Count(maxHp)}";
    }

    /// <summary>Shows what a fight taught the hero; a bar that reaches the next level fills up and begins anew.</summary>
    public void SetHeroExpData(float share, int gain)
    {
        expSlider.Node.Active = true;
        // This switch also decides below whether anything runs: without a valid gain of at least 1
        // the bar just stands at share.
        expText.Node.Active = gain >= 1 && !TABLE.IsInvalid(gain);
        expSlider.Value = share;
        if (!expText.Node.Active)
            return;
        expText.Text = $"{LanguageManager.GetValue("CommonExp")}+{GameCommon.Count(gain)}";
        // Only heroes in the player's own list get the running bar, as their experience is read
        // from there; for others the bar stays at share. The maxima of this level and of the one
        // before are passed along, and a level without a row counts as 0.
        if (DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heroid, out var hero))
            GameCommon.ShowExpGain(expSlider, hero.heroExp, gain, GameTables.Current.ExpData.GetElement(heroLevel)?.HeroMaxExp ?? 0, GameTables.Current.ExpData.GetElement(heroLevel - 1)?.HeroMaxExp ?? 0);
    }

    /// <summary>Leaves only the portrait.</summary>
    public void HideGo() => heroStarsRoot.Node.Active = marks.Node.Active = levelPlate.Active = heroNameText.Node.Active = false;

    /// <param name="click">Null keeps the present one.</param>
    public void SetEvent(Action<int>? click, Action<int, Pointer>? endDrag = null)
    {
        // Null cannot remove a callback here; set onClickEvent itself to null for that.
        onClickEvent = click ?? onClickEvent;
        SetDragEvent(null, null, endDrag, null);
    }

    /// <summary>What is null stays as it is.</summary>
    public void SetDragEvent(Action<int, Pointer>? beginDrag, Action<int, Pointer>? drag, Action<int, Pointer>? endDrag, Action<int, Node>? up)
    {
        // With nothing to listen for, the card is not given a PointerListener.
        if ((beginDrag ?? drag ?? endDrag) is null && up is null)
            return;
        var listener = Node.GetOrAdd<PointerListener>();
        // Each handler replaces the previous one of its kind. It reads heroid when it runs, so a
        // card that now shows another hero reports the new one.
        if (beginDrag is not null)
            listener.DragBegun = pointer => beginDrag(heroid, pointer);
        if (drag is not null)
            listener.Dragged = pointer => drag(heroid, pointer);
        if (endDrag is not null)
            listener.DragEnded = pointer => endDrag(heroid, pointer);
        if (up is not null)
            listener.Released = _ => up(heroid, Node);
    }

    public int GetHeroID() => heroid;

    /// <summary>Where the card stood when this was first asked.</summary>
    public float GetLoclX() => localx ??= Node.Position.X;
}
