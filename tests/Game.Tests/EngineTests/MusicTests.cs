using Engine.Sound;
using Xunit;

namespace Game.Tests.EngineTests;

public sealed class MusicTests
{
    [Fact]
    public void Music_repeats_without_a_click()
    {
        const int Frames = 50, Channels = MusicFile.Channels;

        // Whole waves, so that the tone itself runs on from the last sample to the first, and highest there.
        var tone = new short[Frames * MusicFile.Frame * Channels];
        for (var i = 0; i < tone.Length; i++)
            tone[i] = (short)(16000 * Math.Cos(Math.Tau * 200 * (i / Channels) / MusicFile.Rate));

        var packets = MusicFile.Pack(tone);
        var music = new UnpackedMusic(packets, MusicFile.Index(packets));
        Assert.True(SpinWait.SpinUntil(() => music.Ready == Frames, TimeSpan.FromSeconds(10)));
        var heard = new short[tone.Length];
        for (var i = 0; i < Frames; i++)
            music.Copy(i, System.Runtime.InteropServices.MemoryMarshal.AsBytes(heard.AsSpan(i * MusicFile.Frame * Channels, MusicFile.Frame * Channels)));

        var steps = Enumerable.Range(0, heard.Length).Select(i => Math.Abs(heard[(i + Channels) % heard.Length] - heard[i])).ToArray();
        Assert.True(steps[^Channels..].Max() <= steps[..^Channels].Max(), $"a step of {steps[^Channels..].Max()} at the seam, {steps[..^Channels].Max()} elsewhere");
    }
}
