namespace Client.Ui.Pve;

public sealed partial class UI_PveFarmTrainingGround : UIBase;
