using Client.Api;
using Client.Modules.Chat;
using global::Server.Net;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;
using Xunit;

namespace Game.Tests.Api;

/// <summary>What answers and pushed messages do to the avatar, which screens read at the same time.</summary>
public sealed class StateTests : IDisposable
{
    readonly ApiClient client = new();

    public void Dispose()
    {
        WordFilter.s_filters = null;
        client.Dispose();
        ApiDateTime.Clock = new(TimeProvider.System);
    }

    [Fact]
    public async Task Only_what_the_server_agreed_to_is_noted_and_no_record_changes_under_its_readers()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        var avatar = AClientApis.myAvatar!;
        client.Server.Push(new GCAssignmentsInform { lAssignments = [new() { assignmentID = 5 }] });
        client.Expect(UEvents.AssignmentsInformEvent);
        var shown = avatar.OnGetAssignment(5)!;

        // Asking once prepares for its answers.
        AClientApis.OnAssignmentReceiveRewards(5);
        client.Expect(UEvents.AssignmentReceiveRewardsEvent);
        client.Server.Push(new GCAssignmentReceiveRewardsResult { assignmentID = 5 });
        Assert.Equal([false, 5], (object[])client.Expect(UEvents.AssignmentReceiveRewardsEvent)!);
        Assert.False(avatar.OnGetAssignment(5)!.receivedRewards);

        client.Server.Push(new GCAssignmentReceiveRewardsResult { assignmentID = 5, bSuccess = true });
        Assert.Equal([true, 5], (object[])client.Expect(UEvents.AssignmentReceiveRewardsEvent)!);
        Assert.True(avatar.OnGetAssignment(5)!.receivedRewards);
        Assert.False(shown.receivedRewards);
    }

    [Fact]
    public async Task What_was_used_up_while_the_link_was_gone_does_not_come_back()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        var avatar = AClientApis.myAvatar!;
        Tell(("100001", 1), ("100003", 5));
        Assert.Equal(5, avatar.BagComponent.GetItemCountsByContentID(100003));

        client.Server.Push(new GCSelectAvatarResult { avatarID = avatar.AvatarID, avatarName = "Reader" });
        Assert.Contains(Tell(("100001", 1)), item => item is { itemID: "100003", itemCount: 0 });
        Assert.Equal((1, 0), (avatar.BagComponent.GetItemCountsByContentID(100001), avatar.BagComponent.GetItemCountsByContentID(100003)));

        List<BagItemInfo> Tell(params (string Id, int Count)[] items)
        {
            client.Server.Push(new GCBagUpdateNotify { bags = [.. items.Select(item => new BagItemInfo { itemID = item.Id, itemCount = item.Count })] });
            return (List<BagItemInfo>)client.Expect(UEvents.BagUpdateEvent)!;
        }
    }

    /// <summary>What others say and do may wait a moment, and what the player does next must not be undone by it.</summary>
    [Fact]
    public async Task The_newest_state_arrives_last()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        NetSession.Delay = 20;
        client.Server.Do(() =>
        {
            var (world, session) = (client.Server.World, client.Server.World.Online.Single());
            session.Player!.DescribeAll().ForEach(session.Push);
            world.Change(session, static player => player.SetLevel(2));
            session.Push(new PktChat { content = "Ahoy", senderName = "Jo" });
        });
        client.Expect(UEvents.ChatEvent);
        Assert.Equal(2, AClientApis.myAvatar!.Level);
    }

    [Fact]
    public async Task Friends_and_words_of_others_arrive_in_any_order()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        client.Server.Push(new GCFriendUpdate { eType = GCFriendUpdate.EType.Add, info = new() { avatarID = "7" } });
        Assert.Null(client.Expect(UEvents.FriendListEvent));
        Assert.Equal("7", Assert.Single(AClientApis.myAvatar!.lFriends!).avatarID);

        WordFilter.s_filters = ["bilge"];
        client.Server.Push(new PktChat { content = "you bilge rat", senderName = "Jo" });
        Assert.Equal("you ***** rat", ((object[])client.Expect(UEvents.ChatEvent)!)[2]);
        AClientApis.OnChatHistory(PktChat.EChannel.EWorld);
        var history = (object[])client.Expect(UEvents.ChatHistoryEvent)!;
        Assert.Equal("you ***** rat", ((List<PktChat>)history[1]).Last().content);
    }

    /// <summary>It arrives with each login, also after a lost link.</summary>
    [Fact]
    public async Task Private_talk_is_kept_once_and_without_the_blocked()
    {
        new ChatModule().RegisterProcessors();
        await client.SignIn();
        var me = client.MakeAvatar("Reader");
        for (var login = 0; login < 2; login++)
        {
            client.Server.Push(new GCPrivateChatHistoryResult { lPrivateChats = [Said("8", "ahoy"), Said("7", "hello")] });
            client.Expect(UEvents.PrivateChatHistoryEvent);
        }

        Assert.Equal("7", ChatSystemProcessor.LastPartner);
        Assert.Equal("hello", Assert.Single(ChatSystemProcessor.privateChatInfo["7"]).content);
        UEventListener.Instance.DispatchEvent(UEvents.FriendOperationEvent, new object[] { GCFriendOperationResult.EResult.Success, CGFriendOperationRequest.EOp.ToBlackList, new List<GCFriendInfo>(), "7" });
        UEventListener.Instance.OnTick();
        Assert.Equal(["8"], ChatSystemProcessor.privateChatInfo.Keys);

        CGPrivateChatRequest Said(string who, string what) => new() { senderAvartarID = who, senderName = "Jo", targetAvatarID = me, content = what };
    }

    [Fact]
    public async Task When_the_servers_clock_is_moved_the_client_follows()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        var (here, there) = (ApiDateTime.Clock, client.Server.World.Rules.Clock);
        foreach (var hours in new[] { 24, -38 })
        {
            there.SetTime((int)there.SecondsFromBegin() + hours * 3600);
            Assert.True(SpinWait.SpinUntil(Agree, 10_000));
        }

        // A refusal tells no time.
        client.Server.Push(new GCEnterGameResult { result = GCEnterGameResult.EResult.SessionError });
        client.Server.Push(new GCAvatarListNotify());
        client.Expect(UEvents.AvatarListEvent, static avatars => avatars is List<AvatarInfo> { Count: 0 });
        Assert.True(Agree());

        bool Agree() => (here.Now - there.Now).Duration() < TimeSpan.FromSeconds(5);
    }

    /// <summary>All screens are shown anew with the day. One that finds yesterday would keep it.</summary>
    [Fact]
    public async Task A_day_that_has_begun_on_the_server_has_begun_here()
    {
        await client.SignIn();
        client.MakeAvatar("Reader");
        var midnight = (ApiDateTime.DaysFromBegin() + 1) * GameClock.DaySeconds;
        ApiDateTime.SetTime((int)midnight - 3);
        client.Server.Push(new GCParamUpdateList { lParamList = [new() { paramHash = ParamNameDefs.GetIndex(ParamNameDefs.ZeroRefreshTime), paramValue = $"{midnight}" }] });
        client.Expect(UEvents.ResourcesUpdateEvent, news => news is List<ParamUpdate> { Count: 1 } updates && updates[0].paramValue == $"{midnight}");
        Assert.True(ApiDateTime.SecondsFromBegin() >= midnight);
    }

    [Fact]
    public void A_request_without_a_link_is_told_at_once()
    {
        AClientApis.OnSkillUp(1, 2);
        client.Expect(UEvents.ServerDisconnectedEvent);
    }
}
