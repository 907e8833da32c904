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

        var line = new float[delay];
        for (int i = 0, k = 0; i < sound.Length; i += 2, k = (k + 2) % delay)
        {
            // Each repeat comes from the other side.
            var (left, right) = (line[k + 1], line[k]);
            line[k] = (float)(sound[i] + left * echo.Feedback);
            line[k + 1] = (float)(sound[i + 1] + right * echo.Feedback);
            sound[i] += (float)(left * echo.Share);
            sound[i + 1] += (float)(right * echo.Share);
        }
    }

    /// <summary>Walls that pass on to each other what they hear, until it has faded after some seconds.</summary>
    public static void AddRoom(float[] sound, int rate, double share, double seconds)
    {
        if (share <= 0)
            return;

        Scattering[] sides = [new(rate, 1), new(rate, 1.07)];
        var lines = Walls.Select(wall => new double[(int)(wall * rate)]).ToArray();
        var keeps = Walls.Select(wall => Math.Pow(10, -3 * wall / seconds)).ToArray();
        Span<double> soft = stackalloc double[Walls.Length];
        Span<float> heard = stackalloc float[2];
        for (var i = 0; i < sound.Length / 2; i++)
        {
            for (var side = 0; side < 2; side++)
                heard[side] = sides[side].Next(sound[i * 2 + side]);
            var all = 0d;
            for (var k = 0; k < Walls.Length; k++)
                all += soft[k] += (lines[k][i % lines[k].Length] - soft[k]) * (1 - Damping);
            for (var k = 0; k < Walls.Length; k++)
            {
                lines[k][i % lines[k].Length] = heard[k % 2] + (soft[k] - all * 2 / Walls.Length) * keeps[k];
                sound[i * 2 + k % 2] += (float)(soft[k] * share * (k % 4 < 2 ? 0.5 : -0.5));
            }
        }
    }

    /// <summary>One side of the sound without its lowest part, broken up by corners, so that no blow comes back as one.</summary>
    sealed class Scattering(int rate, double size)
    {
        readonly float[][] lines = [.. Corners.Select(corner => new float[(int)(corner * rate * size)])];
        readonly int[] places = new int[Corners.Length];
        double bass;

        public float Next(float sound)
        {
            var result = (float)(sound - (bass += (sound - bass) * Bass));
            for (var i = 0; i < lines.Length; i++)
            {
                var line = lines[i];
                ref var place = ref places[i];
                var late = line[place];
                line[place] = result + late * 0.6f;
                result = late - line[place] * 0.6f;
                if (++place == line.Length)
                    place = 0;
            }

            return result;
        }
    }
}
