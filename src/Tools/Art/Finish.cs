namespace Tools.Art;

/// <summary>
/// The house style: nobody draws shading. A flat outline gets one shade on its lower back, one light rim on its upper
/// front and an ink edge.
/// </summary>
public static class Finish
{
    /// <param name="shade">How far the shade reaches into the outline.</param>
    /// <param name="light">How far the rim reaches into the outline.</param>
    /// <param name="inside">Drawn above both, cut off at the outline.</param>
    public static string Shape(
        string path, Tones tones, double line, Offset shade, Offset light,
        string inside = "", bool evenOdd = false) =>
        Svg.Fill(path, tones.Base, evenOdd: evenOdd)
        + Svg.Clip(
            path,
            Svg.Fill(Paths.OutsideOf(path, light.X, light.Y), tones.Light, evenOdd: true)
            + Svg.Fill(Paths.OutsideOf(path, -shade.X, -shade.Y), tones.Shade, evenOdd: true)
            + inside,
            evenOdd)
        + (line > 0 ? Svg.Line(path, line) : "");
}

public readonly record struct Offset(double X, double Y);
