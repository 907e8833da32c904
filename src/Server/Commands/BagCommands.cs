/*
 * Turns items in the bag into gold, parameters, hero experience or other items. Register binds the
 * requests, and Use sends an item down one of four paths: Drink for heroes, Join for bits, a
 * lasting addition to a parameter, or Start for a timed effect. On each path the conditions are
 * tested before Pay, and the effect follows only if Pay succeeds.
 */
using Server.World;
using Shared.Model;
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
            // Pay stands last because it takes the items; a count or price below 1 ends the sale
            // before that.
            if (request.count < 1 || price < 1 || !player.Pay(request.contentID, request.count))
                return;
            // Multiplying as long avoids overflow, and the cap fits the answer's int: 100,000
            // items at 50,000 would make 5,000,000,000 and bring 2,147,483,647.
            answer.gold = (int)Math.Min((long)price * request.count, int.MaxValue);
            player.Grant(InitValueDefs.ID_GOLD, answer.gold);
        });
        on.On<CGUsePropRequest, GCUsePropResult>((player, request, answer) =>
        {
            (answer.heroID, answer.contentID, answer.iResult) = (request.heroID, request.contentID, Use(world, player, request) ? 0 : 1);
        });
        on.On<CGRemoveItemRequest>((player, request) => player.Avatar.BagComponent.RemoveItemByNum(request.contentID, request.num));
    }

    static bool Use(GameWorld world, Player player, CGUsePropRequest request)
    {
        // An unknown id gives null, which fails the pattern just as an item that cannot be used
        // does.
        if (request.count < 1 || world.Rules.Tables.ItemMaterial.GetElement(request.contentID) is not { canUse: 1 } item)
            return false;
        // A hero that can gain no more is refused here, before Drink takes the potions.
        if (item.needHero == 1)
            return player.Heroes.TryGetValue(request.heroID, out var hero) && hero is { CanNotExpUp: false, Level: < AHeroCommon.s_maxLevel } && Drink(player, hero, item.ID, request.count);
        if (item._Type == (int)MaterialType.SynthesisItem)
            return Join(player, item.ID, request.count);
        // An item whose parameter the avatar does not know is refused before it is paid for.
        if (item.paramName.Length == 0 || !player.Avatar.IsParamRegisterred(item.paramName) || !player.Pay(item.ID, request.count))
            return false;
        // Without valid hours the effect is lasting and adds up: three items worth 50 each add
        // 150.
        if (TABLE.IsInvalid(item.validHours))
            player.Avatar.AddParamValue(item.paramName, (long)item.paramValue * request.count, true);
        else
            Start(player.Avatar, item, request.count);
        return true;
    }

    /// <summary>Bits become what their recipe makes of them.</summary>
    static bool Join(Player player, int bits, int count)
    {
        // Only recipes with exactly one ingredient count. The bits must make whole pieces: at 10
        // bits each, 30 make three and cost three times the price, while 25 are refused. Bits and
        // gold go in one payment.
        if (player.Tables.Composite.FirstOrDefault(row => row.needItems is [var part] && part.field1 == bits) is not { needItems: [var needed] } recipe
            || needed.field2 < 1 || count % needed.field2 != 0 || !player.Pay((bits, count), (InitValueDefs.ID_GOLD, (long)recipe.Price * (count / needed.field2))))
            return false;
        // A recipe with a target count of 0 still makes one per set.
        var made = Math.Max(recipe.targetCount, 1) * (count / needed.field2);
        player.Grant(recipe.targetID, made);
        player.Announce(recipe.targetID, made);
        return true;
    }

    /// <summary>Gives a hero experience potions.</summary>
    public static bool Drink(Player player, AHeroCommon hero, int potion, int count)
    {
        // A potion must have a valid value above 0; only then is it taken from the bag.
        if (player.Tables.ItemMaterial.GetElement(potion) is not { paramValue: > 0 and var value } || TABLE.IsInvalid(value) || !player.Pay(potion, count))
            return false;
        hero.OnAddExp((long)value * count);
        player.Count(EDailyTaskType.UsePotion, count);
        return true;
    }

    /// <summary>Something that helps for a while: three parameters hold how much, until when and by which item.</summary>
    static void Start(AAvatarCommon avatar, ZOR_Data_ItemMaterial item, int count)
    {
        // Time is added to what is left, or to now if the last effect has run out. With one hour
        // left, three items of two hours each end seven hours from now.
        var until = Math.Max(avatar.GetInt64ParamValue($"{item.paramName}t"), avatar.Rules.Now) + (long)item.validHours * InitValueDefs.OneHourSeconds * count;
        // The strength is replaced, not added, so further items lengthen the effect without making
        // it stronger.
        avatar.SetParamValue(item.paramName, item.paramValue, false);
        avatar.SetParamValue($"{item.paramName}t", until, false);
        avatar.SetParamValue($"{item.paramName}i", item.ID, false);
    }
}
