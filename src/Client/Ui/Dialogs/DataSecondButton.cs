using Shared.Util;

namespace Client.Ui.Dialogs;

/// <summary>One button of a question to the player.</summary>
/// <param name="buttonName">Text key of the label, or a finished text.</param>
/// <param name="callback">Runs after the question has closed.</param>
/// <param name="resource">Item and count that the button costs.</param>
/// <param name="destroys">Something is lost for good: the button is red.</param>
public sealed record DataSecondButton(string buttonName, Action? callback = null, Int2? resource = null, bool destroys = false);
