/*
 * Checks how the window manager stacks, hides, brings back and closes panels, and how clicks, keys
 * and events reach them. xunit builds the class anew for each test case, so each starts with its
 * own PanelScreen on which three test panels are registered. A test opens panels through Windows,
 * lets time pass with screen.Step, and then reads depths, open states or the steps a Recorder has
 * noted. Much of the work happens only during a step, so the number of steps between two calls is
 * part of what is tested.
 */
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework.Input;
using Xunit;

namespace Game.Tests.Ui;

public sealed class WindowManagerTests : IDisposable
{
    /// <summary>
    /// Constants rather than fields, because the InlineData attributes further down take them as
    /// arguments.
    /// </summary>
    const UITYPE First = UITYPE.UI_Mail;
    const UITYPE Second = UITYPE.UI_Friend;
    const UITYPE Third = UITYPE.UI_Story;

    readonly PanelScreen screen = new();

    UIManager Windows => screen.Windows;

    /// <summary>
    /// Third differs from the other two by back: 0, which leaves it without a veil. Tests that want
    /// another kind of panel register the type again with other settings before opening it.
    /// </summary>
    public WindowManagerTests()
    {
        screen.Record(First);
        screen.Record(Second);
        screen.Record(Third, back: 0);
    }

    public void Dispose() => screen.Dispose();

    /// <summary>
    /// Gives null if the type has no data or its script is not a Recorder. Ask again after a layout
    /// was saved or a panel reopened, since another instance may have taken its place.
    /// </summary>
    Recorder? RecorderOf(UITYPE type) => Windows.GetUIData(type)?.uibase as Recorder;

    [Fact]
    public void Veil_stands_below_the_front_panel()
    {
        Windows.OpenUIWindow(First);
        Windows.OpenUIWindow(Second);
        Assert.Equal((200, 400, 350), (screen.DepthOf(First), screen.DepthOf(Second), screen.DepthOf(UITYPE.UI_BlackBackGround)));

        // Opening a panel again with isRepeat moves it to the front, so the two depths change
        // places instead of a third being handed out.
        Windows.OpenUIWindow(First, isRepeat: true);
        Assert.Equal((400, 200), (screen.DepthOf(First), screen.DepthOf(Second)));

        Windows.CloseUI(First);
        Assert.Equal((200, 150), (screen.DepthOf(Second), screen.DepthOf(UITYPE.UI_BlackBackGround)));

        // Third has no veil, so the veil closes while it is in front. Its script can still be
        // fetched, which shows that it is only hidden and can return when Third goes.
        Windows.OpenUIWindow(Third);
        Assert.False(Windows.IsOpen(UITYPE.UI_BlackBackGround));
        Assert.NotNull(Windows.GetUIScript<UI_BlackBackGround>());

        Windows.CloseUI(Third);
        Assert.True(Windows.IsOpen(UITYPE.UI_BlackBackGround));
    }

    [Fact]
    public void Nobody_is_locked_into_a_panel_that_fails_before_its_buttons_work()
    {
        var errors = new List<string>();
        // Takes the error that OnInit throws during opening or the step after it. The list must
        // hold exactly one message, so a panel that failed may not be tried again in the next
        // frame.
        screen.Stage.Failed = (error, _) => errors.Add(error.Message);
        screen.Save("""<Node class="Unfinished" />""");
        Windows.OpenUIWindow(First);
        screen.Step();
        Assert.Equal([nameof(Unfinished)], errors);
        Assert.False(Windows.IsOpen(First));
        Assert.True(Windows.IsOpen(UITYPE.UI_FunctionTip));
    }

