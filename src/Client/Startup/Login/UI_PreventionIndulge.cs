/*
 * Sends the typed name and card number to the identity service and closes once it answers that it
 * knows the player. A press of the button starts StartSubmission, whose answer arrives in
 * PhaseDownLoadConfig; that either starts another attempt or ends the submission with a message.
 * Both share mDownload, which marks a request as pending and blocks a second press. Hiding the
 * panel destroys the request and removes the prompt.
 */
using System.Globalization;
using System.Text.Json;
using Client.Api;
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>
/// Asks for the name and the identity card of a player whose play time is limited. Both go to the identity service alone,
/// encrypted on the way, and are neither kept nor logged.
/// </summary>
[Panel(UITYPE.UI_PreventionIndulge, "Game/UI/LinkAccount/UI_PreventionIndulge", Layer = UI_PRIORITY.SYSTEMPROMPT, Back = 2)]
public sealed partial class UI_PreventionIndulge : UIBase
{
    const string Prompt = "SubmissionInfo";
    /// <summary>
    /// Counts requests, the first included: the callbacks see 2, 1 and 0 left, and 0 ends the
    /// retries.
    /// </summary>
    const int Attempts = 3;

    /// <param name="err">"0" if the service knows the player.</param>
    sealed record PreventionindulgeInfo(string? err);

    RuntimeHttpRequestWithBody? mDownload;

    /// <summary>The service has yet to answer.</summary>
    public bool isSubmissioning => mDownload is not null;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        submissionButton.Clicked = () =>
        {
            if (isSubmissioning)
                return;
            if (nameInput.Text == "" || numberInput.Text == "")
                GameCommon.Refuse("Preventionindulge_ErrorTips01");
            else
                StartSubmission(Attempts);
        };
    }

    public override void OnHide()
    {
        mDownload?.Destroy();
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
    }

    /// <summary>The player cannot go on without an answer.</summary>
    public void SetForce() => closeButton.Node.Active = false;

    void StartSubmission(int attempts)
    {
        var address = GameCommon.PreventionIndulgeUrl;
        if (!IsPrivate(address))
        {
            AOutput.LogError("The identity service has no encrypted address");
            GameCommon.Refuse("CommonConnectServerFail");
            return;
        }

        var game = GameMain.Instance;
        // Read anew for each attempt, so a retry sends what the inputs hold by then. The values
        // are escaped when joined below; otherwise an & or = in a name would split the form.
        var fields = new (string Name, string Value)[]
        {
            ("partnerID", ((int)SdkPlugins.currentLoginType).ToString(CultureInfo.InvariantCulture)), ("username", AClientApis.sUserName),
            ("id", numberInput.Text), ("name", nameInput.Text), ("serverID", game.curSelectServerId), ("avatarID", AClientApis.myAvatar?.AvatarID ?? ""),
        };
        NetPromptManager.Instance.AddConnectingPrompt(Prompt, 10);
        mDownload = RuntimeHttpRequestWithBody.StartRequest(
            RuntimeHttpRequestWithBody.HTTPREQUEST_TYPE.POST, address, (succeeded, answer, _) => PhaseDownLoadConfig(succeeded, answer, attempts - 1),
            string.Join('&', fields.Select(static field => $"{field.Name}={Uri.EscapeDataString(field.Value)}")));
    }

    void PhaseDownLoadConfig(bool succeeded, string answer, int attemptsLeft)
    {
        // Cleared before the retry, because StartSubmission stores the next request here. Clearing
        // it afterwards would lose that request and let the button start another beside it.
        mDownload = null;
        // Only a failed request is repeated. An answer that does not know the player ends the
        // submission, since the player has to correct the input.
        if (!succeeded && attemptsLeft > 0)
        {
            StartSubmission(attemptsLeft);
            return;
        }

        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        if (succeeded && IsKnown(answer))
        {
            GameCommon.Tell("Preventionindulge_SuccessTips01", TipsType.Reward);
            CloseUI();
        }
        else
        {
            GameCommon.Refuse(succeeded ? "Preventionindulge_ErrorTips01" : "CommonConnectServerFail");
        }
    }

    static bool IsKnown(string answer)
    {
        try
        {
            // The pattern also turns down a JSON null and a missing err; text that is not JSON
            // ends in the catch. Each counts as an unknown player.
            return JsonSerializer.Deserialize<PreventionindulgeInfo>(answer) is { err: "0" };
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>What stays on this machine needs no encryption.</summary>
    static bool IsPrivate(string address) => Uri.TryCreate(address, UriKind.Absolute, out var service) && (service.Scheme == Uri.UriSchemeHttps || service.IsLoopback);
}
