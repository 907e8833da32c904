namespace Client.Battle.Results;

public sealed partial class UI_BattleSettlemnt : UIBase;
