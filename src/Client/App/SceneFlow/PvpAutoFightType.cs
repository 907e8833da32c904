namespace Client.App.SceneFlow;

/// <summary>Where a recorded battle comes from.</summary>
public enum PvpAutoFightType
{
    Normal = 0,
    Report = 1,
    TopVideos = 2,
}
