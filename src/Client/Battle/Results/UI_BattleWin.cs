namespace Client.Battle.Results;

public sealed partial class UI_BattleWin : UIBase;
