using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>What the windows that take diamonds for energy and gold have in common.</summary>
static class Exchange
{
    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public static string CountText(ExchangeKind kind) => $"{Avatar.CountExchanges(kind)}/{Avatar.GetExchangeLimit(kind)}";

    /// <summary>Whether the next exchange, or all that are left today, can be paid. If not, the player hears why and where to go.</summary>
    public static bool MayPay(ExchangeKind kind, bool all)
    {
        if (Avatar.GetExchange(kind) is not { } next)
        {
            AOutput.LogError("No such exchange");
            return false;
        }

        if (Avatar.CountExchanges(kind) < Avatar.GetExchangeLimit(kind))
            return GameCommon.IsMaterialEnough(ResourceType.Diamonds, all ? Avatar.GetExchangesLeft(kind).Sum(static offer => offer.Price) : next.Price, autoBuy: true);
        GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
        return false;
    }

    /// <summary>Says why the server has refused.</summary>
    public static void Tell(GCExchangeGoldResult.EResult result)
    {
        if (result != GCExchangeGoldResult.EResult.Success)
            GameCommon.Refuse(result == GCExchangeGoldResult.EResult.NoEnoughMoney ? "CommonDiamondNotEnought" : "CommonLowVip");
    }
}
