using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCExchangeGoldResult.EResult;

namespace Server.Commands;

/// <summary>Energy, gold and chat points for diamonds. No exchange of a day costs less than the one before.</summary>
static class ExchangeCommands
{
    public static void Register(CommandTable on)
    {
        // The results of all three answers have the same values.
        on.On<CGExchangeEnergyRequest, GCExchangeEnergyResult>((player, _, answer) =>
        {
            var result = Buy(player, ExchangeKind.Energy, out var energy);
            if (result == EResult.Success)
                (player.Avatar.Energy, player.Avatar.TotalExchangeEnergyCount) = (player.Avatar.Energy + energy, player.Avatar.TotalExchangeEnergyCount + 1);
            answer.eResult = (GCExchangeEnergyResult.EResult)result;
        });
        on.On<CGExchangeChatPointRequest, GCExchangeChatPointResult>((player, _, answer) =>
        {
            var result = Buy(player, ExchangeKind.ChatPoints, out var points);
            player.Avatar.ChatPoint += points;
            answer.eResult = (GCExchangeChatPointResult.EResult)result;
        });
        on.On<CGExchangeGoldRequest, GCExchangeGoldResult>((player, request, answer) =>
        {
            // All of them means as many as there are diamonds for; one is enough to have succeeded.
            answer.eResult = ExchangeGold(player);
            while (request.bExchangeAll && answer.eResult == EResult.Success && ExchangeGold(player) == EResult.Success)
            {
            }
        });
    }

    static EResult ExchangeGold(Player player)
    {
        var result = Buy(player, ExchangeKind.Gold, out var gold);
        if (result == EResult.Success)
        {
            player.Grant(InitValueDefs.ID_GOLD, gold);
            player.Count(EDailyTaskType.ExchangeGold);
        }

        return result;
    }

    static EResult Buy(Player player, ExchangeKind kind, out int amount)
    {
        amount = 0;
        if (player.Avatar.CountExchanges(kind) >= player.Avatar.GetExchangeLimit(kind) || player.Avatar.GetExchange(kind) is not { } offer)
            return EResult.LowVip;
        if (!player.Pay(InitValueDefs.ID_MONEY, offer.Price))
            return EResult.NoEnoughMoney;
        amount = offer.Amount;
        player.Avatar.AddParamValue(AAvatarCommon.ExchangeCounter(kind), 1, true);
        return EResult.Success;
    }
}
