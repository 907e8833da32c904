namespace Client.Ui.Pvp;

public sealed partial class UI_PvpMain : ComingPanel;
