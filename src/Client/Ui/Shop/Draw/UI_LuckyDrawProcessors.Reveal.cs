using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop.Draw;

/// <summary>Ten boats come over the clouds, and their cards turn one after the other.</summary>
public sealed partial class UI_LuckyDrawProcessors
{
    const int maxGoNum = 10;
    const float RowGap = 105, HopHeight = 12, HopSeconds = 0.18f, RoomWay = 103, BoatGap = 0.05f;

    /// <summary>Who holds the screen pressed this long hurries everything.</summary>
    const double HoldSeconds = 0.5;

    readonly List<LuckyDrawItem> goList = [];
    Patience patience = null!;
    (long Frame, double Since) press;

    /// <summary>The card that the present draw is for.</summary>
    LuckyDrawItem? lastClickItem;

    /// <summary>Something is being revealed: nothing new begins.</summary>
    bool isPlayShowAnimation;
    bool isHurried;

    /// <summary>The last new hero; 0 for none.</summary>
    int newcomer;

    protected override void Created()
    {
        base.Created();
        patience = new(this);
    }

    /// <summary>All cards are turned, or there are none.</summary>
    public bool IsReset() => GetActiveLandmarkCount() == 0;

    /// <summary>A closed card, while the player is asked to choose one.</summary>
    internal LuckyDrawItem? NextCard => pickTip.Node.Active ? goList.Find(static card => !card.IsActive()) : null;

    public int GetActiveLandmarkCount() => goList.Count(static card => !card.IsActive());

