using Client.Ui.Core;

namespace Client.Ui.Shop;

public sealed partial class UI_GeneralShopProcessors : UIBase;
