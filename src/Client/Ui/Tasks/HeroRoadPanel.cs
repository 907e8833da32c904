using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>A long road with gifts on the way, and at its end a hero who can be exchanged until then.</summary>
public abstract class HeroRoadPanel<TGift> : UIBase
{
    /// <summary>Gifts that were asked for, in the order in which the answers come.</summary>
    readonly Queue<TGift> claiming = [];

    private protected HeroOffer offer = null!;

    /// <summary>A gift is on its way, or the player looks at it.</summary>
    private protected bool IsCelebrating => claiming.Count > 0 || UIManager.Instance.IsOpen(UITYPE.UI_GetAward);

    private protected abstract HeroOffer NewOffer();

    protected override void Created()
    {
        offer = NewOffer();
        base.Created();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ResourcesUpdateEvent>(_ => Refresh());

        // No answer comes any more.
        Listen<NetReconnectEvent>(_ =>
        {
            offer.Forget();
            claiming.Clear();
        });
        claiming.Clear();
    }

    private protected void Ask(TGift gift, Action request)
    {
        if (claiming.Contains(gift))
            return;
        claiming.Enqueue(gift);
        request();
    }

    private protected void OnAnswer(bool isPaid, Func<TGift, IEnumerable<Int2>> contents)
    {
        var isKnown = claiming.TryDequeue(out var gift);
        if (!isPaid)
            GameCommon.Refuse("ReceiveFail");
        else if (isKnown)
            GameCommon.ShowAwards(GameCommon.RewardsOf(contents(gift!)));
        else
            GameCommon.Tell("Common_ReceiveSuccess", TipsType.Reward);
        Refresh();
    }
}
