using Client.Battle.Flow;
using Engine.Motion;
using Engine.Scene;
using Shared.Util;

namespace Client.App;

/// <summary>Switches between the start scene, the city and the battles, one switch at a time, behind the loading screen.</summary>
public sealed partial class SceneManager : Singleton<SceneManager>
{
    /// <summary>The present scene; None until the first switch.</summary>
    public SceneType sceneType { get; internal set; }

    /// <summary>A switch is under way.</summary>
    public bool isChangeScene { get; private set; }

    /// <summary>What has to happen once after a login has happened.</summary>
    public bool initCiyMain { get; set; }

    /// <summary>Runs once, after the next switch: the new scene and the stage.</summary>
    public Action<SceneType, int>? sceneChangeAfter { get; set; }

    /// <summary>Carries the controller of the present battle.</summary>
    public Node? sceneObject { get; private set; }

    public SceneAIBase? mSceneAI { get; private set; }

    /// <summary>The present scene's own node.</summary>
    public Node? SceneRoot { get; private set; }

    public IEnumerator<Wait> ChanageScene(SceneType type)
    {
        sceneType = type;
        yield break;
    }

    public void EnterCityMain()
    {
        if (sceneType != SceneType.CityMain)
            Change(SceneType.CityMain);
    }

    public void StartGameMain() => Change(SceneType.GameMain);

    /// <param name="type">None asks about the present scene.</param>
    public bool IsBattleScene(SceneType type = SceneType.None) => BattleScenes.All.ContainsKey(type == SceneType.None ? sceneType : type);

    public bool IsTrainBattle() => sceneType is SceneType.NewPlayerGuideBattle or SceneType.PveTrain;

    void Change(SceneType type) => CoroutineManagerMonoBehaviour.DoCoroutine(ChanageScene(type));
}
