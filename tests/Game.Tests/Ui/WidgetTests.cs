/*
 * Tests the widgets by use: toggles, buttons, sliders, scrolls, drop-downs, draggables and long
 * lists. Each test builds a layout on a TestScreen, moves the pointer or sets a value, steps
 * frames and reads positions or logged callbacks. A scroll's Position runs from 1 at the top to 0
 * at the bottom, and from 0 at the left to 1 at the right. The expected numbers are the way moved
 * divided by what the content has beyond the view.
 */
using Engine.Input;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;
using Xunit;

namespace Game.Tests.Ui;

public class WidgetTests
{
    [Fact]
    public void Toggles_of_a_group_report_both_edges_and_only_changes()
    {
        var screen = new TestScreen("""
            <Row><ToggleGroup/>
              <Toggle name="A" size="50,50" isOn="true" whenOn="Tick"><Image/><Image name="Tick"/></Toggle>
              <Toggle name="B" size="50,50"><Image/></Toggle>
            </Row>
            """);
        var log = "";
        Toggle a = screen.Get<Toggle>("A"), b = screen.Get<Toggle>("B");
        a.Changed = on => log += on ? "A" : "a";
        b.Changed = on => log += on ? "B" : "b";

        screen.Click("B");
        // The toggle that goes off reports before the one that comes on. A second click on B and
        // setting it on again change nothing, so the log stays as it is.
        Assert.Equal("aB", log);
        Assert.False(screen["Tick"].Active);
        screen.Click("B");
        b.IsOn = true;
        Assert.Equal("aB", log);

        // Pages are often chosen before their panel shows.
        screen.Root.Active = false;
        a.IsOn = true;
        // The group has to switch B off even while the panel is inactive, or two toggles would be
        // on when it shows.
        Assert.Equal("aBbA", log);
    }

    [Fact]
    public void A_disabled_button_neither_clicks_nor_lets_the_click_through()
    {
        var screen = new TestScreen("""<Button name="Card" size="300,100"><Image/><Button name="Buy" size="80,40"><Image/></Button></Button>""");
        var log = "";
        screen.Get<Button>("Card").Clicked = () => log += "card ";
        screen.Get<Button>("Buy").Clicked = () => log += "buy ";

        // The shrinking button leaves a finger on its very edge.
        screen.Press(screen.MiddleOf("Buy") + new Vector2(39.5f, 0));
        screen.Step(10);
        Assert.Equal(0.94f, screen["Buy"].Scale.X, 0.001f);
        screen.Release();
        screen.Step(20);
        Assert.Equal(1, screen["Buy"].Scale.X, 0.001f);
        Assert.Equal("buy ", log);

        // The disabled button still takes the hit; if it let it through, "card " would join the
        // log.
        screen.Get<Button>("Buy").Interactable = false;
        screen.Click("Buy");
        Assert.Equal("buy ", log);
    }

    [Fact]
    public void A_slider_follows_the_pointer_in_its_units()
    {
        var screen = new TestScreen("""
            <Slider name="Count" size="200,20" value="30" min="10" max="50" unit="5" knob="Knob" fill="Fill">
              <Image/><Image name="Fill"/><Image name="Knob" size="20,20"/>
            </Slider>
            """);
        var slider = screen.Get<Slider>("Count");
        var heard = new List<float>();
        slider.Changed = heard.Add;
        Assert.Equal(30, slider.Value);
        // 30 lies halfway between 10 and 50, so the fill takes half of the 200.
        Assert.Equal(100, screen["Fill"].Rect!.Size.X);

        // Taking the knob at its rim does not move it.
        screen.Press(screen.MiddleOf("Knob") + new Vector2(8, 0));
        screen.MoveBy(50, 0);
        screen.MoveBy(400, 0);
        screen.Release();
        slider.Value = 50;
        Assert.Equal([40, 50], heard);
    }

