namespace Client.Ui.Social;

public sealed partial class UI_FriendsProcessors : ComingPanel;
