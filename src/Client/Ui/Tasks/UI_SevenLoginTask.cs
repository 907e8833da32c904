namespace Client.Ui.Tasks;

public sealed partial class UI_SevenLoginTask : ComingPanel;
