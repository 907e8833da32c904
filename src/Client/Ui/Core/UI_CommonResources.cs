namespace Client.Ui.Core;

public sealed partial class UI_CommonResources : UIBase;
