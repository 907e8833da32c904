using System.Globalization;
using Client.Api;
using Client.Battle.Flow;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>
/// Limits the time that minors play where the law asks for it: whoever has not shown their age is warned once a day, and later
/// asked every second until they do.
/// </summary>
public sealed class PreventionIndulgeManager : Singleton<PreventionIndulgeManager>
{
    const int WarningRow = 11, LockingRow = 12;
    const string warningTriggerEvent = "WarningTrigger";

    float refreshTime = 1;

    // In minutes.
    int warningTriggerTime = 80;
    int lockingTriggerTime = 90;

    /// <summary>0 for an avatar whose player's age is not known.</summary>
    public int avatarAge { get; set; }

    static bool IsUnboundGuest => !SdkPlugins.IsAccountBinding() && SdkPlugins.currentLoginType == LoginType.Tourist;

    bool IsAsked => IsUnboundGuest || !IsPreventionIndulge();

    public void Init()
    {
        warningTriggerTime = Minutes(WarningRow, warningTriggerTime);
        lockingTriggerTime = Minutes(LockingRow, lockingTriggerTime);

        static int Minutes(int row, int otherwise) => typeParser.intParse(GameTables.Current.GameConfig.GetElement(row)?.Value, otherwise);
    }

    /// <summary>True for players who are free of the limit.</summary>
    public bool IsPreventionIndulge() => GameMain.Instance.channel != Channel.TapTap || (AClientApis.myAvatar is not null && avatarAge > 0);

    /// <summary>Today's minutes.</summary>
    public static int GetDailyOlineTime() => (AClientApis.myAvatar?.DailyOnlineTime ?? 0) / 60;

    public void Update(float deltaTime)
    {
        var scenes = SceneManager.Instance;
        if (GameMain.Instance.channel != Channel.TapTap || AClientApis.myAvatar is null || scenes.sceneType is SceneType.None or SceneType.GameMain)
            return;
        if ((refreshTime -= deltaTime) > 0)
            return;
        refreshTime = 1;
        var isInBattle = scenes.mSceneAI is SceneAI_BattleAuto { BattlePhash: < BattlePhase.Result };
        if (!isInBattle && (SdkPlugins.currentLoginType == LoginType.Tourist || !IsPreventionIndulge()))
            Refresh();
    }

    void Refresh()
    {
        var minutes = GetDailyOlineTime();
        if (minutes >= lockingTriggerTime)
        {
            var windows = UIManager.Instance;
            if (IsAsked && !windows.IsOpen(UITYPE.UI_LinkAccountPanel) && !windows.IsOpen(UITYPE.UI_PreventionIndulge))
                StartLinkAccount(isLock: true);
        }
        else if (minutes >= warningTriggerTime)
        {
            var today = warningTriggerEvent + ApiDateTime.Now.Day.ToString(CultureInfo.InvariantCulture);
            if (PlayerPrefsManager.HasAvatarKey(today))
                return;
            PlayerPrefsManager.SetAvatarString(today, "1");
            if (IsAsked)
                StartLinkAccount(isLock: false);
        }
    }

    /// <summary>Asks for an account, and then for the player's age.</summary>
    /// <param name="isLock">There is no other answer.</param>
    public void StartLinkAccount(bool isLock)
    {
        var later = isLock ? null : new DataSecondButton("CommonCancel", () =>
        {
            if (GameMain.Instance.isNewAccount)
                GameMain.Instance.StartCartoon();
        });
        GameCommon.OpenSecondUI(LanguageManager.GetValue("PreventionIndulge_Tips01"), LanguageManager.GetValue("CommonPrompt"), [new("CommonGoTo_Link", Go), later], onTop: true);

        void Go()
        {
            if (IsUnboundGuest)
                UIManager.Instance.Open<UI_LinkAccountProcessors>(static panel => panel.completeActive = true);
            else if (!IsPreventionIndulge())
                StartPreventionIndulge(isLock);
        }
    }

    /// <summary>Asks who the player is.</summary>
    public void StartPreventionIndulge(bool isLock)
    {
        if (UIManager.Instance.Open<UI_PreventionIndulge>() is { } panel && isLock)
            panel.SetForce();
    }
}
