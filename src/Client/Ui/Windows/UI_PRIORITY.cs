namespace Client.Ui.Windows;

/// <summary>The three layers of panels, from back to front.</summary>
public enum UI_PRIORITY { MAIN = 1, FUNCTION = 2, SYSTEMPROMPT = 3 }
