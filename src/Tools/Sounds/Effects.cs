namespace Tools.Sounds;

/// <summary>Space around the notes.</summary>
static class Effects
{
    // Lengths without common factors, so that the room has no pitch of its own.
    static readonly double[] Walls = [0.0297, 0.0371, 0.0411, 0.0437];
    static readonly double[] Corners = [0.005, 0.0017];

    const double RoomFeedback = 0.78, Damping = 0.35;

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

    public static void AddRoom(float[] sound, int rate, double share)
    {
        if (share <= 0)
            return;

        for (var side = 0; side < 2; side++)
        {
            var answer = new float[sound.Length / 2];
            foreach (var wall in Walls)
                AddReflections(sound, side, answer, (int)((wall + side * 0.0007) * rate));
            foreach (var corner in Corners)
                Scatter(answer, (int)(corner * rate));
            for (var i = 0; i < answer.Length; i++)
                sound[i * 2 + side] += (float)(answer[i] * share);
        }
    }

    static void AddReflections(float[] sound, int side, float[] answer, int delay)
    {
        var line = new float[delay];
        var soft = 0f;
        for (var i = 0; i < answer.Length; i++)
        {
            var heard = line[i % delay];
            soft = (float)(heard * (1 - Damping) + soft * Damping);
            line[i % delay] = (float)(sound[i * 2 + side] + soft * RoomFeedback);
            answer[i] += heard * 0.25f;
        }
    }

    static void Scatter(float[] answer, int delay)
    {
        var line = new float[delay];
        for (var i = 0; i < answer.Length; i++)
        {
            var late = line[i % delay];
            var now = answer[i];
            line[i % delay] = now + late * 0.5f;
            answer[i] = late - now * 0.5f;
        }
    }
}
