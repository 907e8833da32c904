using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>The announcement of the day, in front of the login. Without one the player gets there at once.</summary>
[Panel(UITYPE.UI_Notice, "Game/UI/Notice/UI_NoticePanel", Back = 2)]
public sealed partial class UI_NoticeProcessors : UIBase
{
    const string Prompt = "Notice";
    const int AddressRow = 18, AddressAbroadRow = 23;

    Download? mDownload;

    static bool IsInCity => SceneManager.Instance.sceneType == SceneType.CityMain;

    // There may be nothing to read: the window waits for the text.
    protected override void Created()
    {
        base.Created();
        backgameobject.Active = false;
    }

    public override void OnShow()
    {
        base.OnShow();
        var game = GameMain.Instance;
        Await();
        closeButton.Clicked = Leave;
        NetPromptManager.Instance.AddConnectingPrompt(Prompt, 10);
        var address = RuntimeCommon.NoticeUrl != "" ? RuntimeCommon.NoticeUrl
            : GameTables.Current.GameConfig.GetElement(game.channel is Channel.Google or Channel.AppleUSA ? AddressAbroadRow : AddressRow)?.Value ?? "";
        mDownload = new(address, PhaseDownLoadConfig, new Dictionary<string, string>
        {
            ["version"] = RuntimeCommon.Version,
            ["platform"] = game.channel.ToString(),
            ["language"] = game.SystemLanguageName,
        });
    }

    /// <summary>Until there is something to read, nothing is to be seen of the window.</summary>
    internal void Await()
    {
        backgameobject.Active = false;
        ShowVeil(IsInCity);
    }

    public override void OnHide()
    {
        mDownload?.Destroy();
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
    }

    /// <summary>The start would blink if it went dark for a window that does not come.</summary>
    static void ShowVeil(bool isShown) => UIManager.Instance.GetUIData(UITYPE.UI_BlackBackGround)?.uiObejct?.GetOrAdd<Group>().Alpha = isShown ? 1 : 0;

    /// <summary>The announcement in an answer; empty if there is none.</summary>
    static string Read(byte[] body)
    {
        try
        {
            // Some services escape what they send and some do not: a plus is always meant as one.
            return StringUtils.Base64ToString(RuntimeCommon.GetStringByBuffer(body).Trim('\uFEFF').Replace("+", "%2B"));
        }
        catch (FormatException error)
        {
            AOutput.LogError($"The notice cannot be read: {error.Message}");
            return "";
        }
    }

    void PhaseDownLoadConfig(bool succeeded, byte[]? body, string error)
    {
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        if (succeeded && Read(body!) is { Length: > 0 } text)
        {
            ShowVeil(true);
            noticeContent.Text = text;
            backgameobject.Active = true;
            return;
        }

        Leave();
        if (IsInCity)
            GameCommon.Refuse("NoAnnouncementTips");
    }

    void Leave()
    {
        CloseUI();
        if (!IsInCity)
            UIManager.Instance.OpenUIWindow(UITYPE.UI_Login);
    }
}
