namespace Client.Ui.Pve;

public sealed partial class UI_TowerProcessors : UIBase;
