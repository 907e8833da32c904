/*
 * Checks three rules that decide what a player may enter: weekly hours, level or VIP demands, and
 * the next stage on the map. The hours are built afresh for each case and need no player. The
 * other two tests publish small tables, create an offline avatar, set its state and then ask
 * static helpers. Tables and avatar are shared static state, so both tests reset them in a finally
 * block, even when an assertion fails.
 */
using System.Globalization;
using Client.Api;
using Client.Ui.Pve.Map;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class OpeningTests
{
    // Mondays from 20:00 to 22:00, and Sundays from 23:00 into the night. 2026-06-01 is a Monday. At 0 the time is really over.
    [Theory]
    [InlineData("2026-06-01 21:00", 3600, 0)]
    [InlineData("2026-06-01 21:59:59.5", 1, 0)]
    [InlineData("2026-06-01 19:59:59.5", null, 1)]
    [InlineData("2026-06-01 22:30", null, (5 * 24 + 24) * 3600 + 1800)]
    [InlineData("2026-06-01 00:30", 1800, 0)]
    [InlineData("2026-06-01 01:30", null, 18 * 3600 + 1800)]
    [InlineData("2026-06-07 20:00", null, 3 * 3600)]
    [InlineData("2026-06-07 23:30", 5400, 0)]
    [InlineData("2026-06-03 20:00", null, (4 * 24 + 3) * 3600)]
    public void Modes_open_by_the_week(string now, int? toClose, int toOpen)
    {
        var hours = new OpeningHours();
        // The second argument is a length, not an end: 23:00 with 2:00 on day 7 closes on Monday
        // at 01:00. So 23:30 on Sunday leaves 5400 seconds, and 00:30 on Monday still 1800.
        hours.Add("20:00", "2:00", [1]);
        hours.Add("23:00", "2:00", [7]);
        var time = DateTime.Parse(now, CultureInfo.InvariantCulture);
        // Part seconds round up in both answers: half a second before 20:00 gives 1 to open, half
        // a second before 22:00 gives 1 to close.
        Assert.Equal((toClose, toOpen), (hours.SecondsToClose(time), hours.SecondsToOpen(time)));
    }

    // A blank cell asks for nothing, and a level of -1 never opens. A level decides alone, whatever VIP level stands beside it.
    [Theory]
    [InlineData(10, 5, 10, 0, true)]
    [InlineData(10, 5, 9, 5, false)]
    [InlineData(int.MaxValue, 3, 50, 2, false)]
    [InlineData(int.MaxValue, 3, 1, 3, true)]
    [InlineData(int.MaxValue, int.MaxValue, 1, 0, true)]
    [InlineData(-1, 0, 99, 9, false)]
    public void Functions_open_by_level(int level, int vip, int playerLevel, int playerVip, bool isOpen)
    {
        var before = GameTables.Current;
        try
        {
            GameTables.Publish(new() { FunctionOpenLevel = [new() { ID = (int)FunctionOpenType.Forging, Playerlevel = level, Viplevel = vip }] });
            AClientApis.SetOffLineAvatarDate();
            (AClientApis.myAvatar!.Level, AClientApis.myAvatar.VipLevel) = (playerLevel, playerVip);
            Assert.Equal(isOpen, GameCommon.FunctionIsOpen(FunctionOpenType.Forging));
            // Chat has no row in the published table, and a function without one is open.
            Assert.True(GameCommon.FunctionIsOpen(FunctionOpenType.Chat));
        }
        finally
        {
            AClientApis.myAvatar = null;
            GameTables.Publish(before);
        }
    }

    [Theory]
    [InlineData(1, 101100)]
    [InlineData(0, null)]
    public void The_way_ends_before_a_chapter_that_is_only_announced(int enable, int? next)
    {
        const int Won = 100100;
        var before = GameTables.Current;
        try
        {
            GameTables.Publish(new()
            {
                PVEMap = [new() { ID = 100, enable = 1, Type = 1 }, new() { ID = 101, enable = enable, Type = 1 }],
                PVEStage =
                [
                    new() { ID = Won, ChapterI = 100, StageType = 1, StageGroup = 2, NextStageId = 101100, ParentStageID = int.MaxValue },
                    new() { ID = 101100, ChapterI = 101, StageType = 1, StageGroup = 2, NextStageId = int.MaxValue, ParentStageID = Won },
                ],
            });
            AClientApis.SetOffLineAvatarDate();
            // Three stars make 100100 a won stage, so the way leads on to its NextStageId, 101100
            // in chapter 101.
            AClientApis.myAvatar!.OnLevelUpdate([new() { levelID = Won, levelStar = 3 }], GCLevelInfoUpdate.EOp.Update);
            Assert.Equal(next, AdventureWorld.NextOf(StageMapType.PveStage)?.ID);
            // While chapter 101 is not enabled there is no next stage, and the current one stays
            // the won 100100.
            Assert.Equal(next ?? Won, AdventureWorld.CurrentOf(StageMapType.PveStage)?.ID);
        }
        finally
        {
            AClientApis.myAvatar = null;
            GameTables.Publish(before);
        }
    }
}
