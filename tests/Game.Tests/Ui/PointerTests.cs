/*
 * Checks which node pointer input reaches and in what order the events come. Tests of events build
 * a small layout in a TestScreen, let Record attach listeners that write to the shared log, move
 * and press the pointer, and compare with Expect. Expect also empties the log, so the next call
 * sees only newer events. Tests of hit finding leave the log alone and ask Pointer.Hits directly.
 * xUnit makes a new instance for each test, so their logs do not mix.
 */
using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.Ui;

public class PointerTests
{
    readonly List<string> log = [];

    /// <summary>Writes down which events reach the named node.</summary>
    void Record(TestScreen screen, string name, PointerEvents what)
    {
        var listener = screen[name].Add<PointerListener>();
        // An event that was not asked for leaves its handler null, not empty. The drag test relies
        // on this: Row's listener has no drag handlers, so the drag passes on to List.
        Action<Pointer>? Note(PointerEvents one) => what.HasFlag(one) ? _ => log.Add($"{name} {one}") : null;
        listener.Entered = Note(PointerEvents.Enter);
        listener.Exited = Note(PointerEvents.Exit);
        listener.Pressed = Note(PointerEvents.Down);
        listener.Released = Note(PointerEvents.Up);
        listener.Clicked = Note(PointerEvents.Click);
        listener.DragBegun = Note(PointerEvents.BeginDrag);
        listener.Dragged = Note(PointerEvents.Drag);
        listener.DragEnded = Note(PointerEvents.EndDrag);
        listener.Dropped = Note(PointerEvents.Drop);
    }

    void Expect(params string[] events)
    {
        Assert.Equal(events, log);
        log.Clear();
    }

    [Fact]
    public void Clicks_reach_all_listeners_of_the_nearest_node()
    {
        var screen = new TestScreen("""<Image name="Row" size="400,100"><Image name="Icon" left="0" size="80,80"/><Image name="Cell" right="0" size="80,80"/></Image>""");
        const PointerEvents Presses = PointerEvents.Down | PointerEvents.Up | PointerEvents.Click;
        Record(screen, "Row", PointerEvents.Click);
        Record(screen, "Cell", Presses);
        // A second listener on the same node, so one click on Cell is logged twice. Row listens
        // for clicks too but hears nothing, because Cell is nearer.
        Record(screen, "Cell", PointerEvents.Click);

        screen.Click("Icon");
        Expect("Row Click");
        screen.Click("Cell");
        Expect("Cell Down", "Cell Up", "Cell Click", "Cell Click");

        // Released beside what was pressed.
        screen.Press("Cell");
        // Cell's middle lies 160 to the right of Row's, so this ends 40 to the left of it: still
        // on Row, yet neither node gets a click.
        screen.MoveBy(-200, 0);
        screen.Release();
        Expect("Cell Down", "Cell Up");

        // A handler that removes its own panel ends the click there.
        screen.Get<PointerListener>("Cell").Released = _ => screen["Row"].DestroyNow();
        // The assignment replaced the recording handler, so no Up is logged. Both clicks are
        // missing because Cell is destroyed along with Row before they are due.
        screen.Click("Cell");
        Expect("Cell Down");
    }

    [Fact]
    public void A_drag_cancels_the_click_and_passes_listeners_without_drag_handlers()
    {
        var screen = new TestScreen("""<Image name="List" size="400,300"><Image name="Row" size="400,60"/><Image name="Slot" bottom="0" size="60,60"/></Image>""");
        Record(screen, "List", PointerEvents.AnyDrag);
        Record(screen, "Row", PointerEvents.Down | PointerEvents.Up | PointerEvents.Click);
        Record(screen, "Slot", PointerEvents.Enter | PointerEvents.Exit | PointerEvents.Drop);
        var pointer = screen.Stage.Pointer;

        screen.Press("Row");
        // Too short a way to begin a drag, so List hears nothing yet.
        screen.MoveBy(3, 3);
        Expect("Row Down");
        screen.MoveBy(0, 30);
        Assert.Equal(new Vector2(0, 30), pointer.Delta);
        // This returns to within 3 of where Row was pressed. A release there would be a click, had
        // the drag not cancelled it; Row already got its Up when the drag began.
        screen.MoveBy(0, -33);
        screen.Release();
        Expect("List BeginDrag", "Row Up", "List Drag", "List Drag", "List EndDrag");

        // Whatever is entered on the way hears of it, and where the drag ends it is dropped.
        screen.Press("Row");
        screen.MoveBy(0, 20);
        pointer.Move(screen.MiddleOf("Slot"));
        screen.Step();
        // Drops what was logged on the way, so that only the order at the release is compared: the
        // drop comes before the end of the drag.
        log.Clear();
        Assert.Equal(screen["List"], pointer.Dragged);
        screen.Release();
        Expect("Slot Drop", "List EndDrag");
    }

