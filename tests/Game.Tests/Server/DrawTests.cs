using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EResult = Shared.Net.Packets.GCCouponResult.EResult;

namespace Game.Tests.Server;

public sealed class DrawTests : IDisposable
{
    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    // Draw, its ticket, and the setting that says after how many the best is sure.
    [InlineData(1, InitValueDefs.BaseTickPullID, 7, 1)]
    [InlineData(3, InitValueDefs.AdvanceTickPullID, 8, 2)]
    [InlineData(5, InitValueDefs.FocusedTickPullID, 9, 3)]
    public void The_best_comes_at_the_latest_when_it_is_sure(int draw, int ticket, int setting, int stars)
    {
        const int rounds = 40;
        game.World.Change(game.Session, player => player.Grant(ticket, 10 * rounds - game.Count(ticket)));
        var drawn = new List<int>();
        for (var round = 0; round < rounds; round++)
        {
            game.Session.Ask(new CGCouponRequest { couponID = draw, count = 10 });
            drawn.AddRange(game.Session.Last<GCCouponResult>().lItems1.Select(item => item.contentID));
        }

        Assert.Equal((10 * rounds, 0), (drawn.Count, game.Count(ticket)));
        var sure = PackedText.Int(game.Tables.GameConfig.GetElement(setting)!.Value);
        var best = drawn.Index().Where(item => game.Tables.HeroBase.GetElement(item.Item)?.InitHero_star_lv >= stars).Select(item => item.Index).ToList();
        Assert.All(best.Prepend(-1).Zip(best), pair => Assert.InRange(pair.Second - pair.First, 1, sure));
        Assert.All(drawn.Where(item => game.Tables.HeroBase.Contains(item)), hero => Assert.Contains(hero, game.Player.Heroes.Keys));
    }

    [Fact]
    public void Nothing_comes_without_a_ticket_or_the_diamonds()
    {
        game.World.Change(game.Session, player => player.Avatar.VipLevel = 4);
        Assert.Equal(EResult.NotEnoughCount, Draw(new() { couponID = 3, count = 1 }));
        Assert.Equal(EResult.NotEnoughCount, Draw(new() { couponID = 1, count = -1 }));
        Assert.Equal(EResult.NotEnoughMoney, Draw(new() { couponID = 6, count = 1, useMoney = true }));
        game.World.Change(game.Session, player => player.Grant(InitValueDefs.ID_MONEY, 500));
        Assert.Equal(EResult.Success, Draw(new() { couponID = 6, count = 1, useMoney = true }));

        EResult Draw(CGCouponRequest request)
        {
            game.Session.Ask(request);
            return game.Session.Last<GCCouponResult>().eResult;
        }
    }
}
