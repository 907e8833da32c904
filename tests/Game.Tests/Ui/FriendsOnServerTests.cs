/*
 * Checks the friends window and the blocking of a friend from chat against a server that the test
 * reaches through ApiClient. The constructor settles neighbours in the world, lets a player in and
 * opens the window, so a test starts with the panel in place. From there a test clicks or calls
 * AClientApis, waits with client.Expect for an answer whose contents match, and then looks at the
 * panel or at a later answer. Steps of the screen come between, because the windows take up what
 * has arrived only as frames pass.
 */
using Client.Api;
using Client.Modules.Chat;
using Client.Ui.Social;
using Engine.Ui;
using Game.Tests.Api;
using Server.Commands;
using Server.World;
using Shared.Net.Packets;
using Xunit;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;

namespace Game.Tests.Ui;

/// <summary>
/// xUnit makes a new instance for each test, so the constructor and Dispose frame one test and no
/// friendship or request carries over in these fields.
/// </summary>
public sealed class FriendsOnServerTests : IDisposable
{
    readonly ApiClient client = new();
    readonly PanelScreen screen;
    readonly UI_FriendsProcessors panel;

    public FriendsOnServerTests()
    {
        // Comes before Play, so that the neighbours are in the world by the time the player enters
        // it.
        client.Server.Do(() => Neighbours.Settle(client.Server.World));
        screen = PanelScreen.Play(client, "Recluse");
        screen.Windows.OpenUIWindow(UITYPE.UI_Friend);
        screen.Step(2);
        panel = screen.Windows.GetUIScript<UI_FriendsProcessors>()!;
    }

    public void Dispose()
    {
        // The screen was built upon the client and therefore goes first.
        screen.Dispose();
        client.Dispose();
    }

    /// <summary>The city's dot goes by the list of requests alone.</summary>
    [Fact]
    public void Who_refuses_everybody_hears_that_nobody_asks_any_more()
    {
        // Waits until somebody asks. Without it the wait for zero below could be met by a list
        // that had been empty from the start.
        client.Expect(UEvents.FriendOperationEvent, static answer => Asking(answer) > 0);

        panel.oneClickRefuseButton.Click();
        client.Expect(UEvents.FriendOperationEvent, static answer => Asking(answer) == 0);
    }

    [Fact]
    public void A_double_click_refuses_nobody_who_has_moved_up()
    {
        // More than one must ask, so that somebody moves up when the first is refused. With three
        // asking, the first press leaves two, and the second press must not make it one.
        var asking = Asking(client.Expect(UEvents.FriendOperationEvent, static answer => Asking(answer) > 1));
        panel.receiveToggle.IsOn = true;
        screen.Step(30);
        Press();
        client.Expect(UEvents.FriendOperationEvent, answer => Asking(answer) == asking - 1);
        Press();
        // Asks the server for the list anew, because a second refusal that did go out would show
        // in its count and not necessarily on the panel.
        AClientApis.OnFriendRequestList();
        Assert.Equal(asking - 1, Asking(client.Expect(UEvents.FriendOperationEvent, static answer => Asking(answer) is not null)));

        void Press()
        {
            // The place is looked up at each press, so the second one lands on whoever now stands
            // first.
            screen.Stage.Pointer.Move(panel.friendsreceiveItem.Shown.First().refuseButton.Node.Middle(screen.Stage.Screen));
            screen.Stage.Pointer.Press();
            screen.Stage.Pointer.Release();
            screen.Step(3);
        }
    }

    /// <summary>After a lost link and at midnight the city asks for the friends alone.</summary>
    [Fact]
    public void People_to_get_to_know_stay_when_others_ask_for_the_friends()
    {
        panel.sendToggle.IsOn = true;
        // Asks for friends alone while suggestions are on show. The player has no friends yet, so
        // the awaited answer starts with an empty list, and that must not empty the suggestions.
        AClientApis.OnFriendList(false, CGFriendListRequest.EType.EFriend);
        client.Expect(UEvents.FriendListEvent, static answer => answer is object[] and [List<GCFriendInfo> { Count: 0 }, ..]);
        Assert.NotEmpty(panel.friendsSendItem.Shown);
    }

    [Fact]
    public void Who_accepts_at_once_is_called_a_friend()
    {
        MakeFriend();
        screen.Step(2);
        Assert.Equal(LanguageManager.GetValue("Friend_Made"), screen.Windows.GetUIScript<UI_FunctionTip>()!.contentText.Text);
    }