    [Fact]
    public void The_topmost_visible_thing_is_hit()
    {
        var screen = new TestScreen("""
            <Node>
              <Canvas name="Raised" size="50,50" order="5"><Image name="High"/></Canvas>
              <Image name="Low" size="200,200"/>
              <Image name="Glass" size="200,200" takesHits="false"/>
              <Group size="200,200" takesHits="false"><Image name="Ghost"/></Group>
              <Mask size="10,200" left="0"><Image name="Cut" left="0" size="200,200"/></Mask>
              <Node name="Hidden" active="false"><Image name="Gone"/></Node>
              <Image name="Beside" x="-720" size="80,80"/>
            </Node>
            """);
        var middle = screen.MiddleOf("High");
        Assert.Equal("High", screen.Stage.Pointer.Hits.At(middle)?.Name);
        screen["High"].Active = false;
        Assert.Equal("Low", screen.Stage.Pointer.Hits.At(middle)?.Name);
        screen["High"].Active = true;

        // Even at order 0 the nested canvas stays above plain siblings that come later. Low gets
        // past it only with a canvas of its own.
        screen.Get<Canvas>("Raised").Order = 0;
        Assert.Equal("High", screen.Stage.Pointer.Hits.At(middle)?.Name);
        screen["Low"].Add<Canvas>();
        Assert.Equal("Low", screen.Stage.Pointer.Hits.At(middle)?.Name);

        // Cut is 200 wide but its mask shows only the first 10, so its middle is out of reach
        // while X = 5 is inside.
        var cut = screen.MiddleOf("Cut");
        Assert.Null(screen.Stage.Pointer.Hits.At(cut));
        Assert.Equal("Cut", screen.Stage.Pointer.Hits.At(cut with { X = 5 })?.Name);
        Assert.Null(screen.Stage.Pointer.Hits.At(screen.MiddleOf("Beside")));
    }

    [Fact]
    public void Nodes_in_the_world_are_hit_through_their_camera()
    {
        var screen = new TestScreen("""<Canvas name="House" size="10,10"><Image name="Door" size="2,4"/></Canvas>""");
        screen["House"].Layer = 3;
        screen["House"].Rotation = new(0, 60, 0);
        var eye = new Node("Eye", screen.Stage.Root);
        // The bit 1 << 3 selects layer 3, where House was put, so this camera sees it.
        eye.Add(new Camera { Layers = 1 << 3, FieldOfView = 40 });
        eye.WorldPosition = screen["House"].WorldPosition + new Vector3(3, 0, 40);
        screen.Step();

        var door = screen.MiddleOf("Door");
        Assert.Equal("Door", screen.Stage.Pointer.Hits.At(door)?.Name);
        // Turned by 60 degrees, the door of width 2 looks about 1 wide, as cos 60° is 0.5, so 30
        // pixels aside already misses it.
        Assert.Null(screen.Stage.Pointer.Hits.At(door + new Vector2(30, 0)));
        screen.Press(door);
        var local = screen.Stage.Pointer.In(screen["Door"]);
        Assert.Equal(0, local.Length(), 0.01f);
    }

    [Fact]
    public void A_tap_within_one_frame_is_seen_by_code_that_only_asks_whether_it_is_down()
    {
        var screen = new TestScreen("""<Image/>""");
        var pointer = screen.Stage.Pointer;
        // Press and release both come before the step, yet IsDown has to hold for one whole frame
        // and end with the next.
        pointer.Press();
        pointer.Release();
        screen.Step();
        Assert.True(pointer.IsDown);
        screen.Step();
        Assert.False(pointer.IsDown);
    }

    [Fact]
    public void The_second_click_within_one_frame_meets_what_the_first_has_opened()
    {
        var screen = new TestScreen("""<Node><Image name="Button" size="100,100"/><Image name="Window" size="400,300" active="false"/></Node>""");
        Record(screen, "Button", PointerEvents.Click);
        // Added with +=, so the recording handler still runs. The posted work opens Window over
        // Button before the second click is handled, which is why two clicks leave one entry.
        screen.Get<PointerListener>("Button").Clicked += _ => screen.Stage.Post(() => screen["Window"].Active = true);
        var pointer = screen.Stage.Pointer;
        pointer.Move(screen.MiddleOf("Button"));
        for (var i = 0; i < 2; i++)
        {
            pointer.Press();
            pointer.Release();
        }

        for (var i = 0; i < 5; i++)
            screen.Step();
        Expect("Button Click");
    }
}
