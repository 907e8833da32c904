namespace Client.Ui.Dialogs;

/// <summary>Something that the player is asked.</summary>
/// <param name="Content">Null leaves the text that was shown last.</param>
/// <param name="OnTop">Comes before others and stands above everything.</param>
/// <param name="ResourceId">Shows how much of this item the player holds; below 1 for none.</param>
sealed record Question(string? Content, string Title, IReadOnlyList<DataSecondButton?> Buttons, bool OnTop, bool ShowClose, int ResourceId);