    [Fact]
    public void Lists_scroll_by_drags_on_their_rows_and_leave_others_to_the_pages_around_them()
    {
        var screen = new TestScreen("""
            <Scroll name="Pages" size="400,300" horizontal="true" vertical="false" ends="Clamped" inertia="false">
              <Row name="Strip" left="0" fit="width">
                <Scroll name="List" size="400,300" ends="Clamped" verticalBar="Bar">
                  <Column name="Rows" top="0" left="0" right="0" fit="height"><Button name="Row" size="400,500"><Image/></Button><Node size="400,300"/></Column>
                  <Slider name="Bar" right="0" width="10" knob="Grip"><Image name="Grip"/></Slider>
                </Scroll>
                <Node size="400,300"/>
              </Row>
            </Scroll>
            """);
        Scroll pages = screen.Get<Scroll>("Pages"), list = screen.Get<Scroll>("List");
        var clicks = 0;
        screen.Get<Button>("Row").Clicked = () => clicks++;
        screen.Step();
        Assert.Equal(1, list.Position.Y);
        // The rows are 500 and 300 high in a view of 300, so the bar's grip spans 300 of 800.
        Assert.Equal(300f / 800, list.VerticalBar!.Span);

        screen.Press(new Vector2(Screen.Width, Screen.Height) / 2);
        screen.MoveBy(2, 100, frames: 5);
        // Content of 800 in a view of 300 leaves 500 to scroll, and 100 of that lowers the
        // position from 1 to 0.8.
        Assert.Equal(0.8f, list.Position.Y, 0.001f);
        Assert.Equal(0.8f, list.VerticalBar.Value, 0.001f);
        screen.Release();
        screen.Step(200);
        // The list glides on after the release, so it ends below 0.8, but short of its end.
        Assert.InRange(list.Position.Y, 0.01f, 0.75f);

        screen.Press(new Vector2(Screen.Width, Screen.Height) / 2);
        // The drag starts on the list but runs sideways, so it belongs to the pages: 100 of the
        // 400 beyond their view is 0.25. A drag on the row's button is no click either.
        screen.MoveBy(-100, 3, frames: 5);
        screen.Release();
        Assert.Equal(0.25f, pages.Position.X, 0.001f);
        Assert.Equal(0, clicks);

        // Reveals lower the bar until it is 0, also when there is nothing to scroll.
        screen["Row"].DestroyNow();
        screen.Step();
        list.VerticalBar.Value = 0;
        screen.Step(2);
        Assert.Equal(0, list.VerticalBar.Value);
        Assert.Equal("0,0", $"{screen["Rows"].Rect!.AnchoredPosition.X},{screen["Rows"].Rect!.AnchoredPosition.Y}");
    }

    [Fact]
    public void Elastic_ends_give_way_and_spring_back()
    {
        var screen = new TestScreen("""<Scroll name="List" size="400,300"><Image top="0" left="0" size="400,600"/></Scroll>""");
        var list = screen.Get<Scroll>("List");
        screen.Press("List");
        screen.MoveBy(0, -200, frames: 4);
        // Content of 600 in 300 would move to 1.67 if it followed the finger all the way. Beyond
        // its end the list yields less, and returns to 1 after the release.
        Assert.InRange(list.Position.Y, 1.1f, 1.6f);
        screen.Release();
        screen.Step(60);
        Assert.Equal(1, list.Position.Y, 0.001f);

        screen.Stage.Pointer.Move(screen.MiddleOf("List"));
        screen.Stage.Pointer.Wheel(new(0, -1));
        screen.Step(60);
        // One notch of the wheel moves 90 units, here 0.3 of the 300 beyond the view.
        Assert.Equal(0.7f, list.Position.Y, 0.001f);
    }

    [Fact]
    public void A_list_appears_with_the_chosen_row_in_view_and_glides_to_others()
    {
        var screen = new TestScreen("""<Scroll name="List" size="400,300"><Node top="0" size="400,600"><Image name="First" top="0" size="400,60"/><Image name="Last" bottom="0" size="400,60"/></Node></Scroll>""");
        var list = screen.Get<Scroll>("List");
        list.Node.Active = false;
        screen.Step();
        list.Node.Active = true;
        // Show is called before the list has had a frame since it became active, so it jumps to
        // the row at once. After a frame on screen it glides instead, which the value between 0.1
        // and 0.9 shows.
        list.Show(screen["Last"]);
        Assert.Equal(0, list.Position.Y);

        screen.Step();
        list.Show(screen["First"]);
        screen.Step();
        Assert.InRange(list.Position.Y, 0.1f, 0.9f);
        screen.Step(60);
        Assert.Equal(1, list.Position.Y);
    }

