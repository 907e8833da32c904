namespace Client.Battle.Hud;

public sealed partial class UI_BattleSettings : UIBase;
