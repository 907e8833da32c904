using Xunit;

namespace Game.Tests.App;

public sealed class PoolTests : IDisposable
{
    const string Bram = "Game/Model/hask";
    const string Effect = "Game/Effect/Battle/buff";
    readonly TestGame game = new TestGame().Start();

    static CachePoolManager Pool => CachePoolManager.Instance;

    public void Dispose() => game.Dispose();

    [Fact]
    public void Copies_are_used_again()
    {
        var first = Pool.GetModel(Bram, AssetsType.HeroModel, 10003)!;
        var second = Pool.GetModel(Bram, AssetsType.HeroModel, 10003)!;
        Assert.True(first.Active && first != second);
        Assert.NotNull(first.Get<Figure>());

        Pool.Despawn(first);
        Pool.Despawn(first);
        Pool.Despawn(second);
        Assert.Equal(2, Pool.GetCacheCount(Bram.ToUpperInvariant()));
        Assert.Same(first, Pool.GetModel(Bram.ToUpperInvariant()));

        second.DestroyNow();
        Assert.Null(Pool.GetModel(Bram));
        Assert.NotNull(Pool.GetModel(Bram));
        Assert.Null(Pool.GetModel("Game/Model/nobody"));
    }

    [Fact]
    public void A_battle_keeps_what_it_needs()
    {
        Pool.InCache(Bram, 5, AssetsType.HeroModel, 10003);
        Pool.InCache(Effect, 2, AssetsType.EffectModel, 0);
        Assert.Equal((5, 2), (Pool.GetCacheCount(Bram), Pool.GetCacheCount(Effect)));
        Pool.ClearPart(new Dictionary<int, int> { [10003] = 2 });
        Assert.Equal((2, 0), (Pool.GetCacheCount(Bram), Pool.GetCacheCount(Effect)));
        Pool.Clear();
        Assert.Equal(0, Pool.GetCacheCount(Bram));
    }

    [Fact]
    public void Copies_made_ahead_come_one_a_frame()
    {
        var routine = CoroutineManagerMonoBehaviour.DoCoroutine(Pool.AsyncInCache(Bram, 3, AssetsType.HeroModel, 10003));
        game.Until(() => !routine.IsRunning);
        Assert.Equal(3, Pool.GetCacheCount(Bram));
    }
}
