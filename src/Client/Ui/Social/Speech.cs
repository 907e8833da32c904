using Engine.Ui;

namespace Client.Ui.Social;

/// <summary>What a player says. The words stay in their field until the server has them, so neither a refusal nor a broken link loses any.</summary>
sealed class Speech(TextInput field)
{
    string said = "";

    /// <summary>Over a slow link a second tap would say the same again.</summary>
    public bool IsUnderWay { get; private set; }

    public void Begin() => (said, IsUnderWay) = (field.Text, true);

    /// <summary>Everybody has heard it. What was written meanwhile is the next message.</summary>
    public void Clear()
    {
        if (field.Text.StartsWith(said, StringComparison.Ordinal))
            field.Text = field.Text[said.Length..];
        (said, IsUnderWay) = ("", false);
    }

    /// <summary>The server has refused it, or will hardly answer any more. It can be said again.</summary>
    public void End() => IsUnderWay = false;
}
