using Client.Ui.Core;

namespace Client.Startup;

public sealed partial class UI_BackGroundDownLoad : UIBase;
