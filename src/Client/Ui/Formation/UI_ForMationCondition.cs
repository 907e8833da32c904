using Client.Ui.Core;

namespace Client.Ui.Formation;

public sealed partial class UI_ForMationCondition : UIBase;
