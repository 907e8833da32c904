using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Shop.Draw;

/// <summary>A paper boat with a card for a sail. Colour shines through the paper before it turns, and never lies.</summary>
public sealed partial class LuckyDrawItem : LayoutScript
{
    const float ContentScale = 2.8f, SpringSeconds = 0.23f, RowScale = 1.12f, FlightSeconds = 0.45f, TurnSeconds = 0.2f;
    const int HeroOfNote = 2, ThingOfNote = 4;

    static readonly (string Colour, float Suspense)[] Tiers = [("blue", 1), ("violet", 1.3f), ("gold", 2.5f)];

    /// <summary>The fanfare of each grade, and how long before its great chord it begins: that falls as the card opens.</summary>
    static readonly Dictionary<HeroGrade, (string Sound, float Lead)> Fanfares = new()
    {
        [HeroGrade.r] = ("Game/Sound/SE/Ryingxiong", 0.24f),
        [HeroGrade.sr] = ("Game/Sound/SE/SRyingxiong", 0.3f),
        [HeroGrade.ssr] = ("Game/Sound/SE/SSRyingxiong", 0.96f),
    };

    Node[] promises = [];
    Node[] glows = [];
    Routine? leaving;

    public int itemid { get; private set; }
    public int itemNumber { get; private set; }

    /// <summary>Null until it is known what the boat brings.</summary>
    public ItemBase? _itemBase { get; private set; }

    /// <summary>Its place among the points of the layout.</summary>
    public int posIndex { get; set; }

    /// <summary>Its card is being turned.</summary>
    public bool isLuckyIng { get; private set; }

    /// <summary>The show is over. Before, a tap on a card hurries it and asks for nothing.</summary>
    public bool IsAtRest { get; set; }

    /// <summary>What it brought, on the way to the bag.</summary>
    public ItemCommon? copyItem { get; private set; }

    /// <summary>The player taps a card that is not turned.</summary>
    public Action<LuckyDrawItem>? Chosen { get; set; }

    /// <summary>The player taps a hero who has come.</summary>
    public Action<int>? Met { get; set; }

    /// <summary>Whoever leads the show shares his, so that one tap hurries all of it.</summary>
    internal Patience Patience { get; set; } = null!;

    int Tier => _itemBase is { } content ? Math.Sign(content.quality - (isGetHero() ? HeroOfNote : ThingOfNote)) + 1 : 0;

    protected override void Created()
    {
        Patience = new(this);
        promises = [blueEffect.Node, purpleEffect.Node, jinEffect];
        glows = [bluelandmarkEffect.Node, purplelandmarkEffect.Node, jinlandmarkEffect.Node];
        Node.Get<Button>()!.Clicked = () =>
        {
            if (!IsActive())
                Chosen?.Invoke(this);
            else if (IsAtRest)
                Explain();
        };
    }

    /// <summary>Its burst is seen once, not whenever the boats are shown again.</summary>
    protected override void Deactivated() => turnEffect.Node.Active = false;

    public void SetItemInfo(int itemID, int num)
    {
        (itemid, itemNumber) = (itemID, num);
        _itemBase = itemID > 0 ? new ItemBase(itemID) { size = num } : null;
    }

    /// <summary>The card has been turned.</summary>
    public bool IsActive() => item.Active;
    public int GetItemId() => _itemBase?.mTableId ?? 0;
    public bool isGetHero() => _itemBase is { mTableType: ItemType.Hero };

    /// <summary>Lets the boat lie at its place, and stay there when it is shown again.</summary>
    public void Arrive() => arrival.Enabled = false;

    /// <summary>What it costs to turn this card; null for nothing.</summary>
    public void SetPrice(int? ticket)
    {
        priceTag.Active = ticket is not null && !IsActive();
        if (ticket is not { } id)
            return;
        var price = new ItemBase(id);
        GameCommon.SetSprite(priceIcon, price.atlasPath, price.iconName);
        priceText.Text = "1";
    }

    /// <summary>Turns the card at once.</summary>
    /// <param name="isshwoHero">A new hero steps out of it next; the content waits for that.</param>
    public void ShowSpikItemAnimation(bool isshwoHero)
    {
        if (_itemBase is null)
            return;
        Prepare();
        PlayFanfare();
        Open();
        Settle(isshwoHero, TurnSeconds);
    }

    /// <summary>Lets the colour shine through, then turns the card.</summary>
    public void ShowItemAnimation(bool isshwoHero)
    {
        if (_itemBase is not null)
            Run(Turn(isshwoHero));
    }

    /// <summary>The content comes up after its hero was shown.</summary>
    public void ShowItemAnimation() => Spring(0);

    void Spring(float delay) => item.ScaleTo(ContentScale, SpringSeconds).Eased(Ease.InOutQuad).Delayed(delay);

