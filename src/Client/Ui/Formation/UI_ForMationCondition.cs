namespace Client.Ui.Formation;

public sealed partial class UI_ForMationCondition : UIBase;
