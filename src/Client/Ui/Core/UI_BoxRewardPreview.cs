namespace Client.Ui.Core;

public sealed partial class UI_BoxRewardPreview : UIBase;
