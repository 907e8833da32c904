namespace Client.Ui.Hero;

public sealed partial class UI_IllustratedBandBook : ComingPanel;
