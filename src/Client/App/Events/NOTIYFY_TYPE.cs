namespace Client.App.Events;

public enum NOTIYFY_TYPE
{
    NONE = 0,
    SCENE_CHANGE_AFTER = 1,
    ON_MESSAGE_PROCESS = 2,
    ON_APPLICATION_LOSE_FOCUS = 3,
    ON_APPLICATION_GAIN_FOCUS = 4,
    ON_APPLICATION_QUIT = 5,
    OnOpenUIWindow = 6,
    OnBeginOpenUIWindow = 7,
    OnCloseUIWindow = 8,
    OnBeginCloseUI = 9,

    /// <summary>The player did something that may start or advance a step of the guide.</summary>
    OnTrigerNerPlayerEvent = 10,
    OnPlayerUpgrade = 11,
    COUNT = 12,
}
