namespace Client.Ui.Expedition;

public sealed partial class UI_ExoloreGridChallengeMode : ComingPanel;
