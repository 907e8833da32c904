namespace Client.Battle.Flow;

public enum BattlePhase
{
    None = 0,
    Initialize = 1,
    EnterBattleField = 2,
    ProLogue = 3,
    Start = 4,
    Battle = 5,
    ExitScene = 6,
    SwitchTeam = 7,
    Finish = 8,
    Ending = 9,
    Result = 10,
}
