/*
 * Routes the platform's messages, told apart by name, to the login code, the prompts, the tips or
 * the end of the game. Receive is the incoming side and reads a login with ReadLogin;
 * QuitGameEvent is the outgoing side and calls the platform through RuntimePlugin. Both know the
 * word QuitGame: it goes out with the question to the player, and ends the game when it comes in
 * as a message.
 */
using System.Text.Json;
using Client.App;
using Client.Ui.Core;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup;

/// <summary>What the platform tells the game, and how the game asks it to end.</summary>
public static class PluginNotify
{
    sealed record LoginResult(string? userId, string? token);

    /// <summary>Takes a message on the main thread. Its text may hold secrets and is never logged.</summary>
    public static void Receive(string message, string text)
    {
        switch (message)
        {
            case "LoginSuccess":
                // A text that cannot be read, or a JSON null, gives no login, and nothing is
                // passed on. Otherwise the user id fills the first two arguments.
                if (ReadLogin(text) is { } login)
                    SdkPlugins.LoginSuccess(login.userId ?? "", login.userId ?? "", login.token ?? "", "");
                break;
            case "LoginFailed":
                SdkPlugins.LoginFail(text);
                break;
            case "Logout":
                SdkPlugins.LoginOut();
                break;
            case "PayReturn":
                NetPromptManager.Instance.RemoveConnectingPrompt("BuyItem");
                UIManager.Instance.PushFunctionTip(LanguageManager.GetValue("TransactionCancellation"), TipsType.Error);
                break;
            case "RestoreTransaction" or "RestoreTransactionFail":
                NetPromptManager.Instance.RemoveConnectingPrompt("RestoreTransaction");
                break;
            case "OnPushDeviceToken":
                SdkPlugins.deviceToken = text;
                break;
            case "QuitGame":
                CApplicationQuit.Quit();
                break;
            default:
                AOutput.LogError($"The platform sent an unknown message {message}");
                break;
        }
    }

    /// <summary>The player pressed the back key.</summary>
    public static void QuitGameEvent()
    {
        if (GameMain.Instance.channel == Channel.OPPO)
            RuntimePlugin.CallFunctionNoReturn("QuitGameEvent");
        else
            RuntimePlugin.CallFunctionNoReturn(
                "MessageBoxTwo", LanguageManager.GetValue("CommonPrompt"), LanguageManager.GetValue("QuitGame_Tips01"),
                LanguageManager.GetValue("CommonConfirm"), LanguageManager.GetValue("CommonCancel"), "QuitGame", "");
    }

    static LoginResult? ReadLogin(string text)
    {
        try
        {
            // Property names must match the record's exactly, case included. Absent ones come out
            // as null, which Receive turns into empty text.
            return JsonSerializer.Deserialize<LoginResult>(text);
        }
        catch (JsonException)
        {
            AOutput.LogError("The platform's login cannot be read");
            return null;
        }
    }
}
