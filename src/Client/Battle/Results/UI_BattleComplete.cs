namespace Client.Battle.Results;

public sealed partial class UI_BattleComplete : UIBase;
