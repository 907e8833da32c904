using Client.Battle.Flow;
using Engine.Motion;
using Engine.Scene;
using Engine.Sound;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.App;

/// <summary>One track of music, one of ambience and any number of effects, with the volumes that the player chose.</summary>
public sealed class SoundManager : Component
{
    // In canvas units: on screen and in battle effects are heard in full.
    const float WorldUnit = 75;
    const float EffectNearest = 400 * WorldUnit;
    const float EffectFarthest = 700 * WorldUnit;

    /// <summary>From this speed on a battle's new effects are silent; those that already play are silenced earlier.</summary>
    const float SilentAbove = 2.5f;
    const float SilencedFrom = 2;

    const float UsualVolume = 0.6f;

    /// <summary>Share of the music's volume under a talk, and the seconds that it takes to get there.</summary>
    const float BehindTalk = 0.5f, HushTime = 0.5f;

    /// <summary>Long enough not to break off, too short for two pieces to quarrel.</summary>
    const float MusicFade = 0.5f;

    /// <summary>What six pieces of gear or several answers ask for within so many seconds is heard once: together it would only be louder.</summary>
    const float Moment = 0.03f;

    /// <summary>A press is heard for less than so many seconds, and a gain for longer.</summary>
    const float Short = 1;

    /// <summary>For so long a gain is what the player listens to.</summary>
    const float Celebration = 0.5f;

    const string MusicBefore = "SoundBGMBefore", EffectsBefore = "SoundBefore";

    readonly List<Speaker> sourceList = [];
    Volume bgm = new("SoundBGM", 0.6f, 0.5f);
    Volume se = new("Sound", 0.6f, 0.5f);
    Volume bgs = new("SoundBGS", 1, 1);
    Speaker audioSourceBGM = null!;
    Speaker audioSourceBGS = null!;
    Tween? hushing;
    float presence = 1;

    public static SoundManager Instance => MonoInstancePool.getInstance<SoundManager>(name: nameof(SoundManager))!;

    /// <summary>From 0 to 1, as is that of effects.</summary>
    public float bgmVolume
    {
        get => bgm.Read();
        set
        {
            if (bgm.Write(value, Math.Clamp(value, 0, 1)))
                audioSourceBGM.Volume = MusicVolume;
        }
    }

    /// <summary>Silences the music and leaves its volume as it is.</summary>
    public bool isMusicOn
    {
        get => IsOn("music");
        set
        {
            SetOn("music", value);
            audioSourceBGM.Volume = MusicVolume;
        }
    }

    /// <summary>The same for effects, from the next one on.</summary>
    public bool isEffectOn { get => IsOn("effct"); set => SetOn("effct", value); }

    /// <summary>Holds for the effects that start from now on.</summary>
    public float seVolume
    {
        get => se.Read();
        set => se.Write(value, Math.Clamp(value, 0, 1));
    }

    public float bgsVolume
    {
        get => bgs.Read();
        set
        {
            if (bgs.Write(value, value))
                audioSourceBGS.Volume = value;
        }
    }

    /// <summary>Music and effects at once. What was silenced comes back as loud as it was.</summary>
    public bool isSoundOn
    {
        get => bgmVolume > 0;
        set
        {
            if (value == isSoundOn)
                return;
            if (value)
            {
                bgmVolume = PlayerPrefsManager.GetFloat(MusicBefore, UsualVolume);
                if (seVolume == 0)
                    seVolume = PlayerPrefsManager.GetFloat(EffectsBefore, UsualVolume);
                return;
            }

            PlayerPrefsManager.SetFloat(MusicBefore, bgmVolume);
            PlayerPrefsManager.SetFloat(EffectsBefore, seVolume);
            bgmVolume = seVolume = 0;
        }
    }

    protected override void Created()
    {
        audioSourceBGM = new Node("BGM", Node).Add(new Speaker { Loops = true, Fade = MusicFade });
        audioSourceBGS = new Node("BGS", Node).Add(new Speaker { Loops = true });
    }

    /// <param name="from">Where it begins, as a share of the piece.</param>
    public void PlayBGM(string path, float from = 0) => Play(audioSourceBGM, path, MusicVolume, from);

    /// <summary>Goes on with the music after a stop.</summary>
    public void PlayBGM() => audioSourceBGM.Resume();

    public void StopBGM() => audioSourceBGM.Stop();

    public bool HasMusic => audioSourceBGM.IsPlaying;

    /// <summary>Lets the music step back while people talk, and come forward again afterwards.</summary>
    public void Hush(bool isTalking)
    {
        hushing?.Kill();
        var (from, to) = (presence, isTalking ? BehindTalk : 1);
        hushing = Node.Animate(HushTime, t =>
        {
            presence = MathHelper.Lerp(from, to, t);
            audioSourceBGM.Volume = MusicVolume;
        }).InRealTime();
    }

