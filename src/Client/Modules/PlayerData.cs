namespace Client.Modules;

/// <summary>What the client knows of the player and no parameter of the avatar tells.</summary>
public sealed class PlayerData
{
    /// <summary>The hero of the month; -1 until the server has told.</summary>
    public int monthHeroid { get; set; } = -1;
}
