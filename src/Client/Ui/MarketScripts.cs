using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts that the new layouts name, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class ShopItem : LayoutScript;
public sealed partial class ShopSkinItem : LayoutScript;
public sealed partial class UI_FundRechargeItem : LayoutScript;
public sealed partial class UI_GiftBagRechargeItem : LayoutScript;
public sealed partial class UI_HeroBugSkinItem : LayoutScript;
public sealed partial class UI_MonthlyCardItem : LayoutScript;
public sealed partial class UI_RechargeItem : LayoutScript;
public sealed partial class UI_VIPPrivilegeItem : LayoutScript;
