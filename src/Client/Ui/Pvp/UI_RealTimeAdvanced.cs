namespace Client.Ui.Pvp;

public sealed partial class UI_RealTimeAdvanced : ComingPanel;
