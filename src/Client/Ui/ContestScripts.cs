using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts of the contests, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class ExpeditionSweePrefab : LayoutScript;
public sealed partial class UI_ExpeditionBoxRewardItem : LayoutScript;
public sealed partial class UI_ExpeditionBuildingItem : LayoutScript;
public sealed partial class UI_ExpeditionLinkItem : LayoutScript;
public sealed partial class UI_ExpeditionPointItem : LayoutScript;
public sealed partial class UI_ExploreGridInfo : LayoutScript;
public sealed partial class UI_ExploreGridLogPlayerItem : LayoutScript;
public sealed partial class UI_ExploreGridPlayerItem : LayoutScript;
public sealed partial class UI_GridItem : LayoutScript;
public sealed partial class UI_RouletteItem : LayoutScript;
public sealed partial class UI_UltimateItem : LayoutScript;