    [Fact]
    public void Who_blocks_a_friend_hears_first_that_the_friendship_ends()
    {
        var neighbour = MakeFriend();
        // Fetches the friends again after the new friendship, since the check between the two
        // rounds reads them from myAvatar.
        AClientApis.OnFriendList(false, CGFriendListRequest.EType.EFriend);
        client.Expect(UEvents.FriendListEvent);
        // The chat's messages are static and outlive a test, so old ones are cleared to make Ben's
        // message the first one shown.
        ChatSystemProcessor.worldChatInfo.Clear();
        ChatSystemProcessor.worldChatInfo.Add(new() { content = "Ahoy", senderAvartarID = neighbour, senderName = "Ben" });
        screen.Windows.OpenUIWindow(UITYPE.UI_ChatSystem);
        screen.Step(2);
        var message = screen.Windows.GetUIScript<UI_ChatSystemProcessors>()!.chatItem.Shown.First();

        Block("buttonObj");
        // The first round declines. The heartbeat makes a round trip to the server before the
        // friend is looked for, so a block sent by mistake would have had time to show.
        AClientApis.OnHeartBeat();
        client.Expect(UEvents.CmdHeartBeatCbEvent);
        Assert.Contains(AClientApis.myAvatar!.lFriends!, friend => friend.avatarID == neighbour);
        Block("redbuttonObj");
        client.Expect(UEvents.FriendOperationEvent, static answer => answer is object[] parts && parts.Contains(EOp.ToBlackList));

        void Block(string answer)
        {
            // Goes through two questions: the first is confirmed here, the second must name Ben as
            // a friend and gets the answer passed in. "buttonObj" keeps the friendship,
            // "redbuttonObj" goes on to the block.
            message.otherButton.Click();
            Press("redbuttonObj");
            Assert.Equal(string.Format(LanguageManager.GetValue("Chat_BlockFriend"), "Ben"), screen.Windows.GetUIScript<UI_SecondConfirm>()!.Content.Text);
            Press(answer);
        }

        void Press(string button)
        {
            // One frame lets the question opened by the last click appear before its button is
            // searched for.
            screen.Step();
            screen.Windows.GetUIScript<UI_SecondConfirm>()!.Node.Search(button, isVisible: true)!.Get<Button>()!.Click();
        }
    }

    /// <summary>Neighbours accept at once, so newcomers have filled their list on the first day.</summary>
    [Fact]
    public void Who_has_no_room_for_new_friends_is_told_so()
    {
        // Takes the first list out of the way before the world is changed.
        client.Expect(UEvents.FriendListEvent);
        client.Server.Do(() =>
        {
            var world = client.Server.World;
            var player = world.Online.Single().Player!;
            world.Store.Save(() =>
            {
                // Takes as many neighbours as the player's friendCount allows, which fills the
                // list to its limit. ToList settles the choice before Befriend starts to change
                // the world.
                foreach (var neighbour in Neighbours.Ids(world).Take(player.Avatar.vipData.friendCount).ToList())
                    FriendCommands.Befriend(world, player.Id, neighbour);
            });
        });
        panel.sendToggle.IsOn = true;
        // A list with friends in it shows that the new friendships have reached the client. Only
        // then must the suggestions give way to the notice.
        client.Expect(UEvents.FriendListEvent, static answer => answer is object[] and [List<GCFriendInfo> { Count: > 0 }, ..]);

        Assert.Empty(panel.friendsSendItem.Shown);
        Assert.Equal((LanguageManager.GetValue("FriendListFull"), false), (panel.searchTargetText.Text, panel.oneClickGroup.Node.Active));
    }

    /// <returns>How many ask; null in other answers.</returns>
    static int? Asking(object? answer) => answer is object[] and [_, EOp.RequestList, List<GCFriendInfo> asking, ..] ? asking.Count : null;

    /// <summary>Neighbours accept at once.</summary>
    string MakeFriend()
    {
        var neighbour = "";
        // The id is set inside the action, so this relies on Do having run it before the next line
        // reads the variable.
        client.Server.Do(() => neighbour = Neighbours.Ids(client.Server.World).First());
        AClientApis.OnAddFriendByAvatarID(neighbour);
        // Contains compares boxed values by Equals, so the operation is found wherever it stands
        // in the answer.
        client.Expect(UEvents.FriendOperationEvent, static answer => answer is object[] parts && parts.Contains(EOp.Add));
        return neighbour;
    }
}
