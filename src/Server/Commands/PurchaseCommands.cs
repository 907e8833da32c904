using System.Globalization;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EOrder = Shared.Net.Packets.GCCreateOrderResult.ECreateOrderResult;

namespace Server.Commands;

/// <summary>
/// Orders of what is paid with money. No store reports to this server yet: an order waits until somebody with access to it says
/// that the money has come. What a client claims to have paid proves nothing.
/// </summary>
static class PurchaseCommands
{
    public static void Register(CommandTable on)
    {
        on.On<CGCreateOrderRequest, GCCreateOrderResult>((player, request, answer) =>
        {
            answer.productID = request.productID;
            answer.result = player.Tables.Payment.GetElement(request.productID) is { Enable: 1 } product ? Check(player.Avatar, product) : EOrder.Fail;
            if (answer.result == EOrder.Success)
                answer.orderID = Name(player, Purchases.Order(player, request.productID));
        });
        on.On<CGCheckOrderRequest, GCCheckOrderResult>((player, request, answer) =>
        {
            answer.orderID = request.orderID;
            answer.token = request.extra;
            var order = Find(player, request.orderID);
            answer.productID = order?.productID ?? 0;
            answer.eResult = order is null ? GCCheckOrderResult.EResult.Failed
                : order.hasArrived ? GCCheckOrderResult.EResult.Success
                : GCCheckOrderResult.EResult.Paying;
        });
        on.On<CGOnOrderCanceledRequest>((player, request) =>
        {
            if (Find(player, request.orderID) is { hasArrived: false } order)
                player.Orders.Remove(order.number);
        });
    }

    static EOrder Check(AAvatarCommon avatar, ZOR_Data_Payment product) => avatar.GetPurchaseObstacle(product) switch
    {
        PurchaseObstacle.None => EOrder.Success,
        PurchaseObstacle.DayLimit or PurchaseObstacle.WeekLimit or PurchaseObstacle.MonthLimit => EOrder.PayCycleLimit,
        PurchaseObstacle.Owned => product.payType == (int)EPaymentType.GiftPackage ? EOrder.GiftPackageBought : EOrder.RepeatBuy,
        PurchaseObstacle.Saving => EOrder.NotEnoughEnsurance,
        _ => EOrder.Fail,
    };

    /// <summary>Several avatars may play on one device, which remembers orders by these names.</summary>
    static string Name(Player player, PurchaseOrder order) => string.Create(CultureInfo.InvariantCulture, $"{player.Id}-{order.number}");

    static PurchaseOrder? Find(Player player, string name) => player.Orders.All.FirstOrDefault(order => Name(player, order) == name);
}
