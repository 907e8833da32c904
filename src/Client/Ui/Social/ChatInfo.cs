using Client.Api;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>One bubble: the player's own words at the right, those of others at the left.</summary>
public sealed partial class ChatInfo : LayoutScript
{
    const float WidestLine = 380;

    public void SetChatInfo(PktChat message)
    {
        var isMyChat = message.senderAvartarID == AClientApis.myAvatar?.AvatarID;
        (myChat.Active, otherChat.Active) = (isMyChat, !isMyChat);
        GameCommon.SetPlayerHead(isMyChat ? myHeroIcon : otherHeroIcon, isMyChat ? AClientApis.myAvatar!.HeadImage : message.senderHeadImage);
        GameCommon.SetPlayerHeadFrame(isMyChat ? myHeroFrameIcon : otherHeroFrameIcon, isMyChat ? AClientApis.myAvatar!.HeadImageBorder : message.senderHeadImageBorder);
        (isMyChat ? myName : otherName).Text = message.senderName;
        SetChatBk(isMyChat ? myChatInfo : otherChatInfo, message.content);
        otherButton.Clicked = () => StrangerMenu.Open(message.senderAvartarID, message.senderName);
    }

    /// <summary>As wide as its words, up to where they go on in a new line.</summary>
    static void SetChatBk(Label words, string text)
    {
        words.Text = text.ReplaceLineEndings(" ");
        words.Wraps = true;
        words.Node.Rect!.Width = MathF.Min(MathF.Ceiling(words.Measure().X) + 1, WidestLine);
    }

    /// <summary>Said just now.</summary>
    public void Appear()
    {
        Node.Scale = new Vector3(0.8f);
        Node.ScaleTo(1, 0.16f).Eased(Ease.OutBack);
    }
}
