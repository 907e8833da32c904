namespace Client.Ui.Dialogs;

/// <summary>Kind of a toast: something went wrong, or something was gained.</summary>
public enum TipsType { Error, Reward }
