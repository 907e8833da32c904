namespace Client.Battle.View;

public sealed partial class UI_BattleComplete : UIBase;
