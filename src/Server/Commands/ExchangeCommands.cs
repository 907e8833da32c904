using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCExchangeGoldResult.EResult;

namespace Server.Commands;

/// <summary>Energy, gold and chat points for diamonds. Each exchange of a day costs more than the one before.</summary>
static class ExchangeCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        // The results of all three answers have the same values.
        on.On<CGExchangeEnergyRequest, GCExchangeEnergyResult>((player, _, answer) =>
        {
            var result = Buy(player, ParamNameDefs.DailyExchangeEnergyCount, player.Avatar.vipData.buyEnergy, row => row.MoneyCostExchangeEnery, out var row);
            if (result == EResult.Success)
                (player.Avatar.Energy, player.Avatar.TotalExchangeEnergyCount) = (player.Avatar.Energy + row!.Energy, player.Avatar.TotalExchangeEnergyCount + 1);
            answer.eResult = (GCExchangeEnergyResult.EResult)result;
        });
        on.On<CGExchangeChatPointRequest, GCExchangeChatPointResult>((player, _, answer) =>
        {
            var result = Buy(player, ParamNameDefs.DailyBuyChatPointCount, player.Avatar.vipData.buyChatPoints, row => row.MoneyCostExchangeChatPoint, out var row);
            if (result == EResult.Success)
                player.Avatar.ChatPoint += row!.ChatPoint;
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
        var result = Buy(player, ParamNameDefs.DailyExchangeGoldCount, player.Avatar.vipData.exchangeGold, row => row.MoneyCostExchangeGold, out var row);
        if (result == EResult.Success)
        {
            player.Grant(InitValueDefs.ID_GOLD, row!.Gold);
            player.Count(EDailyTaskType.ExchangeGold);
        }

        return result;
    }

    static EResult Buy(Player player, string counter, int limit, Func<ZOR_Data_ExchangeCost, int> price, out ZOR_Data_ExchangeCost? row)
    {
        var done = player.Avatar.GetIntParamValue(counter);
        row = player.Tables.ExchangeCost.GetElement(done + 1);
        if (row is null || done >= limit)
            return EResult.LowVip;
        if (!player.Pay(InitValueDefs.ID_MONEY, price(row)))
            return EResult.NoEnoughMoney;
        player.Avatar.AddParamValue(counter, 1, true);
        return EResult.Success;
    }
}
