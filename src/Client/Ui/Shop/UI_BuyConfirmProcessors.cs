namespace Client.Ui.Shop;

public sealed partial class UI_BuyConfirmProcessors : ComingPanel;
