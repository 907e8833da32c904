using Client.Api;
using Client.Modules;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>The next present for staying online, on every screen that offers one.</summary>
public sealed partial class OnlineGift : LayoutScript
{
    ZOR_Data_OnlineGift? gift;
    long shown = -1;

    /// <summary>The one claimed last.</summary>
    int claimed;

    /// <summary>Its screen has room for it now.</summary>
    public bool HasRoom { get; set { field = value; Refresh(); } }

    static AAvatarClient? Avatar => AClientApis.myAvatar;

    static int Next => Math.Max(Avatar?.OnlineGiftID ?? 0, 0) + 1;

    long Left => (gift?.onlineMinutes ?? 0) * 60L - (Avatar?.OnlineGiftSeconds ?? 0);

    protected override void Created()
    {
        itemCommon.eventCall = _ => Claim();
        Own(UEventListener.Instance.Listen<OnlineGiftEvent>(OnClaimed));
        Own(UEventListener.Instance.Listen<ResourcesUpdateEvent>(_ =>
        {
            if (gift?.ID != Next)
                Refresh();
        }));
        Refresh();
    }

    public void Refresh()
    {
        gift = GameTables.Current.OnlineGift.GetElement(Next);
        Node.Active = gift is not null && HasRoom;
        if (gift?.rewards is [var first, ..])
            itemCommon.SetData(new ItemBase(first.field1) { size = first.field2 });
        shown = -1;
        ShowTime();
    }

    protected override void Update(Time time) => ShowTime();

    void ShowTime()
    {
        var left = Math.Max(Left, 0);
        if (left == shown)
            return;
        shown = left;
        onlineGifTimeText.Text = left == 0 ? "" : GameCommon.GetTimeString(left);
        (lockImage.Node.Active, canReviceImage.Node.Active) = (left > 0, left == 0);
    }

    void Claim()
    {
        if (Left > 0)
            GameCommon.Refuse("OnlineGift_NotReceive");
        else
            AClientApis.OnOnlineGift(claimed = Next);
    }

    void OnClaimed(OnlineGiftEvent answer)
    {
        // The city's entry stays behind the map's, and only the one that was tapped celebrates.
        if (answer.eResult == GCOnlineGiftResult.EResult.Success && claimed == Avatar?.OnlineGiftID)
        {
            FaceBookAnalyticsaManager.LogEvent_Claimed_Online_Gift(claimed);
            if (GameTables.Current.OnlineGift.GetElement(claimed) is { } got)
                GameCommon.ShowAwards(GameCommon.RewardsOf(got.rewards));
        }

        Refresh();
    }
}