    /// <summary>
    /// Presents of 90 fit into their view of 100, so the row has nothing to scroll; at 200 it has.
    /// In both cases the list around it has to answer the wheel and the vertical drag.
    /// </summary>
    [Theory]
    [InlineData(90, false)]
    [InlineData(200, true)]
    public void Rows_with_lists_of_their_own_do_not_hold_up_the_list_around_them(int presents, bool isLong)
    {
        var screen = new TestScreen($"""
            <Scroll name="List" size="400,300" ends="Clamped" inertia="false"><Column top="0" left="0" right="0" height="900">
              <Scroll name="Presents" size="100,300" horizontal="true" vertical="false" ends="Clamped" inertia="false"><Image left="0" size="{presents},300"/></Scroll>
            </Column></Scroll>
            """);
        Scroll list = screen.Get<Scroll>("List"), row = screen.Get<Scroll>("Presents");
        screen.Press("Presents");
        screen.MoveBy(-40, 0, frames: 4);
        screen.Release();
        Assert.Equal(isLong, row.Position.X > 0);

        screen.Stage.Pointer.Move(screen.MiddleOf("Presents"));
        screen.Stage.Pointer.Wheel(new(0, -1));
        screen.Step(60);
        // A notch is 90 of the 600 beyond the view, which takes 1 to 0.85. The drag by 30 below
        // adds another 0.05.
        Assert.Equal(0.85f, list.Position.Y, 0.001f);

        screen.Press("Presents");
        screen.MoveBy(0, 30, frames: 4);
        screen.Release();
        Assert.Equal(0.8f, list.Position.Y, 0.001f);
    }

    [Fact]
    public void The_wheel_turns_a_row_where_the_list_around_it_is_short()
    {
        var screen = new TestScreen("""
            <Scroll size="400,300"><Column top="0" left="0" right="0" height="200">
              <Scroll name="Presents" size="100,100" horizontal="true" vertical="false"><Image left="0" size="200,100"/></Scroll>
            </Column></Scroll>
            """);
        screen.Stage.Pointer.Move(screen.MiddleOf("Presents"));

        // On a touchpad, by part of a turn and not quite straight.
        screen.Stage.Pointer.Wheel(new(-0.1f, -0.5f));
        screen.Step(60);
        Assert.Equal(0.45f, screen.Get<Scroll>("Presents").Position.X, 0.001f);
    }

    [Fact]
    public void A_back_key_that_stays_pressed_goes_back_once()
    {
        var screen = new TestScreen("<Node />");
        var (keyboard, ways) = (screen.Stage.Keyboard, 0);
        keyboard.Back += () => ways++;
        // Presses without a release between them are what a held key sends as it repeats. Only
        // after the release does a press count again.
        for (var repeat = 0; repeat < 3; repeat++)
            keyboard.Press(Keys.Escape);
        screen.Step();
        Assert.Equal(1, ways);

        keyboard.Release(Keys.Escape);
        keyboard.Press(Keys.Escape);
        screen.Step();
        Assert.Equal(2, ways);
    }

    [Fact]
    public void A_drop_down_closes_with_a_choice_escape_or_a_click_elsewhere()
    {
        var screen = new TestScreen("""
            <Node><Image name="Ground"/>
              <DropDown name="Server" size="200,40" caption="Caption" list="List" row="Row" prompt="None"><Image/><Label name="Caption" takesHits="false"/>
                <Column name="List" top="40" height="120"><Toggle name="Row" size="200,40"><Image/><Label/></Toggle></Column>
              </DropDown>
            </Node>
            """);
        var servers = screen.Get<DropDown>("Server");
        var chosen = new List<int>();
        servers.Changed = chosen.Add;
        servers.Options = ["Bay", "Quay", "Reef"];

        screen.Click("Server");
        Assert.True(servers.IsOpen);
        screen.Stage.Keyboard.Press(Keys.Escape);
        screen.Step(30); // or the next click would be the second of a double click
        Assert.False(servers.IsOpen);

        screen.Click("Server");
        // Click looks nodes up by name, so the row of the second option, "Quay", gets a name that
        // no other has.
        var second = screen["List"].Children.Where(c => c.Active).ElementAt(1);
        second.Name = "Second";
        screen.Click("Second");
        Assert.False(servers.IsOpen);
        Assert.Equal("Quay", screen.Get<Label>("Caption").Text);

        screen.Click("Server");
        // The press in the corner closes the list by itself, before any release.
        screen.Press(Vector2.One);
        Assert.False(servers.IsOpen);
        // -1 stands for no choice and brings the prompt into the caption. Values set by code are
        // reported as well, whereas closing without a choice reports nothing.
        servers.Value = -1;
        Assert.Equal("None", screen.Get<Label>("Caption").Text);
        Assert.Equal([1, -1], chosen);
    }

