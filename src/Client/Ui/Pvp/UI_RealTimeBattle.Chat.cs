using Client.Api;
using Client.Ui.Social;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>The talk of those who wait for a duel. Its tab is not offered yet; scripts may show it.</summary>
public sealed partial class UI_RealTimeBattle
{
    const int MostWeight = 100;

    readonly Queue<PktChat> chatQueue = [];
    Speech speech = null!;

    /// <summary>Shown in one of the next frames, after what was said before.</summary>
    public void AddChatInfo(PktChat pktChat) => chatQueue.Enqueue(pktChat);

    public void ClearChatImput() => speech.Clear();

    void PrepareChat()
    {
        speech = new(chatInput, sendButton, Send);
        AClientApis.OnChatHistory(PktChat.EChannel.ERealtime);
    }

    void ListenToChat()
    {
        Listen<ChatHistoryEvent>(answer =>
        {
            if (answer.channelID == PktChat.EChannel.ERealtime && messageGroup.Node.Children.Count == 0)
                answer.lChat.ForEach(AddChatInfo);
        });
        Listen<ChatEvent>(said =>
        {
            // A refusal may not name the channel.
            if ((said.channelID == PktChat.EChannel.ERealtime || said.eResult != EPktChatResult.EResult.Success) && speech.Hear(said.senderAvartarID, said.eResult))
                AddChatInfo(new()
                {
                    content = said.content, senderAvartarID = said.senderAvartarID, senderName = said.senderName, level = said.level,
                    senderHeadImage = said.senderHeadImage, senderHeadImageBorder = said.senderHeadImageBorder, serverName = said.serverName,
                });
        });
        Listen<SelectAvatarEvent>(_ => speech.End());
    }

    /// <summary>One message a frame, so that a long history costs no long frame.</summary>
    void RefreshChat()
    {
        if (chatQueue.TryDequeue(out var message))
            (message.senderAvartarID == Avatar.AvatarID ? ownMessage : otherMessage).New().SetChatInfo(message);
    }

    void Send()
    {
        OnSubmit();
        if (string.IsNullOrWhiteSpace(chatInput.Text))
            GameCommon.Refuse("RealTimeChat_Error01");
        else if (Player.realTimeChatTime > 0)
            GameCommon.Refuse("CommonTaklTooMuch");
        else
        {
            speech.Begin();
            AClientApis.OnChat(chatInput.Text, PktChat.EChannel.ERealtime, LanguageManager.GetValue(GameMain.Instance.serverName));
        }
    }

    /// <summary>Cuts what is too long. What is no plain Latin letter counts twice.</summary>
    public void OnSubmit()
    {
        int weight = 0, length = 0;
        foreach (var letter in chatInput.Text.EnumerateRunes())
        {
            weight += letter.IsAscii ? 1 : 2;
            if (weight > MostWeight)
                break;
            length += letter.Utf16SequenceLength;
        }

        chatInput.Text = chatInput.Text[..length];
    }
}
