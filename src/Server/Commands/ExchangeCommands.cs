using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Energy and gold for diamonds. Each exchange of a day costs more than the one before.</summary>
static class ExchangeCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGExchangeEnergyRequest, GCExchangeEnergyResult>((player, _, answer) =>
        {
            var avatar = player.Avatar;
            var row = world.Rules.Tables.ExchangeCost.GetElement(avatar.DailyExchangeEnergyCount + 1);
            answer.eResult = row is null || avatar.DailyExchangeEnergyCount >= avatar.vipData.buyEnergy ? GCExchangeEnergyResult.EResult.LowVip
                : !player.Pay(InitValueDefs.ID_MONEY, row.MoneyCostExchangeEnery) ? GCExchangeEnergyResult.EResult.NoEnoughMoney
                : GCExchangeEnergyResult.EResult.Success;
            if (answer.eResult != GCExchangeEnergyResult.EResult.Success)
                return;
            avatar.Energy += row!.Energy;
            avatar.DailyExchangeEnergyCount++;
            avatar.TotalExchangeEnergyCount++;
        });
        on.On<CGExchangeChatPointRequest, GCExchangeChatPointResult>((player, _, answer) =>
        {
            var avatar = player.Avatar;
            var row = world.Rules.Tables.ExchangeCost.GetElement(avatar.DailyBuyChatPointCount + 1);
            answer.eResult = row is null || avatar.DailyBuyChatPointCount >= avatar.vipData.buyChatPoints ? GCExchangeChatPointResult.EResult.LowVip
                : !player.Pay(InitValueDefs.ID_MONEY, row.MoneyCostExchangeChatPoint) ? GCExchangeChatPointResult.EResult.NoEnoughMoney
                : GCExchangeChatPointResult.EResult.Success;
            if (answer.eResult != GCExchangeChatPointResult.EResult.Success)
                return;
            avatar.ChatPoint += row!.ChatPoint;
            avatar.DailyBuyChatPointCount++;
        });
        on.On<CGExchangeGoldRequest, GCExchangeGoldResult>((player, request, answer) =>
        {
            // All of them means as many as there are diamonds for; one is enough to have succeeded.
            answer.eResult = ExchangeGold(world, player);
            while (request.bExchangeAll && answer.eResult == GCExchangeGoldResult.EResult.Success && ExchangeGold(world, player) == GCExchangeGoldResult.EResult.Success)
            {
            }
        });
    }

    static GCExchangeGoldResult.EResult ExchangeGold(GameWorld world, Player player)
    {
        var avatar = player.Avatar;
        if (avatar.DailyExchangeGoldCount >= avatar.vipData.exchangeGold
            || world.Rules.Tables.ExchangeCost.GetElement(avatar.DailyExchangeGoldCount + 1) is not { } row)
            return GCExchangeGoldResult.EResult.LowVip;
        if (!player.Pay(InitValueDefs.ID_MONEY, row.MoneyCostExchangeGold))
            return GCExchangeGoldResult.EResult.NoEnoughMoney;
        player.Grant(InitValueDefs.ID_GOLD, row.Gold);
        avatar.DailyExchangeGoldCount++;
        player.Count(EDailyTaskType.ExchangeGold);
        return GCExchangeGoldResult.EResult.Success;
    }
}
