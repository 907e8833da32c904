/*
 * Handles paid draws and the change of the hero that black draws favour. A draw request goes
 * through Pay, which checks it and takes the price, and on success to Draw, which fills the answer
 * and grants the items. Between requests the avatar keeps a counter for each kind of draw, which
 * Draw reads once, passes through the whole series and writes back at the end.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCCouponResult.EResult;

namespace Server.Commands;

/// <summary>Boats sent out to the light of the great lamp come back with heroes and other things.</summary>
static class DrawCommands
{
    /// <summary>
    /// Pay accepts a count of 1 or this one and turns down everything else.
    /// </summary>
    const int ManyDraws = 10;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGCouponRefreshRequest, GCCouponRefreshResult>((_, request, answer) => answer.couponID = request.couponID);
        on.On<CGCouponRequest, GCCouponResult>((player, request, answer) =>
        {
            answer.couponID = request.couponID;
            // Asked before Pay and Draw, so it describes the avatar as it was before this request.
            // An unknown coupon gives false here and is refused by Pay.
            var isFirst = DrawKind.Of(request.couponID)?.IsFirst(player.Avatar) ?? false;
            answer.eResult = Pay(player, request);
            // Success implies that the kind exists, because Pay refuses unknown ids; the
            // null-forgiving lookup in the call relies on that.
            if (answer.eResult == EResult.Success)
                Draw(world, player, DrawKind.Of(request.couponID)!, request.count, isFirst, answer);
        });
        on.On<CGRefreshBlackHeroRequest, GCRefreshBlackHeroResult>((player, _, answer) =>
        {
            // The present hero is left out, so a refresh brings a different one whenever there is
            // another; with nobody else the present one stays.
            var others = DrawKind.Born(world.Rules.Tables, DrawKind.Of(DrawKind.Black)!.Best).FindAll(hero => hero != player.Avatar.BlackHero);
            player.Avatar.BlackHero = answer.heroID = others.Count > 0 ? others[world.Random.Next(others.Count)] : player.Avatar.BlackHero;
        });
    }

    static EResult Pay(Player player, CGCouponRequest request)
    {
        if (DrawKind.Of(request.couponID) is not { } kind || request.count is not (1 or ManyDraws) || kind.Id == DrawKind.Festival && !player.Avatar.IsFestivalOn)
            return EResult.NotEnoughCount;
        // A price of 0 succeeds without calling player.Pay.
        if (!request.useMoney)
            return kind.Price(player.Avatar, request.count) is var price && (price == 0 || player.Pay(kind.Ticket(player.Tables), price)) ? EResult.Success : EResult.NotEnoughCount;
        if (kind.Id != DrawKind.Wish || player.Avatar.vipData.enableSouldPull != 1)
            return EResult.LowVipLevel;
        // The cast comes before the multiplication, so the product is reckoned in long.
        return player.Pay(InitValueDefs.ID_MONEY, (long)DrawKind.DiamondPrice * request.count) ? EResult.Success : EResult.NotEnoughMoney;
    }

    static void Draw(GameWorld world, Player player, DrawKind kind, int count, bool isFirst, GCCouponResult answer)
    {
        var avatar = player.Avatar;
        var boats = new Boats(world.Rules, kind, kind.Id switch
        {
            DrawKind.Golden => Rewards.MonthHero(world.Rules),
            DrawKind.Festival => avatar.ServerCouponHeroID,
            DrawKind.Black => avatar.BlackHero,
            _ => 0,
        });
        var since = avatar.GetCouponMustDrop(kind.Counter);
        for (var i = 0; i < count; i++)
        {
            // The fixed first guest bypasses boats.Next and leaves the counter alone: a first
            // series of ten is one guest and nine drawn items.
            var item = isFirst && i == 0 ? new() { contentID = DrawKind.FirstGuest, num = 1 } : boats.Next(world.Random, ref since);
            // Must stay before Grant, or a newly won hero could pass for one already owned.
            if (player.Heroes.ContainsKey(item.contentID))
                answer.lTransferred.Add(item.contentID);
            answer.lItems1.Add(item);
            player.Grant(item.contentID, item.num);
        }

        avatar.SetCouponMustDrop(kind.Counter, since);
        avatar.AddToParamDictionary(ParamNameDefs.LRecurithCount, kind.Id, count);
        player.Count(EDailyTaskType.DrawHero, count);
    }
}
