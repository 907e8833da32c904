namespace Client.Ui.Social;

public sealed partial class UI_GuildBattleSettlementPanel : ComingPanel;
