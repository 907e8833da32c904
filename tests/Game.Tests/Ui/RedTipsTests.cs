using Client.Modules;
using Client.Ui.Core;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class RedTipsTests
{
    [Fact]
    public void A_marker_shows_while_any_of_its_dots_is_on()
    {
        var dots = RedTipsManager.Instance;
        var marker = new TestScreen("<Node><Image name=\"Dot\"><UIRedTipsItem keys=\"RealTime,10002\" /></Image></Node>")["Dot"];
        Assert.False(marker.Active);
        dots.AddTipsTypeState("RealTime", true);
        dots.AddTipsTypeState("10002", true);
        dots.AddTipsTypeState("RealTime", false);
        Assert.True(marker.Active);
        dots.AddTipsTypeState("10002", false);
        Assert.False(marker.Active);

        dots.AddTipsTypeState("10002", false, callone: true);
        dots.AddTipsTypeState("10002", true, callone: true);
        Assert.False(marker.Active);
        dots.AddTipsTypeState("10002", true);
        Assert.True(marker.Active);

        marker.DestroyNow();
        dots.AddTipsTypeState("10002", false);
        dots.ClearAll();
    }

    [Fact]
    public void A_full_mine_lights_the_memory_space()
    {
        var mines = DataManager.Instance.heroTeamData.soulMineInfos;
        var now = ApiDateTime.SecondsFromBegin();
        Assert.Equal([false, true, false], new[] { now - 60, now - 30 * 86400, 0 }.Select(start =>
        {
            mines[10106] = new() { dataID = 10106, startTime = start, soulMineMaxCount = 50 };
            RedTipsManager.Instance.RefreshMemorySpace();
            return RedTipsManager.Instance.RefreshTipsState(nameof(RedTipsType.MemorySpace));
        }));
        mines.Clear();
        RedTipsManager.Instance.ClearAll();
    }
}
