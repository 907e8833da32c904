using System.Collections.Immutable;
using Engine.Scene;
using Engine.Sound;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// What is heard of a fight. A few speakers take turns: of one clip only two start at the same moment, and when all are busy an
/// ultimate takes the place of something lesser. The more there is to hear, the quieter a lesser sound begins.
/// </summary>
sealed class BattleVoices : Component
{
    const int Speakers = 16, TwinsAtOnce = 2;
    const float Moment = 0.08f;

    /// <summary>A fight that runs faster would only crackle.</summary>
    const float SilentAbove = 2.5f;

    readonly Voice[] voices = new Voice[Speakers];
    readonly Dictionary<string, Clip?> clips = [];
    float now;

    /// <summary>Plays the entry that fits who is heard; lists name men, women and robots in this order.</summary>
    public void Play(ImmutableArray<string> list, BattleExCharacter who, float speed, bool isImportant = false)
    {
        if (list.IsEmpty)
            return;
        var sex = (GameTables.Current.HeroBase.GetElement(who.Hero.contentID)?.Sex ?? 1) - 1;
        Play(list[sex >= 0 && sex < list.Length ? sex : 0], speed, isImportant);
    }

    public void Play(string name, float speed, bool isImportant = false)
    {
        var sound = SoundManager.Instance;
        if (name == "" || speed > SilentAbove || !sound.isEffectOn || ClipOf(name) is not { } clip)
            return;

        var (place, twins, others) = (-1, 0, 0);
        for (var i = 0; i < Speakers; i++)
        {
            ref var voice = ref voices[i];
            if (voice.Speaker is { IsPlaying: true } busy)
            {
                others++;
                if (busy.Clip == clip && now - voice.Since < Moment)
                    twins++;
                if (!isImportant || voice.IsImportant)
                    continue;
            }

            // A free one first, then the one that has played longest.
            if (place < 0 || Age(voice) > Age(voices[place]))
                place = i;
        }

        if (place < 0 || twins >= TwinsAtOnce)
            return;
        var speaker = voices[place].Speaker ??= new Node($"Voice {place}", Node).Add<Speaker>();
        voices[place] = new() { Speaker = speaker, Since = now, IsImportant = isImportant };
        (speaker.Clip, speaker.Volume) = (clip, sound.seVolume * (isImportant ? 1 : 1 / MathF.Sqrt(1 + others * 0.3f)));
        speaker.Play();
    }

    public Clip? ClipOf(string name)
    {
        if (!clips.TryGetValue(name, out var clip))
            clips.Add(name, clip = ResourcesManager.Instance.GetResources(PathOf(name)) as Clip);
        return clip;
    }

    public static string PathOf(string name) => $"Game/Sound/BattleSE/{name}";

    protected override void Update(Time time) => now += time.Unscaled;

    float Age(in Voice voice) => voice.Speaker is { IsPlaying: true } ? now - voice.Since : float.MaxValue;

    struct Voice
    {
        public Speaker? Speaker;
        public float Since;
        public bool IsImportant;
    }
}
