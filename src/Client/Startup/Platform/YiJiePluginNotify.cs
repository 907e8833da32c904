/*
 * Turns messages of the YiJie stores into calls on SdkPlugins, where a readable login or a logout
 * is passed on, a failed or cancelled login is only logged, and any other message is dropped
 * silently.
 */
using System.Globalization;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>What the YiJie stores tell the game.</summary>
public static class YiJiePluginNotify
{
    sealed record YijieLoginResult(long id, string? channelId, string? userId, string? token);

    public static void Receive(string message, string text)
    {
        switch (message)
        {
            case "OnLoginSuccess":
                // Missing parts become empty text: channel 7 without a user gives "7||".
                if (PluginNotify.Read<YijieLoginResult>(text) is { } login)
                    SdkPlugins.LoginSuccess(login.id.ToString(CultureInfo.InvariantCulture), login.token ?? "", $"{login.channelId}||{login.userId}", "");
                break;
            case "OnLogout":
                SdkPlugins.LoginOut();
                break;
            case "OnLoginFail" or "OnLoginCancel":
                AOutput.LogError($"The store did not sign the player in: {message}");
                break;
        }
    }
}
