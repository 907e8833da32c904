using Client.Ui.Core;

namespace Client.Ui.Expedition;

public sealed partial class UI_ExpeditionProcessor : UIBase;
