using Engine.Ui.Layouts;

namespace Client.Ui.Shop;

/// <summary>A pass for sale.</summary>
public sealed partial class UI_QualificationsCardItem : LayoutScript;
