using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Selling and using what lies in the bag.</summary>
static class BagCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSellItemRequest, GCSellItemResult>((player, request, answer) =>
        {
            var price = world.Rules.Items.OnGetItemSellPrice(request.contentID);
            if (request.count < 1 || price < 1 || !player.Pay(world, request.contentID, request.count))
                return;
            answer.gold = (int)Math.Min((long)price * request.count, int.MaxValue);
            player.Grant(world, InitValueDefs.ID_GOLD, answer.gold);
        });
        on.On<CGUsePropRequest, GCUsePropResult>((player, request, answer) =>
        {
            (answer.heroID, answer.contentID, answer.iResult) = (request.heroID, request.contentID, Use(world, player, request) ? 0 : 1);
        });
        on.On<CGRemoveItemRequest>((player, request) => player.Pay(world, request.contentID, request.num));
    }

    static bool Use(GameWorld world, Player player, CGUsePropRequest request)
    {
        if (request.count < 1 || world.Rules.Tables.ItemMaterial.GetElement(request.contentID) is not { canUse: 1, paramValue: > 0 and var value } item)
            return false;
        if (item.needHero == 1)
        {
            if (!player.Heroes.TryGetValue(request.heroID, out var hero) || hero.CanNotExpUp || !player.Pay(world, item.ID, request.count))
                return false;
            hero.OnAddExp((long)value * request.count);
            return true;
        }

        if (item.paramName.Length == 0 || !player.Avatar.IsParamRegisterred(item.paramName) || !player.Pay(world, item.ID, request.count))
            return false;
        player.Avatar.AddParamValue(item.paramName, (long)value * request.count, true);
        return true;
    }
}
