using Client.Api;
using Client.Ui.Social;
using Client.Ui.Tasks;
using Game.Tests.Api;
using Server.Commands;
using Server.World;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class MailOnServerTests
{
    static int Heart => GameTables.Current.RewardConfig.GetElement(1)!.reward[0].field1;

    [Fact]
    public void A_letter_that_arrives_lies_in_the_open_mailbox()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Reader");
        screen.Windows.OpenUIWindow(UITYPE.UI_Mail);
        screen.Step(2);
        client.Expect(UEvents.SelectMailListEvent);
        var letters = screen.Windows.GetUIScript<UI_Mail>()!.letters;
        Assert.Single(letters.Node.AllBelow<DailyTaskPrefab>(inactiveToo: false));

        client.Server.Do(() => client.Server.World.Change(client.Server.World.Online.Single(), static player => MailCommands.Send(player, "Mail_GuildWeek_Subject", "Mail_GuildWeek_Content", "")));
        client.Expect(UEvents.SelectMailListEvent);
        Assert.Equal(2, letters.Node.AllBelow<DailyTaskPrefab>(inactiveToo: false).Count());
    }

    [Fact]
    public void Who_takes_everything_at_once_sees_letters_and_hearts_arrive()
    {
        using var client = new ApiClient();
        client.Server.Do(() => Neighbours.Settle(client.Server.World));
        using var screen = PanelScreen.Play(client, "Reader");
        AClientApis.OnFriendList(false, default);
        client.Expect(UEvents.FriendListEvent);

        // Neighbours return the favour.
        AClientApis.OnFriendGift("");
        client.Expect(UEvents.FriendGiftEvent);
        screen.Windows.OpenUIWindow(UITYPE.UI_Mail);
        screen.Step(2);
        client.Expect(UEvents.SelectMailListEvent);
        bool HeartsWait() => AClientApis.myAvatar!.lFriends!.Any(static friend => friend.giftCanReceive);
        Assert.True(HeartsWait());
        screen.Windows.GetUIScript<UI_Mail>()!.onKeyReceiveButton.Click();

        // Both answers are here before the next frame.
        for (var start = Environment.TickCount64; HeartsWait() && Environment.TickCount64 - start < 20_000;)
            Thread.Sleep(1);
        client.Expect(UEvents.FriendGiftReceiveEvent);
        screen.Step();
        Assert.Contains(screen.Windows.GetUIScript<UI_GetAwardProcessors>()!.grid.AllBelow<UI_GetAwardPrefab>(), cell => cell.item.tableId == Heart);
    }
}
