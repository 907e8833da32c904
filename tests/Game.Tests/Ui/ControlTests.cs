/*
 * Drives a drop-down menu, a click listener and the touch effect with simulated input and checks
 * what they report back. The menu and the touch effect live in a PanelScreen that xUnit creates
 * anew for each test and disposes afterwards, while the listener test builds its own small screen
 * out of markup.
 */
using Engine.Ui;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.Ui;

/// <summary>The small parts of panels with their real layouts.</summary>
public sealed class ControlTests : IDisposable
{
    readonly PanelScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void A_menu_tells_every_choice_and_keeps_it_while_its_heading_is_closed()
    {
        var menu = screen.Windows.Build("Game/UI/Tools/DropDownGroup", screen.Windows.UIController!).Get<UIDropDownGroup>()!;
        var told = "";
        menu.callback = parameter => told += parameter;
        menu.SetData([("A", [new("a", "1"), new("b", "2")]), ("B", [new("c", "3")])]);
        // Only active rows are counted, so the number of a choice depends on which headings are
        // open: with A open the rows are A, a, b, B, and row 2 is "b".
        void Click(int row)
        {
            menu.Node.Children.Where(static c => c.Active).ElementAt(row).Get<Button>()!.Click();
            screen.Step();
        }

        Click(0);
        Click(2);
        Assert.Equal(("2", 0, 1), (told, menu.selectIndex, menu.selectChildIndex));
        Click(0);
        menu.ClearAllState();
        Assert.Equal(("2", 0, 1), (told, menu.selectIndex, menu.selectChildIndex));
        // Choosing "b" again takes the choice back, which leaves -1 for both indices, yet the
        // callback still hears "2" a second time.
        Click(0);
        Click(2);
        Assert.Equal(("22", -1, -1), (told, menu.selectIndex, menu.selectChildIndex));

        // A is still open here, so B is row 3 and its only choice "c" becomes row 4.
        Click(3);
        Click(4);
        // With the heading of the choice open, clearing tells "3" once more and drops it; under
        // the closed heading above it did neither.
        menu.ClearAllState();
        Assert.Equal(("2233", -1), (told, menu.selectIndex));
    }

    [Fact]
    public void A_listener_hears_the_last_callback_and_leaves_drags_to_the_list()
    {
        var list = new TestScreen("""<Scroll name="List" size="200,200"><Node name="Rows" size="200,600" top="0"><Image name="Row" size="200,180" top="0"/></Node></Scroll>""");
        var log = "";
        var listener = EventTriggerListener.Get(list["Row"]);
        listener.onClick = _ => log += "first ";
        // Both calls of Get reach the same listener, so this assignment replaces the first
        // callback and the log reads "Row" without "first".
        EventTriggerListener.Get(list["Row"]).onClick = node => log += node.Name;
        list.Click("Row");
        Assert.Equal("Row", log);

        list.Press("Row");
        list.MoveBy(0, 60, frames: 3);
        list.Release();
        Assert.Equal("Row", log);
        Assert.True(list.Get<Scroll>("List").Position.Y < 1);

        // It has the focus until something else is touched.
        var frames = 0;
        listener.onUpdateSelect = _ => frames++;
        list.Click("Row");
        list.Step(3);
        list.Stage.Keyboard.Focus = null;
        list.Step(3);
        Assert.Equal(5, frames);
    }

    [Fact]
    public void A_paused_game_answers_any_number_of_taps()
    {
        screen.Windows.OpenUIWindow(UITYPE.UI_TouchEffect);
        // With scaled time at a standstill, the effects can only run out if they follow real
        // frames.
        screen.Stage.TimeScale = 0;
        for (var i = 0; i < 20; i++)
        {
            screen.Stage.Pointer.Move(new Vector2(100 + i, 100));
            screen.Stage.Pointer.Press();
            screen.Stage.Pointer.Release();
            screen.Step(2);
        }

        var taps = screen.Windows.GetUIData(UITYPE.UI_TouchEffect)!.uiObejct!.AllBelow<Particles>().ToList();
        Assert.Contains(taps, static t => !t.IsFinished);
        // Twenty taps leave twelve effects at most, so finished ones have to be used again.
        Assert.InRange(taps.Count, 2, 12);
        screen.Step(120);
        Assert.All(taps, static t => Assert.True(t.IsFinished));
    }
}
