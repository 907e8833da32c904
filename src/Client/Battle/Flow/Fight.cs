using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>Where the records of a battle come from: simulated here, replayed from a script, or sent while it happens.</summary>
public abstract class Fight
{
    /// <summary>In seconds. Shorter steps than these would hold up the frame.</summary>
    const float UsualStep = 0.1f, ShortestStep = 0.01f;

    /// <summary>Who fights, and once it is over how everybody came out. The lists of heroes are those of the present wave.</summary>
    public abstract GCPVPBattleResult Teams { get; }

    public int Wave { get; protected set; }
    public int Waves { get; protected init; } = 1;

    /// <summary>Which of the player's teams is on the field, and how many there are.</summary>
    public int Team { get; protected set; }
    public int TeamCount { get; protected init; } = 1;

    public float TimeLeft { get; protected set; }

    /// <summary>Seconds fought in all waves, without the pauses of ultimates.</summary>
    public float TimeElapsed { get; protected set; }

    /// <summary>What is shown now happened while nobody could see it: only its traces count.</summary>
    public bool IsUnseen { get; protected set; }

    /// <summary>Who has won, once the fight is decided.</summary>
    public BATTLE_SIDE Winner { get; protected set; }

    /// <summary>Heroes of side A who have fallen or changed sides; summoned ones do not count.</summary>
    public abstract int Fallen { get; }

    /// <summary>What side A has cast so far.</summary>
    public virtual CastCount Casts { get; init; } = new();

    /// <summary>The energy of a side as it is to be shown.</summary>
    public abstract BEXScript_MpData EnergyOf(BATTLE_SIDE side);

    /// <summary>The simulated fighter itself where the fight is simulated here; elsewhere only the records tell about him.</summary>
    public virtual BEXScriptCharacter? UnitOf(int character) => null;

    /// <summary>The caster of a side's own skill, where it has one.</summary>
    public virtual BEXScriptTeamCharacter? CaptainOf(BATTLE_SIDE side) => null;

    /// <summary>The hero whose turn is next in the order that the player has given his team, or 0.</summary>
    public virtual int NextHero => 0;

    /// <summary>Goes on by some seconds of battle time, in steps of equal length whatever the frame rate, and shows what happens.</summary>
    /// <returns>Whether the present wave is decided.</returns>
    public abstract bool Advance(float seconds, Action<BEXScript_ActionBase> show);

    /// <summary>Who comes with later waves, so that they can be made ready meanwhile.</summary>
    public virtual IEnumerable<HeroInfo> Coming => [];

    /// <summary>Seats the next wave, or the next of the player's teams.</summary>
    /// <returns>False when the whole fight is over.</returns>
    public virtual bool GoOn() => false;

    /// <summary>Goes straight to the end, if it is known.</summary>
    public virtual void Skip() { }

    /// <summary>The player's side casts its ultimates by itself and takes no orders.</summary>
    public virtual bool IsAutomatic { get; set; } = true;

    /// <summary>Orders a hero's ultimate for the next step.</summary>
    /// <returns>False when he cannot cast it now.</returns>
    public virtual bool Order(int character, SKILL_TYPE skill) => false;

    /// <summary>Orders the team's own skill.</summary>
    public virtual bool OrderTeam(BATTLE_SIDE side, SKILL_TYPE skill) => false;

    /// <summary>How long a step of a fight takes that the server tells.</summary>
    protected static float StepOf(GCPVPBattleResult fight) => fight.timeScale >= ShortestStep ? fight.timeScale : UsualStep;
}
