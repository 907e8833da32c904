namespace Client.Ui.Hero;

public sealed partial class UI_CommonEquipPanel : UIBase;
