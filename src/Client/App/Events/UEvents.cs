namespace Client.App.Events;

/// <summary>The names of the queued events. Those that the server causes come from commands.schema.</summary>
public static partial class UEvents
{
    public const string DownloadCompleteEvent = "DownloadCompleteEvent";
}
