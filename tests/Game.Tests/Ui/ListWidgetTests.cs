using Engine.Ui;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.Ui;

public sealed class ListWidgetTests
{
    [Theory]
    [InlineData("<CenterOnChild/>", 0)]
    [InlineData("<ScrollRectCenter/>", 0)]
    [InlineData("""<CenterOnChild centerMode="centerOnItem"/>""", -50)]
    public void A_list_comes_to_rest_on_a_child(string snap, float place)
    {
        var screen = new TestScreen($"""
            <Scroll name="List" size="300,100" horizontal="true" vertical="false">{snap}
              <Row name="Pages" left="0" width="640" spacing="20">
                <ScrollRectEffect/>
                <Image name="A" size="200,100"/><Image name="B" size="200,100"/><Image name="C" size="200,100"/>
              </Row>
            </Scroll>
            """);
        var log = "";
        var list = screen.Get<CenterOnChild>("List");
        list.onCenterCallBack = child => log += child.Name;
        list.onCenterFinshed = child => log += child.Name.ToLowerInvariant();
        float PlaceOf(string page) => MathF.Round(screen.MiddleOf(page).X - screen.MiddleOf("List").X);

        screen.Press("A");
        screen.MoveBy(-140, 0, frames: 4);
        screen.Release();
        screen.Step(120);
        Assert.Equal(("Bb", place), (log, PlaceOf("B")));

        // Neighbours stand farther aside than a turn of the wheel moves a list, and behind the last there is none.
        screen.Stage.Pointer.Move(screen.MiddleOf("List"));
        foreach (var turn in new[] { -1, -1, 1 })
        {
            screen.Stage.Pointer.Wheel(new(0, turn));
            screen.Step(120);
        }

        // Part of a turn, as touchpads tell it, does not leave it beside its place.
        screen.Stage.Pointer.Wheel(new(0, -0.5f));
        screen.Step(120);
        Assert.Equal(("BbCcCcBb", place), (log, PlaceOf("B")));
        Assert.Equal((0.7f, 0.7f), (screen["A"].Scale.X, screen["C"].Scale.X));
        Assert.Equal(place == 0 ? 1 : 0.7f, screen["B"].Scale.X, 0.01f);

        foreach (var page in screen["Pages"].Children)
            page.Active = false;
        list.Restore();
        Assert.EndsWith("Bb", log);
    }

    [Fact]
    public void A_map_follows_every_turn_of_the_wheel_until_a_hand_takes_it()
    {
        var screen = new TestScreen("""<Node name="Map" size="400,300"><HitArea/><Image name="Picture" size="1400,300" takesHits="false"/><UI_PveDragMap target="Picture"/></Node>""");
        var picture = screen["Picture"];
        screen.Stage.Pointer.Move(screen.MiddleOf("Map"));
        Turn(0, -1, 3);
        Assert.Equal(-360, picture.Position.X, 1f);

        // To the left it shows what lies there, as lists do.
        Turn(-0.25f, 0, 4);
        Assert.Equal(-240, picture.Position.X, 1f);

        screen.Stage.Pointer.Wheel(new(0, 2));
        screen.Press("Map");
        screen.MoveBy(-40, 0, frames: 4);
        Assert.Equal(-280, picture.Position.X, 1f);

        void Turn(float x, float y, int times)
        {
            for (; times > 0; times--)
            {
                screen.Stage.Pointer.Wheel(new(x, y));
                screen.Step();
            }

            screen.Step(60);
        }
    }

    [Fact]
    public void Widgets_at_work_leave_no_garbage()
    {
        var rows = string.Concat(Enumerable.Repeat("""<Node size="200,50"><UIWrapItem/><Image/></Node>""", 20));
        var screen = new TestScreen($"""
            <Node>
              <Image size="40,40">
                <UITweenAlpha frame="0.2" to="1" isLoop="true" /><UITweenRotate to="90" isLoop="true" loopType="further" /><UITweenScale frame="1,1" to="2,2" isLoop="true" /><Rotate />
              </Image>
              <Scroll name="Heading" size="200,40"><ScrollRectFollow /><CenterOnChild speed="0.01" /><Node size="400,40"><Node size="40,40" /></Node></Scroll>
              <Scroll name="Table" size="200,200"><UIWrapContainer />
                <Column top="0" fitHeight="true"><ScrollRectEffect /><UITweenPostion frame="0,100" to="0,900" isLoop="true" />{rows}</Column>
              </Scroll>
            </Node>
            """);
        screen.Get<ScrollRectFollow>("Heading").targetScrollRect = screen.Get<Scroll>("Table");
        screen.Get<CenterOnChild>("Heading").Restore();
        void Run(int frames)
        {
            for (; frames > 0; frames--)
            {
                screen.Step();
                screen.Root.GetAbove<Canvas>()!.Prepare(Batch.MostPictures);
            }
        }

        Run(200);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Run(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Only_rows_near_the_view_are_drawn()
    {
        var rows = string.Concat(Enumerable.Repeat("""<Node height="50"><UIWrapItem/><Image/></Node>""", 40));
        var screen = new TestScreen($"""<Scroll name="List" size="300,200"><UIWrapContainer/><Column name="Rows" top="0" fitHeight="true" stretch="true">{rows}</Column></Scroll>""");
        string Drawn()
        {
            screen.Step(2);
            var drawn = screen["Rows"].Children.Index().Where(row => row.Item.Children[0].Active).Select(row => row.Index).ToList();
            return $"{drawn[0]}-{drawn[^1]} {drawn.Count}";
        }

        Assert.Equal("0-4 5", Drawn());
        screen.Get<Scroll>("List").Position = Vector2.Zero;
        Assert.Equal("35-39 5", Drawn());

        // As a list does that shows fewer rows than before.
        for (var i = 0; i < 34; i++)
            screen["Rows"].Children[i].Active = false;
        screen.Get<Scroll>("List").Position = Vector2.One;
        Assert.EndsWith("34-38 5", Drawn());
    }
}
