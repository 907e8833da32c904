using System.Text.Json;
using Engine.Scene;
using Shared.Tables;

namespace Client.Startup.Platform;

/// <summary>
/// Stands where phones have their store and its accounts: knows whom this build is for, copies texts and asks before the game
/// ends. What it has to tell arrives in a later frame, as callers expect.
/// </summary>
public sealed class DesktopPlatform(Stage stage)
{
    /// <summary>A store for trying out purchases: it takes no money, and the server's console says what was paid.</summary>
    static readonly bool HasTrialStore = Environment.GetEnvironmentVariable("HALYARD_STORE") == "trial";

    public object? Answer(string function, IReadOnlyList<string> args)
    {
        switch (function)
        {
            case "readMetaData":
                // Of all channels this one has guests who are signed in by themselves the next time.
                return args switch
                {
                    ["com.zor.game.channel"] => nameof(Channel.Google),
                    ["com.zor.game.configurl"] => Environment.GetEnvironmentVariable("HALYARD_CONFIG") ?? "",
                    _ => "",
                };
            case "IsInstalled" or "IsCanAutoLogin":
                return false;
            case "getPlatforms" or "GetCacheOpenID" or "GetCacheToken":
                return "";
            case "InitPlatform" or "onLogData" or "onLogLoginSucced" or "SupplementOrder" or "Logout":
            // Nobody wants to be called back to a game by their desktop.
            case "CancelNotifications" or "RegisterNotificationChannel" or "SendNotification":
                return null;
            case "AddToClipBoard":
                stage.Keyboard.Clipboard.Text = args[0];
                return null;
            case "Login" or "ReqLogin":
                return Tell("LoginFailed", "Login_NotOnThisDevice");
            case "HasStore" or "SellsToGuests":
                return HasTrialStore;
            case "BuyItemWithInfo":
                return Tell("PayReturn", HasTrialStore ? Receipt(args[0]) : "0");
            case "RestoreTransaction":
                return Tell("RestoreTransaction", "0");
            case "MessageBoxTwo":
                GameCommon.OpenSecondUI(args[1], args[0], [new(args[2], () => Tell(args[4], args[5])), new(args[3])], onTop: true);
                return null;
            default:
                throw new NotSupportedException("A desktop has no such function");
        }
    }

    static string Receipt(string purchase)
    {
        var info = JsonSerializer.Deserialize<Dictionary<string, string>>(purchase)!;
        return $"1$trial#{info["orderId"]}#trial#{info["productID"]}";
    }

    object? Tell(string message, string text)
    {
        if (message != "")
            stage.Post(() => PluginNotify.Receive(message, text));
        return null;
    }
}
