namespace Client.Ui.Windows;

/// <summary>A panel that is laid out while nothing on it works yet. Nobody gets to see it: whoever asks for it hears that it opens soon.</summary>
public abstract class ComingPanel : UIBase;
