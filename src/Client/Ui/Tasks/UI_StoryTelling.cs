namespace Client.Ui.Tasks;

public sealed partial class UI_StoryTelling : ComingPanel;
