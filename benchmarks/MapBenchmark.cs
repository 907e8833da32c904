/*
 * Opens the adventure map, lets it settle and measures it at rest, then drags it and compares
 * those frames with resting ones. One full drag is made beforehand to collect the pictures shown
 * on the way, whose sizes add up to the texture figure.
 */
using Client.Ui.Pve;
using Microsoft.Xna.Framework;

namespace Bench;

/// <summary>The adventure's map at rest and while it is dragged, and the pictures that all of its seas need.</summary>
static class MapBenchmark
{
    const int Frames = 300;
    const double Budget = 60;

    public static void Run(Report report)
    {
        using var shown = new ShownGame();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PveMainMap);
        var map = UIManager.Instance.GetUIScript<UI_PveMainMap>()!;
        // At 1/60 s a step this passes two seconds of game time before anything is measured.
        for (var i = 0; i < 120; i++)
            shown.Frame();
        shown.Compare(report, "ui.map");
        report.Add("ui.map.garbage", Report.AllocatedBytes(shown.Frame, Frames), "bytes a frame", "none", 0);

        // From one end to the other and back.
        var frame = 0;
        void Drag()
        {
            // One swing takes 300 frames: four screen widths one way at frame 75, back at 0 at 150
            // and four the other way at 225, before clamping. The counter is shared by all calls,
            // so later measurements carry on from there.
            var way = MathF.Sin(frame++ * MathF.Tau / Frames) * Screen.Width * 4;
            map.dragMap.Target.Position = map.dragMap.ClampPosition(new Vector3(way, 0, 0), false);
            shown.Frame();
        }

        // A set, so a picture that many batches or frames use is counted once.
        var pictures = new HashSet<Picture>();
        for (var i = 0; i < Frames; i++)
        {
            Drag();
            pictures.UnionWith(shown.Stage.Screen.Shown.SelectMany(static s => s.Canvas.Batches.SelectMany(static batch => batch.Pictures)));
        }

        var (dragged, resting) = Report.Compare(Drag, shown.Frame, between: shown.Host.GraphicsDevice.Present);
        report.Add("ui.map.dragged", dragged, "ms", "at rest", resting);
        report.Add("ui.map.dragged.garbage", Report.AllocatedBytes(Drag, Frames), "bytes a frame", "none", 0);
        report.Add("ui.map.textures", pictures.Sum(static picture => picture.Bytes) / 1e6, "MB", "at most", Budget);
    }
}