    IEnumerator<Wait> Turn(bool isNewHero)
    {
        isLuckyIng = true;
        var (colour, suspense) = Tiers[Tier];
        var drumroll = SoundManager.Instance.PlaySE($"Game/Sound/SE/suspense_{colour}");
        try
        {
            Prepare();

            // Its light falls behind all other cards, not across those on one side only.
            Node.SiblingIndex = 0;
            landmarkAnima.Play("shake", loops: true);
            promises[Tier].Active = true;
            var fanfare = After(suspense - Fanfare.Lead, PlayFanfare);
            yield return Patience.Rest(suspense);
            if (fanfare.IsRunning)
            {
                fanfare.Stop();
                PlayFanfare();
            }

            Open();
            yield return Patience.Rest(0.5f);
        }
        finally
        {
            drumroll?.Destroy();
            Settle(isNewHero);
        }
    }

    (string Sound, float Lead) Fanfare => isGetHero() && GameTables.Current.HeroBase.GetElement(itemid) is { } row
        ? Fanfares[GameCommon.GetHeroRarityType(row.InitHero_star_lv, row.InitHero_star_lv, row.MaxStar)]
        : ("Game/Sound/SE/page", 0);

    void PlayFanfare() => SoundManager.Instance.PlaySE(Fanfare.Sound);

    void Prepare()
    {
        Arrive();
        priceTag.Active = false;
        item.Active = true;
        item.Scale = Vector3.Zero;
        itemcommon.SetData(_itemBase!);
        if (isGetHero())
            itemcommon.itemNumBk.Active = false;
    }

    void Open()
    {
        landmarkAnima.StartClip = null;
        landmarkAnima.Play(isGetHero() ? "open2" : "open1", loops: false);
        turnEffect.Data = UIManager.Instance.Assets.GetEffect($"Game/Effect/Summon/open_{Tiers[Tier].Colour}");
        turnEffect.Node.Active = true;
    }

    /// <param name="delay">Until the card shows its face.</param>
    void Settle(bool isNewHero, float delay = 0)
    {
        if (!isNewHero)
            Spring(delay);
        foreach (var promise in promises)
            promise.Active = false;
        glows[Tier].Active = true;
        completeImage.Node.Active = true;
        isLuckyIng = false;
    }

    /// <summary>The hero was there already and has left keepsakes instead.</summary>
    public void ShowKeepsakes()
    {
        if (GameTables.Current.HeroBase.GetElement(itemid) is not { HeroFragmentId: > 0 } row)
            return;
        var keepsake = new ItemBase(row.HeroFragmentId);
        GameCommon.SetSprite(keepsakeIcon, keepsake.atlasPath, keepsake.iconName);
        keepsakeText.Text = $"+{GameCommon.Count(row.HeroFragmentCount)}";
        zhuanhuan.Active = true;
    }

    /// <summary>After a moment a copy of the content flies somewhere.</summary>
    public void SetItemMove(Vector3 pos) => leaving = After(FlightSeconds, () =>
    {
        if (_itemBase is null || Node.Parent is not { } sea)
            return;
        copyItem = GameCommon.AddCommonItem(sea);
        copyItem.SetData(_itemBase);
        copyItem.itemNumBk.Active = !isGetHero();
        var copy = copyItem.Node;
        copy.WorldPosition = item.WorldPosition;
        copy.ScaleTo(RowScale, FlightSeconds).Eased(Ease.InOutSine);
        copy.MoveWorldTo(pos, FlightSeconds).Eased(Ease.InOutSine);
    });

    /// <summary>The copy tumbles into the bag.</summary>
    public void SetItemMoveBag(Vector3 pos)
    {
        leaving?.Stop();
        if (copyItem?.Node is not { } copy || !copy.Exists())
            return;
        copyItem = null;
        Stage.Tweens.Kill(copy);
        copy.ScaleTo(0.5f, FlightSeconds).Eased(Ease.InOutSine);
        copy.Animate(FlightSeconds, part => copy.Rotation = new(0, 0, 40 * (1 - part) * MathF.Sin(part * MathF.Tau * 3))).Eased(Ease.Linear);
        copy.MoveWorldTo(pos, FlightSeconds).Eased(Ease.InOutSine).Then(copy.Destroy);
    }

    /// <summary>Lets the guide point at this card.</summary>
    public void SetNewPlayerData(int id)
    {
        var target = Node.GetOrAdd<UIPlayerGuideObjectEvent>();
        (target.eventId, target.objectId) = (id, id);
        target.Reset();
    }

    void Explain()
    {
        if (isGetHero())
            Met?.Invoke(itemid);
        else
            GameCommon.PushItemTips(GetItemId(), item);
    }
}
