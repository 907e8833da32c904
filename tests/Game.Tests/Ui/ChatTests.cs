/*
 * Checks the chat panel: what its tabs show, which whispers count as unread, and what happens to
 * the text in its field. Most tests run a whole TestGame, enter the city and play the server by
 * dispatching events, then let a few frames pass before they look. The two tests about sending use
 * an ApiClient with a PanelScreen instead and wait for the answer to what they have sent. The list
 * of world messages and DataManager are reached through statics, so the tests set or clear there
 * what they depend on.
 */
using Client.Modules;
using Client.Modules.Chat;
using Client.Ui.Social;
using Game.Tests.Api;
using Game.Tests.App;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Ui;

public sealed class ChatTests
{
    /// <summary>Others of the guild may change or win something at any moment.</summary>
    [Fact]
    public void News_of_the_guild_leave_readers_at_older_messages()
    {
        using var game = new TestGame().Start();
        var panel = Open(game, static _ =>
        {
            // The list is static and may still hold messages from elsewhere, so it is emptied
            // before the twenty are added. They give the view something to scroll through.
            ChatSystemProcessor.worldChatInfo.Clear();
            ChatSystemProcessor.worldChatInfo.AddRange(Enumerable.Range(0, 20).Select(static number => new PktChat { content = $"Message {number}", senderAvartarID = "7", senderName = "Ben" }));
        });
        // Halfway up the list is where a reader of older messages would be; the news that follows
        // must not move the view from there.
        panel.ScrollView.Position = new(0, 0.5f);
        UEventListener.Instance.DispatchEvent(UEvents.GuildInfoReceivedEvent, new GCGuildInfo());
        game.Step(3);
        Assert.Equal(0.5f, panel.ScrollView.Position.Y, 0.01f);
    }

    [Fact]
    public void What_was_written_to_friends_is_not_said_to_everybody()
    {
        using var game = new TestGame().Start();
        var panel = Open(game);
        panel.personalToggle.IsOn = true;
        // A draft for friends is dropped as the tab changes. If it stayed in the field, the next
        // press on send would tell it to everybody.
        panel.ChatContentField.Text = "The cake is a surprise";
        panel.worldToggle.IsOn = true;
        Assert.Equal("", panel.ChatContentField.Text);
    }

    [Fact]
    public void The_tab_for_friends_shows_everybody_who_has_written_meanwhile()
    {
        using var game = new TestGame().Start();
        var panel = Open(game);
        Whisper("8", "Ahoy");
        panel.personalToggle.IsOn = true;
        Whisper("9", "Psst");
        // The second whisper comes while the tab is open on the first sender, whose talk has to
        // stay in place. Leaving the tab and coming back then shows the other one.
        Assert.Equal("Ahoy", Assert.Single(panel.chatItem.Shown).otherChatInfo.Text);
        panel.worldToggle.IsOn = true;
        panel.personalToggle.IsOn = true;
        Assert.Equal("Psst", Assert.Single(panel.chatItem.Shown).otherChatInfo.Text);
        Assert.False(DataManager.Instance.friendsData.isNewChatInfo);

        panel.CloseUI();
        game.Step(30);
        // Both write while the panel is closed, 9 first and 8 last.
        Whisper("9", "Are you there?");
        Whisper("8", "Hello?");
        panel = Open(game);
        panel.personalToggle.Node.Active = true;
        game.Step(30); // until the drawer is open
        for (var press = 0; press < 2; press++)
        {
            game.Stage.Pointer.Move(panel.personalToggle.Node.Middle(game.Stage.Screen));
            game.Stage.Pointer.Press();
            game.Stage.Pointer.Release();
            game.Step(3);
        }

        // Two messages are shown, "Ahoy" and "Hello?" from 8, while 9 is still unread. Choosing
        // the tab again then turns to 9 with "Psst" and "Are you there?", and nothing unread is
        // left.
        Assert.Equal((2, "Hello?", true), Seen());
        panel.personalToggle.Repeated!();
        Assert.Equal((2, "Are you there?", false), Seen());

        (int, string, bool) Seen() => (panel.chatItem.Shown.Count(), panel.chatItem.Shown.Last().otherChatInfo.Text, DataManager.Instance.friendsData.isNewChatInfo);

        void Whisper(string sender, string words)
        {
            // The values are told apart by their position, so their order has to stay: result,
            // sender, name of the sender, words, and then the rest.
            UEventListener.Instance.DispatchEvent(UEvents.PrivateChatEvent, new object[] { EPktChatResult.EResult.Success, sender, $"Captain {sender}", words, "me", "", "", "" });
            game.Step(2);
        }
    }

