using System.Diagnostics;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>Pages in the player's browser.</summary>
public static class WebPage
{
    /// <summary>Shows a page. Servers and texts name addresses, and the system would start programs for some of them: only web pages are opened.</summary>
    public static void Open(string address)
    {
        if (!IsPage(address))
        {
            AOutput.LogError($"{address} is no web page");
            return;
        }

        try
        {
            Process.Start(new ProcessStartInfo(address) { UseShellExecute = true })?.Dispose();
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            AOutput.LogError($"{address} could not be shown: {error.Message}");
        }
    }

    public static bool IsPage(string address) => Uri.TryCreate(address, UriKind.Absolute, out var page) && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps);
}
