using System.Globalization;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Xunit;

namespace Game.Tests.Ui;

public class LayoutGroupTests
{
    /// <summary>A node with a text's habit: the narrower it gets, the more lines it needs.</summary>
    public sealed class Words : Component, IMeasured
    {
        public float Length { get; set { field = value; Node?.Rect?.ContentChanged(); } }
        public float NaturalWidth => Length;
        public float NaturalHeight => 20 * MathF.Ceiling(Length / MathF.Max(Node.AddRect().Size.X, 1));
    }

    // Each group has 300 x 200 units. Expected are left, top, width and height of its children.
    [Theory]
    [InlineData("""<Row spacing="10"><Node size="50,20"/><Node size="60,30"/></Row>""", "0,0,50,20 60,0,60,30")]
    [InlineData("""<Row spacing="10" padding="5,8" align="1,0"><Node size="50,20"/><Node size="60,30"/></Row>""", "175,172,50,20 235,162,60,30")]
    [InlineData("""<Row stretch="true"><Node size="60,30"/><Node grow="1"/><Words length="40"/></Row>""", "0,0,60,30 60,0,200,200 260,0,40,200")]
    [InlineData("""<Row><Node size="250,10"/><Node size="100,10" grow="1"/><Node size="100,10" grow="3" minSize="40,0"/></Row>""", "0,0,250,10 250,0,10,10 260,0,40,10")]
    [InlineData("""<Row><Node size="50,10"/><Node size="50,10" active="false"/><Node size="9,9" free="true" left="7" top="3"/><Node size="50,10"/></Row>""", "0,0,50,10 - 7,3,9,9 50,0,50,10")]
    [InlineData("""<Column spacing="4" stretch="true"><Words length="450"/><Row spacing="2"><Node size="10,10"/><Node size="10,30"/></Row><Node height="5"/></Column>""", "0,0,300,40 0,44,300,30 0,78,300,5")]
    [InlineData("""<Column><Row fitWidth="true" width="200"><Node size="10,10"/><Node size="10,30"/></Row></Column>""", "0,0,20,30")]
    [InlineData("""<Grid cellSize="90,50" spacing="15,5" align="0.5,1"><Node/><Node/><Node/><Node/></Grid>""", "0,0,90,50 105,0,90,50 210,0,90,50 0,55,90,50")]
    [InlineData("""<Grid cellSize="50,50" rows="2"><Node/><Node/><Node/></Grid>""", "0,0,50,50 50,0,50,50 0,50,50,50")]
    [InlineData("""<Node left="0" top="0" width="100" fit="height"><Image/><Column top="10" left="5" width="90" fit="height"><Node size="90,20"/><Node size="90,30"/></Column></Node>""", "0,0,100,60 5,10,90,50")]
    public void Places_children(string layout, string expected)
    {
        var group = Build($"<Node size=\"300,200\">{layout}</Node>").Children[0];
        Assert.Equal(expected, string.Join(' ', group.Children.Select(PlaceOf)));
    }

    [Fact]
    public void Follows_changes_and_rests_without_garbage()
    {
        var root = Build("""<Node size="300,200"><Column top="10" left="0" fitHeight="true" fitWidth="true" spacing="2"><Words length="40"/><Row><Words length="30"/></Row></Column></Node>""");
        var (stage, column) = (root.Stage!, root.Children[0]);
        Assert.Equal("0,10,40,42", PlaceOf(column));

        column.Children[1].Children[0].Get<Words>()!.Length = 70;
        stage.Step(0.01f);
        Assert.Equal("0,10,70,42", PlaceOf(column));

        // Destroyed rows are gone for measures that are needed within the same frame.
        column.Children[0].Destroy();
        stage.Layout.Run();
        Assert.Equal("0,10,70,20", PlaceOf(column));

        column.Get<Column>()!.Enabled = false;
        new Node("late", column).AddRect().SizeDelta = new(10, 10);
        stage.Step(0.01f);
        Assert.Equal("0,10,70,20", PlaceOf(column));

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            stage.Step(0.01f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    static Node Build(string layout)
    {
        var types = new LayoutTypes();
        types.AddAssembly(typeof(LayoutGroupTests).Assembly);
        var stage = new Stage();
        var node = new LayoutBuilder(types, new Texts()).Build(new LayoutParts().Parse("test.xml", layout), stage.Root);
        stage.Step(0.01f);
        return node;
    }

    static string PlaceOf(Node node)
    {
        if (!node.Active)
            return "-";
        Rect rect = node.Rect!, parent = node.Parent!.Rect!;
        var corner = new Microsoft.Xna.Framework.Vector2(node.Position.X + rect.Min.X, node.Position.Y + rect.Max.Y);
        return string.Create(CultureInfo.InvariantCulture, $"{corner.X - parent.Min.X:0.#},{parent.Max.Y - corner.Y:0.#},{rect.Size.X:0.#},{rect.Size.Y:0.#}");
    }
}
