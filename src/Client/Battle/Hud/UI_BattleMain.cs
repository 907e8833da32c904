namespace Client.Battle.Hud;

public sealed partial class UI_BattleMain : UIBase;