    [Fact]
    public void Whoever_has_written_unread_is_still_announced_after_the_next_login()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        foreach (var sender in new[] { "8", "9" })
            UEventListener.Instance.DispatchEvent(UEvents.PrivateChatEvent, new object[] { EPktChatResult.EResult.Success, sender, $"Captain {sender}", "Ahoy", "7", "", "", "" });
        game.Step(2);
        // Counts 8 as read before the log-out, so 9 alone is still to be announced.
        DataManager.Instance.friendsData.RemoveCaller("8");

        GameMain.Instance.LoginOut();
        game.Until(() => GameMain.Instance.moduleList is not null && !SceneManager.Instance.isChangeScene);
        game.EnterCity();
        Assert.False(DataManager.Instance.friendsData.isNewChatInfo);
        // The history after the log-in holds the messages of both. That 8 is not announced again
        // shows that what was read is remembered beyond the log-out.
        UEventListener.Instance.DispatchEvent(UEvents.PrivateChatHistoryEvent, new List<CGPrivateChatRequest>
        {
            new() { senderAvartarID = "8", targetAvatarID = "7", content = "Ahoy" }, new() { senderAvartarID = "9", targetAvatarID = "7", content = "Ahoy" },
        });
        game.Step(2);
        Assert.Equal(["9"], DataManager.Instance.friendsData.Callers);
    }

    [Fact]
    public void Nothing_more_is_whispered_to_whom_the_player_has_blocked()
    {
        using var game = new TestGame().Start();
        // The panel opens with Ben as the one to whisper to, and Ida has written unread. Blocking
        // 7 has to clear the first, blocking 8 the second.
        var panel = Open(game, static chat => chat.SetPrivateChat("Ben", "7"));
        Assert.Equal("Ben", panel.toWhoField.Prompt);
        UEventListener.Instance.DispatchEvent(UEvents.PrivateChatEvent, new object[] { EPktChatResult.EResult.Success, "8", "Ida", "Psst", "me", "", "", "" });
        game.Step(2);
        Assert.True(DataManager.Instance.friendsData.isNewChatInfo);
        foreach (var blocked in new[] { "7", "8" })
            UEventListener.Instance.DispatchEvent(UEvents.FriendOperationEvent,
                new object[] { GCFriendOperationResult.EResult.Success, CGFriendOperationRequest.EOp.ToBlackList, new List<GCFriendInfo>(), blocked });
        game.Step(2);
        Assert.False(DataManager.Instance.friendsData.isNewChatInfo);
        Assert.Equal(LanguageManager.GetValue("Chat_ToWhom"), panel.toWhoField.Prompt);
    }

    /// <summary>Each message to everybody costs one of a few that a player has.</summary>
    [Fact]
    public void Blanks_are_not_said()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Mumbler");
        screen.Windows.Open<UI_ChatSystemProcessors>();
        screen.Step(2);
        var panel = screen.Windows.GetUIScript<UI_ChatSystemProcessors>()!;
        // The first text is a space and an ideographic space. Were it sent, its event would come
        // before that of "Ahoy", and the check below would meet the wrong message.
        foreach (var text in new[] { " \u3000", "Ahoy" })
        {
            panel.ChatContentField.Text = text;
            panel.sendButton.Click();
        }

        Assert.Contains("Ahoy", (object[])client.Expect(UEvents.ChatEvent)!);
    }

    [Fact]
    public void Whoever_was_refused_or_says_the_same_again_can_go_on_speaking()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Parrot");
        screen.Windows.Open<UI_ChatSystemProcessors>();
        screen.Step(2);
        var panel = screen.Windows.GetUIScript<UI_ChatSystemProcessors>()!;
        // One refused message comes first, then the same words twice with success, so neither a
        // refusal nor a repetition may block the next one.
        foreach (var isRefused in new[] { true, false, false })
        {
            if (isRefused)
                client.OnServer("fail PktChat");
            panel.ChatContentField.Text = "Ahoy";
            panel.sendButton.Click();
            client.Expect(UEvents.ChatEvent);
            // Refused words stay in the field for another try; words that were said are cleared
            // from it.
            Assert.Equal(isRefused ? "Ahoy" : "", panel.ChatContentField.Text);
            // The command goes out once more before the next round, whose message has to get
            // through.
            if (isRefused)
                client.OnServer("fail PktChat");
        }
    }

    /// <summary>
    /// Enters the city, opens the panel and lets three frames pass, so that callers get it laid
    /// out. What a test wants done with the panel at its opening is handed to Open as prepare.
    /// </summary>
    static UI_ChatSystemProcessors Open(TestGame game, Action<UI_ChatSystemProcessors>? prepare = null)
    {
        game.EnterCity();
        var panel = UIManager.Instance.Open(prepare)!;
        game.Step(3);
        return panel;
    }
}
