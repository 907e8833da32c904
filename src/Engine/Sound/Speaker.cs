using Engine.Scene;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Audio;

namespace Engine.Sound;

/// <summary>
/// Plays one clip at a time from its node: music, ambience or an effect that lives as long as its node.
/// Keeps time also without a sound device, so that whatever waits for a sound goes on.
/// </summary>
public sealed class Speaker : Component
{
    /// <summary>For so many seconds what was stopped goes on without volume: the device fades to it, where a cut would click.</summary>
    const float Leave = 0.05f;

    SoundEffectInstance? instance, leaving;
    float length, leavingFor, loudness;

    public Clip? Clip { get; set; }
    public bool Loops { get; set; }

    public float Volume
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, 1);
            Place();
        }
    } = 1;

    /// <summary>In octaves, from -1 to 1, above the clip as it is; holds from the next start on.</summary>
    public float Pitch { get; set; }

    /// <summary>Seconds in which it dies away when it is stopped or gives way to another clip.</summary>
    public float Fade { get; init; }

    /// <summary>Closer than the nearest distance a sound is at its full volume, beyond the farthest it is silent. 0: heard alike everywhere.</summary>
    public float Nearest { get; set; }
    public float Farthest { get; set; }

    /// <summary>Where the listener is; usually the main camera.</summary>
    public Node? Listener { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds since the start.</summary>
    public float Played { get; private set; }

    /// <summary>Removes the node when the clip has ended.</summary>
    public bool DestroysNode { get; set; }

    /// <param name="from">Where music begins, as a share of it; it goes on from there and around.</param>
    public void Play(float from = 0)
    {
        Stop();
        if (Clip is not { } clip)
            return;
        instance = clip.Start(Loops, from);
        instance?.Pitch = Pitch;
        Place();
        instance?.Play();
        if (instance is not null)
            SoundDevice.Follow();
        (length, Played) = (clip.Length / MathF.Pow(2, Pitch), 0);
        IsPlaying = true;
    }

    public void Stop()
    {
        IsPlaying = false;
        if (instance is null)
            return;
        leaving?.Dispose();
        (loudness, leavingFor) = (instance.Volume, Fade + Leave);
        (leaving, instance) = (instance, null);
        DieAway(0);
    }

    public void Pause()
    {
        IsPlaying = false;
        instance?.Pause();
    }

    /// <summary>Goes on after a pause; from the beginning after a stop.</summary>
    public void Resume()
    {
        if (IsPlaying)
            return;
        if (instance is null)
        {
            Play();
            return;
        }

        instance.Resume();
        IsPlaying = true;
    }

    /// <summary>Stands still with the frame while nobody can see the game.</summary>
    internal void Rest(bool isResting)
    {
        if (isResting)
            DieAway(leavingFor);
        if (!IsPlaying)
            return;
        if (isResting)
            instance?.Pause();
        else
            instance?.Resume();
    }

    protected override void Update(Time time)
    {
        DieAway(time.Unscaled);
        if (!IsPlaying)
            return;
        Played += time.Unscaled;
        if (Farthest > 0)
            Place();
        if (Loops || Played < length)
            return;
        Stop();
        if (DestroysNode)
            Node.Destroy();
    }

    protected override void Destroyed()
    {
        instance?.Dispose();
        leaving?.Dispose();
        (IsPlaying, instance, leaving) = (false, null, null);
    }

    void DieAway(float seconds)
    {
        if (leaving is null)
            return;
        leavingFor -= seconds;
        leaving.Volume = Fade > 0 ? loudness * Math.Clamp((leavingFor - Leave) / Fade, 0, 1) : 0;
        if (leavingFor > 0)
            return;
        leaving.Dispose();
        leaving = null;
    }

    void Place()
    {
        if (instance is null)
            return;
        var volume = Volume;
        if (Farthest > 0)
        {
            var way = Node.WorldPosition - (Listener.Exists() ? Listener.WorldPosition : Vector3.Zero);
            volume *= 1 - Math.Clamp((way.Length() - Nearest) / Math.Max(Farthest - Nearest, 0.001f), 0, 1);
            instance.Pan = Math.Clamp(way.X / Farthest, -1, 1);
        }

        instance.Volume = volume;
    }
}
