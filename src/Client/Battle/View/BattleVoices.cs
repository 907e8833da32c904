using System.Collections.Immutable;
using Engine.Motion;
using Engine.Scene;
using Engine.Sound;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// What is heard of a fight. A few speakers take turns: of one clip only two start at the same moment, of an important one only
/// one, and when all are busy one that only rings makes room, or any lesser one for an ultimate. The more has just begun, the
/// quieter a lesser sound joins in. Blows and cries change their pitch from one to the next, or a fight would sound like a machine.
/// </summary>
sealed class BattleVoices : Component
{
    const int Speakers = 16, TwinsAtOnce = 2;
    const float Moment = 0.1f;

    /// <summary>So long a sound counts among what is heard; the rest of it only rings.</summary>
    const float Body = 0.4f;
    const float Crowding = 0.8f;

    /// <summary>Octaves between the lowest and the highest pitch of one sound, and the part of it by which each start moves on.</summary>
    const float Spread = 0.25f, Step = 0.618f;

    /// <summary>A fight that runs faster would only crackle.</summary>
    const float SilentAbove = 2.5f;

    /// <summary>Seconds in which all of them die away.</summary>
    const float Farewell = 0.5f;

    readonly Voice[] voices = new Voice[Speakers];
    readonly Dictionary<string, Clip?> clips = [];
    readonly Dictionary<(string Take, int Hero), string> takes = [];
    float now, pitch;

    /// <summary>In tune with the music, and so always the same.</summary>
    static readonly ImmutableArray<string> Tuned = ["buff", "heal", "chord"];

    static readonly ImmutableArray<string> Cries = ["hurt_man", "hurt_woman", "hurt_robot"], Falls = ["death_man", "death_woman", "death_robot"];

    /// <summary>What is shouted. Heroes have a take of their own of each.</summary>
    static readonly ImmutableArray<string> Shouts = ["attack", "cast", "hurt", "death"];

    /// <summary>What any fight may need.</summary>
    public static IEnumerable<string> Common => [.. Cries, .. Falls, "critical", "strike", "coins", "march"];

    /// <summary>A critical blow, or one of an ultimate, over the sound that its skill makes.</summary>
    public void Stress(bool isCritical, bool isUltimate, BattleExCharacter victim, float speed)
    {
        if (isUltimate)
            Play("strike", speed, isImportant: true);
        if (!isCritical)
            return;
        Play("critical", speed);
        Play(Cries, victim, speed);
    }

    public void Fall(BattleExCharacter who, float speed) => Play(Falls, who, speed, isImportant: true);

    /// <summary>What is heard of a hero alone.</summary>
    public static IEnumerable<string> TakesOf(int hero) => VoiceOf(hero) is { } voice ? Shouts.Select(shout => $"{shout}_{voice}") : [];

    /// <summary>A hero shouts in the voice that greets; null for those who never do.</summary>
    static string? VoiceOf(int hero) => GameTables.Current.HeroBase.GetElement(hero)?.BirthSound is { Length: > 0 } greeting ? Path.GetFileName(greeting) : null;

    /// <summary>Plays what fits who is heard; lists name men, women and robots in this order.</summary>
    public void Play(ImmutableArray<string> list, BattleExCharacter who, float speed, bool isImportant = false)
    {
        if (list.IsEmpty)
            return;
        var (take, hero) = (list[0], who.Hero.contentID);
        if (!takes.TryGetValue((take, hero), out var own))
            takes.Add((take, hero), own = OwnOf(list, hero));
        Play(own, speed, isImportant);
    }

    static string OwnOf(ImmutableArray<string> list, int hero)
    {
        var sex = (GameTables.Current.HeroBase.GetElement(hero)?.Sex ?? 1) - 1;
        var common = list[sex >= 0 && sex < list.Length ? sex : 0];
        var shout = common.Split('_')[0];
        return list.Length > 1 && Shouts.Contains(shout) && VoiceOf(hero) is { } voice ? $"{shout}_{voice}" : common;
    }

    public void Play(string name, float speed, bool isImportant = false)
    {
        var sound = SoundManager.Instance;
        if (name == "" || speed > SilentAbove || !sound.isEffectOn || ClipOf(name) is not { } clip)
            return;

        var (place, twins, others) = (-1, 0, 0f);
        for (var i = 0; i < Speakers; i++)
        {
            ref var voice = ref voices[i];
            if (voice.Speaker is { IsPlaying: true } busy)
            {
                others += Math.Max(1 - (now - voice.Since) / Body, 0);
                if (busy.Clip == clip && now - voice.Since < Moment)
                    twins++;
                if (voice.IsImportant || (!isImportant && now - voice.Since < Body))
                    continue;
            }

            // A free one first, then the one that has played longest.
            if (place < 0 || Age(voice) > Age(voices[place]))
                place = i;
        }

        if (place < 0 || twins >= (isImportant ? 1 : TwinsAtOnce))
            return;
        var speaker = voices[place].Speaker ??= new Node($"Voice {place}", SoundManager.Instance.Node).Add<Speaker>();
        voices[place] = new() { Speaker = speaker, Since = now, IsImportant = isImportant };
        (speaker.Clip, speaker.Volume) = (clip, sound.seVolume * (isImportant ? 1 : 1 / MathF.Sqrt(1 + others * Crowding)));
        pitch = (pitch + Step) % 1;
        speaker.Pitch = isImportant || Tuned.Contains(name) ? 0 : (pitch - 0.5f) * Spread;
        speaker.Play();
    }

    public Clip? ClipOf(string name)
    {
        if (!clips.TryGetValue(name, out var clip))
            clips.Add(name, clip = UIManager.Instance.Assets.GetClip(PathOf(name)));
        return clip;
    }

    public static string PathOf(string name) => $"Game/Sound/BattleSE/{name}";

    protected override void Update(Time time) => now += time.Unscaled;

    /// <summary>Whoever leaves a fight hears its last sounds die away behind the loading screen.</summary>
    protected override void Destroyed()
    {
        foreach (var voice in voices)
        {
            if (!voice.Speaker.Exists())
                continue;
            var (speaker, volume) = (voice.Speaker, voice.Speaker.Volume);
            speaker.Node.Animate(Farewell, gone => speaker.Volume = volume * (1 - gone)).InRealTime().Then(speaker.Node.Destroy);
        }
    }

    float Age(in Voice voice) => voice.Speaker is { IsPlaying: true } ? now - voice.Since : float.MaxValue;

    struct Voice
    {
        public Speaker? Speaker;
        public float Since;
        public bool IsImportant;
    }
}
