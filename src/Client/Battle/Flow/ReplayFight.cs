using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>A fight that was decided elsewhere, shown from its script.</summary>
public sealed class ReplayFight : ToldFight
{
    readonly GCPVPBattleResult result;
    readonly List<BEXScript_ActionBase> records;
    readonly Standstill standstill = new();
    readonly float step;
    float rest;
    int tick, next;

    /// <summary>Belongs on a worker: a script is a text of some megabytes.</summary>
    /// <exception cref="InvalidDataException">The script is damaged.</exception>
    public ReplayFight(GCPVPBattleResult result) : this(result, BattleScript.Read(result.actions ?? "")) { }

    /// <param name="records">The script where it need not be read, in the order of its steps.</param>
    public ReplayFight(GCPVPBattleResult result, List<BEXScript_ActionBase> records) : base(result, BATTLE_TYPE.PVP)
    {
        if (result.heroAInit.Count == 0 || result.heroBInit.Count == 0)
            throw new InvalidDataException("A fight needs two sides");
        (this.result, this.records) = (result, records);
        step = StepOf(result);
    }

    public override GCPVPBattleResult Teams => result;

    public override int Fallen => result.finalTeamA.Count(static hero => hero.lastHp < 1);

    public override bool Advance(float seconds, Action<BEXScript_ActionBase> show)
    {
        for (rest += seconds; rest >= step && next < records.Count; rest -= step)
            ShowStep(show);
        if (next < records.Count)
            return false;
        Skip();
        return true;
    }

    public override void Skip()
    {
        next = records.Count;

        // Where nobody has won, the defence has held.
        Winner = result.winSide == (int)BATTLE_SIDE.A ? BATTLE_SIDE.A : BATTLE_SIDE.B;
    }

    void ShowStep(Action<BEXScript_ActionBase> show)
    {
        tick++;
        standstill.Advance(step);
        if (!standstill.IsOn)
            Rest(step);

        for (; next < records.Count && records[next].t <= tick; next++)
        {
            if (records[next] is BEXScript_ActionSuperSkill { mCode: var cast })
                standstill.Add(cast);
            Note(records[next]);
            show(records[next]);
        }
    }
}
