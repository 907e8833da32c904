using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>What somebody has said on the stage of the live duels.</summary>
public sealed partial class UI_RealTimeBattleChatInfo : LayoutScript
{
    public void SetChatInfo(PktChat pktChat)
    {
        heroitem.SetData(pktChat.senderHeadImage, 1, pktChat.level, pktChat.serverName, 1, pktChat.senderHeadImageBorder);
        heroNameText.Text = $"[{pktChat.serverName}] {pktChat.senderName}";
        chatContentText.Text = pktChat.content;
    }
}