    /// <param name="name">Of the track, without its folder.</param>
    public bool IsPlayingBGM(string name) => audioSourceBGM is { IsPlaying: true, Clip: { } clip } && clip.Name == name;

    /// <summary>Changes to another piece; one that is playing already goes on.</summary>
    /// <param name="name">Of the track, without its folder.</param>
    internal void ChangeBGM(string name)
    {
        if (!IsPlayingBGM(name))
            PlayBGM($"Game/Sound/BGS/{name}");
    }

    /// <summary>The city's own piece, or its other one by night, unless one of them is playing already.</summary>
    public void PlayCityMusic()
    {
        const string Day = "CityMain", Night = "CityNight";
        if (!IsPlayingBGM(Day) && !IsPlayingBGM(Night))
            PlayBGM($"Game/Sound/BGS/{(ApiDateTime.Now.Hour is >= 20 or < 6 ? Night : Day)}");
    }

    public void PlayBGS(string path) => Play(audioSourceBGS, path, bgsVolume);

    /// <summary>Stops the music as well.</summary>
    public void StopBGS()
    {
        StopBGM();
        audioSourceBGS.Stop();
        audioSourceBGS.Clip = null;
    }

    /// <summary>Heard alike everywhere. The result lives as long as the sound; destroy it to stop.</summary>
    public Node? PlaySE(string path) => PlaySE(path, Vector3.Zero);

    public Node? PlaySE(string path, Vector3 position)
    {
        sourceList.RemoveAll(static s => !s.Exists());
        if (sourceList.Find(s => s.Played < Moment && s.Node.Name == NameOf(path)) is { } same)
            return same.Node;
        if (Effect(path, Node) is not { } speaker)
            return null;
        speaker.Node.Position = position;
        speaker.DestroysNode = true;
        speaker.Volume = FightSpeed > SilentAbove ? 0 : EffectVolume;
        sourceList.Add(speaker);
        speaker.Play();
        return speaker.Node;
    }

    /// <summary>Something longer than a press has just begun to be heard.</summary>
    internal bool IsCelebrating => sourceList.Exists(static s => s is { IsPlaying: true, Played: < Celebration, Clip.Length: > Short });

    /// <summary>An effect that the caller starts and removes, in the result's param; null when there is no such sound.</summary>
    public void GetSE(string path, CoroutineParam result) => result.param = Effect(path, SceneManager.Instance.SceneRoot ?? Stage.Root);

    public static void StaticPlaySE(string path) => Instance.PlaySE(path);
    public static void StaticPlayBGM(string path) => Instance.PlayBGM(path);
    public static void StaticPlayBGS(string path) => Instance.PlayBGS(path);

    /// <summary>The battle's speed changed.</summary>
    public void RefreshBattleSEVolume()
    {
        var volume = FightSpeed >= SilencedFrom ? 0 : EffectVolume;
        foreach (var speaker in sourceList)
            if (speaker.Exists())
                speaker.Volume = volume;
    }

    float MusicVolume => isMusicOn ? bgmVolume * presence : 0;
    float EffectVolume => isEffectOn ? seVolume : 0;

    static bool IsOn(string key) => PlayerPrefsManager.GetString(key, "true") != "false";
    static void SetOn(string key, bool isOn) => PlayerPrefsManager.SetString(key, isOn ? "true" : "false");

    /// <summary>0 unless a fight is going on. While it is paused, its windows are heard like all others.</summary>
    static float FightSpeed => SceneManager.Instance is var scenes && scenes.IsBattleScene() && scenes.mSceneAI is SceneAI_BattleAuto { BattlePhash: BattlePhase.Battle, Clock.IsHeld: false } battle && battle.Exists()
        ? battle.Clock.Speed
        : 0;

    static void Play(Speaker speaker, string path, float volume, float from = 0)
    {
        if (ResourcesManager.Instance.GetResources(path) is not Clip clip)
            return;
        speaker.Clip = clip;
        speaker.Volume = volume;
        speaker.Play(from);
    }

    Speaker? Effect(string path, Node parent) => ResourcesManager.Instance.GetResources(path) is Clip clip
        ? new Node(NameOf(path), parent).Add(new Speaker { Clip = clip, Volume = EffectVolume, Nearest = EffectNearest, Farthest = EffectFarthest })
        : null;

    static string NameOf(string path) => $"SE_{path}";

    /// <summary>A volume as the player left it, read when it is first asked for.</summary>
    struct Volume(string key, float first, float unset)
    {
        float value = first;
        bool isLoaded;

        public float Read()
        {
            if (!isLoaded)
                (value, isLoaded) = (PlayerPrefsManager.GetFloat(key, unset), true);
            return value;
        }

        public bool Write(float wanted, float kept)
        {
            if (wanted == value)
                return false;
            (value, isLoaded) = (kept, true);
            PlayerPrefsManager.SetFloat(key, kept);
            return true;
        }
    }
}
