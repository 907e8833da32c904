using Client.Api;
using Client.Ui.Shop;
using Game.Tests.Api;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class ShopOnServerTests : IDisposable
{
    public void Dispose() => ApiDateTime.Clock = new(TimeProvider.System);

    [Fact]
    public async Task New_goods_are_asked_for_once_they_are_due_and_not_before()
    {
        using var client = new ApiClient();
        await client.SignIn();
        using var screen = new PanelScreen();
        client.MakeAvatar("Haggler");
        var due = ApiDateTime.SecondsFromBegin() / InitValueDefs.ThreeHourSeconds * InitValueDefs.ThreeHourSeconds;
        ApiDateTime.SetTime((int)due - 30);
        screen.Windows.Open<UI_GeneralShopProcessors>(panel => panel.SetData(ERandomShopType.NormalShop));
        screen.Step(2);

        // Whatever was asked too early is answered before this.
        Pass(due - 1);
        AClientApis.OnCouponRefresh(1);
        client.Expect(UEvents.CouponRefreshEvent);

        Pass(due);
        client.Expect(UEvents.RefreshRandomShopEvent);

        void Pass(long time)
        {
            ApiDateTime.SetTime((int)time);
            screen.Step(90);
        }
    }
}
