/*
 * Times the drawing of a panel with 1,000 images and 150 labels, once unchanged and once with a
 * part changing before each draw. Fill builds the panel when the host calls back, and keeps images
 * and labels in two lists through which Change reaches them later. The local Compare sets each
 * case against the plain picture and presents the device between measurements. At the end the
 * memory of a whole frame is measured, step included.
 */
using Engine.Assets;
using Engine.Host;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Testing;

namespace Bench;

/// <summary>
/// A full panel of 1,000 images and 150 texts against MonoGame's sprite batch with the same quads in the same order.
/// Counts the main thread only: what the card still has to do is waited for between the measurements.
/// </summary>
static class DrawBenchmark
{
    public static void Run(Report report)
    {
        var stage = new Stage();
        List<Image> images = [];
        List<Label> labels = [];
        using var host = new DesktopHost(stage, "Benchmark", _ => Fill(stage, new AssetStore(stage, FileSource.Package(BuiltPackage.Folder)), images, labels));
        // Runs a first frame without entering the game loop. The panel must exist and be drawn
        // once before the plain picture is made from the screen.
        host.RunOneFrame();
        var device = host.GraphicsDevice;
        host.Renderer.Draw(stage.Screen);

        using var plain = new PlainPicture(stage.Screen, device);
        // Shared by all calls of the changing case, so each draw meets another state.
        var frame = 0;
        Compare("ui.draw", () => host.Renderer.Draw(stage.Screen));
        Compare("ui.draw.changing", () =>
        {
            Change(images, labels, ++frame);
            host.Renderer.Draw(stage.Screen);
        });
        report.Add("ui.garbage", Report.AllocatedBytes(() =>
        {
            stage.Step(1 / 60f);
            host.Renderer.Draw(stage.Screen);
        }), "bytes a frame", "none", 0);

        // Frames that were never shown can keep the device from closing.
        device.Present();

        void Compare(string name, Action subject)
        {
            var (own, reference) = Report.Compare(subject, plain.Draw, rounds: 101, between: device.Present);
            report.Add(name, own, "ms", $"sprite batch, {plain.QuadCount} quads", reference);
        }
    }

    static void Fill(Stage stage, AssetStore assets, List<Image> images, List<Label> labels)
    {
        stage.Screen.Font = assets.GetFont("NotoSansSC-Bold");
        var title = assets.GetFont("LilitaOne");
        var panel = new Node("Panel", stage.Root);
        panel.AddRect().Size = new(Screen.Width, Screen.Height);
        panel.Add<Canvas>();
        string[] icons = ["icons/gem", "icons/bag", "ui/faction-tide", "ui/role-tank", "fx/spark", "ui/dot", "icons/chat", "ui/pip"];
        // A hundred cards in rows of ten, each with its own image and nine more, make 1,000
        // images. Card 37 stands in column 7 and row 3, at 932 by 228.
        for (var i = 0; i < 100; i++)
        {
            var card = Add(panel, i % 10 * 132 + 8, i / 10 * 74 + 6, 126, 68);
            images.Add(card.Add<Image>());
            images[^1].Sprite = assets.GetSprite("ui/card");
            for (var k = 0; k < 9; k++)
            {
                images.Add(Add(card, 6 + k * 13, 30, 24, 24).Add<Image>());
                // The first small image is a button and the other eight take the icons in turn, so
                // neighbours differ in their sprite.
                images[^1].Sprite = assets.GetSprite(k == 0 ? "ui/button-primary-42" : icons[k - 1]);
            }

            labels.Add(Add(card, 4, 2, 110, 20).Add<Label>());
            (labels[^1].Text, labels[^1].Size) = ($"Cloudberry {i}", 13);
            // Odd cards end here, so only 50 have a second label, which makes 150 in all.
            if (i % 2 == 1)
                continue;
            labels.Add(Add(card, 60, 30, 60, 20).Add<Label>());
            (labels[^1].Text, labels[^1].Size, labels[^1].Font, labels[^1].Edge) = ($"{i * 37}", 16, title, Color.Black);
        }
    }

    static Node Add(Node parent, float x, float y, float width, float height)
    {
        var node = new Node("", parent);
        node.AddRect().At(Vector2.Zero, new(x, y), new(width, height));
        return node;
    }

    // A tenth of everything moves, changes colour or shows another number.
    static void Change(List<Image> images, List<Label> labels, int frame)
    {
        // Steps of 20 recolour 50 of the 1,000 images, and the offset of 10 moves 50 others. In
        // frame 13 images 3, 23, 43 change colour while 13, 33, 53 move.
        for (var i = frame % 10; i < images.Count; i += 20)
        {
            images[i].Color = new Color(255, 255, 255 - frame % 100, 255);
            var moved = images[(i + 10) % images.Count].Node;
            moved.Position += new Vector3(frame % 2 == 0 ? 1 : -1, 0, 0);
        }

        // Gives 15 of the 150 labels a new number: in frame 3 label 13 shows 34.
        for (var i = frame % 10; i < labels.Count; i += 10)
            labels[i].Text = (frame * 7 + i).ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}
