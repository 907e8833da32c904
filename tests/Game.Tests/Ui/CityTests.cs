/*
 * Checks the city: how its camera moves, which buildings are open, and what buttons, dots and
 * panels answer. The constructor enters the city through CityGallery and makes errors in a frame
 * fail the test, so each test starts with the city on the screen. Tests drag with the pointer,
 * call clicks directly or dispatch events as the server would, and let frames pass in between.
 * Level and clock live in statics; SetLevel also refreshes the buildings, and Dispose gives the
 * clock back.
 */
using Client.Api;
using Client.Gallery;
using Client.Modules;
using Client.Ui.Pve;
using Client.Ui.Social;
using Client.Ui.Tasks;
using Engine.Drawing.Lettering;
using Engine.Scene;
using Engine.Ui;
using Game.Tests.App;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class CityTests : IDisposable
{
    readonly TestGame game = new();

    public CityTests()
    {
        CityGallery.Enter(game.Client.Stage);
        // Turns an error inside a frame into an exception that reaches the test, with the place as
        // its message and the error itself inside.
        game.Stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        game.Step(30);
    }

    static CityCamera Rig => CityCamera.Instance;

    public void Dispose()
    {
        game.Dispose();
        // Some tests set the time of this static clock, and whatever runs later would otherwise
        // start from that time.
        ApiDateTime.Clock = new(TimeProvider.System);
    }

    /// <summary>
    /// Throws with the name of the type if the building is missing, so that a test does not stop at
    /// a bare null.
    /// </summary>
    static UI_BuildingItem Building(BuildingType type) => DataManager.Instance.buildData.GetBuildingScript((int)type) ?? throw new InvalidOperationException($"{type} is missing");

    static void SetLevel(int level)
    {
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Level, level, false);
        // The buildings are told here to look at the new level; the tests check their state right
        // after, with no frame between.
        DataManager.Instance.buildData.UpdateBuildingInfo();
    }

    static Vector2 OnScreen(Node node) => Rig.mainCamera!.WorldToScreen(node.WorldPosition);

    /// <summary>
    /// Leaves the pointer pressed, so that callers can look at the view before they release it.
    /// Each move is counted from the start: ten frames of (-12, 0) end 120 to the left. The frame
    /// before the press lets the pointer arrive first.
    /// </summary>
    void Drag(Vector2 from, Vector2 step, int frames)
    {
        var pointer = game.Stage.Pointer;
        pointer.Move(from);
        game.Step();
        pointer.Press();
        for (var i = 1; i <= frames; i++)
        {
            pointer.Move(from + step * i);
            game.Step();
        }
    }

    [Fact]
    public void The_camera_follows_a_drag_glides_on_and_settles()
    {
        var sky = new Vector2(667, 640);
        Drag(sky, new(-12, 0), 10);
        var atRelease = Rig.horizontalPath!.percent;
        // The finger now rests without being lifted. The view must hold still as well and glide
        // only after the release.
        game.Step();
        Assert.Equal(atRelease, Rig.horizontalPath.percent);
        game.Stage.Pointer.Release();
        game.Step(5);
        var gliding = Rig.horizontalPath.percent;
        game.Step(200);
        var settled = Rig.horizontalPath.percent;
        game.Step(30);

        Assert.InRange(atRelease, 0.55f, 0.95f);
        Assert.True(gliding > atRelease, $"{gliding} after {atRelease}");
        Assert.Equal(settled, Rig.horizontalPath.percent, 0.0001f);
    }

    /// <summary>On a machine that halts for a moment the city flew to its end.</summary>
    [Fact]
    public void The_camera_glides_equally_far_whatever_the_frames_last()
    {
        // Drags at 150 per second for 0.4 seconds, which ends 60 to the left whatever the length
        // of a frame, and returns how far the view moves in about four seconds after the release.
        float Glide(float drag, float after)
        {
            Rig.SetPathPercentHorizontal(0.1f);
            var pointer = game.Stage.Pointer;
            pointer.Move(new(900, 640));
            game.Step();
            pointer.Press();
            // The limit lies a little above 0.4 so that rounding in the sum does not cost the last
            // move: frames of 0.2 give two moves, at 0.2 and at 0.4.
            for (var passed = drag; passed < 0.401f; passed += drag)
            {
                pointer.Move(new(900 - 150 * passed, 640));
                game.Stage.Step(drag);
            }

            pointer.Release();
            var before = Rig.horizontalPath!.percent;
            for (var passed = 0f; passed < 4; passed += after)
                game.Stage.Step(after);
            return Rig.horizontalPath.percent - before;
        }

        var usual = Glide(1 / 60f, 1 / 60f);
        // The usual glide is the divisor below, so it first has to be a real movement. The others
        // may differ from it by a fifth.
        Assert.InRange(usual, 0.05f, 0.5f);
        foreach (var (drag, after) in new[] { (0.2f, 1 / 60f), (1 / 60f, 1 / 144f), (1 / 144f, 1 / 30f) })
            Assert.InRange(Glide(drag, after) / usual, 0.8f, 1.2f);
    }

    [Fact]
    public void Beyond_its_end_the_view_gives_way_a_little_and_springs_back()
    {
        var end = 200f;
        // 22 moves of 50 make 1100, far more than the way to the end, so the view is pulled beyond
        // it. It may give way by 5 to 33 and has to be back within 0.5 after 90 frames.
        Drag(new(1200, 640), new(-50, 0), 22);
        var pulled = Rig.mainItem!.WorldPosition.X;
        game.Stage.Pointer.Release();
        game.Step(90);

        Assert.InRange(pulled, end + 5, end + 33);
        Assert.Equal(end, Rig.mainItem.WorldPosition.X, 0.5f);
    }

    [Fact]
    public void Every_building_can_be_brought_into_view_and_touched()
    {
        foreach (var type in Enum.GetValues<BuildingType>().Where(type => type != BuildingType.None))
        {
            var building = Building(type);
            var seen = false;
            // Tries five places along the path, from 0 to 1; quarters add up without rounding, so
            // 1 is reached exactly.
            for (var share = 0f; share <= 1 && !seen; share += 0.25f)
            {
                Rig.SetPathPercentHorizontal(share);
                Rig.UpdateMainItem();
                game.Step();
                // The hit has to be the building's own picture. One that is in view but covered by
                // something else does not count as touchable.
                seen = game.Stage.Pointer.Hits.At(OnScreen(building.buildImage.Node)) == building.buildImage.Node;
            }

            Assert.True(seen, $"{type} cannot be touched");
        }
    }

    [Fact]
    public void Buildings_open_with_the_players_level_and_stay_open()
    {
        Assert.Equal(BuildingState.Open, Building(BuildingType.Tower).buildingState);
        Assert.Equal(BuildingState.Unopened, Building(BuildingType.Call).buildingState);
        Assert.True(Building(BuildingType.Call).OpenTipImage.Active);
        Assert.False(Building(BuildingType.Laboratory).OpenTipImage.Active);

        // Level 18 opens Call and takes its tip away, but is still too low for Wharf.
        SetLevel(18);
        Assert.Equal(BuildingState.Open, Building(BuildingType.Call).buildingState);
        Assert.False(Building(BuildingType.Call).OpenTipImage.Active);
        Assert.Equal(BuildingState.Unopened, Building(BuildingType.Wharf).buildingState);

        // Falling back to level 1 closes nothing that has been open before.
        SetLevel(1);
        Assert.Equal(BuildingState.Open, Building(BuildingType.Call).buildingState);
        Assert.Equal(BuildingState.Open, Building(BuildingType.Laboratory).buildingState);
    }

    [Fact]
    public void The_tower_tells_when_it_opens_again()
    {
        // The same time on two days: open on 14 July, closed on 15 July. The loop ends on the
        // closed day, whose text is checked below.
        foreach (var (day, isClosed) in new[] { (14, false), (15, true) })
        {
            ApiDateTime.SetTime((int)GameClock.SecondsFromBegin(new(2026, 7, day, 11, 30, 0)));
            game.Step(90);
            Assert.Equal(isClosed, Building(BuildingType.Tower).OpenTipImage.Active);
        }

        // Days and hours are shown without minutes. Counted from 11:30 on the 15th, 16 d 12 h lead
        // to the late evening of 31 July.
        Assert.Equal("16 d 12 h", Building(BuildingType.Tower).BuildingText.Text);
    }

    [Fact]
    public void The_calendar_has_a_leaf_for_each_day_of_February_and_no_more()
    {
        // 2028 is a leap year, 2027 is not. The date is set before the panel opens, and the panel
        // is closed again so that the second year gets its own opening.
        foreach (var (year, days) in new[] { (2027, 28), (2028, 29) })
        {
            ApiDateTime.SetTime((int)GameClock.SecondsFromBegin(new(year, 2, 1)));
            var panel = TestGame.Windows.Open<UI_DailySignIn>()!;
            game.Step(2);
            Assert.Equal(days, panel.calendar.signinPrefab.Shown.Count());
            TestGame.Windows.CloseUI(UITYPE.UI_DailySignIn);
        }
    }

    [Fact]
    public void A_drag_from_a_building_moves_the_view_and_opens_nothing()
    {
        var before = Rig.horizontalPath!.percent;
        // The press starts on a building and moves 60 to the left before it ends, so it has to
        // count as a drag and not as a touch of the building.
        Drag(OnScreen(Building(BuildingType.Floor).buildImage.Node), new(-10, 0), 6);
        game.Stage.Pointer.Release();
        game.Step(3);

        Assert.True(Rig.horizontalPath.percent > before);
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_FunctionTip));
    }

    [Fact]
    public void Every_button_opens_its_panel_or_says_why_not()
    {
        var panel = TestGame.Windows.GetUIData(UITYPE.UI_CityMain)!.uiObejct!;
        // This button folds the menu and opens no window, so it is left out; it has a test of its
        // own.
        var fold = panel.GetBelow<UI_CityMainProcessors>()!.onButtonGroup;
        // The buttons are collected before the first click, because clicks change the tree that is
        // being searched.
        foreach (var button in panel.AllBelow<Button>(inactiveToo: false).Where(b => b.Node.ActiveInTree && b != fold).ToArray())
            AssertAnswers(button.Node.Name, button.Click);
    }

    /// <summary>
    /// Level 1 meets buildings that are still closed, level 60 is for those that open late. Either
    /// way a click has to bring up a window.
    /// </summary>
    [Theory, InlineData(1), InlineData(60)]
    public void Every_building_leads_somewhere_or_says_why_not(int level)
    {
        SetLevel(level);
        foreach (var type in Enum.GetValues<BuildingType>().Where(type => type != BuildingType.None))
            AssertAnswers($"{type}", () => Building(type).ClickBuildObject(null));
    }

    void AssertAnswers(string name, Action click)
    {
        click();
        Assert.True(Enum.GetValues<UITYPE>().Any(IsAnswer), $"{name} does nothing");
        // Closes the answer before the next click, which could otherwise pass on the window of the
        // one before.
        TestGame.Windows.CloseFunctionAllUI();
        game.Step(2);

        // The city's own window and two that may be open at any time are no answer. IsOpen is
        // asked before GetUIData, whose result is then used without a check for null.
        static bool IsAnswer(UITYPE type) =>
            type is not (UITYPE.UI_CommonResource or UITYPE.UI_TouchEffect) && TestGame.Windows.IsOpen(type) && TestGame.Windows.GetUIData(type)!.uipriority != UI_PRIORITY.MAIN;
    }

    [Fact]
    public void Dots_follow_what_the_server_tells()
    {
        var panel = TestGame.Windows.GetUIScript<UI_CityMainProcessors>()!;
        // Mail a has an attachment and b has none. Deleting a therefore puts out the gift dot but
        // leaves the one for mail, which goes with b.
        Tell(UEvents.SelectMailListEvent, new List<MailItemInfo> { new() { mailID = "a", sAttachment = "1001,500" }, new() { mailID = "b" } });
        Assert.True(panel.mailGiftTip.Node.Active);
        Tell(UEvents.DeleteMailEvent, new object?[] { GCDeleteMailResult.EResult.DeleteSucc, "a" });
        Assert.True(panel.mailTip.Node.Active && !panel.mailGiftTip.Node.Active);
        Tell(UEvents.DeleteMailEvent, new object?[] { GCDeleteMailResult.EResult.DeleteSucc, "b" });
        Assert.False(panel.mailTip.Node.Active);

        var requests = new List<GCFriendInfo> { new() };
        // The same list is told under two operations: RequestMeList must leave the dot dark,
        // RequestList has to light it.
        Tell(UEvents.FriendOperationEvent, new object?[] { GCFriendOperationResult.EResult.Success, CGFriendOperationRequest.EOp.RequestMeList, requests, "" });
        Assert.False(panel.friendTips.Node.Active);
        Tell(UEvents.FriendOperationEvent, new object?[] { GCFriendOperationResult.EResult.Success, CGFriendOperationRequest.EOp.RequestList, requests, "" });
        Assert.True(panel.friendTips.Node.Active);

        // A new guest of the golden boats draws captains to the tower, not only to its page there.
        RedTipsManager.Instance.AddTipsTypeState("10004", true);
        Assert.True(Building(BuildingType.MainCity).dot.Node.Active);
        RedTipsManager.Instance.AddTipsTypeState("10004", false);
        Assert.False(Building(BuildingType.MainCity).dot.Node.Active);

        static void Tell(string what, object value)
        {
            UEventListener.Instance.DispatchEvent(what, value);
            // Ticks the listener by hand, so that the event is handled before the next check
            // without a frame of the game.
            UEventListener.Instance.OnTick();
        }
    }

    [Fact]
    public void The_menu_folds_into_its_arrow_and_comes_back_complete()
    {
        var panel = TestGame.Windows.GetUIScript<UI_CityMainProcessors>()!;
        var place = panel.heroTeamButton.Node.Position;
        // The flag reads the other way round than one may expect: it is false while the menu is
        // unfolded and true once it is folded.
        Assert.False(panel.isDisplay);

        panel.onButtonGroup.Click();
        // The second click falls into the movement that the first has started. The menu still ends
        // up folded, so it must not turn back.
        panel.onButtonGroup.Click();
        game.Step(15);
        Assert.True(panel.isDisplay);
        Assert.False(panel.heroTeamButton.Node.Active);

        panel.ForceOpenButtonGroup();
        game.Step(15);
        Assert.False(panel.isDisplay || panel.isTween);
        // The place is compared exactly with the one before the folding, so the movement back may
        // leave no remainder.
        Assert.Equal(place, panel.heroTeamButton.Node.Position);
    }

    /// <summary>The server only says that a name cannot be used.</summary>
    [Theory]
    [InlineData("Anna❤", "PlayerInfo_ChangeName_Error_Prompt")]
    [InlineData("安", null)]
    [InlineData("J", "PlayerNameFormatError")]
    public void Whoever_types_a_name_that_nobody_can_have_hears_why(string name, string? reason)
    {
        var panel = TestGame.Windows.Open<UI_ChangeNameProcessors>()!;
        game.Step(2);
        panel.input.Text = name;
        panel.confirmButton.Click();
        game.Step(2);
        // For a name that passes no tip is open, so both sides are null. Otherwise the first label
        // of the tip has to give the reason: a heart is refused as a sign, a single J for its
        // format, while a single Chinese character is accepted.
        Assert.Equal(reason is null ? null : LanguageManager.GetValue(reason), TestGame.Windows.GetUIScript<UI_FunctionTip>()?.Node.AllBelow<Label>().First().Text);
    }
}
