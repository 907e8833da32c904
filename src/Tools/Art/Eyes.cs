/*
 * Builds the SVG markup for a pair of eyes from a mood and an iris colour. Draw picks strokes for
 * closed eyes and Open for the others. Open stacks white, shadow, iris and pupil, cuts them along
 * the line from BelowLid and lays the shape from Lash over the cut. Both take the same socket and
 * fierce flag, so their offsets have to be changed together.
 */
using static System.FormattableString;

namespace Tools.Art;

/// <summary>The heroes' own eyes, drawn on the face package's canvas.</summary>
public static class Eyes
{
    const double LineWidth = 15;

    readonly record struct Socket(double X, double Y, double RadiusX, double RadiusY);

    /// <summary>
    /// The closed eyes in Draw end where these sockets do: 226 ± 38 gives 188 and 264, and 390 ± 47
    /// gives 343 and 437. Whoever moves a socket has to move those strokes too.
    /// </summary>
    static readonly Socket Far = new(226, 402, 38, 55);
    static readonly Socket Near = new(390, 396, 47, 60);

    /// <summary>
    /// Moods without an arm of their own get two open eyes, and only Attack makes them fierce.
    /// </summary>
    public static string Draw(Mood mood, string color) => mood switch
    {
        Mood.Happy => Svg.Line("M188 416Q226 352.5 264 416", LineWidth) + HappyNear(),
        Mood.Rest => Svg.Line("M188 396Q226 435 264 396", LineWidth) + Svg.Line("M343 390Q390 432 437 390", LineWidth),
        Mood.Hurt => Svg.Line("M192 372L252 402L196 428", LineWidth) + Svg.Line("M436 362L356 396L434 426", LineWidth),
        Mood.Wink => Open(Far, color, fierce: false) + HappyNear(),
        _ => Open(Far, color, mood == Mood.Attack) + Open(Near, color, mood == Mood.Attack),
    };

    static string HappyNear() => Svg.Line("M343 410Q390 342 437 410", LineWidth);

    static string Open(Socket eye, string color, bool fierce)
    {
        var (x, y, rx, ry) = eye;
        double irisX = x - rx * 0.16, irisY = y + (fierce ? 6 : 3);
        // The shadow's centre lies above the eye, and its lower rim at y - 0.53 ry, so the inner
        // clip leaves only a strip under the lid.
        var lidShadow = Svg.Fill(Paths.Ellipse(x, y - ry * 1.15, rx * 1.3, ry * 0.62), "#cfc6ea");
        var iris = Svg.Fill(Paths.Ellipse(irisX, irisY, rx * 0.74, ry * 0.78), Colors.Ink)
            + Svg.Fill(Paths.Ellipse(irisX, irisY + 2, rx * 0.64, ry * 0.7), color)
            + Svg.Fill(Paths.Ellipse(irisX, irisY - ry * 0.3, rx * 0.6, ry * 0.46), Colors.Mix(color, "#1a1040", 0.62), 0.75)
            + Svg.Fill(Paths.Ellipse(irisX, irisY + ry * 0.36, rx * 0.4, ry * 0.22), Colors.TonesOf(color).Light);
        var pupil = Svg.Fill(Paths.Ellipse(irisX, irisY, rx * 0.3, ry * 0.36), "#160d2e")
            + Svg.Fill(Paths.Ellipse(irisX - rx * 0.26, irisY - ry * 0.32, rx * 0.25, ry * 0.24), Colors.White)
            + Svg.Fill(Paths.Ellipse(irisX + rx * 0.28, irisY + ry * 0.3, rx * 0.12, ry * 0.11), Colors.White);
        // Ink reaches 4 beyond the socket and white stops 1 short of it, which leaves a rim 5
        // wide.
        var white = Svg.Fill(Paths.Ellipse(x, y, rx + 4, ry + 4), Colors.Ink)
            + Svg.Fill(Paths.Ellipse(x, y, rx - 1, ry - 1), Colors.White);
        // The inner clip keeps shadow and iris off the outer part of the rim. The lash stays
        // outside both clips, since it reaches above the lid line.
        return Svg.Clip(BelowLid(eye, fierce), white + Svg.Clip(Paths.Ellipse(x, y, rx, ry), lidShadow + iris + pupil))
            + Svg.Fill(Lash(eye, fierce), Colors.Ink);
    }

    /// <summary>
    /// The path runs along the lid from left to right, then down and back 20 below the socket. A
    /// calm eye lies wholly inside it. Fierce lids drop towards the nose: the near one from (449,
    /// 338) to (329, 388), the far one from (176, 359) to (276, 388).
    /// </summary>
    static string BelowLid(Socket eye, bool fierce)
    {
        var (x, y, rx, ry) = eye;
        var bottom = Invariant($"V{y + ry + 20}H{x - rx - 20}Z");
        return (fierce, eye == Near) switch
        {
            (false, _) => Invariant($"M{x - rx - 20} {y - ry - 20}H{x + rx + 20}{bottom}"),
            (true, true) => Invariant($"M{x - rx - 14} {y - 8}L{x + rx + 12} {y - ry + 2}{bottom}"),
            (true, false) => Invariant($"M{x - rx - 12} {y - ry + 12}L{x + rx + 12} {y - 14}{bottom}"),
        };
    }

    /// <summary>The upper lid: a thick line that thins out towards its ends.</summary>
    static string Lash(Socket eye, bool fierce)
    {
        var (x, y, rx, ry) = eye;
        // Fierce lashes cover the slanted cut: at x = 439 the near one begins at y = 334 and the
        // cut lies at about 342. Calm ones are two curves that meet in a point on the nose side
        // and leave a wing on the outer side, mirrored between the eyes.
        return (fierce, eye == Near) switch
        {
            (true, true) => Invariant($"M{x - rx - 8} {y - 14}L{x + rx + 2} {y - ry - 2}L{x + rx + 16} {y - ry + 2}L{x + rx + 6} {y - ry + 22}L{x - rx - 4} {y + 6}Z"),
            (true, false) => Invariant($"M{x - rx - 10} {y - ry + 6}L{x + rx + 6} {y - 20}L{x + rx + 4} {y - 2}L{x - rx - 2} {y - ry + 26}Z"),
            (false, true) => Invariant($"M{x - rx - 3} {y - 12}C{x - rx} {y - ry - 12} {x + rx - 8} {y - ry - 22} {x + rx + 6} {y - 22}L{x + rx + 20} {y - 30}L{x + rx + 8} {y - 4}")
                + Invariant($"C{x + rx - 10} {y - ry + 2} {x - rx + 18} {y - ry + 2} {x - rx - 3} {y - 12}Z"),
            (false, false) => Invariant($"M{x + rx + 3} {y - 12}C{x + rx} {y - ry - 12} {x - rx + 6} {y - ry - 20} {x - rx - 4} {y - 20}L{x - rx - 14} {y - 28}L{x - rx - 7} {y - 2}")
                + Invariant($"C{x - rx + 10} {y - ry + 2} {x + rx - 16} {y - ry + 2} {x + rx + 3} {y - 12}Z"),
        };
    }
}