    [Fact]
    public void A_raised_dialog_stays_raised_until_it_closes()
    {
        GameCommon.OpenSecondUI("Reconnect?", "", [new("CommonConfirm")], onTop: true);
        Windows.OpenUIWindow(First);
        Assert.Equal(2000, screen.DepthOf(UITYPE.UI_SecondConfirm));

        Windows.CloseUI(UITYPE.UI_SecondConfirm);
        GameCommon.OpenSecondUI("Buy?", "", [new("CommonConfirm")]);
        Assert.Equal(1100, screen.DepthOf(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void A_message_appears_again_after_a_change_of_scene()
    {
        Show();
        Windows.CloseAllUI();
        Show();

        // Three steps give the message time to appear. The search accepts visible nodes only, so a
        // tip left hidden by CloseAllUI would fail the second round.
        void Show()
        {
            Windows.PushFunctionTip("Not enough gold", TipsType.Error);
            screen.Step(3);
            Assert.NotNull(Windows.GetUIScript<UI_FunctionTip>()!.Node.Search("redImage", isVisible: true));
        }
    }

    [Theory]
    [InlineData("Not enough gold.", false)]
    [InlineData("Heroes have come as far as your level takes them. Raise your own first.", true)]
    [InlineData("已达当前等级上限，请先提升船长等级。", true)]
    public void A_message_stays_until_it_has_been_read(string text, bool isLong)
    {
        Windows.PushFunctionTip(text, TipsType.Error);
        screen.Step(150); // 2.5 seconds
        Assert.Equal(isLong, Windows.GetUIScript<UI_FunctionTip>()!.Node.Search("redImage", isVisible: true) is not null);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_pushed_comes_back_when_nothing_stands_in_front_of_it(bool isPopped)
    {
        Action<UITYPE> close = isPopped ? Windows.Pop : Windows.CloseUI;
        Windows.OpenUIWindow(First);
        Windows.Push(First);
        Windows.OpenUIWindow(Second);
        Windows.OpenUIWindow(Third);

        close(Third);
        Assert.False(Windows.IsOpen(First));
        close(Second);
        Assert.Equal((true, true), (Windows.IsOpen(First), Windows.IsOpen(UITYPE.UI_BlackBackGround)));
        close(First);
        Assert.True(Windows.IsOnlyOpenMain());
    }

    /// <summary>As from the quests to the diamond stall, which leads to the quests.</summary>
    [Fact]
    public void What_has_led_to_the_screen_behind_it_waits_until_that_is_left()
    {
        Windows.OpenUIWindow(First);
        Windows.OpenUIWindow(Second);
        Windows.Push(Second);
        Windows.OpenUIWindow(First, isRepeat: true);
        Windows.OpenUIWindow(Third);
        Windows.CloseUI(Third);
        Assert.Equal((true, false), (Windows.IsOpen(First), Windows.IsOpen(Second)));

        Windows.Pop(First);
        Assert.True(Windows.IsOpen(Second));
        Windows.Pop(Second);
        Assert.True(Windows.IsOnlyOpenMain());
    }

    /// <summary>It comes back between the two, and with what it showed, although it was needed for something else meanwhile.</summary>
    [Fact]
    public void Item_details_come_back_to_where_they_were()
    {
        Windows.OpenUIWindow(First);
        GameCommon.OpenItemDetails(110302);
        Windows.OpenUIWindow(Second);
        // The waiting entry has to remember item 110302 by itself, because the same panel shows
        // 110304 next. Closing that second use must not bring the entry back yet, since Second is
        // in front.
        Windows.Push(UITYPE.UI_ItemDetails);
        GameCommon.OpenItemDetails(110304);
        Windows.CloseUI(UITYPE.UI_ItemDetails);
        Assert.Equal((true, true, false), (Windows.IsOpen(First), Windows.IsOpen(Second), Windows.IsOpen(UITYPE.UI_ItemDetails)));

        Windows.CloseUI(Second);
        Assert.Equal(110302, Windows.GetShown<UI_CommonItemDetails>()?.currenShowItemBase);
        Windows.CloseUI(UITYPE.UI_ItemDetails);
        Windows.Pop(First);
        Assert.True(Windows.IsOnlyOpenMain());
    }

    [Fact]
    public void No_veil_stays_when_what_had_waited_was_closed_meanwhile()
    {
        Windows.OpenUIWindow(First);
        Windows.Push(First);
        Windows.OpenUIWindow(Second);
        Windows.CloseUI(First);
        Windows.CloseUI(Second);
        Assert.False(Windows.IsOpen(UITYPE.UI_BlackBackGround));
    }

    [Fact]
    public void Questions_wait_for_each_other_and_urgent_ones_come_first()
    {
        var answers = new List<string>();
        Ask("Sell?");
        Ask("Buy?");
        Ask("No connection", isUrgent: true);
        Ask("No connection", isUrgent: true);
        screen.Step(2);
        Assert.Equal(2000, screen.DepthOf(UITYPE.UI_SecondConfirm));
        for (var i = 0; i < 3; i++)
        {
            Assert.True(Windows.GoBack());
            // Gives the next waiting question time to come up before the back key is used again.
            screen.Step(20);
        }

        Assert.Equal(["No connection", "Sell?", "Buy?"], answers);
        Assert.False(Windows.GoBack());

        // Only the cancel button notes the question, so an entry in answers proves that GoBack
        // pressed that button and did not merely close the dialog.
        void Ask(string question, bool isUrgent = false) =>
            GameCommon.OpenSecondUI(question, "", [new("CommonConfirm"), new("CommonCancel", () => answers.Add(question))], onTop: isUrgent);
    }

    /// <summary>Escape would take back what was written there, and leave the question open.</summary>
    [Fact]
    public void Keys_go_to_no_field_behind_the_front_panel()
    {
        // First and Second both get this layout, so there is a field behind the front panel to
        // which Tab could wrongly move.
        screen.Save("""<Node class="Recorder"><Popup><TextInput name="Letter"><Image /></TextInput></Popup></Node>""");
        Windows.OpenUIWindow(First);
        Windows.OpenUIWindow(Second);
        screen.Step(2);
        var field = RecorderOf(Second)!.Node.Search("Letter")!.Get<TextInput>()!;
        var keyboard = screen.Stage.Keyboard;
        field.Focus();
        keyboard.Type("Dear");
        keyboard.Press(Keys.Tab);
        // A passing tip opens a window too, but it must not take the focus from the field. The
        // question opened below must: "xyz" then goes nowhere and the field keeps "Dear".
        Windows.PushFunctionTip("Somebody is there", TipsType.Reward);
        screen.Step(2);
        Assert.Equal(field.Node, keyboard.Focus);

        GameCommon.OpenSecondUI("Buy?", "", [new("CommonConfirm"), new("CommonCancel")]);
        screen.Step(2);
        keyboard.Type("xyz");
        screen.Step();
        Assert.Equal((null, "Dear"), (keyboard.Focus, field.Text));
    }

    [Fact]
    public void The_back_key_presses_the_way_back_of_the_front_panel()
    {
        screen.Record(UITYPE.UI_CityMain, UI_PRIORITY.MAIN);
        Windows.OpenUIWindow(UITYPE.UI_CityMain);
        Windows.OpenUIWindow(First);
        Windows.OpenUIWindow(UITYPE.UI_BackPack);
        screen.Step(2);
        Assert.True(Windows.GoBack());
        Assert.False(Windows.IsOpen(UITYPE.UI_BackPack));

        // One without a way back, such as a loading screen, is no reason to leave the game.
        Assert.True(Windows.GoBack());
        Assert.True(Windows.IsOpen(First));
        Windows.CloseUI(First);
        Assert.False(Windows.GoBack());
    }

    /// <summary>One panel opens the other, which closes again, by buttons at the same place.</summary>
    [Fact]
    public void A_double_click_presses_nothing_that_it_has_brought_to_light_unless_both_go_back()
    {
        var clicks = new List<UITYPE>();
        var below = Show(First, () => Show(Second, () => Windows.CloseUI(Second)));
        Expect(First);
        Expect(Second);
        // From here the lower button opens nothing, so both clicks land on it and both count.
        below.Clicked = () => clicks.Add(First);
        Expect(First, First);

        // A BackKey on the lower button alone is not enough, and the second click is still
        // dropped. Only when Second's button has one as well does the pair close Second and then
        // press First.
        below.Node.Add<BackKey>();
        Show(Second, () => Windows.CloseUI(Second));
        Expect(Second);
        Show(Second, () => Windows.CloseUI(Second)).Node.Add<BackKey>();
        Expect(Second, First);

        // The button is stretched over its panel, so those of both panels lie under the same
        // pointer position. It is returned so that the test can replace its action or add a
        // BackKey.
        Button Show(UITYPE type, Action clicked)
        {
            Windows.OpenUIWindow(type);
            var node = new Node("Button", RecorderOf(type)!.Node);
            node.AddRect().Stretch();
            node.Add<Image>();
            return node.Add(new Button
            {
                Clicked = () =>
                {
                    clicks.Add(type);
                    clicked();
                },
            });
        }

        void Expect(params UITYPE[] expected)
        {
            // The pause separates this double click from the one before; without it, clicks of two
            // rounds could be taken together.
            screen.Step(30);
            screen.DoubleClick(below.Node);
            Assert.Equal(expected, clicks);
            clicks.Clear();
        }
    }

    [Fact]
    public void Whoever_goes_on_clicking_answers_no_question_unread()
    {
        var answers = 0;
        Ask();
        // The pointer is placed once and stays there, so the confirm button of the second question
        // comes up right under it.
        screen.Stage.Pointer.Move(screen.Windows.GetShown<UI_SecondConfirm>()!.grid.Node.Children[0].Middle(screen.Stage.Screen));
        screen.ClickHere();
        Assert.Equal(1, answers);

        Ask();
        // These clicks follow the first answer without a pause and must all be ignored. After 60
        // quiet steps a single click counts again.
        for (var clicks = 0; clicks < 5; clicks++)
            screen.ClickHere();
        Assert.Equal(1, answers);
        screen.Step(60);
        screen.ClickHere();
        Assert.Equal(2, answers);

        void Ask()
        {
            GameCommon.OpenSecondUI("Now?", "", [new("CommonConfirm", () => answers++), new("CommonCancel")]);
            screen.Step(2);
        }
    }

    [Fact]
    public void A_double_click_turns_a_switch_once_and_opens_or_closes_a_list()
    {
        screen.Save("""<Node class="Recorder"><Switch left="100" /><Choice width="200" /></Node>""");
        Windows.OpenUIWindow(First);
        var (choice, list) = (RecorderOf(First)!.Node.GetBelow<Toggle>()!, RecorderOf(First)!.Node.GetBelow<DropDown>()!);
        screen.DoubleClick(choice.Node);
        screen.DoubleClick(list.Node);
        Assert.Equal((true, true), (choice.IsOn, list.IsOpen));
        screen.Step(30);
        screen.DoubleClick(list.Node);
        Assert.False(list.IsOpen);

        // Whoever has pressed too early, when it was not there yet, presses again.
        choice.Node.Active = false;
        Press();
        choice.Node.Active = true;
        Press();
        Assert.False(choice.IsOn);

        void Press()
        {
            screen.Stage.Pointer.Move(choice.Node.Middle(screen.Stage.Screen));
            screen.Stage.Pointer.Press();
            screen.Stage.Pointer.Release();
            screen.Step(3);
        }
    }

    // Whoever asked hears only of visits to a shop, and never of a refusal.
    [Theory]
    [InlineData(ResourceType.Money, UITYPE.UI_ExchangeMoney, 0)]
    [InlineData(ResourceType.BlueShadowCard, UITYPE.UI_GeneralShop, 1)]
    public void Who_is_short_of_something_is_led_to_more(ResourceType type, UITYPE place, int visits)
    {
        screen.Record(place);
        var heard = 0;
        Answer("buttonObj");
        Assert.Equal((false, 0), (Windows.IsOpen(place), heard));
        Answer("yellowbuttonObj");
        Assert.Equal((true, visits), (Windows.IsOpen(place), heard));

        void Answer(string button)
        {
            GameCommon.ShowBuyResourceWindow(type, () => heard++);
            screen.Step();
            // Calls the action directly instead of clicking, so the protection against hasty
            // clicks plays no part here.
            Windows.GetUIScript<UI_SecondConfirm>()!.Node.Search(button, isVisible: true)!.Get<Button>()!.Clicked!();
        }
    }

    [Fact]
    public void Back_leads_to_the_newest_other_panel()
    {
        Windows.OpenUIWindow(First);
        Windows.Push(First);
        Assert.False(Windows.IsOpen(First));
        Windows.OpenUIWindow(Second);
        Windows.Push(Second);
        Windows.Push(Second);
        Windows.OpenUIWindow(Second);

        Windows.Pop(Second);
        Assert.True(Windows.IsOpen(First));
        Assert.False(Windows.IsOpen(Second));
        Windows.CloseUI(First);
        Assert.True(Windows.IsOnlyOpenMain());
    }

    /// <summary>A battle closes all screens. What then opens by itself has everything behind it again that stood there before.</summary>
    [Theory]
    [InlineData(First, Second)]
    [InlineData(First, Second, Third)]
    [InlineData(First, UITYPE.UI_ItemDetails, Third)]
    public void After_a_battle_the_way_back_is_as_long_as_before(params UITYPE[] before)
    {
        var place = "";
        Windows.OpenUIWindow(Second);
        // Each entry reopens its panel through its own callback, which notes the type and whether
        // opening succeeded. Leaving Second must run the one for First, and after First nothing
        // more may come, whatever else was in the list.
        Windows.RestoreWayBack([.. before.Select(type => new UIManager.Waiting(type, [], () => place = $"{type}, {Windows.OpenUIWindow(type)}"))]);

        Windows.Pop(Second);
        Assert.Equal($"{First}, True", place);
        Windows.Pop(First);
        Assert.True(Windows.IsOnlyOpenMain());
    }

    [Fact]
    public void A_screen_may_wait_behind_itself()
    {
        Windows.Push(Second);
        Windows.OpenUIWindow(First);
        Windows.RestoreWayBack([.. new[] { First, Second, First }.Select(static type => new UIManager.Waiting(type, [], null))]);

        foreach (var front in new[] { First, Second, First })
        {
            Assert.True(Windows.IsOpen(front));
            Windows.Pop(front);
        }

        Assert.True(Windows.IsOnlyOpenMain());
    }

    [Fact]
    public void A_change_of_scene_leaves_guide_touch_effects_and_announcements()
    {
        UITYPE[] lasting = [UITYPE.UI_NewPlayerGuide, UITYPE.UI_TouchEffect, UITYPE.UI_GlobalAnnouncement];
        foreach (var type in lasting)
            screen.Record(type, UI_PRIORITY.SYSTEMPROMPT, destroyed: false);
        foreach (var type in (UITYPE[])[.. lasting, First, Second])
            Windows.OpenUIWindow(type);
        // First waits behind Second when all is closed. The last assertion shows that the way back
        // is emptied too: Pop(Second) would otherwise bring First into the new scene.
        Windows.Push(First);

        Windows.CloseAllUI();
        Assert.Equal([true, true, true, false, false], ((UITYPE[])[.. lasting, First, Second]).Select(Windows.IsOpen));
        Windows.Pop(Second);
        Assert.False(Windows.IsOpen(First));
    }

    [Fact]
    public void Closing_all_above_the_city_leaves_it_complete()
    {
        screen.Record(UITYPE.UI_CityMain, UI_PRIORITY.MAIN, bar: ResourceType.Diamonds);
        screen.Record(UITYPE.UI_TouchEffect, UI_PRIORITY.SYSTEMPROMPT, destroyed: false);
        foreach (var type in new[] { UITYPE.UI_CityMain, UITYPE.UI_TouchEffect, First, Second })
            Windows.OpenUIWindow(type);
        Windows.Push(First);

        Windows.CloseFunctionAllUI();
        Assert.Equal([true, true, true, false, false, false], new[]
        {
            UITYPE.UI_CityMain, UITYPE.UI_TouchEffect, UITYPE.UI_CommonResource, UITYPE.UI_BlackBackGround, First, Second,
        }.Select(Windows.IsOpen));
    }

    [Fact]
    public void Steps_of_a_destroyed_and_of_a_kept_panel()
    {
        Windows.OpenUIWindow(First);
        // Holds on to the list itself, because it is read again after the panel has closed. It is
        // empty at first: opening alone runs none of the steps.
        var steps = RecorderOf(First)!.Steps;
        Assert.Empty(steps);
        screen.Step(2);
        Windows.Push(First);
        // Second is not open, yet popping it leads back to First. That return adds another show
        // and refresh but no init, and the push itself leaves no hide.
        Windows.Pop(Second);
        screen.Step();
        Windows.CloseUI(First);
        screen.Step(60);
        Assert.Equal("init show refresh show refresh hide", string.Join(' ', steps));

        screen.Record(Second, destroyed: false);
        Windows.OpenUIWindow(Second);
        var kept = RecorderOf(Second)!;
        screen.Step(2);
        Windows.CloseUI(Second);
        // Reopened in the same frame in which it closed. The 60 steps that follow prove that the
        // end of the earlier closing does not switch the panel off after all.
        Windows.OpenUIWindow(Second);
        Assert.Same(kept, RecorderOf(Second));
        screen.Step(60);
        Assert.True(Windows.IsOpen(Second));
        Windows.CloseUI(Second);
        screen.Step(60);
        Assert.False(kept.Node.Active);
        Assert.Equal("init show refresh hide show refresh hide", string.Join(' ', kept.Steps));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_panel_is_filled_before_the_frame_that_opened_it_is_drawn(bool isDestroyed)
    {
        screen.Record(First, destroyed: isDestroyed);
        for (var showing = 1; showing <= 2; showing++)
        {
            Recorder? panel = null;
            // Opens the panel from within a step, as game code would. "told" stands for data that
            // the opener hands over right after opening: show and refresh must come after it, yet
            // still in the same step.
            screen.Stage.Post(() =>
            {
                Windows.OpenUIWindow(First);
                (panel = RecorderOf(First)!).Steps.Add("told");
            });
            screen.Step();
            // init is left out, since a kept panel runs it only for its first showing. TakeLast
            // skips what a kept panel noted in the earlier round.
            Assert.Equal(["told", "show", "refresh"], panel!.Steps.Where(static step => step != "init").TakeLast(3));
            Windows.CloseUI(First);
            screen.Step(60);
        }
    }

    [Fact]
    public void A_panel_hears_each_event_once_until_it_closes()
    {
        screen.Record(Second, destroyed: false);
        Windows.OpenUIWindow(First);
        Windows.OpenUIWindow(Second);
        var (first, second) = (RecorderOf(First)!, RecorderOf(Second)!);
        screen.Step(2);
        // Hiding First and bringing it back shows it a second time. If that subscribed it again,
        // its counts would be 2 instead of 1.
        Windows.Push(First);
        Windows.Pop(Third);
        Tell();
        Assert.Equal((1, 1, 1, 1), (first.Answers, first.Calls, second.Answers, second.Calls));

        // One ends, though it still fades out; the other, of the same class, is only hidden.
        Windows.CloseUI(First);
        Windows.CloseUI(Second);
        Tell();
        Assert.Equal((1, 1, 1, 1), (first.Answers, first.Calls, second.Answers, second.Calls));

        // Sends one event through each of the two event systems. OnTick follows at once, so the
        // assertions need no step of the stage.
        static void Tell()
        {
            ModuleEventManager.DispatchEvent(new Recorder.Call());
            UEventListener.Instance.DispatchEvent(nameof(Recorder));
            UEventListener.Instance.OnTick();
        }
    }

    [Fact]
    public void A_saved_layout_replaces_open_panels_unless_it_is_faulty()
    {
        Windows.OpenUIWindow(First);
        var before = RecorderOf(First)!;
        // A valid layout rebuilds the open panel at once as a new instance, which keeps its depth
        // of 200.
        screen.Save("""<Node class="Recorder"><Node name="New" /></Node>""");
        var after = RecorderOf(First)!;
        Assert.False(before.Exists());
        Assert.NotNull(after.Node.Find("New"));
        Assert.Equal(200, screen.DepthOf(First));

        // The error is expected and swallowed here. The open panel must survive it, so the new
        // layout has to prove usable before the old instance is removed.
        screen.Stage.Failed = (_, _) => { };
        screen.Save("<Node class=\"Recorder\"><Nonsense /></Node>");
        Assert.Same(after, RecorderOf(First));
        Assert.True(after.Exists());
    }

    [Fact]
    public void A_closed_panel_goes_although_a_part_was_hidden_on_the_way()
    {
        screen.Save("""<Node class="Recorder"><Popup><Node name="Part"><PopupMotion /></Node></Popup></Node>""");
        Windows.OpenUIWindow(First);
        var panel = RecorderOf(First)!.Node;
        screen.Step(20);
        Windows.CloseUI(First);
        screen.Step();
        // Hides a part in the middle of its closing motion, which then cannot finish as usual. The
        // panel must not wait for it for ever: it still exists now and is gone 20 steps later.
        panel.AllBelow<PopupMotion>().Last().Node.Active = false;
        Assert.True(panel.Exists());
        screen.Step(20);
        Assert.False(panel.Exists());
    }

    [Fact]
    public void A_panel_opened_while_it_loads_is_built_once()
    {
        // True means only that loading has begun. Opening the panel directly overtakes the load,
        // and when that ends it must not add a second Recorder to the stage.
        Assert.True(Windows.AsyncOpenUIWindow(First));
        Assert.False(Windows.IsOpen(First));
        Windows.OpenUIWindow(First);
        var panel = RecorderOf(First);
        screen.Step(3);
        Assert.Same(panel, Assert.Single(screen.Stage.Root.AllBelow<Recorder>()));

        screen.Record(UITYPE.UI_HeroTeam, destroyed: false);
        // Preloading builds the node but neither opens the panel nor runs any of its steps. The
        // later opening takes over that same instance and starts with init.
        screen.Stage.Routines.Start(Windows.PreloadingUI());
        screen.Step(6);
        var heroes = Windows.GetUIData(UITYPE.UI_HeroTeam)!.uiObejct!.Get<Recorder>()!;
        Assert.False(Windows.IsOpen(UITYPE.UI_HeroTeam));
        Assert.Empty(heroes.Steps);
        Windows.OpenUIWindow(UITYPE.UI_HeroTeam);
        Assert.Same(heroes, RecorderOf(UITYPE.UI_HeroTeam));
        screen.Step(2);
        Assert.Equal(["init", "show", "refresh"], heroes.Steps);
    }

    [Fact]
    public void A_thousand_panels_leave_nothing_behind()
    {
        // One round runs before the first count, because some nodes, such as the hidden veil, are
        // kept after their first use and are no leak.
        OpenAndClose();
        var before = Count(screen.Stage.Root);
        for (var i = 0; i < 1000; i++)
            OpenAndClose();
        Assert.Equal(before, Count(screen.Stage.Root));

        void OpenAndClose()
        {
            Windows.OpenUIWindow(First);
            screen.Step();
            Windows.Push(First);
            GameCommon.OpenSecondUI("Sure?", "", [new("CommonConfirm"), new("CommonCancel")], onTop: true);
            screen.Step();
            Windows.CloseUI(UITYPE.UI_SecondConfirm);
            // Second is never opened here; popping it brings the pushed First back, so that the
            // next line closes a panel that is showing.
            Windows.Pop(Second);
            Windows.CloseUI(First);
            screen.Step(12);
        }

        // Counts the node itself and everything below it: a leaf gives 1, a node with two leaves
        // 3.
        static int Count(Node node) => 1 + node.Children.Sum(Count);
    }
}

/// <summary>
/// A panel that cannot be initialised, created by its class name from a saved layout. Its own name
/// is the error message, by which the test recognises the failure.
/// </summary>
public sealed class Unfinished : UIBase
{
    public override void OnInit() => throw new InvalidOperationException(nameof(Unfinished));
}