    [Fact]
    public void Dragged_items_leave_their_list_and_return_unless_taken()
    {
        var screen = new TestScreen("""
            <Node>
              <Image name="Slot" left="0" size="80,80"/>
              <Scroll name="List" size="200,300" ends="Clamped"><Column name="Rows" top="0" height="900">
                <Image name="Hero" size="80,80"><Draggable leavesToList="vertical"/></Image>
                <Image name="Other" size="80,80"/>
              </Column></Scroll>
            </Node>
            """);
        var taken = "";
        screen["Slot"].Add(new PointerListener { Dropped = pointer => taken = pointer.Dragged!.Name });
        var home = screen["Hero"].WorldPosition;

        screen.Press("Hero");
        // With leavesToList="vertical" an upward drag scrolls the list and does not lift the hero
        // out of it.
        screen.MoveBy(0, 60, frames: 3);
        Assert.InRange(screen.Get<Scroll>("List").Position.Y, 0.5f, 0.95f);
        screen.Release();
        // Back to the top, so that the hero's place can be compared with home at the end.
        screen.Get<Scroll>("List").Position = Vector2.One;

        screen.Press("Hero");
        screen.MoveBy(-100, 0, frames: 3);
        screen.Stage.Pointer.Move(screen.MiddleOf("Slot"));
        screen.Step();
        // While dragged, the hero is no longer below the rows, so the list cannot clip or scroll
        // it.
        Assert.Null(screen["Rows"].Find("Hero"));
        screen.Release();
        screen.Step();
        Assert.Equal("Hero", taken);
        // The slot's listener only notes the name and does not take the node, so the hero goes
        // back to its place.
        Assert.Equal(home, screen["Hero"].WorldPosition);
    }

    /// <summary>
    /// A row of 40 and a gap of 10 make 50 a line, so the view of 300 holds six rows.
    /// </summary>
    const string LongRows = """
        <Scroll name="List" class="Board" size="200,300"><LongList name="Rows" top="0" left="0" right="0" rowHeight="40" spacing="10">
          <Label name="Row" template="true"/>
        </LongList></Scroll>
        """;

    /// <summary>
    /// Found through class="Board" in the layouts, because TestScreen registers the assembly of the
    /// tests. Bind hands out the row template that the tests fill their lists with.
    /// </summary>
    public sealed class Board : LayoutScript
    {
        public Template<Label> Row { get; private set; } = null!;
        protected override void Bind(LayoutNames names) => Row = names.Template<Label>("Row");
    }

    [Fact]
    public void A_list_of_a_million_items_is_not_built_to_its_end()
    {
        var screen = new TestScreen("""<Column name="List" class="Board" size="200,300"><Label name="Row" template="true"/></Column>""");
        screen.Get<Board>("List").Row.Fill(new int[1_000_000], static (_, _) => { });
        // A plain template builds a node for each item that it shows, so it has to stop at some
        // bound long before a million.
        Assert.InRange(screen.Get<Board>("List").Row.Shown.Count(), 500, 5000);
    }

    [Fact]
    public void Long_lists_build_only_what_is_in_view()
    {
        var screen = new TestScreen(LongRows);
        int[] items = [.. Enumerable.Range(0, 1000)];
        screen.Get<LongList>("Rows").Fill(screen.Get<Board>("List").Row, items, (row, item) => row.Text = $"{item}");
        // Sorted by height on screen, since nodes that are used again need not stand among the
        // children in the order of their items.
        string Visible() => string.Join(' ', screen["Rows"].Children.Where(c => c.Active).OrderByDescending(c => c.Position.Y).Select(c => c.Get<Label>()!.Text));
        Assert.Equal("0 1 2 3 4 5", Visible());

        screen.Get<Scroll>("List").Position = Vector2.Zero;
        screen.Step();
        Assert.Equal("994 995 996 997 998 999", Visible());
        // A thousand items get by with at most eight nodes, so rows that leave the view have to
        // serve again.
        Assert.InRange(screen["Rows"].Children.Count, 6, 8);
    }

