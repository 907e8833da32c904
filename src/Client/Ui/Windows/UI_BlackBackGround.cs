namespace Client.Ui.Windows;

public sealed partial class UI_BlackBackGround : UIBase;
