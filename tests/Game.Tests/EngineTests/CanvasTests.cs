using CsCheck;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.EngineTests;

public class CanvasTests
{
    readonly Stage stage = new();

    [Fact]
    public void Canvases_are_drawn_by_depth_and_then_in_tree_order()
    {
        Canvas Add(string name, Node parent, int? order = null, int offset = 0) => new Node(name, parent).Add(new Canvas { Order = order, Offset = offset });
        string Drawn() => string.Join(' ', stage.Screen.Shown.Select(s => s.Canvas.Node.Name));

        var main = Add("main", stage.Root, 100);
        var inner = Add("inner", main.Node, offset: 1);
        var prompt = Add("prompt", stage.Root, 1100);
        Add("alike", stage.Root, 1100);
        Add("low", stage.Root, 50);
        Assert.Equal("low main inner prompt alike", Drawn());

        // Inner parts move along with their panel.
        main.Order = 1100;
        Assert.Equal("low main prompt alike inner", Drawn());
        prompt.Node.SiblingIndex = 99;
        inner.Offset = -1;
        Assert.Equal("low inner main alike prompt", Drawn());

        // A camera's layers come before the fixed view, whatever their order.
        new Node("camera", stage.Root).Add(new Camera { Layers = 1 << 3 });
        prompt.Node.Layer = 3;
        Assert.Equal("prompt low inner main alike", Drawn());
    }

    // Only what changed is written again, which is right only if the result is the same as drawing everything anew.
    [Fact]
    public void Changes_lead_to_what_a_fresh_start_draws()
    {
        var step = Gen.Select(Gen.Int[0, 9], Gen.Int[0, 7], Gen.Int[0, 7], Gen.Int[1, 50]);
        step.List[1, 30].Sample(steps =>
        {
            var stage = new Stage();
            var canvas = new Node("canvas", stage.Root).Add<Canvas>();
            canvas.Node.AddRect().Size = new(300, 200);
            var nodes = new List<Node> { canvas.Node };
            for (var i = 0; i < 8; i++)
            {
                nodes.Add(new Node($"{i}", nodes[i / 2]));
                nodes[^1].AddRect().Size = new(50, 40);
                nodes[^1].Add<Image>();
            }

            nodes[1].Add<Group>();
            canvas.Prepare(2);
            foreach (var (what, a, b, value) in steps)
            {
                Change(nodes, what, nodes[a + 1], nodes[b + 1], value);
                canvas.Prepare(2);
            }

            var kept = Drawn(canvas);
            canvas.Disturb();
            canvas.Prepare(2);
            return kept.SequenceEqual(Drawn(canvas));
        }, iter: 2000);
    }

    [Theory]
    [InlineData(ColorMode.Override, 255, 0)]
    [InlineData(ColorMode.Additive, 255, 100)]
    [InlineData(ColorMode.Multiply, 100, 0)]
    public void A_gradient_follows_the_colour_that_it_is_mixed_with(ColorMode mode, int full, int rest)
    {
        var canvas = new Node("canvas", stage.Root).Add<Canvas>();
        canvas.Node.AddRect().Size = new(300, 200);
        var image = canvas.Node.Add(new Image { Sprite = Sprite.Missing });
        canvas.Node.Add(new GradientColor { ColorMode = mode, GradientMode = GradientMode.GlobalFullRect, FirstColor = Color.Red, SecondColor = Color.Blue });
        canvas.Prepare(2);
        image.Color = new(100, 100, 100);
        canvas.Prepare(2);
        Assert.Equal((new Color(full, rest, rest), new Color(rest, rest, full)), (canvas.Vertices[1].Tint, canvas.Vertices[0].Tint));
    }

    // Running bars add up steps, so their ends may be missed by a hair.
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0.000001f, 0)]
    [InlineData(0.001f, 3)]
    [InlineData(0.25f, 25)]
    [InlineData(0.999f, 97)]
    [InlineData(0.999999f, 100)]
    [InlineData(1, 100)]
    public void A_bar_shows_the_least_that_is_there_or_missing(float share, float seen)
    {
        foreach (var isReversed in new[] { false, true })
        {
            var canvas = new Node("canvas", stage.Root).Add<Canvas>();
            canvas.Node.AddRect().Size = new(100, 10);
            canvas.Node.Add(new Image { FillMode = FillMode.Horizontal, FillAmount = share, FillReversed = isReversed });
            canvas.Prepare(2);
            var places = Drawn(canvas).Select(static corner => corner.Position.X).DefaultIfEmpty().ToList();
            Assert.Equal(seen, places.Max() - places.Min(), 0.01f);
        }
    }

    static void Change(List<Node> nodes, int what, Node node, Node other, int value)
    {
        var image = node.Get<Image>()!;
        switch (what)
        {
            case 0: node.Position += new Vector3(value, 0, 0); break;
            case 1: node.Rect!.Stretch().SizeDelta = new(-value, 0); break;
            case 2: image.Color = new Color(value, value, 0); break;
            case 3: node.Active = !node.Active; break;
            case 4: node.SiblingIndex = value % 3; break;
            case 5: nodes[1].Get<Group>()!.Alpha = value / 50f; break;
            case 6: (image.FillMode, image.FillAmount) = (FillMode.Radial, value / 50f); break;
            case 7: image.Sprite = value % 2 == 0 ? Sprite.Missing : null; break;
            case 8: image.Enabled = !image.Enabled; break;
            case 9:
                for (var above = other; above is not null; above = above.Parent)
                    if (above == node)
                        return;
                node.Parent = other;
                break;
        }
    }

    static List<Vertex> Drawn(Canvas canvas) => [.. canvas.Vertices.Take(canvas.QuadCount * 4).Chunk(4).Where(quad => quad[0].Tint.A > 0).SelectMany(quad => quad)
        .Select(v => v with { Picture = 0 })];
}
