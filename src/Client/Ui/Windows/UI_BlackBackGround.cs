namespace Client.Ui.Windows;

[Panel(UITYPE.UI_BlackBackGround, "Game/UI/SystemPrompt/UI_BlackBackGround", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 2)]
public sealed partial class UI_BlackBackGround : UIBase;
