using System.Globalization;

namespace Client.Modules.SystemPrompt;

/// <summary>Tells the wait prompts what was sent and received, and shows announcements.</summary>
public sealed class SystemProcessors(Module module) : Processor(module)
{
    protected override void OnInit()
    {
        Listen(UEvents.SendPacketEvent, OnSendPacketEvent);
        Listen(UEvents.ReceivePacketEvent, OnReceivePacketEvent);
        Listen(UEvents.AnnounceInform, OnAnnounceInform);
    }

    static void OnSendPacketEvent(EventBase data)
    {
        if (data.eventValue is int packet)
            NetPromptManager.OnSend(NetPromptManager.SERVER_TYPE.GAME, packet.ToString(CultureInfo.InvariantCulture));
    }

    static void OnReceivePacketEvent(EventBase data)
    {
        if (data.eventValue is int packet)
            NetPromptManager.OnConnectingTriggerRecieve(NetPromptManager.SERVER_TYPE.GAME, packet.ToString(CultureInfo.InvariantCulture));
    }

    static void OnAnnounceInform(EventBase data)
    {
        if (data.eventValues is not [_, string text])
            return;
        var windows = UIManager.Instance;
        if (!windows.IsOpen(UITYPE.UI_GlobalAnnouncement))
            windows.OpenUIWindow(UITYPE.UI_GlobalAnnouncement);
        windows.GetUIScript<UI_GlobalAnnouncement>(UITYPE.UI_GlobalAnnouncement)?.SetData(text);
    }
}