    [Fact]
    public void A_press_in_a_long_list_is_for_the_row_below_the_finger_though_the_list_was_filled_anew_meanwhile()
    {
        var screen = new TestScreen(LongRows);
        var clicked = -1;
        // Rows are used again, so GetOrAdd keeps a node from gaining a second HitArea or Button,
        // and assigning Clicked replaces the handler of the item shown before.
        void Fill() => screen.Get<LongList>("Rows").Fill(screen.Get<Board>("List").Row, [.. Enumerable.Range(0, 100)], (row, item) =>
        {
            row.Text = $"{item}";
            row.Node.GetOrAdd<HitArea>();
            row.Node.GetOrAdd<Button>().Clicked = () => clicked = item;
        });
        Fill();
        for (var line = 1; line <= 3; line++)
        {
            // 100 rows are 4990 high, 4690 more than the view, so each round moves about 52 units,
            // a little over one line. The rows change hands one by one, and the order of nodes no
            // longer matches that of the items.
            screen.Get<Scroll>("List").Position = new(0, 1 - line / 90f);
            screen.Step();
        }

        var row = screen["Rows"].Children.First(static row => row.Get<Label>()!.Text == "5");
        screen.Press(row.Middle(screen.Stage.Screen));
        // The list is filled anew between press and release. If item 5 moved to another node here,
        // the click would be lost or go to another item.
        Fill();
        screen.Release();
        Assert.Equal(5, clicked);
    }

    [Fact]
    public void Long_lists_below_each_other_build_only_what_is_in_view()
    {
        var screen = new TestScreen("""
            <Scroll name="List" class="Board" size="200,300"><Column top="0" left="0" right="0" stretch="true" fit="height" spacing="10">
              <LongList name="First" rowHeight="40" spacing="10"><Label name="Row" template="true"/></LongList>
              <Label text="Heading" height="40"/>
              <LongList name="Second" rowHeight="40" spacing="10"/>
            </Column></Scroll>
            """);
        var template = screen.Get<Board>("List").Row;
        // Both lists are filled from the one template that is declared in the first.
        void Fill(string list, int count) => screen.Get<LongList>(list).Fill(template, [.. Enumerable.Range(0, count)], static (row, item) => row.Text = $"{item}");
        string Visible(string list) => string.Join(' ', screen[list].Children.Where(c => c.Active).OrderByDescending(c => c.Position.Y).Select(c => c.Get<Label>()!.Text));
        Fill("First", 3);
        Fill("Second", 1000);
        // Three rows take 140 and the heading ends at 190, so the second list starts at 200 and
        // has room for two rows in the view of 300.
        Assert.Equal(("0 1 2", "0 1"), (Visible("First"), Visible("Second")));

        screen.Get<Scroll>("List").Position = Vector2.Zero;
        screen.Step();
        Assert.Equal(("", "994 995 996 997 998 999"), (Visible("First"), Visible("Second")));
    }

    [Fact]
    public void A_long_list_with_columns_fills_line_by_line()
    {
        var screen = new TestScreen("""
            <Scroll name="List" class="Board" size="200,300"><LongList name="Rows" top="0" left="0" right="0" columns="3" columnWidth="50" rowHeight="90" spacing="10" padding="20,30,0,0">
              <Label name="Row" template="true"/>
            </LongList></Scroll>
            """);
        var items = Enumerable.Range(0, 100).ToList();
        void Fill() => screen.Get<LongList>("Rows").Fill(screen.Get<Board>("List").Row, items, (row, item) => row.Text = $"{item}");
        string Visible() => string.Join(' ', screen["Rows"].Children.Where(c => c.Active).OrderByDescending(c => c.Position.Y).ThenBy(c => c.Position.X).Select(c => c.Get<Label>()!.Text));
        Fill();
        Assert.Equal("0 1 2 3 4 5 6 7 8", Visible());
        // 100 items in three columns make 34 lines: 34 times 90, 33 gaps of 10 and 30 of padding
        // give 3420. Columns of 50 with a gap of 10 stand 60 apart.
        Assert.Equal((3420f, 60f), (screen["Rows"].Rect!.Height, screen["Rows"].Children[1].Position.X - screen["Rows"].Children[0].Position.X));

        // The last line is not full, and a list that has become short leaves nothing behind.
        screen.Get<Scroll>("List").Position = Vector2.Zero;
        screen.Step();
        // Items before 93 are skipped, because the line above ends exactly at the edge of the view
        // and may or may not be built.
        Assert.Equal("93 94 95 96 97 98 99", string.Join(' ', Visible().Split(' ').SkipWhile(static item => int.Parse(item) < 93)));
        items.RemoveRange(2, 98);
        Fill();
        // The list was at its bottom when it shrank, so it gets 60 frames to settle at its new
        // length.
        for (var i = 0; i < 60; i++)
            screen.Step();
        Assert.Equal("0 1", Visible());
    }
}
