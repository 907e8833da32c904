using Client.Battle.View;

namespace Client.Battle.Flow;

/// <summary>Leads a battle through its phases.</summary>
public abstract class SceneAI_BattleAuto : SceneAIBase
{
    public BattlePhase BattlePhash { get; protected set; }

    public BattlePlan Plan { get; protected set; } = null!;

    /// <summary>The present bout.</summary>
    public Fight Fight { get; protected set; } = null!;

    public BattleComponent Field { get; protected set; } = null!;

    public BattleClock Clock { get; } = new();

    public virtual void SkipBattle() { }

    /// <summary>The battle is being left: gives all characters back to the pool and takes away what still flies.</summary>
    public virtual void CacheAllCharacter() { }

    /// <summary>The server has taken note of the result, which is what the player waits for in the last phase.</summary>
    public virtual void ShowResultPanel() { }

    /// <summary>Holds the battle, as when the server is lost, or lets it go on.</summary>
    public virtual void SetPause(bool isPause) { }

    /// <summary>The player is back after a lost connection: repeats an unfinished result step and counts down before going on.</summary>
    public virtual void Reconnected() { }
}
