using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EResult = Shared.Net.Packets.GCCouponResult.EResult;

namespace Server.Commands;

/// <summary>Boats sent out to the light of the great lamp come back with heroes and other things.</summary>
static class DrawCommands
{
    const int ManyDraws = 10;
    const int DiamondPrice = 500;

    /// <param name="Counter">Which counter tells how many draws are left until the best is sure.</param>
    /// <param name="SureRow">The setting that tells after how many draws.</param>
    /// <param name="Best">What is sure then: heroes who are born with so many stars.</param>
    sealed record Draw(int Ticket, int Counter, int SureRow, int Best);

    // Ids of the draws. The limited one stays closed until an event opens it.
    const int Paper = 1, Brass = 3, Golden = 5, Soul = 6, Black = 19;

    static readonly Dictionary<int, Draw> Draws = new()
    {
        [Paper] = new(InitValueDefs.BaseTickPullID, 0, 7, 1),
        [Brass] = new(InitValueDefs.AdvanceTickPullID, 1, 8, 2),
        [Golden] = new(InitValueDefs.FocusedTickPullID, 3, 9, 3),
        [Soul] = new(InitValueDefs.FocusedTickPullID, 3, 9, 3),
        [Black] = new(InitValueDefs.BlackTickPullID, 5, 14, 3),
    };

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGCouponRefreshRequest, GCCouponRefreshResult>((_, request, answer) => answer.couponID = request.couponID);
        on.On<CGCouponRequest, GCCouponResult>((player, request, answer) =>
        {
            answer.couponID = request.couponID;
            answer.eResult = Pay(player, request);
            if (answer.eResult != EResult.Success)
                return;

            // The first boat of the guide brings the hero whom the guide speaks of.
            var isFirst = request.bInGuide && player.Avatar.GetParamDictionaryValue(ParamNameDefs.LRecurithCount, request.couponID) == 0;
            for (var i = 0; i < request.count; i++)
            {
                var item = isFirst && i == 0 ? new() { contentID = InitValueDefs.FirstHero, num = 1 } : Pull(world, player, request.couponID, Draws[request.couponID]);
                if (player.Heroes.ContainsKey(item.contentID))
                    answer.lTransferred.Add(item.contentID);
                answer.lItems1.Add(item);
                player.Grant(item.contentID, item.num);
            }

            player.Avatar.AddToParamDictionary(ParamNameDefs.LRecurithCount, request.couponID, request.count);
            player.Count(EDailyTaskType.DrawHero, request.count);
        });
        on.On<CGRefreshBlackHeroRequest, GCRefreshBlackHeroResult>((player, _, answer) =>
        {
            var others = Born(world, 3).FindAll(hero => hero != player.Avatar.BlackHero);
            player.Avatar.BlackHero = answer.heroID = others.Count > 0 ? others[world.Random.Next(others.Count)] : player.Avatar.BlackHero;
        });
    }

    static EResult Pay(Player player, CGCouponRequest request)
    {
        if (!Draws.TryGetValue(request.couponID, out var draw) || request.count is not (1 or ManyDraws))
            return EResult.NotEnoughCount;
        if (!request.useMoney)
            return player.Pay(draw.Ticket, request.count) ? EResult.Success : EResult.NotEnoughCount;
        if (request.couponID != Soul || player.Avatar.vipData.enableSouldPull != 1)
            return EResult.LowVipLevel;
        return player.Pay(InitValueDefs.ID_MONEY, (long)DiamondPrice * request.count) ? EResult.Success : EResult.NotEnoughMoney;
    }

    static ItemInfo Pull(GameWorld world, Player player, int id, Draw draw)
    {
        // 0 is a thing, everything else a hero who is born with so many stars.
        var items = world.Rules.Items;
        player.Avatar.CouponMustDropUp(draw.Counter);
        var isSure = player.Avatar.GetCouponMustDrop(draw.Counter) >= PackedText.Int(world.Rules.Tables.GameConfig.GetElement(draw.SureRow)?.Value);
        var stars = isSure ? draw.Best : PickWeighted(world, items.GetCommonArgument($"Draw{id}").int2Values);
        if (stars >= draw.Best)
            player.Avatar.ResetCouponMustDrop(draw.Counter);
        if (id == Black && stars == draw.Best && player.Avatar.BlackHero > 0)
            return new() { contentID = player.Avatar.BlackHero, num = 1 };
        if (stars > 0 && Born(world, stars) is { Count: > 0 } heroes)
            return new() { contentID = heroes[world.Random.Next(heroes.Count)], num = 1 };
        var things = items.GetCommonArgument($"DrawItems{id}").int2Values;
        var thing = things[world.Random.Next(things.Length)];
        return new() { contentID = thing.field1, num = thing.field2 };
    }

    static int PickWeighted(GameWorld world, IEnumerable<Int2> weights) =>
        ApiRandom.RandomOne([.. weights.Select(pair => new RandomObject { arg = pair.field1, Weight = pair.field2 })], world.Random).arg;

    static List<int> Born(GameWorld world, int stars) =>
        [.. world.Rules.Tables.HeroBase.Where(hero => hero.Enable == 1 && hero.InitHero_star_lv == stars).Select(hero => hero.Id)];
}
