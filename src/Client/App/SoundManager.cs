using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.App;

/// <summary>One track of music, one of ambience and any number of effects, with the volumes that the player chose.</summary>
public sealed class SoundManager : Component
{
    public static SoundManager Instance => MonoInstancePool.getInstance<SoundManager>(name: "SoundManager")!;

    public float bgmVolume { get; set; }
    public float seVolume { get; set; }
    public float bgsVolume { get; set; }

    public void PlayBGM(string path) { }
    public void PlayBGM() { }
    public void StopBGM() { }
    public bool IsPlayingBGM(string name) => false;
    public void PlayBGS(string path) { }
    public void StopBGS() { }

    /// <summary>The result lives as long as the sound; destroy it to stop.</summary>
    public Node? PlaySE(string path) => PlaySE(path, Vector3.Zero);
    public Node? PlaySE(string path, Vector3 position) => null;

    public static void StaticPlaySE(string path) => Instance.PlaySE(path);
    public static void StaticPlayBGM(string path) => Instance.PlayBGM(path);
    public static void StaticPlayBGS(string path) => Instance.PlayBGS(path);

    public void RefreshBattleSEVolume() { }
}
