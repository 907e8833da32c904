using Client.Api;
using Engine.Ui;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>
/// The line in which a player speaks (SpeechLine). The words stay in their field until the server has them, so neither a refusal nor a
/// broken link loses any.
/// </summary>
sealed class Speech
{
    readonly TextInput field;
    string said = "";
    bool isUnderWay;

    /// <param name="send">Looks whether this may be said, begins, and tells the server.</param>
    public Speech(TextInput field, Button button, Action send)
    {
        this.field = field;
        button.Clicked = Send;
        field.Submitted = _ =>
        {
            // First, as a question that comes up takes the keys.
            field.Focus();
            Send();
        };

        void Send()
        {
            // Over a slow link a second tap would say the same again.
            if (!isUnderWay)
                send();
        }
    }

    public void Begin() => (said, isUnderWay) = (field.Text, true);

    /// <summary>Everybody has heard it. What was written meanwhile is the next message.</summary>
    public void Clear()
    {
        if (field.Text.StartsWith(said, StringComparison.Ordinal))
            field.Text = field.Text[said.Length..];
        (said, isUnderWay) = ("", false);
    }

    /// <summary>The server has refused it, or will hardly answer any more. It can be said again.</summary>
    public void End() => isUnderWay = false;

    /// <summary>Somebody has spoken, or was refused.</summary>
    /// <returns>Whether it was said at all.</returns>
    public bool Hear(string sender, EPktChatResult.EResult result)
    {
        // A refusal comes only to whoever spoke, and may not name them.
        var isSaid = result == EPktChatResult.EResult.Success;
        if (!isSaid)
            End();
        else if (sender == AClientApis.myAvatar?.AvatarID)
            Clear();
        return isSaid;
    }
}
