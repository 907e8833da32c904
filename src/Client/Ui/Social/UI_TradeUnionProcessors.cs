namespace Client.Ui.Social;

public sealed partial class UI_TradeUnionProcessors : ComingPanel;
