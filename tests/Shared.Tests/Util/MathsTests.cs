/*
 * Compares Maths with a table of expected results, mostly at edges where other maths libraries may
 * differ. Each pair holds the expected value first and the call second.
 */
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class MathsTests
{
    /// <summary>
    /// Halves round to the even number: 2.5 gives 2 and -3.5 gives -4. int.MinValue has no positive
    /// partner, so Abs returns it unchanged. Zero has the sign 1. Angles take the short way round:
    /// from 350 to 10 is 20.
    /// </summary>
    [Fact]
    public void Follows_the_habits_of_game_engines()
    {
        (float Value, float Result)[] cases =
        [
            (57.2957802f, Maths.Rad2Deg),
            (0.0174532924f, Maths.Deg2Rad),
            (2, Maths.RoundToInt(2.5f)),
            (-4, Maths.RoundToInt(-3.5f)),
            (int.MinValue, Maths.Abs(int.MinValue)),
            (1, Maths.Sign(0)),
            (10, Maths.Clamp(5, 10, 0)),
            (0, Maths.Max(Array.Empty<float>())),
            (-1, Maths.Max([-3f, -1f])),
            (20, Maths.DeltaAngle(350, 10)),
            (-20, Maths.DeltaAngle(10, 350)),
            (180, Maths.DeltaAngle(0, 180)),
            (0.75f, Maths.InverseLerp(10, 0, 2.5f)),
            (1, Maths.InverseLerp(10, 0, -2)),
            (0, Maths.InverseLerp(5, 5, 7)),
            (0.5f, Maths.SmoothStep(0, 1, 0.5f)),
            (1, Maths.PingPong(7, 4)),
            (355, Maths.MoveTowardsAngle(360, 340, 5)),
            (7, Maths.MoveTowards(0, 7, 8)),
            (5, Maths.Gamma(5, 2, 3)),
            (-0.5f, Maths.Gamma(-1, 2, 2)),
        ];
        Assert.All(cases, pair => Assert.Equal(pair.Value, pair.Result));
        Assert.True(Maths.Approximately(1, 1.0000001f));
        Assert.False(Maths.Approximately(1, 1.00001f));
    }
}