    IEnumerator<Wait> Reveal(IReadOnlyList<ItemInfo> items)
    {
        (isPlayShowAnimation, newcomer) = (true, 0);
        SetDrawButtonGray(canSkip: items.Count > 1);
        try
        {
            if (HasPages || IsReset())
                yield return Wait.For(Run(ShowLuckyDrawPreview()));
            yield return Wait.For(Run(items.Count > 1 ? ShowGetItemList(items) : ManualSelectItem(items[0])));

            // The last click of whoever hurries would send out more boats.
            skipButton.Node.Active = false;
            yield return Wait.Until(() => Stage.Pointer.IsCalm);
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.ExtractHero);
            yield return Wait.For(Run(Welcome()));
        }
        finally
        {
            (isPlayShowAnimation, lastClickItem) = (false, null);
            SetDrawButtonNormal();
        }
    }

    /// <summary>The lamp answers and boats come out of the haze, each time to other places.</summary>
    IEnumerator<Wait> ShowLuckyDrawPreview()
    {
        isHurried = openFocusState;
        try
        {
            LeavePages();
            DestroyCards();
            yield return patience.Rest(0.1f);
            scanLine.Scale = new(Random.Shared.Next(2) * 2 - 1, 1, 1);
            scanLine.Active = true;
            var begin = Stage.Time.Total;
            foreach (var (boat, point) in Enumerable.Range(0, maxGoNum).OrderBy(static _ => Random.Shared.Next()).Index())
            {
                if (!isHurried && Stage.Time.Total - begin < boat * BoatGap)
                    yield return Wait.Until(() => isHurried || Stage.Time.Total - begin >= boat * BoatGap);
                Launch(point);
            }

            yield return patience.Rest(1);
        }
        finally
        {
            scanLine.Active = false;
            foreach (var card in goList)
                card.Arrive();
        }

        NewPlayerGuideManager.Instance.Tell(PlayerGuideType.LuckyShowItemComplete);
    }

    void Launch(int point)
    {
        var (place, card) = (pointRoot.Children[point], luckyDrawItemGo.New(itemGoParent));
        (card.posIndex, card.Patience, card.Chosen, card.Met) = (point, patience, Choose, Meet);
        card.Node.WorldPosition = place.WorldPosition;
        card.Node.Scale = place.Scale;

        // Those in front are drawn above those behind them.
        card.Node.SiblingIndex = goList.Count(other => other.posIndex < point);
        goList.Add(card);
    }

    void LeavePages()
    {
        itemGoParent.Active = bagArea.Active = true;
        callEffect.Node.Active = false;
        callEffect.Node.Active = true;
        Stage.PlaySound("lampcall");
        if (!HasPages)
            return;
        var fading = luckydrawPanel.GetOrAdd<Group>();
        luckydrawPanel.Animate(FadeSeconds, part => fading.Alpha = 1 - part).Then(() => luckydrawPanel.Active = false);
        view.MoveTo(roomHome + new Vector3(RoomWay, 0, 0), GlideSeconds).Eased(Ease.OutCubic);
        backLightImage.Node.Active = true;
        backLightImage.Node.Animate(1, part => backLightImage.Color = Color.White * part);
    }

    void DestroyCards()
    {
        goList.Clear();
        itemGoParent.DestroyChildren();
    }

    /// <summary>Turns the cards one after the other. When none is left, new boats come for the rest.</summary>
    IEnumerator<Wait> ShowGetItemList(IReadOnlyList<ItemInfo> lItems)
    {
        var turned = new List<LuckyDrawItem>();
        foreach (var item in lItems)
        {
            if (IsReset())
            {
                yield return Wait.For(Run(SendToBag(turned)));
                turned.Clear();
                yield return Wait.For(Run(ShowLuckyDrawPreview()));
            }

            var closed = goList.FindAll(static card => !card.IsActive());
            var card = closed[Random.Shared.Next(closed.Count)];
            turned.Add(card);
            yield return Wait.For(Run(TurnCard(card, item)));
            yield return patience.Rest(0.15f);
        }

        Report(lItems);
        yield return patience.Rest(0.6f);
        yield return Wait.For(Run(SendToBag(turned)));
    }

    /// <summary>A single boat's card is the player's choice.</summary>
    IEnumerator<Wait> ManualSelectItem(ItemInfo item)
    {
        pickTip.Node.Active = lastClickItem is null;
        yield return Wait.Until(() => lastClickItem is not null);
        pickTip.Node.Active = false;
        NewPlayerGuideManager.Instance.ForgetGuideObject(GuidePlaces.Boat);
        var card = lastClickItem!;
        yield return Wait.For(Run(TurnCard(card, item)));
        Report([item]);
        yield return patience.Rest(0.5f);
        yield return Wait.For(Run(SendToBag([card])));
    }

    IEnumerator<Wait> TurnCard(LuckyDrawItem card, ItemInfo info)
    {
        card.SetItemInfo(info.contentID, info.num);
        var isNew = card.isGetHero() && getHeroList.Add(info.contentID);
        if (openFocusState)
            card.ShowSpikItemAnimation(isNew);
        else
            card.ShowItemAnimation(isNew);
        yield return Wait.Until(() => !card.isLuckyIng);
        if (isNew)
        {
            newcomer = info.contentID;
            yield return Wait.For(Run(ShowModelEffect(info.contentID, card.Node.WorldPosition)));
            card.ShowItemAnimation();
        }
        else if (card.isGetHero())
            card.ShowKeepsakes();
    }

    /// <summary>Everything that came lines up and goes into the bag.</summary>
    IEnumerator<Wait> SendToBag(IReadOnlyCollection<LuckyDrawItem> cards)
    {
        if (cards.Count == 0)
            yield break;
        foreach (var (place, card) in cards.OrderBy(static card => card.Node.WorldPosition.X).Index())
            card.SetItemMove(luckydrawPanel.WorldPosition + new Vector3((place - (cards.Count - 1) / 2f) * RowGap, 0, 0));
        yield return patience.Rest(1.5f);
        foreach (var card in cards)
            card.SetItemMoveBag(bagPoint.WorldPosition);
        yield return patience.Rest(0.45f);
        Stage.PlaySound("lingqujiangli");
        var home = bagArea.Position;
        bagArea.Animate(HopSeconds, part => bagArea.Position = home + new Vector3(0, HopHeight * MathF.Sin(part * MathF.PI), 0)).Eased(Ease.Linear).Repeated(Math.Min(cards.Count, 3));
        yield return patience.Rest(0.15f);
    }

    /// <summary>Turns a card of the boats that are left: the one for which a boat is out already, or one more for its price.</summary>
    void Choose(LuckyDrawItem card)
    {
        if (pickTip.Node.Active)
            lastClickItem ??= card;
        if (isPlayShowAnimation || lastClickItem is not null || !IsAffordable(luckyDrawType, 1))
            return;
        var ticket = DrawKind.Of((int)luckyDrawType)!.Ticket(GameTables.Current);
        var asked = $"{AskedKey}{ticket}";
        if (PlayerPrefsManager.HasAvatarKey(asked))
            Take();
        else
            GameCommon.OpenSecondUI(LanguageManager.GetValue("Call_AskForCard"), "", [new("CommonConfirm", Take, new Int2(ticket, 1)), new("CommonCancel")], resourceId: ticket);

        void Take()
        {
            PlayerPrefsManager.SetAvatarInt(asked, 1);
            if (Call(luckyDrawType, 1))
                lastClickItem = card;
        }
    }

    void SetDrawButtonGray(bool canSkip)
    {
        againRow.Node.Active = meetButton.Node.Active = false;
        skipButton.Node.Active = canSkip && !openFocusState;
        GameCommon.SetImageGrayChild(closeButton.Node, true);
        foreach (var card in goList)
        {
            card.IsAtRest = false;
            card.SetPrice(null);
        }
    }

    void SetDrawButtonNormal()
    {
        openFocusState = PlayerPrefsManager.GetAvatarInt(skipAnimaKey, 0) != 0;
        skipButton.Node.Active = pickTip.Node.Active = false;
        GameCommon.SetImageNormalChild(closeButton.Node, true);
        againRow.Node.Active = !HasPages;
        if (HasPages)
            return;
        var ticket = new ItemBase(DrawKind.Of((int)luckyDrawType)!.Ticket(GameTables.Current));
        GameCommon.SetSprite(onceMoreIcon, ticket.atlasPath, ticket.iconName);
        GameCommon.SetSprite(onceAgainIcon, ticket.atlasPath, ticket.iconName);
        InitPanelInfo();
        foreach (var card in goList)
        {
            card.IsAtRest = true;
            card.SetPrice(ticket.mTableId);
        }

        var hero = newcomer;
        meetButton.Node.Active = hero > 0;
        meetText.Text = GameCommon.Format("Call_Meet", NameOf(hero));
        meetButton.Clicked = () => Meet(hero);
    }

    /// <summary>A tap ends the present pause; who keeps pressing ends all of them.</summary>
    void OnPressed()
    {
        var isNew = press.Frame != Stage.Frame - 1;
        press = (Stage.Frame, isNew ? Stage.Time.Total : press.Since);
        if (isPlayShowAnimation && !showModelPanel.Active && (isNew || Stage.Time.Total - press.Since > HoldSeconds))
            Hurry();
    }

    void Hurry()
    {
        isHurried = true;
        patience.Hurry();
    }

    void Report(IReadOnlyList<ItemInfo> items)
    {
        var drawn = items.Select(static item => new ItemBase(item.contentID) { size = item.num }).ToList();
        FaceBookAnalyticsaManager.LogPullEvent(
            luckyDrawType switch
            {
                LuckyDrawType.heroDraw => "Soul",
                LuckyDrawType.diamondDraw => "Advance",
                LuckyDrawType.moneyDraw => "Basic",
                LuckyDrawType.senior => "Senior",
                _ => "",
            },
            luckyDrawCount,
            [.. drawn.Where(static item => item.mTableType == ItemType.Hero).Select(static item => item.mTableId)],
            drawn.GroupBy(static item => item.quality).ToDictionary(static group => group.Key, static group => group.Sum(static item => item.size)));
    }
}
