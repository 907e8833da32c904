/*
 * Passes the number of each reported packet to NetPromptManager, and puts announcements into their
 * window, which it opens when needed.
 */
using System.Globalization;

namespace Client.Modules.SystemPrompt;

/// <summary>Tells the wait prompts what was sent and received, and shows announcements.</summary>
public sealed class SystemProcessors(Module module) : Processor(module)
{
    protected override void OnInit()
    {
        // The number has to be written just as SystemFunctionProcessprs.IdOf writes it when it
        // registers a wait, since they are matched as text.
        Listen<SendPacketEvent>(static sent => NetPromptManager.OnSend(NetPromptManager.SERVER_TYPE.GAME, sent.packetID.ToString(CultureInfo.InvariantCulture)));
        Listen<ReceivePacketEvent>(static got => NetPromptManager.OnConnectingTriggerRecieve(NetPromptManager.SERVER_TYPE.GAME, got.packetID.ToString(CultureInfo.InvariantCulture)));
        Listen<AnnounceInform>(OnAnnounceInform);
    }

    static void OnAnnounceInform(AnnounceInform news)
    {
        var windows = UIManager.Instance;
        // An open window is kept and only gets the new text. A closed one has to open first, so
        // that its script can be found below.
        if (!windows.IsOpen(UITYPE.UI_GlobalAnnouncement))
            windows.OpenUIWindow(UITYPE.UI_GlobalAnnouncement);
        windows.GetUIScript<UI_GlobalAnnouncement>()?.SetData(news.content);
    }
}
