namespace Client.App.SceneFlow;

public enum SceneType
{
    /// <summary>Before the first switch.</summary>
    None,

    /// <summary>The start scene, where players sign in.</summary>
    GameMain,
    CityMain,
    Battle,
}
