namespace Engine.Input;

/// <summary>Copied text. Stays within the game unless the host provides the system's.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
