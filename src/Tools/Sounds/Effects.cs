namespace Tools.Sounds;

/// <summary>Space around the notes.</summary>
static class Effects
{
    // Seconds without common factors, so that the room has no pitch of its own.
    static readonly double[] Walls = [0.0297, 0.0353, 0.0411, 0.0479, 0.0541, 0.0607, 0.0683, 0.0757];
    static readonly double[] Corners = [0.0017, 0.0047, 0.0083, 0.0127];

    /// <summary>Shares of the treble that a wall swallows, and of the bass that never reaches it.</summary>
    const double Damping = 0.35, Bass = 0.02;

    public static void AddEcho(float[] sound, int rate, Echo echo)
    {
        var delay = (int)(echo.Delay * rate) * 2;
        if (echo.Share <= 0 || delay <= 0)
            return;

        var repeats = new float[sound.Length];
        for (var i = delay; i < sound.Length; i++)
        {
            // Each repeat comes from the other side.
            var source = (i - delay) ^ 1;
            repeats[i] = (float)(sound[source] + repeats[source] * echo.Feedback);
        }

        for (var i = 0; i < sound.Length; i++)
            sound[i] += (float)(repeats[i] * echo.Share);
    }

    /// <summary>Walls that pass on to each other what they hear, until it has faded after some seconds.</summary>
    public static void AddRoom(float[] sound, int rate, double share, double seconds)
    {
        if (share <= 0)
            return;

        var heard = Scattered(sound, rate);
        var lines = Walls.Select(wall => new double[(int)(wall * rate)]).ToArray();
        var keeps = Walls.Select(wall => Math.Pow(10, -3 * wall / seconds)).ToArray();
        Span<double> soft = stackalloc double[Walls.Length];
        for (var i = 0; i < sound.Length / 2; i++)
        {
            var all = 0d;
            for (var k = 0; k < Walls.Length; k++)
                all += soft[k] += (lines[k][i % lines[k].Length] - soft[k]) * (1 - Damping);
            for (var k = 0; k < Walls.Length; k++)
            {
                lines[k][i % lines[k].Length] = heard[i * 2 + k % 2] + (soft[k] - all * 2 / Walls.Length) * keeps[k];
                sound[i * 2 + k % 2] += (float)(soft[k] * share * (k % 4 < 2 ? 0.5 : -0.5));
            }
        }
    }

    /// <summary>The sound without its lowest part, broken up by corners, so that no blow comes back as one.</summary>
    static float[] Scattered(float[] sound, int rate)
    {
        var result = new float[sound.Length];
        for (var side = 0; side < 2; side++)
        {
            var bass = 0d;
            for (var i = side; i < sound.Length; i += 2)
                result[i] = (float)(sound[i] - (bass += (sound[i] - bass) * Bass));
            foreach (var corner in Corners)
            {
                var line = new float[(int)(corner * rate * (1 + side * 0.07))];
                for (int i = side, k = 0; i < sound.Length; i += 2, k = (k + 1) % line.Length)
                {
                    var late = line[k];
                    line[k] = result[i] + late * 0.6f;
                    result[i] = late - line[k] * 0.6f;
                }
            }
        }

        return result;
    }
}
