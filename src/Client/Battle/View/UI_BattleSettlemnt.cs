namespace Client.Battle.View;

public sealed partial class UI_BattleSettlemnt : UIBase;
